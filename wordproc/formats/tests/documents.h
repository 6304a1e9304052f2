#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "platform/base/files.h"
#include "wordproc/formats/formats.h"
#include "wordproc/formats/text/encodings.h"

namespace quillbox::wp {

using ::testing::AllOf;
using ::testing::HasSubstr;
using ::testing::Not;

struct Document : TWPRTFText {
  explicit Document(TWPMemoryFormat format = fmRichTextUnicode) : TWPRTFText(format) { RegisterFormats(); }

  Document& Load(const std::string& format, std::string_view bytes) {
    TMemoryStream stream(bytes);
    Clear();
    Io.TextLoadFormat = format;
    EXPECT_EQ(Io.LoadFromStream(stream), IoResult::Ok) << Io.LastErrorMessage;
    return *this;
  }
  Document& Rtf(const std::string& body) { return Load("RTF", "{\\rtf1 " + body + "}"); }
  Document& Html(std::string_view page) { return Load("HTML", page); }

  std::string Save(const std::string& format) {
    TMemoryStream stream;
    Io.TextSaveFormat = format;
    EXPECT_EQ(Io.SaveToStream(stream), IoResult::Ok);
    return std::string(stream.Text());
  }
  std::string SaveRange(const std::string& format, int from, int to) {
    TMemoryStream stream;
    EXPECT_EQ(Io.SaveRangeToStream(format, {Body().PosAt(from), Body().PosAt(to)}, stream), IoResult::Ok);
    return std::string(stream.Text());
  }

  TWPParRecord& Par(int index) const { return *Body().At(index); }
  const TWPCharAttrRecord& AttrAt(int position) const {
    const TextPos place = Body().PosAt(position);
    return place.par->AttrAt(place.offset);
  }
  std::string FontAt(int position) const { return Header.Fonts[AttrAt(position).Font].Name; }
  TColor ColorAt(int position) const { return Header.ColorOfIndex(AttrAt(position).Color); }
  TTextObj& EntryAt(int position) const { return *References.FindReference(AttrAt(position).Obj); }

  // In UTF-8. "|" ends a paragraph, "@" is an object, "[" and "]" are the marks of a bookmark.
  static std::string Chars(const ParChain& chain) {
    std::string chars;
    for (const TWPParRecord& par : chain) {
      AppendUtf8(par.Text(), chars);
      chars += par.Next() ? "|" : "";
    }
    for (char& c : chars)
      if (c >= 1 && c <= 3) c = "@[]"[c - 1];
    return chars;
  }
  std::string Chars() const { return Chars(Body()); }

  // "start+width" of each cell; a row ends with ";".
  std::string Cells() const {
    std::string cells;
    for (const TWPParRecord& par : Body()) {
      if (!par.IsCell()) continue;
      cells += std::to_string(par.Cell()->Left) + "+" + std::to_string(par.Cell()->Width) +
               (par.Has(parCellHasNext) ? " " : ";");
    }
    return cells;
  }
  // The number or bullet of each paragraph.
  std::string Numbers() const {
    std::string numbers;
    for (const TWPParRecord& par : Body()) AppendUtf8(GetNumberingText(*this, par).text + u"|", numbers);
    return numbers;
  }
};

inline std::string SampleFile(const std::string& name) {
  return ReadFile(NameFromSystem(std::getenv("QUILLBOX_SOURCE")) + "/wordproc/formats/fuzz/" + name);
}

using Cases = std::initializer_list<std::pair<std::string, std::string>>;

}  // namespace quillbox::wp
