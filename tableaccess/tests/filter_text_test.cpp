#include "tableaccess/filter_text.h"

#include "tableaccess/tests/fixture.h"

namespace quillbox {
namespace {

TEST(FilterText, AnAsteriskAtTheEndMeansABeginning) {
  struct Case {
    const char* written;
    const char* sent;
    bool exact;
  };
  const Case cases[] = {
      {"NAME = \"AB*\"", "NAME = \"AB\"", false},
      {"NAME = 'AB*' AND X = 1", "NAME = 'AB' AND X = 1", false},
      {"NAME = \"AB\"", "NAME = \"AB\"", true},
      {"NAME = \"**\"", "NAME = \"**\"", true},
      {"NAME = \"A*B\"", "NAME = \"A*B\"", true},
      {"NAME = \"it's*\"", "NAME = \"it's\"", false},
      {"A * B = 2", "A * B = 2", true},
      {"contains (NOTE, 'wo(rk*') AND NAME='x*'", "contains (NOTE, 'wo(rk*') AND NAME='x'", false},
      {"CONTAINS(NOTE, 'work*'", "CONTAINS(NOTE, 'work'", false},  // never closed
      {"CONTAINS", "CONTAINS", true},
      {"NAME = \"AB*", "NAME = \"AB*", true},
  };
  for (const Case& c : cases) {
    const FilterText result = PrepareFilterText(c.written);
    EXPECT_EQ(result.text, c.sent);
    EXPECT_EQ(result.exact, c.exact) << c.written;
  }
}

TEST(FilterText, KeyFieldsMustFillTheFirstPlacesOfAnIndex) {
  EXPECT_EQ(KeyFieldsMatchIndex("A;B;C", "b;A"), "B");
  EXPECT_EQ(KeyFieldsMatchIndex("A;B;C", "A"), "A");
  EXPECT_EQ(KeyFieldsMatchIndex("A;B;C", "A;C"), std::nullopt);
  EXPECT_EQ(KeyFieldsMatchIndex("A;B", "A;X"), std::nullopt);
  EXPECT_EQ(KeyFieldsMatchIndex("", "A"), std::nullopt);
}

TEST(FilterText, AQuoteInAValueDoesNotEndIt) {
  TACEFieldDef def;
  def.name = "NAME";
  def.type = kAdsString;
  def.length = 5;
  FieldData data;
  data.text = "a\"b";
  EXPECT_EQ(FieldCondition(def, &data, true, false), "(NAME==\"a\" + Chr(34) + \"b  \")");
  EXPECT_EQ(FieldCondition(def, &data, false, true), "(LEFT(UPPER(NAME),3)==UPPER(\"a\" + Chr(34) + \"b\"))");
  EXPECT_EQ(FieldCondition(def, nullptr, true, false), "(empty(NAME))");
}

}  // namespace
}  // namespace quillbox
