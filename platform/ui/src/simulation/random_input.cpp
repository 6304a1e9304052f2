#include "platform/ui/random_input.h"

#include <deque>
#include <map>
#include <random>

#include "platform/ui/forms.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/src/events/arrivals.h"
#include "platform/ui/src/events/input_state.h"
#include "platform/ui/src/simulation/window_events.h"

namespace quillbox::testing {
namespace {

constexpr int kKeys[] = {Qt::Key_Tab,    Qt::Key_Tab,       Qt::Key_Return,   Qt::Key_Space, Qt::Key_Up,
                         Qt::Key_Down,   Qt::Key_Down,      Qt::Key_Left,     Qt::Key_Right, Qt::Key_Home,
                         Qt::Key_End,    Qt::Key_PageUp,    Qt::Key_PageDown, Qt::Key_F2,    Qt::Key_F3,
                         Qt::Key_Delete, Qt::Key_Backspace, Qt::Key_Insert,   Qt::Key_Menu};
constexpr const char* kTexts[] = {"0",   "1",      "7",      "-1", "0.5", "99999", "1e300", "bus", "park*",
                                  "a b", "\u00e9", "\u03a9", "{",  "[x]", "&",     "%s",    "\"",  "PLACE>2"};

struct Target {
  QRect area;  // on the screen
  std::string name;
};

// What holds no other control, and what holds some but is used itself, such as tabs.
void GatherTargets(TWinControl& parent, std::vector<Target>& targets) {
  for (int i = 0; i < parent.ControlCount(); ++i) {
    TControl& control = *parent.Controls(i);
    if (!control.GetVisible() || !control.GetEnabled()) continue;
    auto* holder = dynamic_cast<TWinControl*>(&control);
    const QRect area(ToQPoint(control.ClientOrigin()), QSize(control.GetWidth(), control.GetHeight()));
    const std::string name =
        control.GetName() + " \"" + control.GetText().substr(0, 30) + "\" " + control.GetHint();
    if (!holder || holder->ControlCount() == 0 || holder->GetTabStop()) targets.push_back({area, name});
    if (!holder || holder->ControlCount() == 0) continue;
    constexpr int kTabHeight = 24;
    if (holder->GetTabStop()) targets.push_back({QRect(area.topLeft(), QSize(area.width(), kTabHeight)), name});
    GatherTargets(*holder, targets);
  }
}

}  // namespace

class RandomInput::User : public QObject {
 public:
  User(unsigned seed, Teller tell) : dice_(seed), tell_(std::move(tell)) { ComeAgain(); }
  ~User() override { Input() = {}; }

 private:
  int Below(size_t limit) { return static_cast<int>(dice_() % std::max<size_t>(limit, 1)); }
  bool OneIn(int times) { return Below(times) == 0; }
  QPoint PointIn(const QRect& area) { return area.topLeft() + QPoint(Below(area.width()), Below(area.height())); }

  // Asked for before each event, which may not return for long.
  void ComeAgain() {
    QTimer::singleShot(0, this, [this] {
      ComeAgain();
      if (events_.empty()) return Plan();
      const std::function<void()> event = std::move(events_.front());
      events_.pop_front();
      if (window_ && window_->isVisible()) event();
    });
  }

  QWidget* ChooseWindow() {
    if (QWidget* popup = QApplication::activePopupWidget()) return popup;
    if (QWidget* modal = QApplication::activeModalWidget()) return modal;
    if (window_ && window_->isVisible() && !OneIn(20)) return window_;
    QWidgetList windows = QApplication::topLevelWidgets();
    windows.removeIf([](QWidget* window) { return !window->isVisible() || window->windowType() == Qt::ToolTip; });
    return windows.empty() ? nullptr : windows[Below(windows.size())];
  }

  Target ChooseTarget() {
    std::vector<Target> targets;
    if (TWinControl* form = ControlAccess::ControlOf(window_); form && ControlAccess::Widget(*form) == window_)
      GatherTargets(*form, targets);
    else
      for (QAbstractButton* button : window_->findChildren<QAbstractButton*>())
        if (button->isVisible())
          targets.push_back({QRect(button->mapToGlobal(QPoint()), button->size()), FromQString(button->text())});
    std::erase_if(targets, [this](const Target& target) { return !window_->geometry().intersects(target.area); });
    if (targets.empty() || OneIn(10)) return {window_->geometry(), "anywhere"};
    // Of a few the one least tried, so that what is seldom in sight has its turn when it is.
    std::shuffle(targets.begin(), targets.end(), dice_);
    targets.resize(std::min<size_t>(targets.size(), 3));
    Target target = *std::min_element(targets.begin(), targets.end(), [this](const Target& a, const Target& b) {
      return tries_[a.name] < tries_[b.name];
    });
    ++tries_[target.name];
    target.area &= window_->geometry();
    return target;
  }

  void Plan() {
    ReleaseButtons();
    window_ = ChooseWindow();
    if (!window_) return;
    const bool popup = window_->windowType() == Qt::Popup;
    if (!popup && !window_->isActiveWindow()) window_->activateWindow();
    modifiers_ = OneIn(5) ? (OneIn(2) ? Qt::ShiftModifier : Qt::ControlModifier) : Qt::NoModifier;
    const std::string action = popup && OneIn(4) ? PlanKey(Qt::Key_Escape) : PlanAction();
    tell_(FromQString(window_->windowTitle()), action);
  }

  std::string PlanAction() {
    // A dialog that opens easily must not take all the time.
    constexpr int kEnough = 200;
    const int visits = ++tries_[FromQString(window_->windowTitle().left(20))];
    if (OneIn(window_->isModal() && visits > kEnough ? 20 : 200)) {
      events_.emplace_back([this] { window_->close(); });
      return "close";
    }
    const int chance = Below(200);
    if (chance < 130) return PlanMouse();
    if (chance < 165) return PlanKey(kKeys[Below(std::size(kKeys))]);
    if (chance < 180) return PlanText(QString::fromUtf8(kTexts[Below(std::size(kTexts))]));
    if (chance < 196) {
      modifiers_ = OneIn(2) ? Qt::AltModifier : Qt::ControlModifier;
      return PlanKey(Qt::Key_A + Below(26));
    }
    if (chance < 199) return PlanKey(Qt::Key_Escape);
    events_.emplace_back([this, size = QSize(Below(1200), Below(900))] { window_->resize(size); });
    return "resize";
  }

  std::string PlanMouse() {
    const Target target = ChooseTarget();
    QPoint at = PointIn(target.area);
    const Qt::MouseButton button = OneIn(10) ? Qt::RightButton : Qt::LeftButton;
    const bool twice = OneIn(6), drag = !twice && OneIn(8);
    Input().time = EventTime() + static_cast<quint64>(QApplication::doubleClickInterval()) + 1;
    PlanPointer(QEvent::MouseMove, at, Qt::NoButton);
    for (int click = 0; click < (twice ? 2 : 1); ++click) {
      PlanPointer(QEvent::MouseButtonPress, at, button);
      for (int step = 0; drag && step < 3; ++step)
        PlanPointer(QEvent::MouseMove, at = PointIn(OneIn(3) ? window_->geometry() : target.area), Qt::NoButton);
      PlanPointer(QEvent::MouseButtonRelease, at, button);
    }
    if (OneIn(10)) PlanText("a b ");  // typing on, wherever the keyboard is now
    return std::string(button == Qt::RightButton ? "right " : "") +
           (drag    ? "drag "
            : twice ? "double click "
                    : "click ") +
           target.name;
  }

  void PlanPointer(QEvent::Type type, QPoint at, Qt::MouseButton button) {
    events_.emplace_back([=, this] { SendPointer(*window_, type, at, button); });
  }

  void SendPointer(QWidget& window, QEvent::Type type, QPoint at, Qt::MouseButton button) {
    if (type != QEvent::MouseMove) held_.setFlag(button, type == QEvent::MouseButtonPress);
    Input().simulated = FromQPoint(at);
    Input().shift = ToShiftState(modifiers_, held_);
    qt_handleMouseEvent(window.windowHandle(), window.mapFromGlobal(at), at, held_, button, type, modifiers_,
                        static_cast<int>(EventTime()));
  }

  // Their window went while they were down.
  void ReleaseButtons() {
    for (const Qt::MouseButton button : {Qt::LeftButton, Qt::RightButton})
      if (QWidget* window = held_.testFlag(button) ? ChooseWindow() : nullptr)
        SendPointer(*window, QEvent::MouseButtonRelease, ToQPoint(GetCursorPos()), button);
  }

  std::string PlanKey(int key, QString text = {}) {
    static const std::map<int, char> kTyped{{Qt::Key_Tab, '\t'},
                                            {Qt::Key_Return, '\r'},
                                            {Qt::Key_Space, ' '},
                                            {Qt::Key_Backspace, '\b'},
                                            {Qt::Key_Escape, '\x1B'}};
    if (const auto typed = kTyped.find(key); typed != kTyped.end()) text = QChar(typed->second);
    if (text.isEmpty() && key >= Qt::Key_A && key <= Qt::Key_Z)
      text = QChar(modifiers_ == Qt::ControlModifier ? key - Qt::Key_A + 1 : key - Qt::Key_A + 'a');
    const int repeats = OneIn(8) ? 2 + Below(10) : 0;  // it is held down
    for (int i = 0; i < 2 * (repeats + 1); ++i)
      events_.emplace_back([=, this] {
        Input().shift = ToShiftState(modifiers_, held_);
        qt_handleKeyEvent(window_->windowHandle(), i % 2 ? QEvent::KeyRelease : QEvent::KeyPress, key, modifiers_,
                          text, i > 0 && i <= 2 * repeats, 1);
      });
    return (repeats ? "hold " : "key ") + FromQString(QKeySequence(key | modifiers_.toInt()).toString());
  }

  std::string PlanText(const QString& text) {
    modifiers_ = Qt::NoModifier;
    for (const QChar character : text) PlanKey(character.toUpper().unicode(), character);
    return "type " + FromQString(text);
  }

  std::mt19937 dice_;
  Teller tell_;
  std::map<std::string, int> tries_;
  std::deque<std::function<void()>> events_;  // of the action that is under way
  QPointer<QWidget> window_;
  Qt::KeyboardModifiers modifiers_;
  Qt::MouseButtons held_;
};

RandomInput::RandomInput(unsigned seed, Teller tell) : user_(std::make_unique<User>(seed, std::move(tell))) {}
RandomInput::~RandomInput() = default;

}  // namespace quillbox::testing
