#include <netdb.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <clocale>
#include <cstdlib>

#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/mail.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/src/dialogs/dialog_place.h"
#include "platform/ui/src/events/arrivals.h"
#include "platform/ui/src/events/input_state.h"
#include "platform/ui/src/look/look.h"

namespace quillbox {
namespace {

TApplication* g_application = nullptr;
bool g_pass_running = false;

// Follows keys and the state of the whole program.
class Watcher : public QObject {
 public:
  bool eventFilter(QObject* object, QEvent* event) override {
    Input().Follow(*event);
    if (!IsMeant(*object, *event)) return true;
    if (event->type() == QEvent::ApplicationPaletteChange && object == qApp) LoadSystemColors();
    if (event->type() == QEvent::MouseButtonPress) left_ = nullptr;  // she chooses the window herself
    return false;
  }

  // GNOME's Alt+Tab leads to the window behind the dialog that she has left, and what she types would go there.
  void FollowState(Qt::ApplicationState state) {
    if (state != Qt::ApplicationActive) return void(left_ = ControlAccess::last_active);
    constexpr int kPressComes = 100;
    QTimer::singleShot(kPressComes, this, [this] {
      const QWidget* here = QApplication::activeWindow();
      if (!here || !left_ || !left_->GetVisible()) return;
      const bool waits = left_->IsModal() || !left_->IsAsking();
      QWidget* left = ControlAccess::Widget(*left_);
      if (left != here && waits && BelongsTo(*left, *here)) left->activateWindow();
    });
  }

 private:
  TRef<TForm> left_;
};

bool Connects(int family, const sockaddr* address, socklen_t size) {
  const int fd = socket(family, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const bool ok = fd >= 0 && connect(fd, address, size) == 0;
  if (fd >= 0) close(fd);
  return ok;
}

bool UnixSocketAnswers(const std::string& path) {
  sockaddr_un address{};
  address.sun_family = AF_UNIX;
  if (path.size() >= sizeof(address.sun_path)) return false;
  path.copy(address.sun_path, path.size());
  const auto size = static_cast<socklen_t>(offsetof(sockaddr_un, sun_path) + path.size() + 1);
  if (Connects(AF_UNIX, reinterpret_cast<sockaddr*>(&address), size)) return true;
  // X servers may listen on the abstract name alone.
  address.sun_path[0] = '\0';
  if (path.size() + 1 >= sizeof(address.sun_path)) return false;
  path.copy(address.sun_path + 1, path.size());
  return Connects(AF_UNIX, reinterpret_cast<sockaddr*>(&address), size);
}

// DISPLAY is [host]:number[.screen].
bool XServerAnswers(const std::string& display) {
  const size_t colon = display.rfind(':');
  if (colon == std::string::npos) return false;
  const std::string host = display.substr(0, colon);
  const int number = std::atoi(display.c_str() + colon + 1);
  if (host.empty() || host == "unix") return UnixSocketAnswers("/tmp/.X11-unix/X" + std::to_string(number));
  addrinfo hints{};
  hints.ai_socktype = SOCK_STREAM;
  addrinfo* found = nullptr;
  if (getaddrinfo(host.c_str(), std::to_string(6000 + number).c_str(), &hints, &found) != 0) return false;
  bool ok = false;
  for (const addrinfo* a = found; a && !ok; a = a->ai_next) ok = Connects(a->ai_family, a->ai_addr, a->ai_addrlen);
  freeaddrinfo(found);
  return ok;
}

// Some window systems cannot raise windows or grab the mouse, and the toolkit says so
// each time. So it does for every font that it tries in vain for a foreign character.
QtMessageHandler g_messages = nullptr;
void PassMessage(QtMsgType type, const QMessageLogContext& context, const QString& text) {
  const bool idle = text.startsWith(QLatin1String("This plugin does not support")) ||
                    text.contains(QLatin1String("OpenType support missing"));
  if (!idle) g_messages(type, context, text);
}

std::string Environment(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

// On Wayland a program cannot say where its windows stand, so it uses X11 where that answers. The choice
// holds while the application is made: programs that are opened from here make their own.
class ChosenPlatform {
 public:
  ChosenPlatform() {
    if (chosen_) qputenv(kName, XServerAnswers(Environment("DISPLAY")) ? "xcb;wayland" : "wayland");
  }
  ~ChosenPlatform() {
    if (chosen_) qunsetenv(kName);
  }

 private:
  static constexpr char kName[] = "QT_QPA_PLATFORM";
  const bool chosen_ = Environment(kName).empty();
};

}  // namespace

struct TApplication::Impl {
  std::unique_ptr<QApplication> app;
  Watcher watcher;
  bool terminated = false;
  bool running = false;
  int showing_errors = 0;
};

TApplication& Application() {
  if (!g_application) throw EInvalidOperation("There is no application object");
  return *g_application;
}

TApplication::TApplication(int& argc, char** argv) : impl_(std::make_unique<Impl>()) {
  g_application = this;
  if (!g_messages) g_messages = qInstallMessageHandler(PassMessage);
  {
    const ChosenPlatform platform;
    impl_->app = std::make_unique<QApplication>(argc, argv);
  }
  // Ours are the toolkit's, with our own additions. Those of GNOME and Xfce have neither places nor colour to begin
  // with.
  QCoreApplication::setAttribute(Qt::AA_DontUseNativeDialogs);
  std::setlocale(LC_NUMERIC, "C");  // the toolkit has taken over the user's; libraries read and write numbers
  impl_->app->setQuitOnLastWindowClosed(false);
  impl_->app->setApplicationName(ToQString(Title));
  ApplyLook();
  StartGraphics();
  impl_->app->setFont(ToQFont(TFont("Tahoma", 9)));
  QIcon icon;
  for (const int size : {16, 24, 32, 48, 128}) icon.addPixmap(QPixmap::fromImage(ToQImage(ProgramIcon(size))));
  QApplication::setWindowIcon(icon);
  impl_->app->installEventFilter(&impl_->watcher);
  QObject::connect(impl_->app.get(), &QGuiApplication::applicationStateChanged, &impl_->watcher,
                   [this](Qt::ApplicationState state) { impl_->watcher.FollowState(state); });
  QObject::connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, impl_->app.get(),
                   [] {
                     Guarded([] {
                       const auto forms = Screen().Forms();
                       for (TForm* form : forms)
                         if (form->GetVisible()) ControlAccess::ShowMenuBar(*form);
                     });
                   });
}

TApplication::~TApplication() {
  impl_->app->removeEventFilter(&impl_->watcher);
  impl_.reset();
  g_application = nullptr;
}

bool TApplication::DisplayAvailable(std::string& why) {
  const std::string platform = Environment("QT_QPA_PLATFORM");
  if (!platform.empty() && platform != "xcb" && platform.rfind("wayland", 0) != 0) return true;
  const std::string wayland = Environment("WAYLAND_DISPLAY");
  if (!wayland.empty() && platform != "xcb") {
    const std::string path = wayland[0] == '/' ? wayland : Environment("XDG_RUNTIME_DIR") + "/" + wayland;
    if (UnixSocketAnswers(path)) return true;
  }
  const std::string display = Environment("DISPLAY");
  if (!display.empty() && XServerAnswers(display)) return true;
  why = display.empty() && wayland.empty()
            ? "There is no display to show a window on. Start the program from a desktop session, or connect with "
              "\"ssh -X\", or run it under \"xvfb-run\"."
            : "The display \"" + (display.empty() ? wayland : display) +
                  "\" does not answer. Start the program from a desktop session, or correct the variable DISPLAY.";
  return false;
}

int TApplication::Run(TForm& main_form) {
  main_form_ = &main_form;
  main_form.Show();
  impl_->running = true;
  if (!impl_->terminated) impl_->app->exec();
  impl_->running = false;
  return 0;
}

void TApplication::Terminate() {
  impl_->terminated = true;
  QCoreApplication::exit();
}

bool TApplication::Terminated() const { return impl_->terminated; }

void TApplication::ProcessMessages() { QCoreApplication::processEvents(); }

void TApplication::Post(TComponent* receiver, std::function<void()> call) {
  const std::weak_ptr<const void> life = receiver ? receiver->Life() : Life();
  QMetaObject::invokeMethod(
      impl_->app.get(),
      [life, call = std::move(call)] {
        if (!life.expired()) Guarded(call);
      },
      Qt::QueuedConnection);
}

void TApplication::HandleException(const std::exception& error) {
  if (dynamic_cast<const EAbort*>(&error)) return;
  // A fault in showing the fault must not start over.
  if (impl_->showing_errors >= 3 || !impl_->app || QCoreApplication::closingDown()) {
    std::fprintf(stderr, "%s\n", AnsiToUtf8(error.what()).c_str());
    return;
  }
  ++impl_->showing_errors;
  try {
    if (OnException)
      OnException(this, error);
    else
      ShowErrorBox(error.what());
  } catch (const std::exception& second) {
    std::fprintf(stderr, "%s\n", AnsiToUtf8(second.what()).c_str());
  }
  --impl_->showing_errors;
}

// ---- Hints ----

void ControlAccess::ShowHint(THintInfo& info, QWidget& widget, TControl& control) {
  TApplication& app = Application();
  if (app.OnShowHint) app.OnShowHint(&app, info);
  if (!info.can_show || info.text.empty()) {
    QToolTip::hideText();
    return;
  }
  const QString text = ToQString(info.text);
  const QString shown =
      info.html ? text : QStringLiteral("<p style='white-space:pre-wrap'>%1</p>").arg(text.toHtmlEscaped());
  const QPoint corner = widget.mapFromGlobal(ToQPoint(control.ClientToScreen(info.cursor_rect.TopLeft())));
  QToolTip::showText(ToQPoint(info.pos), shown, &widget, QRect(corner, ToQRect(info.cursor_rect).size()));
}

void TApplication::CancelHint() { QToolTip::hideText(); }

void TApplication::SetHint(const std::string& hint) {
  if (hint == hint_) return;
  hint_ = hint;
  if (OnHint) OnHint(this);
}

// ---- Long passes ----

RunningPass::RunningPass() : granted_(!g_pass_running) { g_pass_running = true; }
RunningPass::~RunningPass() {
  if (granted_) g_pass_running = false;
}
bool RunningPass::Active() { return g_pass_running; }

// ---- Services of the desktop ----

void Beep() { QApplication::beep(); }

unsigned GetTickCount() {
  using namespace std::chrono;
  return static_cast<unsigned>(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

bool OpenAddress(const std::string& address) {
  QUrl url(ToQString(address), QUrl::TolerantMode);
  if (url.scheme().toLower() == "mailto") url = QUrl(ToQString(PlainMailLink(address)));
  static const QStringList allowed = {"http", "https", "ftp", "mailto"};
  return url.isValid() && allowed.contains(url.scheme().toLower()) && QDesktopServices::openUrl(url);
}

bool OpenDocument(const std::string& file_name) {
  if (!FileExists(file_name)) return false;
  const std::string path = NameToSystem(ExpandFileName(file_name));
  return QDesktopServices::openUrl(QUrl::fromLocalFile(QString::fromUtf8(path.c_str())));
}

}  // namespace quillbox
