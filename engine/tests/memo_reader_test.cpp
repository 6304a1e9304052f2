#include "engine/memo_reader.h"

#include <gtest/gtest.h>

#include <sstream>

namespace quillbox {
namespace {

// "(a" and "a)" become the marks of the code a.
std::string CodedMemo(const std::string& sketch) {
  std::string rtf = "{\\rtf1 ";
  std::istringstream parts(sketch);
  for (std::string part; parts >> part;) {
    if (part.front() == '(')
      rtf += "{\\*\\bkmkstart " + part.substr(1) + "}";
    else if (part.back() == ')')
      rtf += "{\\*\\bkmkend " + part.substr(0, part.size() - 1) + "}";
    else
      rtf += part + " ";
  }
  return rtf + "}";
}

std::string CountedWords(const Passages& passages) {
  std::string counted(passages.text);
  for (const auto& [begin, end] : passages.left_out)
    std::fill(&counted[begin], &counted[std::min(end, counted.size())], ' ');
  std::istringstream parts(counted);
  std::string words;
  for (std::string word; parts >> word;) words += (words.empty() ? "" : " ") + word;
  return words;
}

TEST(MemoReader, GivesWhatAReaderSees) {
  MemoReader reader;
  EXPECT_EQ(reader.Text("plain {text}"), "plain {text}");
  EXPECT_EQ(reader.Text(" \r\n{\\rtf1{\\fonttbl{\\f0 Arial;}{\\f1 Wingdings;}}{\\header no}Good \\b "
                        "ne\\-w\\u173-s\\b0{\\f1 J}\\par\r\n"
                        "Caf\\'e9\\line\\u8364?5{\\v no}{\\super 1{\\footnote no}}\\tab"
                        "{\\field{\\*\\fldinst HYPERLINK \"no\"}{\\fldrslt link}}}"),
            "Good news \r\nCaf\xE9\r\n\x80"
            "5\tlink");
  EXPECT_EQ(
      reader.Text(R"({\rtf1 We {\deleted hate}{\revised love} it. well\_kept Mu\u776?nchen \u-10179?\u-8704?!})"),
      "We love it. well-kept M\xFCnchen \x95!");
  EXPECT_FALSE(reader.Damaged());
  EXPECT_EQ(reader.Text("{\\rtf1 cut \\"), "cut ");
  EXPECT_TRUE(reader.Damaged());
  EXPECT_EQ(reader.Text("{\\rtf1 " + std::string(9999, '{')), "");
  EXPECT_TRUE(reader.Damaged());
  EXPECT_EQ(reader.Text("{\\rtf1}"), "");
  EXPECT_FALSE(reader.Damaged());
}

TEST(MemoReader, EachWordIsInsideTheChosenSegmentsOrOutside) {
  const struct {
    const char *sketch, *inside, *outside;
  } kCases[] = {
      {"1 (a 2 (b 3 b) 4 a) 5", "2 3 4", "1 5"},            // nested
      {"(a 1 (b 2 a) 3 b) 4", "1 2 3", "4"},                // overlapping
      {"(a 1 a) 2 (A 3 (a 4 a) 5 a) 6", "1 3 4 5", "2 6"},  // repeated
      {"(c 1 (a 2 \\par 3 a) 4 c)", "2 3", "1 4"},          // inside a code that is not chosen
      {"1 a) 2 (b 3", "3", "1 2"},                          // marks without their mates
      {"1 2", "", "1 2"},
  };
  MemoReader reader;
  for (const auto& [sketch, inside, outside] : kCases) {
    const std::string memo = CodedMemo(sketch);
    EXPECT_EQ(CountedWords(reader.Read(memo, {CodesMode::WithoutCodes, {"a", "B"}})), outside) << sketch;
    EXPECT_EQ(CountedWords(reader.Read(memo, {CodesMode::OnlyCodes, {"a", "B"}})), inside) << sketch;
  }
  EXPECT_EQ(CountedWords(reader.Read("plain", {CodesMode::OnlyCodes, {"a"}})), "");
  EXPECT_EQ(CountedWords(reader.Read("plain", {CodesMode::WithoutCodes, {"a"}})), "plain");
  EXPECT_EQ(reader.Codes(CodedMemo("(b (_Toc1 (a a) (b")), (std::vector<std::string>{"b", "a"}));
}

}  // namespace
}  // namespace quillbox
