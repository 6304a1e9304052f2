#pragma once

#include <string>
#include <vector>

#include "wordproc/ui/base/part.h"

namespace quillbox::wp {

// What stands behind the mark of an insert point. A handler puts its own text in that place.
struct TWPMMInsertTextContents {
  std::u16string Text;
};

// Runs of text with a meaning: bookmarks, fields, links, and the fields of a form.
class EditorFields : public RichTextPart {
 public:
  using PartOf::PartOf;

  // ---- Bookmarks. Names ignore case. ----
  std::vector<std::string> GetBookmarkNames();  // each once, and only those whose marks are in the text
  // The first stretch of that name; unless `inner_only`, with its marks. False leaves the selection alone.
  bool BookmarkSelect(const std::string& name, bool inner_only);
  bool SelectNamedField(const std::string& name, int kind, bool inner_only);

  // ---- Inserting at the cursor ----
  void InsertField(const std::string& name) { InsertFieldWithMask(name, {}); }  // "PAGE", "DATE", ...
  void InsertFieldWithMask(const std::string& name, const std::string& mask);
  int InsertInsertpoint(char16_t mark, const std::u16string& text, const std::string& name);  // 0: refused

  // ---- Mail merge ----
  void MergeText();  // asks for the text of every insert point that has a name; one undo step
  TEvent<const std::string& /*name*/, TWPMMInsertTextContents&> OnMailMergeGetText;

  // ---- Links ----
  void EditHyperlink();  // asks for the target of the selection, of the link at the cursor or of a picture
  std::u16string GetHyperlinkTarget(TextPos place) const;
  void SetHyperlinkTarget(std::u16string_view target);  // of the link at the cursor
  void DetectHyperlinks(TWPParRecord& par);             // addresses become links
  void DetectHyperlinks(TWPParRecord& par, int from, int to);

  // ---- Forms. These answer with the name of the field; empty when there is none. ----
  std::string GetEditFieldAt(TextPos place);
  std::string GetCurrentEditField();
  int EditFieldRef() const { return edit_field_; }  // the insert point of the field that was found last
  std::string GotoNextEditField(bool from_start);   // the cursor goes before its start mark
  std::string GotoPrevEditField(bool from_end);
  void TabToField(bool backward);

 private:
  TextPos FindFieldStart(TextPos from, bool forward) const;
  int MergeField(TextPos mark);
  std::string NameOfField(int number) const;
  std::string GotoField(TextPos start);
  void WriteTarget(TextPos in_link, std::u16string_view target);
  TextPos LinkAtCursor() const;

  int edit_field_ = 0;
};

}  // namespace quillbox::wp
