// From a caption's text to its runs.
#include <algorithm>
#include <utility>

#include "controls/el/html/html_render.h"
#include "controls/el/html/html_scanner.h"
#include "controls/el/tools/strings.h"
#include "platform/base/collation.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/forms.h"

namespace quillbox::el {
namespace {

constexpr int kLargestFont = 1000, kLargestSize = 0xFFFF;

int SizeOf(const std::string& text, int fallback) {
  return std::clamp(TextToIntDef(text, fallback), 0, kLargestSize);
}

void ReadColor(const std::string& text, TColor fallback, TColor& color) {
  if (text.empty()) return;
  int number = 0;
  if (!text.starts_with('#'))
    IdentToColor(SameText(text.substr(0, 2), "cl") ? text : "cl" + text, color);
  else if (TryHexToInt(text.substr(1), number))
    color = RGB(number >> 16, number >> 8, number);
  else
    color = fallback;
}

class Parser {
 public:
  Parser(TElHTMLRender& render, TElHTMLData& caption, int max_width, bool wrap)
      : render_(render), caption_(caption), runs_(caption.Runs), max_width_(max_width), wrap_(wrap) {
    format_.font = {caption.BaseFontName, caption.BaseFontHeight, caption.BaseTextColor, caption.BaseBackColor};
    format_.style = caption.BaseFontStyle;
  }

  void Parse(std::string_view text) {
    while (!text.empty()) {
      const char c = text.front();
      text.remove_prefix(1);
      if (c == '<') {
        Apply(ScanTag(text));
      } else if (c == '&') {
        const HtmlEntity entity = ScanEntity(text);
        AddCharacter(entity.character, entity.hard);
      } else if (c != '\r') {
        AddCharacter(c, false);
      } else if (text.starts_with('\n')) {
        text.remove_prefix(1);
      }
    }
    EndRun();
  }

 private:
  // ---- Runs and lines ----

  void AddCharacter(char c, bool hard) {
    if (c == '\0' || (c == ' ' && !hard && text_.ends_with(' '))) return;
    text_ += c;
    if (!wrap_) return;
    text_width_ += caption_.MetricsOf(format_).Width({&c, 1});
    if (line_width_ + text_width_ + 1 > max_width_) Wrap();
  }

  void Wrap() {
    const size_t blank = text_.rfind(' ');
    const bool alone_on_line = runs_.empty() || runs_.back().StartsLine();
    const size_t kept = blank != std::string::npos ? blank + 1 : alone_on_line ? text_.size() - 1 : 0;
    if (kept == 0 && alone_on_line) return;  // one character is wider than the line
    const std::string carry = text_.substr(kept);
    text_.erase(kept);
    StartLine(rkSoftBreak, LastLine());
    text_ = carry;
    text_width_ = caption_.MetricsOf(format_).Width(carry);
  }

  void EndRun() {
    if (text_.empty()) return;
    runs_.push_back({rkText, format_, std::exchange(text_, {})});
    line_width_ += std::exchange(text_width_, 0) + 1;
  }

  void AddObject(RunKind kind, const std::string& source, TSize size) {
    EndRun();
    runs_.push_back({kind, format_, source, size.cx, size.cy});
    line_width_ += size.cx;
  }

  void StartLine(RunKind kind, TElHTMLBreakItem line) {
    EndRun();
    runs_.push_back({.Kind = kind, .format = format_, .line = line});
    line_width_ = format_.indent;
    text_width_ = 0;
  }

  TElHTMLBreakItem LastLine() const {
    const auto last = std::find_if(runs_.rbegin(), runs_.rend(), [](const auto& run) { return run.StartsLine(); });
    return last == runs_.rend() ? TElHTMLBreakItem() : last->line;
  }

  void BreakLine() { StartLine(rkLineBreak, {.alignment = LastLine().alignment}); }

  void DropLastBreak() {
    EndRun();
    if (!runs_.empty() && runs_.back().Kind == rkLineBreak) runs_.pop_back();
  }

  // ---- Tags ----

  void Apply(const HtmlTag& tag) {
    const std::string& name = tag.name;
    if (ApplyStyle(name)) return;
    if (name == "font") return OpenFont(tag);
    if (name == "/font") return CloseFont();
    if ((name == "a" && tag.has_attributes) || name == "/a") return Link(tag);
    if (name == "p") return Paragraph(tag);
    if (name == "br") return BreakLine();
    if (name == "hr") return Rule(tag);
    if (name == "img") return Image(tag);
    if (name == "ul" || name == "/ul") return List(name == "ul" ? 1 : -1);
    if (name != "li") return;
    DropLastBreak();
    StartLine(rkBullet, {.ListLevel = list_level_, .ListMark = -1});
  }

  bool ApplyStyle(std::string_view name) {
    const bool opens = !name.starts_with('/');
    if (!opens) name.remove_prefix(1);
    const TFontStyles style = name == "b"           ? fsBold
                              : name == "i"         ? fsItalic
                              : name == "u"         ? fsUnderline
                              : name == "strikeout" ? fsStrikeOut
                                                    : TFontStyles{};
    if (!style && name != "sub" && name != "sup") return false;
    EndRun();
    format_.style = opens ? format_.style | style : format_.style & ~style;
    if (name == "sub") format_.subscript = opens;
    if (name == "sup") format_.superscript = opens;
    return true;
  }

  void OpenFont(const HtmlTag& tag) {
    EndRun();
    fonts_.push_back(format_);
    TFontSettings& font = format_.font;
    for (const char* attribute : {"face", "name"})
      if (!tag.Value(attribute).empty()) font.name = tag.Value(attribute);
    if (const std::string size = tag.Value("size"); !size.empty()) {
      const bool relative = size.starts_with('+') || size.starts_with('-');
      const int base = caption_.BaseFontHeight;
      const int number = std::clamp(TextToIntDef(size, relative ? 0 : base), -kLargestFont, kLargestFont);
      font.height = relative ? base - MulDiv(number, TScreen::PixelsPerInch(), 72) : number;
    }
    ReadColor(tag.Value("color"), caption_.BaseTextColor, font.text_color);
    ReadColor(tag.Value("bgcolor"), caption_.BaseBackColor, font.back_color);
    if (!tag.Value("color").empty() || !tag.Value("bgcolor").empty()) ++format_.ColorDepth;
  }

  void CloseFont() {
    EndRun();
    if (fonts_.empty()) return;
    format_.font = fonts_.back().font;
    format_.ColorDepth = fonts_.back().ColorDepth;
    fonts_.pop_back();
  }

  void Link(const HtmlTag& tag) {
    EndRun();
    format_.link = tag.name == "a";
    format_.reference = format_.link ? tag.Value("href") : std::string();
  }

  void Paragraph(const HtmlTag& tag) {
    EndRun();
    const std::string align = tag.Value("align");
    if (!tag.Value("indent").empty()) format_.indent = SizeOf(tag.Value("indent"), 0);
    StartLine(rkParagraph, {SameText(align, "center")  ? LineAlignment::Centre
                            : SameText(align, "right") ? LineAlignment::Right
                                                       : LineAlignment::Left});
  }

  void Rule(const HtmlTag& tag) {
    BreakLine();
    AddObject(rkRule, {}, {SizeOf(tag.Value("width"), 0), 0});
    BreakLine();
  }

  void Image(const HtmlTag& tag) {
    const std::string source = tag.Value("src");
    if (source.empty()) return;
    const TBitmap* image = nullptr;
    render_.RequestImage(source, image);
    AddObject(rkImage, source,
              {SizeOf(tag.Value("width"), image ? image->GetWidth() : 0),
               SizeOf(tag.Value("height"), image ? image->GetHeight() : 0)});
  }

  void List(int step) {
    EndRun();
    list_level_ += step;
    format_.indent = std::clamp(format_.indent + step * caption_.MetricsOf(format_).max_width, 0, kLargestSize);
    if (step > 0) return;
    DropLastBreak();
    BreakLine();
  }

  TElHTMLRender& render_;
  const TElHTMLData& caption_;
  std::vector<TElHTMLItem>& runs_;
  const int max_width_;
  const bool wrap_;
  RunFormat format_;
  std::vector<RunFormat> fonts_;  // as they were before each open font tag
  std::string text_;              // of the run in the making
  std::int64_t text_width_ = 0, line_width_ = 0;
  int list_level_ = 0;
};

}  // namespace

void TElHTMLRender::ParseCaptionInto(std::string_view text, int max_width, bool wrap_words, TElHTMLData& target) {
  const ScopedValue<TElHTMLData*> active(ActiveCaption, &target);
  target.Runs.clear();
  target.HoverRun = nullptr;
  try {
    Parser(*this, target, max_width, wrap_words).Parse(text);
    target.LayOut();
  } catch (const std::exception&) {
    target.Runs.clear();
    target.LayOut();
    throw Exception("El HTML engine error - the text is not valid HTML");
  }
}

}  // namespace quillbox::el
