#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/base/component.h"
#include "platform/base/streams.h"
#include "wordproc/document/text/paragraph.h"

namespace quillbox::wp {

class TWPRTFText;

struct TWPRTFTextStyle {
  ParProperties Par;
  TWPCharAttrRecord Attr;
  ParAttrs ParMask;  // what the style defines
  CharAttrs CharMask;
  std::string Name;     // as its file spells it
  std::string Next;     // the style of a paragraph begun behind one of this; empty: the same
  std::string BasedOn;  // of an application's style; one that was read holds what its bases define
};

// Styles that an application keeps for its editors, apart from any document.
class TWPCustomStyleCollection : public TComponent {
 public:
  using TComponent::TComponent;
  virtual std::vector<std::string> StyleNames() const = 0;
  // With fonts, colours and tabs entered into `text`; false for an unknown name.
  virtual bool FillStyle(std::string_view name, TWPRTFText& text, TWPRTFTextStyle& style) const = 0;
  virtual void ApplyStyles(TWPRTFText& text, TWPParRecord* par) = 0;
  virtual void ApplyStyleForNewParagraph(TWPRTFText& text, TWPParRecord& par) = 0;
  virtual void SaveToStream(TStream& stream) const = 0;
  virtual void LoadFromStream(TStream& stream) = 0;

  std::vector<TObject*> Editors;  // those that use it
};

// The styles of a document. Paragraphs name them by numbers from 1.
class ParagraphStyles {
 public:
  explicit ParagraphStyles(TWPRTFText& text) : text_(text) {}

  void Clear();
  int Count() const { return static_cast<int>(styles_.size()); }
  int AddStyle(std::string_view name);         // found or added; 0 for no name
  int FindStyle(std::string_view name) const;  // 0 when unknown
  TWPRTFTextStyle* GetStyle(int number);
  const TWPRTFTextStyle* GetStyle(int number) const;
  std::string GetStyleName(int number) const;  // in lower case
  void LoadStyleFromCollection(std::string_view name, TWPRTFTextStyle& style) const;

  TWPRTFTextStyle Normal;  // what other programs give to new paragraphs without a style

 private:
  TWPRTFText& text_;
  std::vector<std::string> names_;
  std::deque<TWPRTFTextStyle> styles_;
  std::unordered_map<std::string, int> numbers_;
};

// For each attribute: one in `kept` stays; else one in `defined` is copied; else it is
// reset when `clear_undefined` says so.
void CopyParAttrsByMask(ParProperties& par, ParAttrs kept, const ParProperties& source, bool clear_undefined,
                        ParAttrs defined);
// The same; an attribute is kept when its override bit is in `kept`.
void CopyCharAttrsByMask(TWPCharAttrRecord& attr, WrtStyle kept, const TWPCharAttrRecord& source,
                         bool clear_undefined, CharAttrs defined);

// These two are raw: they record no undo step.
void ApplyStyleToParagraph(const TWPRTFTextStyle& style, TWPParRecord& par, bool reset_overrides,
                           bool clear_undefined);
void MarkStyleOverrides(const TWPCharAttrRecord& style_attr, CharAttrs mask, TWPParRecord& par);

// For the selected paragraphs, or the cursor's.
void DecOutlineLevel(TWPRTFText& text);
void IncOutlineLevel(TWPRTFText& text);
void UpdateOutlineVisibility(TWPRTFText& text);

}  // namespace quillbox::wp
