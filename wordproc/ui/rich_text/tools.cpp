// The half of EditorTools that attaches tools, and serves rulers and scroll bars.
#include "wordproc/ui/rich_text/tools.h"

#include "platform/base/numbers.h"
#include "platform/ui/find_dialogs.h"
#include "wordproc/ui/base/context.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

template <class T>
T* Alive(const TRef<T>& tool) {
  return tool && !tool->BeingDestroyed() ? tool.Get() : nullptr;
}

bool ShowsPages(const TextView& view) {
  return view.GetLayoutMode() == wplayLayout || view.GetLayoutMode() == wplayFullLayout;
}

}  // namespace

// ---- Attaching ----

TWPCustomToolCtrl* EditorTools::OwnToolBar() const {
  return Alive(tool_bar_) && tool_bar_->GetRtfEdit() == &editor_ ? tool_bar_.Get() : nullptr;
}

TWPBasicRulerType* EditorTools::Own(const TRef<TWPBasicRulerType>& ruler) const {
  return Alive(ruler) && ruler->Editor == &editor_ ? ruler.Get() : nullptr;
}

void EditorTools::ReleaseToolBar() {
  TWPCustomToolCtrl* tool_bar = OwnToolBar();
  if (!tool_bar) return;
  tool_bar->SetColorTable(nullptr);
  tool_bar->DoRTFEditChanged(nullptr);
}

void EditorTools::TakeToolBar() {
  if (!Alive(tool_bar_)) return;
  tool_bar_->DoRTFEditChanged(&editor_);
  tool_bar_->SetColorTable(&text_.Header.Colors);
}

void EditorTools::SetWPToolBar(TWPCustomToolCtrl* tool_bar) {
  if (tool_bar_ == tool_bar) return;
  if (tool_bar_) --tool_bar_->AttachedEditors;
  ReleaseToolBar();
  tool_bar_ = tool_bar;
  if (!tool_bar) return;
  ++tool_bar->AttachedEditors;
  TakeToolBar();
  ShowEverything();
}

void EditorTools::LinkRuler(TRef<TWPBasicRulerType>& link, TWPBasicRulerType* ruler) {
  if (TWPBasicRulerType* old = Own(link)) old->SetEditor(nullptr);
  link = ruler;
  if (ruler) ruler->SetEditor(&editor_);
  UpdateRuler();
}

void EditorTools::SetWPRuler(TWPBasicRulerType* ruler) { LinkRuler(ruler_, ruler); }
void EditorTools::SetWPVertRuler(TWPBasicRulerType* ruler) { LinkRuler(vert_ruler_, ruler); }

void EditorTools::SetWPGutter(TWPCustomGutter* gutter) {
  if (gutter_ && gutter_->Editor == &editor_) gutter_->Editor = nullptr;
  gutter_ = gutter;
  if (!gutter) return;
  gutter->Editor = &editor_;
  gutter->Invalidate();
}

void EditorTools::ConnectTools() {
  if (editor_.BeingDestroyed()) return;
  WPContext().ActiveEditor = &editor_;
  SetWPGutter(Alive(gutter_));
  for (TWPBasicRulerType* ruler : {Alive(ruler_), Alive(vert_ruler_)})
    if (ruler && ruler->Editor != &editor_) ruler->SetEditor(&editor_);
  TakeToolBar();
  ShowEverything();
}

void EditorTools::Reconnect() {
  if (editor_.Focused()) return ConnectTools();
  if (!WPContext().ActiveEditor && editor_.GetVisible() && editor_.GetParent()) WPContext().ActiveEditor = &editor_;
  if (OwnToolBar()) TakeToolBar();
  ShowEverything();
}

void EditorTools::DisconnectTools() {
  if (WordProcContext& shared = WPContext(); shared.ActiveEditor == &editor_) {
    shared.ActiveEditor = nullptr;
    if (shared.FindDialog) shared.FindDialog->CloseDialog();
    if (shared.ReplaceDialog) shared.ReplaceDialog->CloseDialog();
  }
  if (gutter_ && gutter_->Editor == &editor_) gutter_->Editor = nullptr;
  for (TWPBasicRulerType* ruler : {Own(ruler_), Own(vert_ruler_)})
    if (ruler) ruler->SetEditor(nullptr);
  ReleaseToolBar();
}

// ---- Rulers ----

void EditorTools::UpdateRuler() {
  const TextView& view = engine_.View;
  if (!editor_.HandleAllocated() || editor_.InBulkUpdate()) return;
  const PageBlock& page = text_.Header.Page;
  const int resolution = MulDiv(kScreenPixelsPerInch, view.GetZooming(), 100);
  UpdateRulerPositions();
  for (TWPBasicRulerType* ruler : {Own(ruler_), Own(vert_ruler_)}) {
    if (!ruler) continue;
    const TWPParRecord& par = *text_.Cursor.par;
    const Edges area = view.GetColumnExtent(nullptr);
    const Edges column = view.GetColumnExtent(&par);
    ruler->Tabs = par.Tabs;
    ruler->PageLeft = area.left;
    ruler->PagePixelWidth = area.right - area.left;
    ruler->TextLeft = column.left;
    ruler->TextPixelWidth = column.right - column.left;
    ruler->SetResolution(resolution);
    ruler->SetIndents(par.IndentFirst, par.IndentLeft, par.IndentRight,
                      par.IsCell() && par.Cell() ? par.Cell()->TableNo : 0);
    ruler->SetPageMargins(page.LeftMargin, page.RightMargin, page.TopMargin, page.BottomMargin);
    ruler->UpdateMarkers();
    ruler->Invalidate();
  }
}

void EditorTools::UpdateRulerPositions() {
  const TextView& view = engine_.View;
  if (!editor_.HandleAllocated() || editor_.BeingDestroyed()) return;
  if (TWPBasicRulerType* ruler = Own(ruler_)) {
    const int start = editor_.ClientOrigin().x - ruler->ClientOrigin().x - view.DocToScreen(view.ScrollX());
    const int margin = ShowsPages(view) ? view.LeftOffset() - view.GetXOffset() : 0;
    ruler->SetNoPageMode(!ShowsPages(view));
    ruler->SetOffset(start + view.LeftOffset() - margin, margin);
  }
  if (TWPBasicRulerType* ruler = Own(vert_ruler_)) {
    const int margin =
        MulDiv(text_.Header.Page.TopMargin, view.GetZooming() * kScreenPixelsPerInch, 100 * kTwipsPerInch);
    ruler->SetNoPageMode(!ShowsPages(view));
    ruler->SetOffset(editor_.ClientOrigin().y - ruler->ClientOrigin().y, margin);
  }
}

void EditorTools::UpdateVertRuler() {
  if (!engine_.View.IsLive()) return;
  const EditorDisplay::TopFirst top_first(editor_.Display);
  if (TWPBasicRulerType* ruler = Own(vert_ruler_)) {
    if (ShowsPages(engine_.View))
      ruler->SetPageExtent(engine_.View.DocToScreen(editor_.GetPageGapInfo(false).top),
                           MulDiv(text_.Header.Page.TextHeight(), kScreenPixelsPerInch, kTwipsPerInch));
    else
      ruler->SetPageExtent(0, 0);
  }
  if (Alive(gutter_) && gutter_->Editor == &editor_) gutter_->UpdateGutter();
}

// ---- Scroll bars outside the control ----

void EditorTools::BindScrollBar(TRef<TScrollBar>& link, TScrollBar* bar, bool vertical) {
  if (link) link->OnChange = nullptr;
  link = bar;
  if (!bar) return;
  bar->OnChange = [this, bar, vertical](TObject*) {
    if (!setting_scroll_bar_) editor_.Display.Scroll(vertical, TScrollCode::ThumbPosition, bar->GetPosition());
  };
  UpdateExternScrollBar(vertical);
}

void EditorTools::UpdateExternScrollBar(bool vertical) {
  TScrollBar* bar = Alive(vertical ? vert_bar_ : horz_bar_);
  if (!bar || !engine_.View.IsLive()) return;
  const ScopedValue setting(setting_scroll_bar_, true);
  const TCustomControl::ScrollInfo info =
      vertical ? editor_.Display.VertScrollInfo() : editor_.Display.HorzScrollInfo();
  bar->LineSize = info.line;
  bar->SetParams(info.position, info.min, info.max, info.page);
  bar->SetVisible(info.max > info.page);
}

}  // namespace quillbox::wp
