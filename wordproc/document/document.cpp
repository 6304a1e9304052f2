#include "wordproc/document/document.h"

#include "platform/base/dates.h"
#include "platform/base/filer.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "wordproc/document/io/copying.h"

namespace quillbox::wp {
namespace {

DocumentHost& NoHost() {
  static DocumentHost host;
  return host;
}

constexpr TWPCharAttrRecord kStandardAttr{.Style = {}, .Size = WPDefaultFontSize};

std::string StatusText(TWPRTFText& text, StatusKind kind) {
  switch (kind) {
    case StatusKind::Progress: return text.Progress.IsOpen() ? IntToStr(text.Progress.PercentPerStep()) + "%" : "";
    case StatusKind::InsertMode: return text.Inserting ? "INS" : "";
    case StatusKind::CaretX: return IntToStr(text.Measures.DocToScreen(text.Host().CaretPoint().x));
    case StatusKind::CaretY: return IntToStr(text.Measures.DocToScreen(text.Host().CaretPoint().y));
    case StatusKind::Date: return DateToStr(Date());
    case StatusKind::Time: return TimeToStr(Time());
    case StatusKind::Page: return IntToStr(text.Host().PageOf(text.Cursor) + 1);
    case StatusKind::Paragraph: return IntToStr(text.Cursor.par->Index() + 1);
    case StatusKind::FontName: return text.Header.Fonts[text.CurrentAttr.Font].Name;
    case StatusKind::FileName: return text.Io.LastFileName;
    case StatusKind::Folder: return ExtractFilePath(text.Io.LastFileName);
  }
  return {};
}

}  // namespace

TWPRTFText::TWPRTFText(TWPMemoryFormat format)
    : CurrentAttr(kStandardAttr), host_(&NoHost()), memory_format_(format) {
  Cursor = {body_.First(), 0};
  body_.SetWatcher(this);
  Header.KeepAttributes = format != fmPlainText;
  Header.OnChange = [this](int code) { host_->UpdateTextArea(code); };
  Header.OnTabTableFull = [this] { PurgeUnusedTabs(); };
}

TWPRTFText::~TWPRTFText() {
  SetHost(nullptr);
  Events = {};
  History.SetWPUndoStack(nullptr);
  History.ClearUndo();
  References.OwnerFilter = 0;
  References.ClearItems();
}

void TWPRTFText::SetHost(DocumentHost* host) { host_ = host ? host : &NoHost(); }

void TWPRTFText::Clear() {
  if (Switches.Busy) return;
  host_->Clearing();
  Edit(nullptr);
  if (!Switches.ClearKeepsSettings) History.ClearUndo();
  body_.Clear();
  if (!Switches.ClearKeepsHeaderFooter) {
    HeaderFooters.ClearHeaderFooters();
    Header.ClearFonts();
    Styles.Clear();
  }
  Tables.ClearItems();
  Footnotes.ClearItems();
  Insertpoints.ClearItems();
  References.ClearItems();
  NumberStyles.ResetDefaults(true);
  RTFVariables.ClearWithDocument();
  CurrentAttr = kStandardAttr;
  UseStoredLineHeights = false;
  last_page_index_ = 0;

  const PageBlock page = Header.Page;
  if (!Switches.ClearKeepsSettings) Header.Reset();
  Header.ClearTabs();
  if (!Switches.KeepWidthCache) host_->ResetWidthCache();
  if (Header.Page != page) Header.SignalChange();
  host_->Cleared();
  host_->FormatAndShow(true);
}

void TWPRTFText::Assign(const TPersistent& source) {
  if (&source == this) return;
  if (const auto* document = dynamic_cast<const TWPRTFText*>(&source)) {
    CopyDocument(*document, *this);
  } else if (const auto* contents = dynamic_cast<const TWPSpecialTextPropertyContents*>(&source)) {
    CopyHeaderFooterTo(contents->Item(), *this);
  } else {
    TPersistent::Assign(source);
  }
}

void TWPRTFText::DefineProperties(TFiler& filer) {
  filer.DefineBinaryProperty(
      "Data", [this](TStream& stream) { Io.ReadData(stream); }, [this](TStream& stream) { Io.WriteData(stream); },
      !body_.IsEmpty());
}

void TWPRTFText::EndUpdate() {
  if (update_count_ == 0 || --update_count_ > 0) return;
  host_->RefreshLayout();
  host_->Repaint();
}

UpdateScope::~UpdateScope() noexcept(false) {
  if (std::uncaught_exceptions() > 0)
    IgnoringErrors([this] { text_.EndUpdate(); });
  else
    text_.EndUpdate();
}

int TWPRTFText::CountPages() {
  const int pages = body_.IsEmpty() ? 0 : host_->CountPages(body_);
  last_page_index_ = std::max(pages - 1, 0);
  return pages;
}

// ---- Body, header or footer ----

TextLayer TWPRTFText::EditLayer() const {
  if (!edited_item_) return TextLayer::Body;
  return edited_item_->Kind == wpIsHeader ? TextLayer::Header : TextLayer::Footer;
}

void TWPRTFText::SelectHeaderFooterText(TextLayer layer, TWPPagePropertyRange range) {
  if (Switches.LayerSwitchDisabled) return;
  const TWPPagePropertyKind kind = layer == TextLayer::Header ? wpIsHeader : wpIsFooter;
  Edit(layer == TextLayer::Body ? nullptr : &HeaderFooters.GetHeaderFooter(range, kind));
}

bool TWPRTFText::SelectHeaderFooterById(int id) {
  if (!Switches.LayerSwitchDisabled) Edit(HeaderFooters.FindById(id));
  return EditedId() == id;
}

void TWPRTFText::Edit(TWPSpecialTextProperty* item) {
  if (item == edited_item_) return;
  ClearSelection();
  for (TTextObj& entry : References) entry.LayerFlag = false;
  if (edited_item_)
    edited_item_->Changed = true;
  else
    body_cursor_ = Cursor;
  edited_item_ = item;
  Cursor = item ? TextPos{item->Chain().First(), 0} : std::exchange(body_cursor_, {});
  if (item) {
    item->Chain().MarkAllChanged();
    host_->FormatAndShow(true);
  }
  host_->EditedTextChanged();
  CheckSelectionChanged();
}

// ---- Characters ----

void TWPRTFText::SetMemoryFormat(TWPMemoryFormat format) {
  if (Switches.Busy) return;
  const bool changes_kind = (format == fmPlainText) != (memory_format_ == fmPlainText);
  memory_format_ = format;
  Header.KeepAttributes = format != fmPlainText;
  if (!changes_kind) return;
  if (CurrentAttr.Size == 0) CurrentAttr.Size = WPDefaultFontSize;
  MakeUniform(Edited());
  host_->FormatAndShow(true);
}

void TWPRTFText::MakeUniform(ParChain& chain) const {
  const TWPCharAttrRecord uniform = WithoutReference(CurrentAttr);
  for (TWPParRecord& par : chain) {
    StyledText plain;
    par.Content().ForEachRun(0, par.Length(), [&](int start, int end, const TWPCharAttrRecord& attr) {
      if (!attr.Style.Has(afsIsObject)) plain.Append(par.Text().substr(start, end - start), uniform);
    });
    par.SetContent(plain);
    par.Attr = uniform;
  }
}

char16_t TWPRTFText::CharToUnicode(const TWPCharAttrRecord* attr, unsigned char byte) const {
  const int charset = attr ? Header.Fonts[attr->Font].Charset : 0;
  return charset == kSymbolCharset ? byte : ByteToUnicode(byte, CharsetToCodePage(charset));
}

WrtStyle TWPRTFText::HiddenStyles() const {
  if (ViewOptions.Has(wpShowInvisibleText)) return {afsDelete};
  return host_->AdjustHiddenStyles(Highlights.HiddenStyles()) | WrtStyle{afsDelete};
}

// ---- Services ----

void TWPRTFText::DoSetStatusString(StatusKind kind) {
  if (Events.OnSetStatusString) Events.OnSetStatusString(Sender(), kind, StatusText(*this, kind), {});
}

void TWPRTFText::PurgeUnusedTabs() {
  TabSet used = Header.WorkTabSet;  // those of a paragraph that is still being put together
  for (const TWPParRecord& par : body_) used |= par.Tabs;
  for (const auto& item : HeaderFooters)
    for (const TWPParRecord& par : item->Chain()) used |= par.Tabs;
  bool freed = false;
  for (int slot = 0; slot < kTabSlots; ++slot) {
    if (used[slot] || Header.TabStops[slot].Pos == 0) continue;
    Header.TabStops[slot] = {};
    freed = true;
  }
  if (freed)
    Header.SortTabs();
  else if (Events.OnTabTableFull)
    Events.OnTabTableFull(Sender());
}

}  // namespace quillbox::wp
