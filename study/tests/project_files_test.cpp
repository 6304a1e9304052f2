#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "study/data/command_line.h"
#include "study/data/data_file.h"
#include "study/data/filter_condition.h"
#include "study/data/hand_written_slips.h"
#include "study/data/variable_info.h"
#include "study/options_file.h"
#include "study/testing/study_folder.h"

using namespace quillbox;
using namespace quillbox::study;

TEST(CommandLine, PartsTextVariablesFromFurtherOnes) {
  struct Case {
    std::vector<std::string> arguments, texts, others;
  };
  const Case cases[] = {
      {{"/home/me/data.dbf", "T1"}, {"T1"}, {}},
      {{"data.dbf", "t1", "T2", "/", "Age", "SEX"}, {"T1", "T2"}, {"AGE", "SEX"}},
      {{"data.dbf", "/", "AGE"}, {}, {"AGE"}},
      {{"data.dbf", "A", "/", "B", "/", "C"}, {"A", "B"}, {"C"}},
      {{"data.dbf", "A", "/"}, {"A"}, {}},
  };
  for (const auto& c : cases) {
    const CommandLine line = ParseCommandLine(c.arguments);
    EXPECT_EQ(line.text_variables, c.texts);
    EXPECT_EQ(line.variables, c.others);
    EXPECT_EQ(line.data_file.front(), '/');
  }
  EXPECT_TRUE(ParseCommandLine({}).data_file.empty());
}

TEST(VariableDictionary, AMissingValueThatIsWrittenInVainIsNamed) {
  const std::string data = JoinPath(TempFolder(), "byhand.dbf"), heading = "[Quillbox variables 1]\n";
  struct Case {
    std::string text, told;
  };
  for (const Case& c : {Case{heading + "SEX\t9\nGone 1\t5\nAge of all\tx", ""},
                        {"[quillbox Variables 1]\nSEX\t9", ""},
                        {"Another program's\nSEX 9", ""},
                        {heading + "AGE\t1\nSex  9", "line 3"},
                        {heading + "AGE\t\t97\t99\t0\nSEX\t9\t\t\t\t\tLabel", ""},
                        {heading + "AGE\t\t97\t99\n", "The range of missing values of AGE"},
                        {heading + "AGE\t97\t99\t1\n", "The range of missing values of AGE"},
                        {heading + "Sex\t8\nAge group\t9", "such as AGE_GROUP"},
                        {heading + "Satisfaction\t9", "such as SATISFACTI or SATISFACT2."},
                        {"SEX\t9\n", "Put this line before"},
                        {"SEX 9\n", "Put this line before"}}) {
    SaveFile(ChangeFileExt(data, ".STR"), c.text);
    const std::string told =
        MissingValueSlip(data, {"AGE", "SEX", "AGE OF ALL", "AGE_GROUP", "SATISFACTI", "SATISFACT2"});
    EXPECT_EQ(told.empty(), c.told.empty()) << c.text << told;
    EXPECT_NE(told.find(c.told), told.npos) << c.text << told;
    VariableDictionary d;
    d.Load(data);
    EXPECT_EQ(d.IsMissing("9", "SEX"), c.told.empty() && c.text.find("SEX\t9") != std::string::npos) << c.text;
  }
}

TEST(VariableDictionary, LabelsAndMissingValues) {
  const std::string data = JoinPath(TempFolder(), "labels.dbf");
  SaveFile(ChangeFileExt(data, ".str"),
           "[Quillbox variables 1]\r\nSEX\t9\t\t\t0\t\tSex of respondent\r\nAGE\t\t90\t99\t1\t\tAge\r\n"
           "PARTNER\t\t\t\t0\tSEX\tSex of partner\r\nCHAPTER\t1.1\r\n");
  SaveFile(ChangeFileExt(data, ".vlb"),
           "[Quillbox labels 1]\r\n[SEX]\r\n1 'Male'\r\n2 'Female, or 'other''\r\n"
           "[CHAPTER]\r\n1.1 'Home'\r\n1.10 'Garden'\r\n[CITY]\r\nBonn\t'On the Rhine'\r\nUlm  'Danube'\r\n"
           "Jena \"Saale\"\r\nHof\tno quotes\r\n");
  VariableDictionary d;
  d.Load(data);
  EXPECT_EQ(d.GetValueLabel("1", "sex"), "Male");
  EXPECT_EQ(d.GetValueLabel("1.00", "SEX"), "Male");
  EXPECT_EQ(d.GetValueLabel("2", "PARTNER"), "Female, or 'other'");
  EXPECT_EQ(d.GetValueLabel("3", "SEX"), "3");
  EXPECT_EQ(d.GetValueLabel("1.10", "CHAPTER"), "Garden");
  EXPECT_EQ(d.GetValueLabel("Bonn", "CITY") + d.GetValueLabel("Ulm", "CITY"), "On the RhineDanube") << "by hand";
  EXPECT_EQ(d.GetValueLabel("Jena", "CITY") + d.GetValueLabel("Hof", "CITY"), "Saaleno quotes");
  EXPECT_TRUE(d.IsMissing("9", "SEX"));
  EXPECT_TRUE(d.IsMissing("95", "AGE"));
  EXPECT_FALSE(d.IsMissing("89", "AGE"));
  EXPECT_TRUE(d.IsMissing("", "UNKNOWN"));
  EXPECT_TRUE(d.LabelsOf("AGE").empty());
  d.Load(data, {"Chapter"});  // holds texts
  EXPECT_EQ(d.GetValueLabel("1.100", "CHAPTER"), "1.100");
  EXPECT_EQ(d.GetValueLabel("1.1", "CHAPTER"), "Home");
  EXPECT_TRUE(d.IsMissing("1.1", "CHAPTER"));
  EXPECT_FALSE(d.IsMissing("1.10", "CHAPTER"));

  // A file that another program wrote under the same name is not ours to read.
  SaveFile(ChangeFileExt(data, ".vlb"), "SEX 1 'Male'\r\n");
  d.Load(data);
  EXPECT_EQ(d.GetValueLabel("1", "SEX"), "1");
}

TEST(OptionsFile, ProjectFileFirstThenOptionsThenDefaults) {
  const std::string data = JoinPath(TempFolder(), "options.dbf");
  SetFolders({JoinPath(TempFolder(), "program"), {}, {}});
  ForceDirectories(ProgramFolder());
  SaveFile(JoinPath(ProgramFolder(), "Quillbox.ini"), "[Quillbox]\r\nMinimum frequency=12\r\n");
  {
    OptionsFile options(data);
    EXPECT_EQ(options.ReadInteger("Minimum frequency", 30), 12);
    EXPECT_EQ(options.ReadInteger("KWIC Window", 5), 5);
    options.WriteInteger("Minimum frequency", 3);
    options.WriteFileName("Category List", JoinPath(TempFolder(), "words.cat"));
    options.Save();
  }
  EXPECT_NE(ReadFile(ChangeFileExt(data, ".OPT")).find("Category List=words.cat"), std::string::npos);
  EXPECT_EQ(OptionsFile(data).ReadFileName("Category List", ""), JoinPath(TempFolder(), "words.cat"));

  const std::string before = ReadFile(ChangeFileExt(data, ".OPT"));
  SaveFile(ChangeFileExt(data, ".WPJ"),
           "[Quillbox]\r\nMinimum frequency=7\r\nUnknown=kept\r\n[Colors]\r\nA=B=255\r\n");
  OptionsFile project(data);
  EXPECT_EQ(project.ReadInteger("Minimum frequency", 30), 7);
  EXPECT_EQ(project.WordColors().at("A=B"), clRed);
  project.WriteInteger("Minimum frequency", 8);
  project.Save();
  EXPECT_EQ(ReadFile(ChangeFileExt(data, ".OPT")), before);
  EXPECT_NE(ReadFile(ChangeFileExt(data, ".WPJ")).find("Unknown=kept"), std::string::npos);
  SetFolders({});
}

TEST(DataFile, FilterBehindAnIndexCondition) {
  const std::pair<const char*, const char*> cases[] = {
      {"!DELETED()", ""},
      {"(AGE>30) AND !DELETED()", "AGE>30"},
      {"(AGE>30) .and. .NOT.DELETED()", "AGE>30"},
      {"(A=1) OR (B=2) AND !DELETED()", "(A=1) OR (B=2)"},
      {"((A=1) OR (B=2)) AND !DELETED()", "(A=1) OR (B=2)"},
      {"A=1 AND NOT ( DELETED() )", "A=1"},
      {"A=1 OR !DELETED()", "A=1 OR !DELETED()"},
      {"NAME=')('", "NAME=')('"},
      {"", ""},
  };
  for (const auto& [condition, filter] : cases) EXPECT_EQ(FilterFromCondition(condition), filter) << condition;
}

TEST(DataFile, NoWindowCanSaveOverTheTableOrItsTexts) {
  const TableFolder folder("TEXT,M,10,0;", {{"Busy bees"}});
  const DataFile data(folder.Line());
  for (const char* name : {"Study.DBF", "Study.FPT"})
    EXPECT_THROW(SaveFile(folder.InFolder(name), "a report"), EFileError) << name;
}

TEST(DataFile, AnEncryptedTableIsRefused) {
  const TableFolder folder("TEXT,M,10,0;", {{"Busy bees"}});
  SaveFile(folder.DataFileName(), ReadFile(folder.DataFileName()).replace(15, 1, "\1"));
  EXPECT_THAT([&] { DataFile data(folder.Line()); },
              ::testing::ThrowsMessage<Exception>(::testing::HasSubstr("is encrypted")));
}

TEST(DataFile, HasTheCodePageOfItsFormattedMemos) {
  const TableFolder folder("TEXT,M,10,0;",
                           {{R"({\rtf1 plain})"}, {R"({\rtf1\ansi\ansicpg1251 \'cf\'f7\u1077?\u1083?\'fb})"}});
  EXPECT_TRUE(UseCodePageOf(folder.DataFileName()));
  EXPECT_EQ(ProcessCodePage(), CodePage::Windows1251);
  SetProcessCodePage(CodePage::Windows1252);
}

TEST(VariableDictionary, ReadsFilesOfOtherPrograms) {
  const TableFolder folder("SEX,C,1,0;", {});
  for (const std::string start : {"", "\xEF\xBB\xBF"}) {
    SaveFile(folder.InFolder("Study.STR"),
             start + "[Quillbox variables 1] \r\nSEX\t9\t\t\t\t\tGeschlecht für alle \r\n");
    SaveFile(folder.InFolder("Study.VLB"), start + "[Quillbox labels 1]\n[SEX]\n1 'Männlich' \t\n2 'Weiblich'\n");
    VariableDictionary variables;
    variables.Load(folder.DataFileName());
    EXPECT_EQ(variables.GetValueLabel("1", "SEX"), "M\xE4nnlich");
    ASSERT_NE(variables.Find("SEX"), nullptr);
    EXPECT_EQ(variables.Find("SEX")->Label, "Geschlecht f\xFCr alle");
  }
}

TEST(VariableDictionary, KnowsATurkishVariableInBothCases) {
  SetProcessCodePage(CodePage::Windows1254);
  const TableFolder folder("SEX,C,1,0;", {});
  SaveFile(folder.InFolder("Study.STR"), "[Quillbox variables 1]\r\nCİNSİYET\t9\r\nSınıf\t8\r\n");
  VariableDictionary variables;
  variables.Load(folder.DataFileName());
  EXPECT_TRUE(variables.IsMissing("9", "Cinsiyet"));
  EXPECT_TRUE(variables.IsMissing("8", "SINIF"));
  SetProcessCodePage(CodePage::Windows1252);
}

TEST(DataFile, BringsItsOwnCodePage) {
  const PeopleFolder folder({{"F", 30, "19900101", "\xCF\xF7\xE5\xEB\xFB"}});
  std::string table = ReadFile(folder.DataFileName());
  EXPECT_FALSE(UseCodePageOf(folder.DataFileName()));
  table[29] = '\xC9';  // Cyrillic letters
  SaveFile(folder.DataFileName(), table);
  EXPECT_TRUE(UseCodePageOf(folder.DataFileName()));
  EXPECT_EQ(ProcessCodePage(), CodePage::Windows1251);
  EXPECT_FALSE(UseCodePageOf(folder.DataFileName()));
  {
    DataFile data(folder.Line());
    data.Cases().First();
    EXPECT_EQ(AnsiToUtf8(data.Cases().Text(0).text), "\u041F\u0447\u0435\u043B\u044B");
  }
  SetProcessCodePage(CodePage::Windows1252);
}
