#include "controls/el/boxes/url_label.h"

#include <utility>

#include "controls/el/tools/change.h"
#include "controls/el/tools/strings.h"
#include "controls/el/tools/value_names.h"
#include "platform/base/properties.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/forms.h"
#include "platform/ui/layout.h"

namespace quillbox::el {

TCursor LinkCursor() {
  static const TCursor cursor = [] {
    constexpr TCursor kNumber = 1458;
    DefineCursor(kNumber, crHandPoint);
    return kNumber;
  }();
  return cursor;
}

std::string CompleteURL(const std::string& text) {
  if (text.find(':') != std::string::npos) return text;
  if (text.starts_with("www")) return "http://" + text;
  if (text.starts_with("ftp")) return "ftp://" + text;
  return text.find('@', 1) != std::string::npos ? "mailto:" + text : text;
}

bool OpenURL(const std::string& text) { return OpenAddress(CompleteURL(text)); }

TElShellIconCache::TElShellIconCache() : LargeImages(nullptr, SystemMetrics::icon, SystemMetrics::icon) {
  for (TImageList* list : {&SmallImages, &LargeImages}) list->Add(NamedGlyph("new", list->GetWidth()));
}

void TElCustomLabel::Loaded() {
  TLabel::Loaded();
  SetParentColor(GetParentColor());  // takes the parent's colour as it is now
}

void TElCustomLabel::SetShowAccelChar(bool on) {
  if (!Changes(show_accelerator_, on)) return;
  SizeChangedByContent();
  Invalidate();
}

std::string TElCustomLabel::DrawnText() const {
  std::string text = text_;
  if (!show_accelerator_) ReplaceAll(text, "&", "&&");
  return text;
}

TSize TElCustomLabel::PreferredSize() {
  const ScopedValue<std::string> drawn(text_, DrawnText());
  return TLabel::PreferredSize();
}

int TElCustomLabel::HeightFor(int width) {
  const ScopedValue<std::string> drawn(text_, DrawnText());
  return TLabel::HeightFor(width);
}

void TElCustomLabel::Paint() {
  const ScopedValue<std::string> drawn(text_, DrawnText());
  TLabel::Paint();
}

const ClassInfo& TElURLLabel::Info() {
  using T = TElURLLabel;
  static const ClassInfo info = ClassTable<T>("TElURLLabel", TLabel::Info())
                                    .Property("Cursor", &T::GetCursor, &T::SetCursor, std::int64_t{LinkCursor()})
                                    .Property("AutoSize", &T::GetAutoSize, &T::SetAutoSize, true)
                                    .Field("URL", &T::URL)
                                    .Property("ShowAccelChar", &T::GetShowAccelChar, &T::SetShowAccelChar, true)
                                    .Property("Visited", &T::GetVisited, &T::SetVisited, false)
                                    .Property("VisitedColor", &T::GetVisitedColor, &T::SetVisitedColor)
                                    .Field("HyperLinkColor", &T::HyperLinkColor, std::int64_t{clBlue})
                                    .Set("HyperLinkStyle", FontStyleNames(), &T::HyperLinkStyle, fsUnderline)
                                    .Field("ShowURLInHint", &T::ShowURLInHint, true);
  return info;
}
const ClassInfo& TElURLLabel::Class() const { return Info(); }

TElURLLabel::TElURLLabel(TComponent* owner, const std::string& caption) : TElCustomLabel(owner, caption) {
  Font().SetStyle(fsUnderline);
  Font().SetColor(clBlue);
  SetCursor(LinkCursor());
}

// Its colour makes the font its own; in face and size it still belongs to its window.
void TElURLLabel::SetParent(TWinControl* parent) {
  TElCustomLabel::SetParent(parent);
  const TFont untouched;
  if (!parent || Font().GetName() != untouched.GetName() || Font().GetHeight() != untouched.GetHeight()) return;
  Font().SetName(parent->Font().GetName());
  Font().SetHeight(parent->Font().GetHeight());
}

void TElURLLabel::SetAutoSize(bool on) {
  if (Changes(auto_size_, on)) SetBounds(GetLeft(), GetTop(), GetWidth(), GetHeight());
}

void TElURLLabel::SetBounds(int left, int top, int width, int height) {
  if (auto_size_ && !WordWrap && GetParent() && GetAlign() == alNone && !dynamic_cast<TBox*>(GetParent())) {
    const TSize text = TElCustomLabel::PreferredSize();
    width = text.cx;
    height = text.cy;
  }
  TElCustomLabel::SetBounds(left, top, width, height);
}

TSize TElURLLabel::PreferredSize() {
  return auto_size_ || GetWidth() == 0 ? TElCustomLabel::PreferredSize() : TSize{GetWidth(), GetHeight()};
}

void TElURLLabel::GotoURL() {
  if (!GetEnabled()) return;
  OpenURL(URL);
  visited_ = true;
  Font().SetColor(visited_color_);
}

void TElURLLabel::CopyURL() { Clipboard().SetText(URL); }

void TElURLLabel::SetVisited(bool visited) {
  if (Changes(visited_, visited)) Invalidate();
}

void TElURLLabel::SetVisitedColor(TColor color) {
  if (Changes(visited_color_, color) && visited_) Font().SetColor(color);
}

void TElURLLabel::Click() {
  const auto life = Life();
  TElCustomLabel::Click();
  if (!life.expired() && !URL.empty()) GotoURL();
}

void TElURLLabel::CMMouseEnter() {
  if (!before_hover_) before_hover_ = Look{Font().GetColor(), Font().GetStyle()};
  Font().SetColor(HyperLinkColor);
  Font().SetStyle(HyperLinkStyle);
  TElCustomLabel::CMMouseEnter();
}

void TElURLLabel::CMMouseLeave() {
  if (const std::optional<Look> look = std::exchange(before_hover_, std::nullopt)) {
    Font().SetColor(look->color);
    Font().SetStyle(look->style);
  }
  TElCustomLabel::CMMouseLeave();
}

void TElURLLabel::CMHintShow(THintInfo& info) {
  if (info.control == this && GetHint().empty() && ShowURLInHint) info.text = URL;
}

bool TElURLLabel::CMDialogChar(char character) {
  if (!FocusControl || !GetEnabled() || !GetShowAccelChar() || !IsAccelerator(character, text_)) return false;
  if (!FocusControl->FocusIfPossible()) Click();
  return true;
}

void TElURLLabel::WMRButtonUp(TMouseMessage& m) {
  if (!PopupMenu) {
    PopupMenu = new TPopupMenu(this);
    PopupMenu->Add("&Jump to URL", [this](TObject*) { GotoURL(); });
    PopupMenu->Add("&Copy URL", [this](TObject*) { CopyURL(); });
  }
  TElCustomLabel::WMRButtonUp(m);
}

}  // namespace quillbox::el
