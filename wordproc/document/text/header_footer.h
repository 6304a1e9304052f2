#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/object.h"
#include "platform/base/streams.h"
#include "wordproc/document/text/chain.h"

namespace quillbox::wp {

class TWPRTFText;
class TWPSpecialTextProperty;

// The text of a header or footer as RTF.
class TWPSpecialTextPropertyContents : public TPersistent {
 public:
  explicit TWPSpecialTextPropertyContents(TWPSpecialTextProperty& item) : item_(item) {}
  TWPSpecialTextProperty& Item() const { return item_; }
  void DefineProperties(TFiler& filer) override;    // "Data"
  void Assign(const TPersistent& source) override;  // other contents, or a document's body
  void ReadData(TStream& stream);
  void WriteData(TStream& stream) const;
  std::string SaveToString() const;
  void LoadFromString(std::string_view rtf);

 private:
  TWPSpecialTextProperty& item_;
};

// A header or footer: a chain of its own that shares the document's tables and lists.
// It keeps its chain also while it is the edited text.
class TWPSpecialTextProperty {
 public:
  explicit TWPSpecialTextProperty(TWPRTFText& text);

  TWPRTFText& Text() const { return text_; }
  int Id() const { return id_; }  // never given twice in the program
  ParChain& Chain() { return chain_; }
  const ParChain& Chain() const { return chain_; }
  bool IsEmpty() const { return chain_.IsEmpty(); }
  void Clear();
  void SetParagraphs(ParChain& paragraphs);  // takes them

  bool GetEditing() const;
  void SetEditing(bool on);
  void UpdateTextHeight();  // from the lines that the layout reports

  TWPSpecialTextPropertyContents& RtfText() { return contents_; }
  const TWPSpecialTextPropertyContents& RtfText() const { return contents_; }
  void Assign(const TPersistent* source);  // as RtfText().Assign; null clears

  std::string Name;
  TWPPagePropertyKind Kind = wpIsHeader;
  TWPPagePropertyRange Range = wpraIgnored;
  bool Changed = true;
  int TextHeight = 0;

 private:
  friend class TWPHeaderFooterCollection;
  TWPRTFText& text_;
  int id_;
  ParChain chain_;
  TWPSpecialTextPropertyContents contents_{*this};
};

// The page for which a header or footer is sought.
struct PageQuery {
  TextPos first;  // the first place on it; only the event looks at it
  int page_index = 0;
  TWPPagePropertyKind kind = wpIsHeader;
  bool is_last_page = false;
};

class TWPHeaderFooterCollection {
 public:
  explicit TWPHeaderFooterCollection(TWPRTFText& text) : text_(text) {}

  int Count() const { return static_cast<int>(items_.size()); }
  TWPSpecialTextProperty* Items(int index) const;  // null outside
  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }

  TWPSpecialTextProperty& AddHeaderFooter(int id = 0);  // an id only to bring back a removed one
  void Remove(TWPSpecialTextProperty& item);
  void ClearHeaderFooters();

  TWPSpecialTextProperty* FindById(int id) const;
  TWPSpecialTextProperty* FindHeaderFooter(TWPPagePropertyRange range, TWPPagePropertyKind kind) const;
  TWPSpecialTextProperty& GetHeaderFooter(TWPPagePropertyRange range, TWPPagePropertyKind kind);  // or a new one
  TWPSpecialTextProperty* HeaderFooterForPage(const PageQuery& page) const;
  bool Has(TWPPagePropertyKind kind) const;  // one that is neither empty nor ignored
  bool HasHeaderFooter() const { return Has(wpIsHeader) || Has(wpIsFooter); }

 private:
  TWPRTFText& text_;
  std::vector<std::unique_ptr<TWPSpecialTextProperty>> items_;
};

}  // namespace quillbox::wp
