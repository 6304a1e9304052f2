#include "wordproc/ui/converters/word_converter.h"

#include <array>

#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/reference_property.h"
#include "platform/base/registry.h"
#include "wordproc/document/defs/published.h"
#include "wordproc/ui/converters/converter_library.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

constexpr size_t kLongestValue = 254;
constexpr int kWrongFormat = 5;
constexpr int kNoConverter = 14;
constexpr std::array kMessages{"Unknown Format",
                               "Could not open user file",
                               "Error during read",
                               "Error opening conversion file",
                               "Error during write",
                               "Invalid data in conversion file",
                               "Error opening exception file",
                               "Error writing exception file",
                               "Out of memory",
                               "Invalid document",
                               "Out of space on output",
                               "Conversion file too large for target",
                               "Internal Error",
                               "Conversion canceled by user",
                               "Unknown file format"};

struct Attempt {
  int code = kNoConverter;
  std::string message;
};

std::string AfterEquals(const std::string& line) {
  const size_t equals = line.find('=');
  return equals == std::string::npos ? std::string() : line.substr(equals + 1);
}

std::string Masks(const std::string& extensions) {
  std::string masks = "*.";
  for (const char c : extensions) masks += c == ' ' ? ";*." : std::string(1, c);
  return masks;
}

Attempt Run(const std::string& path, const std::string& file_name, TMemoryStream& target) {
  const ConverterLibrary library(path);
  if (!library.CanImport()) return {};
  target.Clear();
  std::string rtf;
  const std::optional<int> result = library.Import(file_name, rtf);
  if (!result) return {kWrongFormat, "\r" + path + ":" + kMessages[0]};
  const int code = std::abs(*result);
  if (code > kNoConverter) return {code, "The converter reports error " + IntToStr(code)};
  if (code != 0) return {code, kMessages[static_cast<size_t>(code)]};
  target.Write(rtf.data(), static_cast<std::int64_t>(rtf.size()));
  return {0, {}};
}

}  // namespace

const ClassInfo& TWPWordConverter::Info() {
  using C = TWPWordConverter;
  static const ClassInfo info = [] {
    ClassTable<C> table("TWPWordConverter", TComponent::Info());
    table.Add(Reference<C, TWPCustomRtfEdit>("Source", &C::GetSource, &C::SetSource))
        .Add(Setting<C>("AsString", &C::GetAsString, &C::SetAsString))
        .NeverStored()
        .Field("Format", &C::Format, std::int64_t{-1})
        .Field("InsertLoad", &C::InsertLoad, false)
        .Field("SelectionSave", &C::SelectionSave, false);
    PropertyInfo converters = Part<C>("Converters", &C::converters_);
    converters.set = nullptr;  // they are the registry's
    table.Add(std::move(converters));
    return table;
  }();
  return info;
}

TWPCustomRtfEdit* TWPWordConverter::GetSource() const { return static_cast<TWPCustomRtfEdit*>(source_.Get()); }
void TWPWordConverter::SetSource(TWPCustomRtfEdit* editor) { source_ = editor; }

std::string TWPWordConverter::GetAsString() {
  TMemoryStream stream;
  WriteToStream(stream);
  return {stream.Memory(), stream.Memory() + stream.GetSize()};
}

void TWPWordConverter::SetAsString(const std::string& text) {
  TMemoryStream stream(text);
  ReadFromStream(stream);
}

std::string TWPWordConverter::RegistryKey(ConverterDirection direction) {
  return direction == ConverterDirection::Import ? R"(SOFTWARE\Shared Tools\Text Converters\Import)"
                                                 : R"(SOFTWARE\Shared Tools\Text Converters\Export)";
}

void TWPWordConverter::ListConverters(TStrings* filters, ConverterDirection direction) {
  converters_.Clear();
  const TRegIniFile registry(RegistryKey(direction));
  for (const std::string& key : registry.SubKeys()) {
    const auto value = [&](const char* name, const std::string& fallback) {
      const std::string text = registry.ReadString(key, name, fallback);
      return text.size() > kLongestValue ? fallback : text;
    };
    const std::string path = value("Path", key), name = value("Name", ""), extensions = value("Extensions", "");
    if (name.empty() || extensions.empty()) continue;
    if (filters) filters->Add(path + "=" + name + "|" + Masks(extensions));
    converters_.Add(" " + UpperCase(extensions) + "=" + path);
  }
}

std::string TWPWordConverter::BuildFilter(const TStrings& filters) {
  std::string filter;
  for (int i = 0; i < filters.GetCount(); ++i) {
    const std::string part = AfterEquals(filters[i]);
    if (!part.empty()) filter += (filter.empty() ? "" : "|") + part;
  }
  return filter;
}

int TWPWordConverter::Convert(const std::string& file_name, TMemoryStream& rtf, int index) {
  if (index >= converters_.GetCount()) return kNoConverter;
  if (index >= 0) {
    const Attempt attempt = Run(AfterEquals(converters_[index]), file_name, rtf);
    if (!attempt.message.empty()) throw Exception(attempt.message);
    return attempt.code;
  }
  const std::string extension = UpperCase(ExtractFileExt(file_name));
  int code = kNoConverter;
  for (int i = 0; i < converters_.GetCount() && code != 0 && extension.size() > 1; ++i) {
    const std::string line = converters_[i];
    if (line.substr(0, line.find('=')).find(" " + extension.substr(1)) == std::string::npos) continue;
    const Attempt attempt = Run(AfterEquals(line), file_name, rtf);
    if (attempt.code == 0 || !attempt.message.empty()) code = attempt.code;
  }
  return code;
}

bool TWPWordConverter::ImportFile(const std::string& file_name) {
  TMemoryStream rtf;
  TWPCustomRtfEdit* editor = GetSource();
  if (!editor || Convert(file_name, rtf, Format) != 0) return false;
  const auto load = [&](TWPRTFText& text) {
    const ScopedValue format(text.Io.TextLoadFormat, "RTF");
    const ScopedValue name(text.Io.LastFileName, {});
    rtf.SetPosition(0);
    return text.Io.LoadFromFileStream(rtf, file_name);
  };
  auto* rich_text = dynamic_cast<TWPCustomRichText*>(editor);
  if (rich_text && !InsertLoad) {
    if (!rich_text->Files.ReplaceText(load)) return false;
    rich_text->Files.SetLastFileName({});  // Save must ask: it would put RTF in place of the foreign file
    rich_text->Files.InitialDir = ExtractFileDir(file_name);
    return true;
  }
  if (TWPRTFText trial; load(trial) != IoResult::Ok) return false;
  return editor->ApplyEdit([&] {
    if (!InsertLoad) editor->Clear();
    load(editor->Document());
    editor->Reformat();
  });
}

}  // namespace quillbox::wp
