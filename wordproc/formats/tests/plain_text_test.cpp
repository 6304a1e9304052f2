#include "wordproc/document/defs/errors.h"
#include "wordproc/document/defs/messages.h"
#include "wordproc/formats/tests/documents.h"
#include "wordproc/formats/text/text_reader.h"

namespace quillbox::wp {
namespace {

using namespace std::string_literals;

TEST(PlainText, Reading) {
  for (const auto& [bytes, chars] : Cases{{"a\r\nb\rc\nd\te\f", "a|b|cd\te"},
                                          {"a\0b"s, "a"},
                                          {"\x80\xE9\x02", "€é"},
                                          {"\xEF\xBB\xBF\xD0\x96", "Ж"}})
    EXPECT_EQ(Document().Load("ANSI", bytes).Chars(), chars);

  Document text;
  text.Header.LoadOptions.Add(loANSIFormfeedCode);
  EXPECT_EQ(text.Load("ANSI", "\fa\fb\rc").Chars(), "a|b|c");
  EXPECT_TRUE(text.Par(0).Has(parNewPage) && text.Par(1).Has(parNewPage) && !text.Par(2).Has(parNewPage));
}

TEST(PlainText, AReaderNeedsADocument) {
  Document text;
  TMemoryStream stream("a");
  try {
    TWPTextReader().Read(stream, text.Body());
    ADD_FAILURE();
  } catch (const EWPEngineModeError& error) {
    EXPECT_EQ(error.what(), WPLoadMessage(meWrongArgumentError));
  }
}

TEST(PlainText, Writing) {
  Document text;
  EXPECT_EQ(text.Save("ANSI"), "\0"s);
  text.Rtf(R"(a{\v hidden}\'e9\page{\*\bkmkstart x}b\chpgn\par\trowd 1\cell 2\cell 3\cell\row)");
  EXPECT_EQ(text.Save("ANSI"), "a\xE9\r\nb2\r\n1\t2\t3\r\n\0"s);
  text.Header.StoreOptions = {soNoNULLChar, soANSIFormfeedCode, soHardLineBreaks};
  EXPECT_EQ(text.Rtf(R"(a\page bc)").Save("ANSI"), "a\r\n\fbc\r\n");
  EXPECT_EQ(text.SaveRange("ANSI", 0, 3), "a\r\n\fb");
}

TEST(ForeignFiles, NoCharacterIsLostOnOpeningOrSaving) {
  const auto opened = [](const char* extension, const std::string& bytes) {
    const std::string name = TempFileName("foreign", extension);
    SaveFile(name, bytes);
    Document text;
    EXPECT_EQ(OpenDocumentFile(text, name), IoResult::Ok);
    return text.Chars();
  };
  EXPECT_EQ(opened(".txt", "é\nЖ\r\n😀"), "é|Ж|😀");
  EXPECT_EQ(opened(".txt", "\xE9\n<p>"), "é|<p>");
  EXPECT_EQ(opened(".txt", "\xFF\xFE\x16\x04\n\0a\0"s), "Ж|a");
  EXPECT_EQ(opened(".htm", "<meta charset=windows-1251><p>\xC6"), "Ж");
  EXPECT_EQ(opened("", "<html>Ж"), "Ж");

  const std::string name = TempFileName("saved", ".txt");
  Document().Rtf(R"(\u1046?)").Io.SaveToFile(name);
  EXPECT_EQ(opened(".txt", ReadFile(name)), "Ж");
  Document().Rtf(R"(caf\'e9)").Io.SaveToFile(name);  // other programs know no code page of ours
  EXPECT_EQ(ReadFile(name), std::string(kUtf8ByteOrderMark) + "café");
  Document().Rtf("plain").Io.SaveToFile(name);
  EXPECT_EQ(ReadFile(name), "plain");
}

}  // namespace
}  // namespace quillbox::wp
