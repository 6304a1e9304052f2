#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/base/geometry.h"
#include "platform/base/object.h"
#include "wordproc/document/objects/picture.h"
#include "wordproc/document/text/chain.h"

namespace quillbox::wp {

class TWPCustomStyleCollection;
class TWPObject;
class TWPObjectBase;
struct TTextObj;

// A line of a paragraph as the layout broke it.
struct LineSpan {
  int start = 0;
  int end = 0;
  int height = 0;  // layout units (the header's ResY), with what a cell is filled up by
  int height_twips = 0;
  bool starts_page = false;  // because the page before is full
};

// All that a document knows of layout, editing and editor. This class itself is the host
// of a document that nobody sees: it does nothing, and answers as if every paragraph were
// one line and only page breaks began pages.
class DocumentHost {
 public:
  virtual ~DocumentHost() = default;

  // ---- The editor ----
  virtual TObject* Editor() { return nullptr; }  // the sender of the events
  virtual bool EditorIsLoading() { return false; }
  virtual TWPCustomStyleCollection* StyleCollection() { return nullptr; }
  virtual void Beep() {}
  virtual void ShowHourglass(bool on) {}

  // ---- Requests to the layout; it ignores them while the document's LayoutIsOff() ----
  virtual void FormatAndShow(bool measure) {}  // the changed paragraphs
  virtual void RefreshLayout() {}              // all paragraphs, without painting
  virtual void RecalcPageLayout() {}
  virtual void UpdateTextArea(int code) {}  // the header's page has changed
  virtual void Repaint() {}
  virtual void KeepCursorVisible() {}
  virtual void ResetWidthCache() {}  // the font slots have new meanings

  // ---- News, for those who keep pointers. Changed text is in ParChain::ChangedParagraphs. ----
  virtual void ParagraphLeaving(TWPParRecord& par) {}  // still linked, its Layout still there
  virtual void ChainClearing(ParChain& chain) {}       // all of its paragraphs go at once
  virtual void EntryLeaving(TTextObj& entry) {}
  virtual void Clearing() {}  // before and after TWPRTFText::Clear
  virtual void Cleared() {}
  virtual void TextRead() {}           // after a load or paste
  virtual void Assigned() {}           // after TWPRTFText::Assign; the view returns to the top
  virtual void EditedTextChanged() {}  // body, header or footer

  // ---- Questions to the layout ----
  virtual std::vector<LineSpan> LinesOf(const TWPParRecord& par);
  virtual int PageOf(TextPos place);  // from 0
  virtual int CountPages(const ParChain& body);
  virtual TPoint CaretPoint() { return {}; }  // layout units
  virtual int GetScrollY() { return 0; }
  virtual void SetScrollY(int y) {}
  // Styles that the view hides or shows beyond what the highlights say.
  virtual WrtStyle AdjustHiddenStyles(WrtStyle hidden) { return hidden; }

  // ---- Editing ----
  virtual bool DeleteSelection(bool by_delete_key) { return false; }
  virtual void SelectObject(TTextObj* entry) {}  // null: none. It keeps the document's SelectedObject.

  // ---- Objects ----
  virtual bool PlaceObject(TWPObjectBase& object) { return false; }       // sets its ScreenRect
  virtual bool UpdateObjectRect(TWPObjectBase& object) { return false; }  // sets its LayoutRect
  virtual void RepaintObject(TWPObjectBase& object) {}
  virtual void ValidateObjectRect(TWPObject& object) {}
  virtual Picture RenderObject(TWPObject& object) { return {}; }  // by PaintTo, as a bitmap
  virtual void CopyObjectToClipboard(TWPObject& object);          // raises when it cannot
  virtual std::optional<std::string> AskText(const std::string& caption, const std::string& prompt,
                                             const std::string& text) {
    return std::nullopt;
  }
};

}  // namespace quillbox::wp
