#include <cstdlib>

#include "platform/base/files.h"
#include "platform/base/registry.h"
#include "wordproc/ui/converters/word_converter.h"
#include "wordproc/ui/toolbar/tests/tools_window.h"

namespace quillbox::wp {
namespace {

class ConvertersTest : public ToolsWindowTest {
 protected:
  ConvertersTest() {
    const std::string settings = TempFileName("settings", "");
    ForceDirectories(settings);
    SetFolders({folders_.program, folders_.resources, settings});
    Load("old");
  }
  ~ConvertersTest() override {
    TFileDialog::Answer = {};
    SetFolders(folders_);
  }

  static void Register(const std::string& library, const std::string& name, const std::string& extensions) {
    TRegIniFile registry(TWPWordConverter::RegistryKey(ConverterDirection::Import));
    registry.WriteString(name, "Path", JoinPath(std::getenv("QUILLBOX_BUILD"), library));
    registry.WriteString(name, "Name", name);
    registry.WriteString(name, "Extensions", extensions);
  }
  bool Open(const std::string& name, int filter_index) {
    TFileDialog::Answer = [=, this](TFileDialog& dialog) {
      filter = dialog.Filter;
      dialog.FilterIndex = filter_index;
      return name;
    };
    return editor->Files.OpenDialog();
  }

  std::string filter;

 private:
  FolderSettings folders_{ProgramFolder(), ResourceFolder(), SettingsFolder()};
};

TEST_F(ConvertersTest, WithoutAnyTheExtensionOrTheFilterChoosesTheReader) {
  const std::string page = TempFileName("page", ".htm"), other = TempFileName("page", ".doc");
  for (const std::string& name : {page, other}) SaveFile(name, "<b>x</b>");
  EXPECT_TRUE(Open(page, 1));
  EXPECT_EQ(filter, "RTF Text|*.RTF|HTML Text|*.HTML;*.HTM|ANSI Text|*.TXT;*.*|");
  EXPECT_EQ(editor->GetText(), "x");
  EXPECT_TRUE(Open(other, 3));
  EXPECT_EQ(editor->GetText(), "<b>x</b>");
  EXPECT_EQ(editor->Io().TextLoadFormat, "AUTO");
}

TEST_F(ConvertersTest, AFileOfAnotherKindIsNeverTheOneThatSaveWrites) {
  const std::string picture = TempFileName("rose", ".png"), table = TempFileName("cases", ".csv");
  SaveFile(picture, std::string("\x89PNG\r\n\x1A\n\0\0", 10));
  SaveFile(table, "a,b");
  EXPECT_FALSE(Open(picture, 1));
  SaveFile(picture, "PK\x03\x04 word/document.xml");
  EXPECT_FALSE(Open(picture, 3));
  EXPECT_NE(messages.back().find("Save it there as RTF"), std::string::npos);
  EXPECT_EQ(editor->GetText(), "old");
  EXPECT_TRUE(Open(table, 3));
  EXPECT_EQ(editor->Files.GetLastFileName(), "");
}

TEST_F(ConvertersTest, TheTextIsReplacedOnlyWhenTheConverterSucceeds) {
  Register("missing.so", "Gone", "abc");
  Register("libsample_converter.so", "Sample", "abc abd");
  EXPECT_FALSE(Open("a.abc", 4));
  EXPECT_TRUE(filter.ends_with("|Gone|*.abc|Sample|*.abc;*.abd")) << filter;
  EXPECT_FALSE(Open("foreign.abc", 5));
  EXPECT_FALSE(Open("cancelled.abc", 5));
  ASSERT_EQ(messages.size(), 3U);
  EXPECT_TRUE(messages[1].ends_with(":Unknown Format"));
  EXPECT_EQ(messages[2], "Conversion canceled by user");
  EXPECT_EQ(editor->GetText(), "old");
  EXPECT_TRUE(Open("a.abc", 5));
  EXPECT_EQ(editor->GetText(), "converted");
  EXPECT_NE(editor->Files.GetLastFileName(), "a.abc");  // Save would put RTF in place of the foreign file

  TWPWordConverter converter;
  converter.ListConverters(nullptr, ConverterDirection::Import);
  TMemoryStream rtf;
  for (const auto& [name, code] : {std::pair{"a.ABC", 0}, {"cancelled.abd", 13}, {"foreign.abc", 5}, {"a.xyz", 14}})
    EXPECT_EQ(converter.Convert(name, rtf, -1), code) << name;
}

}  // namespace
}  // namespace quillbox::wp
