// A visitor turns to every page and presses every button, in every window that opens on her way.
// With QUILLBOX_SCREENSHOTS=FOLDER she leaves a picture of each page there, to be looked at.
#include <cstdlib>
#include <set>

#include "app/tests/main_window_fixture.h"
#include "app/tests/window_faults.h"
#include "platform/base/numbers.h"
#include "platform/ui/testing_toolkit.h"

namespace quillbox {
namespace {

using ::testing::IsEmpty;
using ::testing::IsSupersetOf;

bool Closes(const TControl& control) {
  const auto* button = dynamic_cast<const TButton*>(&control);
  const std::string name = Called(control);
  return (button && (button->ModalResult != mrNone || button->Cancel)) || name.starts_with("Close") ||
         name == "OK" || name == "&Close";
}

// Nothing may be mailed, or come out of a printer.
bool LeavesTheProgram(const TControl& button) {
  const std::string name = Called(button);
  return name.find("end...") != name.npos || (name.find("Print") != name.npos && !name.ends_with("Preview..."));
}

// These captions of the chart editors are fixed, with their letters. Tab reaches them all.
constexpr const char* kSharedLetters[] = {"P&attern...", "&Mouse Button:", "Label On A&xis",
                                          "L&og Base:",  "\"&Colors:",     "&Monochrome"};

bool IsAccepted(const std::string& fault) {
  const auto says = [&fault](const char* text) { return fault.find(text) != fault.npos; };
  if (says("share a letter")) return std::any_of(std::begin(kSharedLetters), std::end(kSharedLetters), says);
  if (says("Choose or type a value first.")) return true;  // a refusal, in words for the user
  if (says("Tab does") && says("ChartGrid")) return true;  // it goes from cell to cell
  // The report is a document, which keeps Tab and Escape.
  if (says("Keyword out of context") && (says("Escape") || says("Tab does"))) return true;
  // The tool bars of formatted texts leave the focus in the text; a new table is chosen with the arrows and Enter.
  return says("the keyboard") && (says("Keyword out of context") || says("Text of case") || says("New table"));
}

std::string LookOf(TWinControl& control) {
  TMemoryStream bytes;
  testing::GrabImage(control).SaveToStream(bytes);
  return {bytes.Memory(), static_cast<size_t>(bytes.GetSize())};
}

class EveryWindow : public MainWindowTest {
 protected:
  EveryWindow() {
    answer = mrNo;
    TFileDialog::Answer = [](TFileDialog&) { return std::string(); };
    Application().OnException = [this](TObject*, const std::exception& error) { faults.insert(error.what()); };
  }

  void Visit(TForm& window) {
    open_.push_back(&window);
    try {
      if (visited.insert(window.GetCaption()).second) VisitPart(window, window, window.GetCaption());
    } catch (const std::exception& error) {  // the window must still be left
      faults.insert(window.GetCaption() + ": " + error.what());
    }
    if (&window != form.get()) Leave(window);
    open_.pop_back();
  }

  void ExpectNoFaults() {
    std::erase_if(faults, IsAccepted);
    EXPECT_THAT(faults, IsEmpty());
  }

  void Leave(TForm& window) {
    const TRef<TForm> alive(&window);
    const auto left = [&] { return !alive || !window.GetVisible() || window.GetModalResult() != mrNone; };
    if (left()) return;
    TWinControl* focus = window.GetActiveControl();
    if (!focus) faults.insert(window.GetCaption() + ": nothing has the focus");
    testing::PressKey(focus ? *focus : window, vkEscape);
    if (left()) return;
    if (window.IsModal()) faults.insert(window.GetCaption() + ": Escape does not close it");
    window.Close();
  }

  // `part` is a window or one of its pages.
  void VisitPart(TForm& window, TWinControl& part, const std::string& path) {
    testing::ProcessEvents();
    for (const std::string& fault : WindowFaults(window)) faults.insert(window.GetCaption() + ": " + fault);
    if (const char* folder = std::getenv("QUILLBOX_SCREENSHOTS"))
      testing::SaveScreenshot(window, JoinPath(folder, Format("%.3d %s.png", {++pictures_, FileNameFor(path)})));
    VisitControls(window, part, path);
  }

  void VisitControls(TForm& window, TWinControl& parent, const std::string& path) {
    const TRef<TWinControl> alive(&parent);
    for (int i = 0; alive && i < parent.ControlCount(); ++i) {
      TControl& control = *parent.Controls(i);
      if (!control.Showing() || !control.GetEnabled()) continue;
      TryTheKeyboard(window, control);
      if (auto* notebook = dynamic_cast<TOvcNotebook*>(&control))
        VisitPages(window, *notebook, path);
      else if (auto* pages = dynamic_cast<TPageControl*>(&control))
        VisitPages(window, *pages, path);
      else if (dynamic_cast<TButton*>(&control) || dynamic_cast<TSpeedButton*>(&control))
        PressAndFollow(control);
      else if (auto* holder = dynamic_cast<TWinControl*>(&control))
        VisitControls(window, *holder, path);
    }
  }

  // Once for each kind of control.
  void TryTheKeyboard(TForm& window, TControl& any) {
    auto* control = dynamic_cast<TWinControl*>(&any);
    const std::string kind = typeid(any).name();
    if (!control || !control->GetTabStop() || !window.IsActive() || !tried_.insert(kind).second) return;
    control->SetFocus();
    const std::string with_focus = LookOf(*control);
    testing::PressKey(*control, vkTab);
    if (control->Focused())
      faults.insert(window.GetCaption() + ": Tab does not leave a " + kind);
    else if (LookOf(*control) == with_focus)
      faults.insert(window.GetCaption() + ": the focus is not seen on a " + kind);
  }

  void VisitPages(TForm& window, TOvcNotebook& notebook, const std::string& path) {
    for (int i = 0; i < notebook.PageCount(); ++i) {
      if (!notebook.IsPageSelectable(i)) continue;
      const TRect& tab = notebook.GetPage(i)->TabBounds;
      testing::Click(notebook, (tab.left + tab.right) / 2, (tab.top + tab.bottom) / 2);
      ExpectNoButtonWaits(window, notebook.GetPage(i)->GetCaption());
      VisitPart(window, *notebook.GetPage(i), path + " - " + notebook.GetPage(i)->GetCaption());
    }
  }

  void VisitPages(TForm& window, TPageControl& pages, const std::string& path) {
    for (int i = 0; i < pages.PageCount(); ++i) {
      if (!pages.Pages(i)->GetTabVisible()) continue;
      const TWinControl* before = window.GetActiveControl();
      pages.SetActivePageIndex(i);
      if (pages.OnChange) pages.OnChange(&pages);
      testing::ProcessEvents();
      if (window.GetActiveControl() != before) ExpectNoButtonWaits(window, pages.Pages(i)->GetCaption());
      VisitPart(window, *pages.Pages(i), path + " - " + pages.Pages(i)->GetCaption());
    }
  }

  void PressAndFollow(TControl& button) {
    if (Closes(button) || LeavesTheProgram(button)) return;
    TTimer visitor(nullptr, 1);
    visitor.OnTimer = [&](TObject*) {
      visitor.SetEnabled(false);
      if (!testing::CancelToolkitWindow() && !RunningPass::Active()) VisitNewWindow();
      visitor.SetEnabled(true);
    };
    visitor.SetEnabled(true);
    const TRef<TForm> window(button.ParentForm());
    const std::string name = Called(button);
    testing::Click(button);
    visitor.SetEnabled(false);
    testing::ProcessEvents();
    if (window && window->GetVisible()) ExpectNoButtonWaits(*window, name);
    VisitNewWindow();  // one that is not modal
  }

  // The next blank would press it.
  void ExpectNoButtonWaits(TForm& window, const std::string& clicked) {
    const TWinControl* now = window.GetActiveControl();
    if (dynamic_cast<const TButton*>(now))
      faults.insert(window.GetCaption() + ": after a click on " + clicked + " the keyboard is on " + Called(*now));
  }

  void VisitNewWindow() {
    for (TForm* window : Screen().Forms())
      if (window != form.get() && window->GetVisible() && !window->GetParent() &&
          window->GetModalResult() == mrNone && std::find(open_.begin(), open_.end(), window) == open_.end())
        return Visit(*window);
  }

  static std::string FileNameFor(std::string path) {
    std::erase_if(path, [](char c) { return c == '&' || c == '/'; });
    return path;
  }

  std::set<std::string> visited, faults;
  const study::SampleFolder sample;

 private:
  std::vector<TForm*> open_;
  std::set<std::string> tried_;
  int pictures_ = 0;
};

TEST_F(EveryWindow, IsWholeAndAnswersTheKeyboard) {
  Open(sample.Line());
  Visit(*form);
  ExpectNoFaults();
  EXPECT_THAT(visited, IsSupersetOf({"Add Words / Categories", "Chart options", "Edit descriptive chart",
                                     "Heatmap Scale Limits", "Correspondence Analysis", "Classification analysis",
                                     "Replace", "Text of case", "Chart Options", "Case Filter", "Export"}));
}

TEST_F(EveryWindow, SoIsThatOfAFormattedText) {
  Open({sample.InFolder("Interviews.DBF"), {"INTERVIEW"}, {"SEX", "AGEGROUP"}});
  study->SetCaseText(study->RecordCount(), 0, R"({\rtf1\ansi Mispelt})");  // she ends there, and opens "Spelling"
  ClickTab(TForm1::kKwic);
  Press(Kwic(), "  Go");
  testing::WhenModal([this](TForm& editor) {
    testing::Find<TCheckBox>(editor, "Edit text").SetChecked(true);
    Visit(editor);
  });
  Press(Kwic(), "EditBtn");
  ExpectNoFaults();
  EXPECT_THAT(visited, IsSupersetOf({"Text of case", "Spelling"}));
}

}  // namespace
}  // namespace quillbox
