// Numbers with arrows, dragging, cursors, and what else a control can do with its window.
#include "gallery/pages.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/metafile/metafile.h"
#include "platform/ui/printers.h"

namespace quillbox {
namespace {

TPanel* AddPlate(TWinControl* row, const std::string& caption) {
  auto* plate = Make<TPanel>(row, caption);
  plate->BevelOuter = esLowered;
  plate->SetColor(clWindow);
  plate->SetMinSize(150, 40);
  return plate;
}

void AddNumbers(TWinControl* row) {
  Make<TLabel>(row, "Wrapping:");
  auto* angle = Make<TSpinEdit>(row, 0, 360, 355);
  angle->Wrap = true;
  angle->Increment = 5;
}

void AddDragging(TWinControl* row) {
  TPanel* source = AddPlate(row, "Drag me");
  source->DragMode = dmAutomatic;
  source->DragCursor = crDragCopy;
  TPanel* target = AddPlate(row, "Drop it, or files, here");
  target->OnDragOver = [](TObject*, TObject*, int, int, bool& accept) { accept = true; };
  target->OnDragDrop = [target](TObject*, TObject*, int, int) { target->SetCaption("Dropped"); };
  target->SetAcceptFiles(true);
  target->OnDropFiles = [target](TObject*, const std::vector<std::string>& names, TPoint) {
    target->SetCaption(ExtractFileName(names.front()));
  };
  TPanel* handle = AddPlate(row, "Move the window");
  handle->OnMouseDown = [handle](TObject*, TMouseButton, TShiftState, int, int) {
    handle->ParentForm()->BeginMove();
  };
}

void AddCursors(TWinControl* row) {
  auto* names = Make<TComboBox>(row);
  for (const std::string& name : CursorNames()) names->Items().Add(name);
  names->SetItemIndex(0);
  TPanel* plate = AddPlate(row, "Point here");
  names->OnChange = [names, plate](TObject*) { plate->SetCursor(StringToCursor(names->GetText())); };
  TPanel* shaped = AddPlate(row, "A region");
  shaped->SetColor(clSkyBlue);
  shaped->SetRegion({{0, 10, 150, 30}, {30, 0, 120, 40}});
  auto* seen = Make<TLabel>(row, "A hook follows the pointer");
  plate->AddHook(seen, [seen](TControlEvent& event) {
    if (event.mouse) seen->SetCaption(IntToStr(event.mouse->x) + ", " + IntToStr(event.mouse->y));
  });
}

void AddPictures(TWinControl* row) {
  for (const int size : {16, 32, 64}) Make<TImage>(row)->Picture().Assign(ProgramIcon(size));
  auto* pad = Make<TImage>(row);
  TBitmap& bitmap = pad->Picture().Bitmap();
  bitmap.Canvas().Pen().SetColor(clNavy);
  bitmap.SetSize(200, 64);
  bitmap.Canvas().TextOut(6, 4, "Draw on this bitmap");
  pad->OnMouseMove = [pad](TObject*, TShiftState shift, int x, int y) {
    TCanvas& canvas = pad->Picture().Bitmap().Canvas();
    shift.left ? canvas.LineTo(x, y) : canvas.MoveTo(x, y);
  };
  Make<TButton>(row, "Copy it as a metafile")->OnClick = [pad](TObject*) {
    Clipboard().SetGraphic(
        TMetafile::Record(200, 64, [pad](TCanvas& c) { c.Draw(0, 0, pad->Picture().Bitmap()); }));
  };
  Make<TButton>(row, "Print setup...")->OnClick = [](TObject*) { SetUpPrinter(); };
}

void AddEmbeddedForm(TWinControl* section) {
  auto* pages = Make<TPageControl>(section);
  auto* form = Make<TForm>(pages->AddPage("A form inside"));
  auto* told = Make<TLabel>(Make<TColumn>(form), "");
  form->OnShow = [told](TObject*) { told->SetCaption("Its OnShow ran when this page was first seen."); };
  form->SetAlign(alClient);
  form->Show();
  Make<TLabel>(Make<TColumn>(pages->InsertPage(0, "Inserted first")), "Ctrl+Tab turns the pages.");
}

}  // namespace

void AddHandlingPage(Gallery& gallery) {
  TColumn* page = gallery.AddPage("Handling");
  AddNumbers(Make<TRow>(AddSection(page, "Numbers")));
  AddDragging(Make<TRow>(AddSection(page, "Dragging")));
  AddCursors(Make<TRow>(AddSection(page, "Cursors, regions, hooks")));
  AddPictures(Make<TRow>(AddSection(page, "The program's icon, a bitmap's canvas, paper")));
  AddEmbeddedForm(AddSection(page, "Pages"));
}

}  // namespace quillbox
