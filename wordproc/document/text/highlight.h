#pragma once

#include <functional>

#include "platform/base/colors.h"
#include "platform/base/object.h"
#include "wordproc/document/defs/options.h"
#include "wordproc/document/text/char_attr.h"

namespace quillbox::wp {

struct HighlightValues {
  TThreeState Bold = tsIgnore;
  TThreeState Italic = tsIgnore;
  TThreeState Underline = tsIgnore;
  TThreeState StrikeOut = tsIgnore;
  TThreeState SuperScript = tsIgnore;
  TThreeState SubScript = tsIgnore;
  bool DoubleUnderline = false;
  bool Hidden = false;
  bool NotUsedForSpellAsYouGo = false;
  bool UseUnderlineColor = false;
  bool UseTextColor = false;
  bool UseBackgroundColor = false;
  TColor UnderlineColor = 0;
  TColor TextColor = 0;
  TColor BackgroundColor = 0;
  // While the mouse is over the text.
  bool HotStyleIsActive = false;
  bool UseHotUnderlineColor = false;
  bool UseHotTextColor = false;
  bool UseHotBackgroundColor = false;
  TColor HotUnderlineColor = 0;
  TColor HotTextColor = 0;
  TColor HotBackgroundColor = 0;
  TColor HotEffectColor = 0;
  TThreeState HotUnderline = tsIgnore;
  TWPTextEffect HotEffect = wpeffNone;
  bool UseOnGetAttrColorEvent = false;
  bool AlsoUseForPrintout = true;
};

// How characters with one style bit are shown: links, bookmarks, protected or hidden
// text. Read the fields; where there is a setter, write through it.
class TCharacterAttr : public TPersistent, public HighlightValues {
 public:
  explicit TCharacterAttr(TOneWrtStyle kind) : kind_(kind) {}
  TOneWrtStyle Kind() const { return kind_; }
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;  // not all; see there

  void SetBold(TThreeState value);
  void SetItalic(TThreeState value);
  void SetUnderline(TThreeState value);
  void SetStrikeOut(TThreeState value);
  void SetSuperScript(TThreeState value);
  void SetSubScript(TThreeState value);
  void SetDoubleUnderline(bool on);
  void SetHidden(bool on);
  void SetUseUnderlineColor(bool on);
  void SetUseTextColor(bool on);
  void SetUseBackgroundColor(bool on);
  void SetUnderlineColor(TColor color);
  void SetTextColor(TColor color);
  void SetBackgroundColor(TColor color);
  void SetHotUnderlineColor(TColor color);
  void SetHotTextColor(TColor color);
  void SetHotBackgroundColor(TColor color);
  void SetHotEffect(TWPTextEffect effect);

  std::function<void(WrtStyle kind, bool measure_again)> OnChange;  // the editor's

 private:
  template <class T>
  void Change(T& field, T value, bool measure_again);
  void ChangeColor(TColor& field, bool& used, TColor color);
  TOneWrtStyle kind_;
};

// The seven of a document.
struct Highlights {
  Highlights();
  TCharacterAttr InsertPointAttr{afsIsInsertpoint};
  TCharacterAttr HiddenTextAttr{afsHidden};
  TCharacterAttr AutomaticTextAttr{afsAutomatic};
  TCharacterAttr HyperlinkTextAttr{afsHyperLink};
  TCharacterAttr ProtectedTextAttr{afsProtected};
  TCharacterAttr BookmarkTextAttr{afsBookmark};
  TCharacterAttr FieldObjectTextAttr{afsIsObject};

  WrtStyle HiddenStyles() const;  // the kinds whose `Hidden` is on
};

}  // namespace quillbox::wp
