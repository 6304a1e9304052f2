#pragma once

#include <string>

#include "platform/base/object.h"
#include "platform/base/scope_guards.h"
#include "wordproc/document/defs/defaults.h"
#include "wordproc/document/defs/errors.h"
#include "wordproc/document/defs/messages.h"
#include "wordproc/document/events.h"
#include "wordproc/document/host.h"
#include "wordproc/document/io/text_io.h"
#include "wordproc/document/lists/item_lists.h"
#include "wordproc/document/lists/references.h"
#include "wordproc/document/styles/numbering.h"
#include "wordproc/document/styles/paragraph_styles.h"
#include "wordproc/document/text/extra_data.h"
#include "wordproc/document/text/header.h"
#include "wordproc/document/text/header_footer.h"
#include "wordproc/document/text/highlight.h"
#include "wordproc/document/text/progress.h"
#include "wordproc/document/undo/history.h"

namespace quillbox::wp {

enum class TextLayer { Body, Header, Footer };

// Modes that last for one operation. Set them with a ScopedValue only.
struct DocumentSwitches {
  bool Busy = false;                    // a walk over the text runs: Clear does nothing
  bool Loading = false;                 // a text is being read or copied in
  bool ClearKeepsHeaderFooter = false;  // and the fonts
  bool ClearKeepsSettings = false;      // page, colours and undo steps
  bool KeepWidthCache = false;
  bool LayerSwitchDisabled = false;
  bool ProtectionSuspended = false;  // nothing is protected
  bool IgnoreProtection = false;     // only hidden and collapsed paragraphs are
  bool QuietProtection = false;      // refusals are not reported
  bool CheckingRange = false;        // each character is judged by itself
  bool HiddenEditable = false;
};

// What page fields show. Those who paint, print or write a page set it.
struct PageContext {
  int Number = 1;
  int Count = 0;          // 0: as many as the layout has
  bool Printing = false;  // or making pictures of pages
};

// What lies behind the text.
struct PageBackground {
  TColor Color = clNone;
  Picture Image;
  std::string FileName;
  bool LoadFromFile = false;  // it is read with the text
  bool SaveToFile = false;    // the picture is written with it
  bool Changed = false;       // by a reader; the editor takes it and resets this
};

// One document: its state, and the parts that work on it. The operations on its text are
// functions in edit/, styles/ and objects/entries.h. See README.md.
class TWPRTFText : public TPersistent, private ChainWatcher {
 public:
  explicit TWPRTFText(TWPMemoryFormat format = fmRichTextUnicode);
  ~TWPRTFText() override;

  // Borrowed; null returns to the host that does nothing. A host leaves before it dies.
  void SetHost(DocumentHost* host);
  DocumentHost& Host() const { return *host_; }
  TObject* Sender() const { return host_->Editor(); }

  void Clear();
  void Assign(const TPersistent& source) override;  // a document, or a header's RtfText()
  void DefineProperties(TFiler& filer) override;    // "Data"

  // Nothing is laid out between the two, and everything afterwards. See UpdateScope.
  void BeginUpdate() { ++update_count_; }
  void EndUpdate();
  bool LayoutIsOff() const { return update_count_ > 0 || Switches.Loading; }

  // ---- The texts ----
  ParChain& Body() { return body_; }
  const ParChain& Body() const { return body_; }
  // The one that cursor, selection and all operations concern: the body, a header or a footer.
  ParChain& Edited() { return edited_item_ ? edited_item_->Chain() : body_; }
  const ParChain& Edited() const { return edited_item_ ? edited_item_->Chain() : body_; }
  TWPParRecord* FirstPar() const { return Edited().First(); }
  bool IsEmpty() const { return Edited().IsEmpty(); }
  int ParCount() const { return IsEmpty() ? 0 : Edited().Count(); }
  int CountPages();                                       // 0 for an empty body
  int LastPageIndex() const { return last_page_index_; }  // as CountPages last found it
  bool IsLastPage(int page_index) const { return page_index == last_page_index_; }

  TextLayer EditLayer() const;
  TWPSpecialTextProperty* EditedItem() const { return edited_item_; }  // null for the body
  int EditedId() const { return edited_item_ ? edited_item_->Id() : 0; }
  // A missing header or footer is made.
  void SelectHeaderFooterText(TextLayer layer, TWPPagePropertyRange range = wpraOnAllPages);
  bool SelectHeaderFooterById(int id);  // 0 is the body

  // ---- Cursor and selection. Whatever happens to the text, they point into it. ----
  TextPos Cursor;
  TextPos SelStart;      // where the selection began; none without one
  TextPos SelEnd;        // may lie before it
  int CellSelCount = 0;  // paragraphs with parCellSelected
  TTextObj* SelectedObject = nullptr;
  TWPParRecord* LastTypedPar = nullptr;  // is numbered though it is empty
  int GetCursorPos() const { return Cursor.Absolute(); }
  void SetCursorPos(int position);
  bool HasTextSelection() const { return SelStart && SelEnd; }
  bool SelReversed() const { return HasTextSelection() && IsBefore(SelEnd, SelStart); }
  TextRange Selection() const;  // the earlier end first; the cursor twice without one
  void ClearSelection();        // of text and cells
  void CheckSelectionChanged();
  bool SelectionChanged = false;

  // ---- Characters ----
  TWPCharAttrRecord CurrentAttr;  // the writing attribute
  bool Inserting = true;          // else typing overwrites
  // Off: `Color` holds the text colour in its low half and the background in its high half.
  bool FullColorMode = true;
  TWPMemoryFormat GetMemoryFormat() const { return memory_format_; }
  void SetMemoryFormat(TWPMemoryFormat format);
  void MakeUniform(ParChain& chain) const;  // as in fmPlainText: the writing attribute, and no objects
  // A byte of the font of `attr`.
  char16_t CharToUnicode(const TWPCharAttrRecord* attr, unsigned char byte) const;
  // Characters with one of these styles are not shown. No measure decides that.
  WrtStyle HiddenStyles() const;

  // ---- Settings ----
  TWPEditOptions EditOptions{wpObjectDeletion};
  TWPViewOptions ViewOptions;
  TWPFormatOptions FormatOptions{wpfDontBreakTableRows};
  TProtectProp ProtectedProp;
  TWPPrintHeaderFooter PrintHeaderFooter = wprOnAllPages;
  bool PrintBookmarkCodes = false;
  bool ContinueNumbering = false;     // lists go on across unnumbered paragraphs
  bool UseStoredLineHeights = false;  // the file's line breaks hold; see StoredLines
  DocumentSwitches Switches;
  wp::Measures Measures;
  wp::Highlights Highlights;
  PageBackground Background;
  PageContext Page;
  DocumentEvents Events;

  // ---- Parts ----
  TTextHeader Header;
  TWPHeaderFooterCollection HeaderFooters{*this};
  ParagraphStyles Styles{*this};
  TWPRTFNumberingStyleCollection NumberStyles;
  TWPObjReferenceList References{*this};
  TWPInsertpointList Insertpoints;
  TWPFootnoteList Footnotes;
  TWPTableList Tables;
  TWPRTFExtraDataCollection RTFVariables;
  ProgressRanges Progress{*this};
  UndoHistory History{*this};
  TWPRTFTextIo Io{*this};

  void DoSetStatusString(StatusKind kind);
  void PurgeUnusedTabs();
  // Paragraphs that hold marks with afsDelete; PurgeDeletedChars empties it.
  std::vector<TWPParRecord*> DeletedMarksPending;

 private:
  friend class TWPHeaderFooterCollection;
  void ParagraphLeaving(TWPParRecord& par) override;
  void CharactersLeaving(TWPParRecord& par, int from, int to) override;
  void ParagraphShortened(TWPParRecord& par) override;
  void ChainClearing(ParChain& chain) override;
  void ChainCleared(ParChain& chain) override;
  void Edit(TWPSpecialTextProperty* item);

  DocumentHost* host_;
  ParChain body_;
  TWPSpecialTextProperty* edited_item_ = nullptr;
  TextPos body_cursor_;  // while a header or footer is edited
  TWPMemoryFormat memory_format_;
  int update_count_ = 0;
  int last_page_index_ = 0;
  TextRange reported_selection_;
  int reported_cell_count_ = 0;
};

class [[nodiscard]] UpdateScope {
 public:
  explicit UpdateScope(TWPRTFText& text) : text_(text) { text.BeginUpdate(); }
  UpdateScope(const UpdateScope&) = delete;
  UpdateScope& operator=(const UpdateScope&) = delete;
  ~UpdateScope() noexcept(false);  // an error of the layout passes, unless another is under way

 private:
  TWPRTFText& text_;
};

}  // namespace quillbox::wp
