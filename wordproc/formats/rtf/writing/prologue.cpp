#include "wordproc/formats/rtf/writing/prologue.h"

#include <numeric>

#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/default_font.h"

namespace quillbox::wp::rtf {
namespace {

std::string_view FamilyWord(int pitch_and_family) {
  switch (pitch_and_family & 0xF0) {
    case 0x20: return "\\fswiss";
    case 0x30: return "\\fmodern";
    case 0x40: return "\\fscript";
    case 0x50: return "\\fdecor";
    default: return "\\fnil";
  }
}

void WriteFont(Output& out, const FontEntry& font, int number) {
  std::string name = font.Name;
  std::erase(name, ';');
  out.Put("{\\f", number);
  out.Put(FamilyWord(font.Family));
  out.Put("\\fcharset", std::max(font.Charset, 0));
  out.Put(" ");
  out.PutName(name);
  out.Put(";}");
}

void WriteFontTable(Output& out) {
  TTextHeader& header = out.text.Header;
  out.Put("{\\fonttbl");
  if (out.text.GetMemoryFormat() == fmPlainText) {
    WriteFont(out, header.Fonts[out.text.CurrentAttr.Font], 0);
    return out.Put("}");
  }
  const auto need = [&header](const std::string& name) {
    const auto is_it = [&name](const FontEntry& font) { return ascii::Same(font.Name, name); };
    if (std::none_of(header.Fonts.begin(), header.Fonts.end(), is_it)) header.AddFont(name);
  };
  for (const auto& style : out.text.NumberStyles) need(style.Font);
  for (const auto& note : out.text.Footnotes) need(note.Font);
  for (int slot = 0, number = 0; slot < kFontSlots; ++slot) {
    if (header.Fonts[slot].Name.empty()) continue;
    AssignClamped(out.font_map[slot], number);
    WriteFont(out, header.Fonts[slot], number++);
  }
  out.Put("}");
}

void WriteColorTable(Output& out) {
  const int white = EnterColor(out.text, clWhite);
  if (out.Stores(soNoColorTableInRTF)) {
    std::iota(out.color_map.begin(), out.color_map.end(), 0);
  } else {
    out.Put("{\\colortbl");
    for (int index = 0, number = 0; index < kColorSlots; ++index) {
      if (index >= kFixedColors && !(out.text.FullColorMode && out.text.Header.Colors[index].Used)) continue;
      const TColor color = ColorToRGB(out.text.Header.Colors[index].Color);
      out.Put("\\red", RedOf(color));
      out.Put("\\green", GreenOf(color));
      out.Put("\\blue", BlueOf(color));
      out.Put(";");
      AssignClamped(out.color_map[index], number++);
    }
    out.Put("}");
  }
  out.white = out.color_map[white];
}

void WritePage(Output& out) {
  const PageBlock& page = out.text.Header.Page;
  out.PutIf(page.Landscape, "\\landscape");
  out.Put("\\wpprheadfoot", out.text.PrintHeaderFooter);
  out.Put("\\paperw", page.Width);
  out.Put("\\paperh", page.Height);
  out.Put("\\margl", page.LeftMargin);
  out.Put("\\margr", page.RightMargin);
  out.Put("\\margt", page.TopMargin);
  out.Put("\\margb", page.BottomMargin);
  out.Put("\\headery", page.MarginHeader);
  out.Put("\\footery", page.MarginFooter);
}

void WriteBackground(Output& out) {
  const PageBackground& background = out.text.Background;
  if (!background.SaveToFile || background.Image.Empty()) return;
  out.Put("{\\*\\wpbackbmp{");
  out.PutHex(background.Image.Bytes());
  out.Put("}}");
}

void WriteInfoItem(Output& out, const TWPRTFExtraDataItem& item) {
  const std::string name = LowerCase(item.Name);
  const bool newer = name == "manager" || name == "company" || name == "category" || name == "hlinkbase";
  out.Put((newer ? "{\\*\\" : "{\\") + name + " " + EscapeRtfString(item.Text) + "}\r\n");
}

void WriteUserProperty(Output& out, const TWPRTFExtraDataItem& item) {
  constexpr int kTypeCodes[] = {30, 30, 3, 11, 64};  // by TWPRTFExtraSubType
  out.Put("{\\propname ");
  out.PutName(AnsiLowerCase(item.Name));
  out.Put("}\\proptype", kTypeCodes[item.SubType]);
  out.Put("{\\staticval " + EscapeRtfString(item.Text) + "}\r\n");
}

void WriteDataItem(Output& out, const TWPRTFExtraDataItem& item) {
  out.Put("{\\wpbinname{");
  out.PutName(AnsiLowerCase(item.Name));
  out.Put("}\\wpbindata{");
  out.PutHex(item.Data);
  out.Put("}}\r\n");
}

void WriteVariables(Output& out) {
  using Writer = void (*)(Output&, const TWPRTFExtraDataItem&);
  const auto writer_of = [](const TWPRTFExtraDataItem& item) -> Writer {
    if (item.Mode == ExtraMode::Data) return WriteDataItem;
    if (item.Text.empty()) return nullptr;
    return item.IsRtfInfoName() ? WriteInfoItem : WriteUserProperty;
  };
  constexpr std::pair<std::string_view, Writer> kGroups[] = {
      {"{\\info", WriteInfoItem}, {"{\\*\\userprops ", WriteUserProperty}, {"{\\*\\wpbininfo", WriteDataItem}};
  for (const auto& [opening, write] : kGroups) {
    bool open = false;
    for (const TWPRTFExtraDataItem& item : out.text.RTFVariables) {
      if (!item.Options.Has(wpxSaveToRTF) || writer_of(item) != write) continue;
      out.PutIf(!std::exchange(open, true), opening);
      write(out, item);
    }
    out.PutIf(open, "}");
  }
}

}  // namespace

void WritePrologue(Output& out) {
  EnsureDefaultFont(out.text.Header);
  const std::vector<NamedStyle> styles = StylesToWrite(out);
  out.Put("{\\rtf1\\ansi\\deff0\\deftab", out.text.Header.Page.DefaultTabstop);
  if (out.text.GetMemoryFormat() == fmRichTextUnicode)
    out.Put("\\uc1\\ansicpg", static_cast<int>(ProcessCodePage()));
  WriteFontTable(out);
  WriteColorTable(out);
  out.PutIf(out.Stores(soWordwrapInformation), "\\wpformatted1");
  if (!out.Stores(soNoPageFormatInRTF)) WritePage(out);
  WriteBackground(out);
  if (!out.Stores(soNoRTFVariables)) WriteVariables(out);
  WriteNumberingTables(out);
  WriteStyleSheet(out, styles);
  out.PutIf(out.footnote_style != 0, "{\\*\\ftnsep\\chftnsep}");  // the line above footnotes
}

}  // namespace quillbox::wp::rtf
