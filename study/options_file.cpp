#include "study/options_file.h"

#include <algorithm>

#include "platform/base/code_pages.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/unicode.h"
#include "wordproc/document/defs/names.h"

namespace quillbox::study {
namespace {

constexpr const char *kCodePage = "Code page", *kToldKey = "Told about texts";
// Studies once stored words of all the user's lists here, which must not be passed on.
constexpr const char* kFormerKeys[] = {
    "Told about entries",     "Told about apostrophes",      "Told about names",
    "Told about namesakes",   "Category List losses",        "Exclusion List losses",
    "Exclusion List counted", "Stemming exceptions counted", "Word lists counted"};

// A letter that the process code page lacks stays itself, as in all names of files.
std::string FileNameFromCodePage(std::string_view name, CodePage page) {
  std::string out;
  for (const char c : name) {
    std::string letter;
    AppendUtf8(code_pages::ToUnicode(code_pages::FindPage(page), static_cast<unsigned char>(c)), letter);
    out += letter.size() == 1 ? letter : NameFromSystem(letter);
  }
  return out;
}

// Names of codes spell out the letters that the process code page lacks.
std::string CodesFromCodePage(std::string_view codes, CodePage page) {
  std::string spelled;
  for (const char c : codes) {
    std::u16string letter;
    AppendCodePoint(code_pages::ToUnicode(code_pages::FindPage(page), static_cast<unsigned char>(c)), letter);
    spelled += wp::EncodeName(letter);
  }
  return wp::EncodeName(wp::DecodeName(spelled));
}

std::string OptionsName(const std::string& data_file) {
  const std::string project = ChangeFileExt(data_file, ".WPJ");
  return FileExists(project) ? project : ChangeFileExt(data_file, ".OPT");
}

}  // namespace

std::string ProgramIniPath() { return JoinPath(ProgramFolder(), "Quillbox.ini"); }

OptionsFile::OptionsFile(const std::string& data_file)
    : folder_(ExtractFileDir(data_file)),
      file_(std::make_unique<TIniFile>(OptionsName(data_file), Links::Replace)),
      defaults_(ProgramIniPath()) {
  for (const char* key : kFormerKeys) file_->DeleteKey(kSection, key);
  // Newer data may have brought another page since.
  const int current = static_cast<int>(ProcessCodePage());
  const auto page = static_cast<CodePage>(file_->ReadInteger(kSection, kCodePage, current));
  if (page == ProcessCodePage()) return;
  TStringList keys;
  file_->ReadSection(kSection, keys);
  for (int i = 0; i < keys.GetCount(); ++i) {
    const std::string key = keys.Get(i), value = ReadString(key, {});
    const auto convert = key == kDictionaryKey || key == kExclusionKey ? FileNameFromCodePage
                         : key.ends_with(kCodesKey)                    ? CodesFromCodePage
                                                                       : FromCodePage;
    WriteString(key, convert(value, page));
  }
  WriteInteger(kCodePage, current);
}

void OptionsFile::Save() {
  WriteInteger(kCodePage, static_cast<int>(ProcessCodePage()));
  file_->UpdateFile();
}

bool OptionsFile::IsNews(const std::string& thing) {
  std::vector<std::string> told = ReadList(kToldKey);
  if (std::ranges::find(told, thing) != told.end()) return false;
  told.push_back(thing);
  WriteList(kToldKey, told);
  return true;
}

std::string OptionsFile::ReadString(const std::string& key, const std::string& fallback) const {
  if (file_->ValueExists(kSection, key)) return file_->ReadString(kSection, key, fallback);
  return defaults_.ReadString(kSection, key, fallback);
}

int OptionsFile::ReadInteger(const std::string& key, int fallback) const {
  return static_cast<int>(StrToIntDef(ReadString(key, {}), fallback));
}

bool OptionsFile::ReadBool(const std::string& key, bool fallback) const {
  return ReadInteger(key, fallback ? 1 : 0) != 0;
}

std::vector<std::string> OptionsFile::ReadList(const std::string& key) const {
  const std::string joined = ReadString(key, {});
  std::vector<std::string> texts;
  for (size_t at = 0; at < joined.size();) {
    const size_t end = std::min(joined.find('\t', at), joined.size());
    if (end > at) texts.push_back(joined.substr(at, end - at));
    at = end + 1;
  }
  return texts;
}

void OptionsFile::WriteList(const std::string& key, const std::vector<std::string>& texts) {
  std::string joined;
  for (const std::string& text : texts) joined.append(joined.empty() ? "" : "\t").append(text);
  WriteString(key, joined);
}

std::string OptionsFile::ReadFileName(const std::string& key, const std::string& fallback) const {
  const std::string name = ReadString(key, fallback);
  const bool absolute = !name.empty() && (name[0] == '/' || name[0] == '\\');
  return name.empty() || name == fallback || absolute ? name : JoinPath(folder_, name);
}

void OptionsFile::WriteFileName(const std::string& key, const std::string& name) {
  WriteString(key, name.empty() ? name : RelativeTo(folder_, name));
}

std::map<std::string, TColor> OptionsFile::WordColors() const {
  std::map<std::string, TColor> colors;
  TStringList lines;
  file_->ReadSectionValues("Colors", lines);
  for (int i = 0; i < lines.GetCount(); ++i) {
    const std::string line = lines.Get(i);
    const auto sign = line.rfind('=');
    std::int64_t color;
    if (sign != std::string::npos && TryStrToInt(line.substr(sign + 1), color))
      colors[line.substr(0, sign)] = static_cast<TColor>(color & 0xFFFFFF);
  }
  return colors;
}

}  // namespace quillbox::study
