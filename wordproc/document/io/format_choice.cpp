#include "wordproc/document/io/format_choice.h"

#include <algorithm>
#include <array>

#include "platform/base/collation.h"
#include "wordproc/document/defs/class_registry.h"
#include "wordproc/document/defs/defaults.h"
#include "wordproc/document/defs/errors.h"

namespace quillbox::wp {
namespace {

constexpr std::string_view kLeadingBlanks = " \n\r\t\b";
constexpr std::string_view kRtfStart = "{\\rtf";
constexpr size_t kSearchedForTags = 2000;
constexpr size_t kLongestTag = 8;
constexpr std::array<std::string_view, 7> kTellingTags = {"html", "b", "p", "br", "title", "body", "h1"};

bool HasHtmlTag(std::string_view content) {
  content = content.substr(0, kSearchedForTags);
  content = content.substr(0, content.find('\0'));
  for (size_t open = content.find('<'); open != std::string_view::npos;) {
    const std::string_view inside = content.substr(open + 1, kLongestTag + 1);
    const size_t end = inside.find_first_of(">\r");
    const auto is_this = [&](std::string_view tag) { return SameText(tag, inside.substr(0, end)); };
    if (end != std::string_view::npos && inside[end] == '>' &&
        std::any_of(kTellingTags.begin(), kTellingTags.end(), is_this))
      return true;
    open = content.find('<', open + 1 + std::min(end, inside.size()));
  }
  return false;
}

bool IsAutomatic(std::string_view format) { return format.empty() || SameText(format, "AUTO"); }

std::optional<TextFormat> NamedFormat(std::string_view format, std::string_view extension) {
  if (!IsAutomatic(format)) extension = {};
  if (SameText(format, "RTF") || extension == ".RTF" || extension == ".DOC") return TextFormat::Rtf;
  if (SameText(format, "HTML") || extension == ".HTM" || extension == ".HTML") return TextFormat::Html;
  if (SameText(format, "ANSI") || extension == ".TXT") return TextFormat::Plain;
  return std::nullopt;
}

template <class T>
std::unique_ptr<T> Create(const std::string& class_name, ClassRole role) {
  const ClassFactory* factory = WPFindClass(class_name, role);
  if (!factory) throw EWPIOClassError("Class " + class_name + " not found");
  return std::unique_ptr<T>(static_cast<T*>((*factory)()));
}

}  // namespace

TextFormat SniffFormat(std::string_view content) {
  const size_t start = std::min(content.find_first_not_of(kLeadingBlanks), content.size());
  if (content.substr(start).starts_with(kRtfStart)) return TextFormat::Rtf;
  return HasHtmlTag(content) ? TextFormat::Html : TextFormat::Plain;
}

TextFormat SniffFormat(TStream& stream) {
  const std::int64_t position = stream.GetPosition();
  std::string head;
  std::array<char, kSearchedForTags> block;
  const auto read_block = [&] {
    const std::int64_t count = std::max<std::int64_t>(stream.Read(block.data(), block.size()), 0);
    head.append(block.data(), count);
    return std::string_view(block.data(), count);
  };
  std::string_view read = read_block();
  while (!read.empty() && read.find_first_not_of(kLeadingBlanks) == std::string_view::npos) read = read_block();
  if (read.size() == block.size()) read_block();  // the first word may reach into the next block
  stream.SetPosition(position);
  return SniffFormat(head);
}

std::string ChooseReader(std::string_view format, std::string_view extension, TStream& stream) {
  const std::optional<TextFormat> named = NamedFormat(format, extension);
  if (!named && !IsAutomatic(format)) return std::string(format);
  const TDefaultReaderWriter& classes = WPDefaultReaderWriter();
  switch (named ? *named : SniffFormat(stream)) {
    case TextFormat::Rtf: return classes.RTFReader;
    case TextFormat::Html: return classes.HTMLReader;
    default: return classes.TextReader;
  }
}

std::string ChooseWriter(std::string_view format, std::string_view extension, TextFormat otherwise) {
  const std::optional<TextFormat> named = NamedFormat(format, extension);
  if (!named && !IsAutomatic(format)) return std::string(format);
  const TDefaultReaderWriter& classes = WPDefaultReaderWriter();
  switch (named.value_or(otherwise)) {
    case TextFormat::Rtf: return classes.RTFWriter;
    case TextFormat::Html: return classes.HTMLWriter;
    default: return classes.TextWriter;
  }
}

std::unique_ptr<TWPCustomTextReader> CreateReader(const std::string& class_name) {
  return Create<TWPCustomTextReader>(class_name, ClassRole::Reader);
}

std::unique_ptr<TWPCustomTextWriter> CreateWriter(const std::string& class_name) {
  return Create<TWPCustomTextWriter>(class_name, ClassRole::Writer);
}

}  // namespace quillbox::wp
