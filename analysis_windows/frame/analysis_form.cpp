#include "analysis_windows/frame/analysis_form.h"

#include <algorithm>

#include "controls/entry/controller.h"
#include "platform/base/numbers.h"
#include "platform/ui/printers.h"
#include "workbench/settings.h"
#include "workbench/table_files.h"

namespace quillbox {
namespace {

constexpr int kPadding = 8;

TColumn* FillingColumn(TWinControl* parent) {
  auto* column = Make<TColumn>(parent);
  column->SetAlign(alClient);
  column->Padding = column->Spacing = kPadding;
  return column;
}

TAnalysisForm& FormOf(const TWinControl* control) { return dynamic_cast<TAnalysisForm&>(*control->ParentForm()); }

}  // namespace

TAnalysisForm::TAnalysisForm(workbench::Workbench& workbench, const std::string& caption, TSize size)
    : workbench_(workbench) {
  new TOvcController(this);
  SetCaption(caption);
  SetPosition(poScreenCenter);
  SetClientSize(size.cx, size.cy);

  TColumn* frame = FillingColumn(this);
  frame->Spacing = kPadding / 2;
  content_ = Make<TColumn>(frame);
  content_->SetStretch(1);
  status_line_ = Make<workbench::PassBar>(frame, workbench);
  status_line_->OnRunning = [this](TObject*, bool running) { content_->SetEnabled(!running); };
}

bool TAnalysisForm::RunPass(const std::function<void(TProgress&)>& pass) {
  return workbench_.RunPass(pass, status_line_) == workbench::PassEnd::Finished;
}

bool TAnalysisForm::CMDialogKey(int key, TShiftState shift) {
  if (TForm::CMDialogKey(key, shift)) return true;
  if (key != vkEscape) return false;
  Close();
  return true;
}

bool TAnalysisForm::CloseQuery() {
  if (!workbench_.PassRuns()) return TForm::CloseQuery();
  Beep();
  return false;
}

TOvcNotebook* AddNotebook(TColumn* column) {
  constexpr int kTabHeight = 26;
  auto* notebook = Make<TOvcNotebook>(column);
  notebook->SetStretch(1);
  notebook->SetTabHeight(kTabHeight);
  return notebook;
}

TColumn* AddPage(TOvcNotebook* notebook, const std::string& caption) {
  return FillingColumn(notebook->AddPage(caption));
}

void AddPictureButtons(TWinControl* tool_bar, const std::string& what,
                       const std::function<DrawnPicture()>& picture) {
  const auto on_picture = [&form = FormOf(tool_bar), picture](auto command) {
    return [&form, picture, command] {
      command(form.GetWorkbench(), picture(), form.GetOrigin(), &form.StatusLine());
    };
  };
  workbench::AddButton(tool_bar, "", "save", "Save " + what + " to disk", on_picture(workbench::SavePicture));
  workbench::AddButton(tool_bar, "", "print", "Print " + what, on_picture(workbench::PrintGraphic));
}

void AddTableButtons(TWinControl* tool_bar, const std::function<TitledTable()>& table) {
  const auto on_table = [&form = FormOf(tool_bar), table](auto command) {
    return [&form, table, command] {
      command(form.GetWorkbench(), table().title, form.GetOrigin(), table().grid, &form.StatusLine());
    };
  };
  workbench::AddButton(tool_bar, "", "save", "Save table to disk", on_table(workbench::SaveTableToDisk));
  workbench::AddButton(tool_bar, "", "print", "Print table", on_table(workbench::PrintTheGrid));
}

ToggleButton* AddToggle(TWinControl* tool_bar, const std::string& glyph, const std::string& hint, int group,
                        std::function<void()> on_click) {
  auto* button = Make<ToggleButton>(tool_bar);
  button->SetGlyph(NamedGlyph(glyph));
  button->SetHint(hint);
  button->SetAllowAllUp(true);
  button->SetGroupIndex(group);
  button->OnClick = [call = std::move(on_click)](TObject*) { call(); };
  return button;
}

TButton* AddCloseButton(TWinControl* tool_bar, const std::string& hint) {
  return workbench::AddButton(tool_bar, "", "close", hint, [tool_bar] { tool_bar->ParentForm()->Close(); });
}

TMemo* AddListing(TColumn* column) {
  auto* memo = Make<TMemo>(column);
  memo->SetStretch(1);
  memo->Font().SetName("Courier New");
  memo->Font().SetSize(10);
  memo->SetReadOnly(true);
  memo->SetWordWrap(false);
  return memo;
}

void ShowListing(TMemo& memo, const std::vector<std::string>& lines) {
  std::string text;
  for (const std::string& line : lines) text.append(line).append("\r\n");
  memo.SetText(text);
}

std::vector<std::string> WithOrigin(const study::Origin& origin, const std::vector<std::string>& lines) {
  std::string notes = origin.For(study::Reader::Table);
  constexpr size_t kLineLength = 76;
  constexpr std::string_view kLineEnd = "\r\n";  // before each note
  std::vector<std::string> result;
  while (!notes.empty()) {
    if (notes.starts_with(kLineEnd)) notes.erase(0, kLineEnd.size());
    size_t end = std::min(notes.find(kLineEnd), notes.size());
    if (end > kLineLength) {
      const size_t blank = notes.rfind(' ', kLineLength - 1);
      end = blank == notes.npos ? kLineLength : blank + 1;
    }
    result.push_back(notes.substr(0, end));
    notes.erase(0, end);
  }
  if (!result.empty()) result.emplace_back();
  result.insert(result.end(), lines.begin(), lines.end());
  return result;
}

void FitListing(TCanvas& canvas, const std::vector<std::string>& lines, int width) {
  int widest = 0;
  for (const std::string& line : lines) widest = std::max(widest, canvas.TextWidth(line));
  if (widest > width) canvas.Font().SetHeight(MulDiv(canvas.Font().GetHeight(), width, widest + 1));
}

void PrintListing(TMemo& memo, const std::vector<std::string>& lines) {
  constexpr const char* kIndent = "     ";
  constexpr int kMarginLines = 2;  // above and below
  TPrinter& printer = Printer();
  printer.SetOrientation(poPortrait);
  PrintRange range;
  if (!ChoosePrinter(memo.ParentForm()->GetCaption(), range)) return;

  const WaitCursor cursor;
  PrintJob job(printer, memo.ParentForm()->GetCaption());
  TCanvas& canvas = printer.Canvas();
  canvas.Font().SetName(memo.Font().GetName());
  canvas.Font().SetHeight(MulDiv(memo.Font().GetHeight(), printer.PixelsPerInchY(), TScreen::PixelsPerInch()));
  canvas.Font().SetColor(clBlack);
  FitListing(canvas, lines, printer.PageWidth() - 2 * canvas.TextWidth(kIndent));
  const int height = canvas.TextHeight();
  const int lines_of_page = std::max(1, printer.PageHeight() / height - 2 * kMarginLines);
  const int pages = (static_cast<int>(lines.size()) + lines_of_page - 1) / lines_of_page;
  const int first = range.from, last = range.LastOf(pages);
  for (int page = first; page <= last; ++page) {
    if (page > first) printer.NewPage();
    for (int i = 0, line = (page - 1) * lines_of_page; i < lines_of_page && line < std::ssize(lines); ++i, ++line)
      canvas.TextOut(0, (kMarginLines + i) * height, kIndent + lines[line]);
  }
  job.Finish();
}

}  // namespace quillbox
