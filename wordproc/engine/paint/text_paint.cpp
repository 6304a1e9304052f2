#include "wordproc/engine/paint/text_paint.h"

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/metafile/metafile.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/formats/rtf/picture_data.h"

namespace quillbox::wp {
namespace {

constexpr int kLargestRendering = 4096;  // pixels
constexpr int kLetterWidth = 9026;       // twips: of a line on A4 with an inch on each side

EditorLink& NoEditor() {
  static EditorLink link;
  return link;
}

TBitmap Rendered(TWPRTFTextPaint& engine, TWPObject& object) {
  const auto pixels = [](int twips) {
    return std::clamp(MulDiv(twips, kScreenPixelsPerInch, kTwipsPerInch), 1, kLargestRendering);
  };
  TBitmap bitmap(pixels(object.GetWidthTW()), pixels(object.GetHeightTW()));
  ObjectSurface surface(engine, bitmap.Canvas(), kScreenPixelsPerInch);
  surface.SelectFont(object);
  object.PaintTo(surface, {0, 0, bitmap.GetWidth(), bitmap.GetHeight()});
  return bitmap;
}

std::string RtfOf(const Picture& picture, TSize twips) {
  const rtf::RtfPicture drawing = rtf::RtfOfPicture(picture, twips);
  std::string text = "{\\rtf1{\\pict" + drawing.words + "\r\n";
  for (const unsigned char byte : drawing.data) TWPCustomTextWriter::PutHexByte(text, byte);
  return text + "}}";
}

}  // namespace

TWPRTFTextPaint::TWPRTFTextPaint(TWPMemoryFormat format) : Text(format), link_(&NoEditor()) {
  Text.SetHost(this);
  Layout.OnDamage = [this](const Damage& damage) {
    objects_moved_ |= damage.bottom == INT32_MAX;
    View.InvalidateBand(damage.top, damage.bottom);
  };
}

TWPRTFTextPaint::~TWPRTFTextPaint() { Text.SetHost(nullptr); }

void TWPRTFTextPaint::SetEditorLink(EditorLink* link) { link_ = link ? link : &NoEditor(); }

// ---- Formatting ----

bool TWPRTFTextPaint::FormattingIsOff() const {
  return Text.LayoutIsOff() || View.Has(PaintMode::NoCanvas) || Layout.IsUpdating();
}

LayoutChange TWPRTFTextPaint::Show() {
  if (FormattingIsOff()) return LayoutChange::None;
  const LayoutChange change = Layout.Update();
  Box.UpdateEditBox();
  if (!View.IsLive()) return change;
  Selection.InvalidateChanges();
  if (std::exchange(objects_moved_, false)) Painter.PositionEmbeddedControls();
  View.UpdateScrollBars();
  link_->UpdateCaret();
  View.RequestRepaint(kAttributeUpdates);
  return change;
}

void TWPRTFTextPaint::FormatAndShow(bool measure) { Show(); }

LayoutChange TWPRTFTextPaint::FormatParagraph(TWPParRecord& par) {
  par.MarkChanged();
  return Show();
}

void TWPRTFTextPaint::RefreshLayout() {
  Layout.Invalidate();
  Show();
}

void TWPRTFTextPaint::ReformatAll() {
  RefreshLayout();
  View.KeepCursorVisible();
}

void TWPRTFTextPaint::ReformatFromTop() {
  View.ScrollTo(0, 0);
  RefreshLayout();
}

void TWPRTFTextPaint::RecalcPageLayout() {
  Layout.InvalidatePages();
  View.UpdateTextArea();
}

// ---- The cursor ----

bool TWPRTFTextPaint::MoveCursorToPoint(TPoint pixel, bool scroll, bool hide_selection) {
  if (hide_selection && (Text.SelStart || Text.CellSelCount > 0)) {
    Text.ClearSelection();
    Selection.SelectionChanged();
  }
  if (View.Has(PaintMode::Printing)) return false;
  if (View.Has(PaintMode::CursorFrozen)) return true;
  const bool was_in_window = View.CaretIsInWindow();
  Text.Cursor = Positions.PosAtPoint(View.FromWindow(pixel));
  const int below = View.ToWindow(TPoint{0, Positions.CursorLine()->Bottom()}).y - View.WindowSize().cy;
  if (scroll && was_in_window && below > 0) View.ScrollDown(below);
  return true;
}

void TWPRTFTextPaint::SkipHiddenAtCursor() {
  while (!KeepHiddenPositions && Positions.IsInvisible(Text.Cursor)) ++Text.Cursor.offset;
}

void TWPRTFTextPaint::RecheckCursorWord(bool mark) {
  WordCheck& words = Layout.Words;
  if (mark && Layout.Events.OnSpellCheckWord) words.UncheckAtCursor();
  if (!words.PendingPar || FormattingIsOff()) return;
  Layout.Update();
  words.SkipCursorWord = false;
  TWPParRecord& par = *std::exchange(words.PendingPar, nullptr);
  if (words.CheckParagraphWords(par, true)) View.InvalidatePar(par);
}

// ---- Texts of a paragraph ----

std::string TWPRTFTextPaint::GetParText(const TWPParRecord& par) const {
  std::u16string chars = GetParTextW(par);
  std::erase_if(chars, [](char16_t c) { return c < u' '; });
  return Utf16ToAnsi(chars);
}

std::u16string TWPRTFTextPaint::GetParTextW(const TWPParRecord& par) const {
  return par.Empty() ? std::u16string() : GetNumberingText(Text, par).text.append(par.Text());
}

std::string TWPRTFTextPaint::GetMarginText(const TWPParRecord& par) const { return IntToStr(par.Index()); }

// ---- As the document's host ----

std::optional<std::string> TWPRTFTextPaint::AskText(const std::string& caption, const std::string& prompt,
                                                    const std::string& text) {
  return link_->AskText(caption, prompt, text);
}

void TWPRTFTextPaint::UpdateTextArea(int code) { View.UpdateTextArea(); }
void TWPRTFTextPaint::ResetWidthCache() { Layout.Invalidate(); }
void TWPRTFTextPaint::ParagraphLeaving(TWPParRecord& par) { Layout.ParagraphLeaving(par); }

void TWPRTFTextPaint::ChainClearing(ParChain& chain) {
  if (TWPParRecord*& pending = Layout.Words.PendingPar; pending && &pending->Chain() == &chain) pending = nullptr;
}

void TWPRTFTextPaint::Cleared() {
  Background.RemovePageBuffer(-1);
  Painter.Pictures.Clear();
  Painter.SetDropMark({});
  View.ScrollTo(0, 0);
}

void TWPRTFTextPaint::TextRead() { Box.TextArrived(); }

void TWPRTFTextPaint::Assigned() {
  View.ScrollTo(0, 0);
  View.UpdateTextArea();
}

void TWPRTFTextPaint::EditedTextChanged() {
  View.ScrollTo(0, 0);
  Repaint();
  Show();
  View.KeepCursorVisible();
  link_->EditedTextChanged();
}

std::vector<LineSpan> TWPRTFTextPaint::LinesOf(const TWPParRecord& par) {
  if (!Text.Switches.Loading) Layout.Update();
  if (!par.Layout || par.Changed()) return DocumentHost::LinesOf(par);
  const ParLayout& layout = LayoutOf(par);
  std::vector<LineSpan> spans;
  for (const TWPLineRecord& line : layout.lines)
    spans.push_back(
        {line.start, line.end, line.Height(), Layout.ToTwips(line.Height()), line.flags.Has(LineFlag::StartsPage)});
  if (layout.boxes.size() == 1) spans.back().height += layout.Bottom() - layout.Top() - layout.FullHeight();
  return spans;
}

int TWPRTFTextPaint::PageOf(TextPos place) {
  if (!Text.Switches.Loading) Layout.Update();
  if (!place.par->Layout) return DocumentHost::PageOf(place);
  const ParLayout& layout = LayoutOf(*place.par);
  return layout.lines[layout.LineIndexAt(place.offset)].page;
}

int TWPRTFTextPaint::CountPages(const ParChain& body) {
  if (!Text.Switches.Loading) Layout.Update();
  return Layout.KnownPageCount();
}

TPoint TWPRTFTextPaint::CaretPoint() { return Positions.CaretRect(Text.Cursor).TopLeft(); }
void TWPRTFTextPaint::SetScrollY(int y) { View.ScrollTo(View.ScrollX(), y); }

WrtStyle TWPRTFTextPaint::AdjustHiddenStyles(WrtStyle hidden) {
  if (HideInsertpoints) hidden.Add(afsIsInsertpoint);
  if (HideAutomaticText) hidden.Add(afsAutomatic);
  if (View.Has(PaintMode::ShowHiddenText)) hidden.Remove(afsHidden);
  return hidden;
}

bool TWPRTFTextPaint::PlaceObject(TWPObjectBase& object) {
  if (!object.Reference || View.Has(PaintMode::NoCanvas)) return false;
  Layout.Update();
  object.ScreenRect = View.ToWindow(object.Reference->Rect);
  return object.Reference->Placed &&
         !object.ScreenRect.Intersected({0, 0, View.WindowSize().cx, View.WindowSize().cy}).Empty();
}

bool TWPRTFTextPaint::UpdateObjectRect(TWPObjectBase& object) {
  if (!object.Reference) return false;
  const TPoint corner = View.FromWindow({});
  object.LayoutRect = object.Reference->Rect.Offset(-corner.x, -corner.y);
  return true;
}

void TWPRTFTextPaint::RepaintObject(TWPObjectBase& object) {
  if (Layout.IsUpdating()) return;
  for (const TTextObj& entry : Text.References) {
    if (entry.Object.get() != &object) continue;
    if (entry.Type == RefType::PageRelative) Background.RemovePageBuffer(-1);
    entry.Placed ? View.InvalidateRect(entry.Rect) : View.InvalidateAll();
  }
}

Picture TWPRTFTextPaint::RenderObject(TWPObject& object) {
  TMemoryStream stream;
  Rendered(*this, object).SaveAs(stream, "PNG");
  stream.SetPosition(0);
  return Picture::FromBytes(stream.ReadToEnd());
}

void TWPRTFTextPaint::CopyObjectToClipboard(TWPObject& object) {
  TMemoryStream stream;
  object.WriteObjectStream(stream);
  stream.SetPosition(0);
  TClipboard::Content content{.text = {}, .formats = {{kObjectClipboardFormat, stream.ReadToEnd()}}};
  const auto* image = dynamic_cast<const TWPOImageObject*>(&object);
  const Picture picture = image && image->Crop() == TRect{} ? object.GetClipboardData() : Picture();
  const TGraphic* own = picture.Empty() ? nullptr : Painter.Pictures.Decoded(picture);
  content.metafile = dynamic_cast<const TMetafile*>(own);
  content.bitmap = dynamic_cast<const TBitmap*>(own);
  TBitmap shown;  // other programs get an object as it looks on the page
  if (!content.bitmap) content.bitmap = &(shown = Rendered(*this, object));
  TSize size{object.GetWidthTW(), object.GetHeightTW()};
  content.resolution = {MulDiv(content.bitmap->GetWidth(), CmToTwips(100), size.cx),
                        MulDiv(content.bitmap->GetHeight(), CmToTwips(100), size.cy)};
  // A word processor would take these pixels before a drawing, but formatted text before them.
  if (size.cx > kLetterWidth) size = {kLetterWidth, MulDiv(size.cy, kLetterWidth, size.cx)};
  if (content.metafile) content.formats["Rich Text Format"] = RtfOf(picture, size);
  Clipboard().Set(content);
}

}  // namespace quillbox::wp
