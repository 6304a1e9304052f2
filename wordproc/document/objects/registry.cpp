#include "wordproc/document/objects/registry.h"

#include <algorithm>
#include <climits>
#include <filesystem>
#include <map>

#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "wordproc/document/objects/fields.h"
#include "wordproc/document/objects/line_and_image.h"

namespace quillbox::wp {
namespace {

// By extension, in lower case and with its dot.
std::map<std::string, std::string>& WPObjectExtList() {
  static std::map<std::string, std::string> classes;
  return classes;
}

std::string ExtensionKey(std::string_view extension) {
  return (extension.starts_with('.') ? "" : ".") + LowerCase(extension);
}

const ClassFactory* FindObjectClass(const std::string& name) {
  [[maybe_unused]] static const bool registered = [] {
    WPRegisterClasses<TWPObject, TWPObjectField, TWPTagField, TWPOHorzLine>();
    return true;
  }();
  return WPFindClass(name, ClassRole::TextObject);
}

}  // namespace

void WPRegisterObjectExt(const std::string& class_name, std::string_view extension) {
  WPObjectExtList()[ExtensionKey(extension)] = class_name;
}

std::string WPGetObjectClassForExt(std::string_view extension) {
  const auto found = WPObjectExtList().find(ExtensionKey(extension));
  return found == WPObjectExtList().end() ? std::string() : found->second;
}

ObjectPtr WPCreateObjectByClassName(const std::string& name) {
  const ClassFactory* factory = FindObjectClass(name);
  if (WPFailedObjectClasses().contains(LowerCase(name))) return nullptr;
  try {
    if (!factory) throw EClassNotFound("Class " + name + " not found");
    return AdoptObject(static_cast<TWPObject*>((*factory)()));
  } catch (...) {
    WPFailedObjectClasses().insert(LowerCase(name));
    throw;
  }
}

ObjectPtr WPCreateObjectForExt(std::string_view extension) {
  const std::string name = WPGetObjectClassForExt(extension);
  ObjectPtr object = name.empty() ? nullptr : WPCreateObjectByClassName(name);
  if (!object) return nullptr;
  object->SetWidthTW(object->GetNaturalWidth());
  object->SetHeightTW(object->GetNaturalHeight());
  return object;
}

ObjectPtr WPCreateObjectFromFile(const std::string& file_name, bool link) {
  ObjectPtr object = WPCreateObjectForExt(ExtractFileExt(file_name));
  if (!object) return nullptr;
  object->SetColor(clWindow);
  object->SetWidthTW(0);
  object->SetHeightTW(0);
  object->SizeSet = false;
  if (link)
    object->StreamName = file_name;
  else if (FileExists(file_name))
    object->LoadFromFile(file_name);
  return object;
}

ObjectPtr WPCreateObjectFromStream(TWPRTFText* text, TStream& stream) {
  try {
    // An unknown name is not remembered as failed: a document could fill that list without end.
    const std::string name = ReadObjectClassName(stream);
    ObjectPtr object = FindObjectClass(name) ? WPCreateObjectByClassName(name) : nullptr;
    if (!object) return nullptr;
    object->Text = text;
    object->ReadProperties(stream);
    return object;
  } catch (const std::exception&) {
    return nullptr;
  }
}

std::optional<std::string> ResolveLinkedFile(const std::string& folder, const std::string& name) {
  namespace fs = std::filesystem;
  if (folder.empty() || name.empty() || name.find('\0') != std::string::npos) return std::nullopt;
  const bool is_absolute = name.front() == '/' || name.front() == '\\';
  std::error_code error;
  const fs::path base = fs::canonical(NameToSystem(folder), error);
  if (error) return std::nullopt;
  const fs::path file = fs::canonical(NameToSystem(is_absolute ? name : JoinPath(folder, name)), error);
  if (error || std::mismatch(base.begin(), base.end(), file.begin(), file.end()).first != base.end())
    return std::nullopt;
  if (!fs::is_regular_file(file, error) || fs::file_size(file, error) > kMaxLinkedFileSize) return std::nullopt;
  return NameFromSystem(file.string());
}

std::string WPParseAttrString(std::string_view value) {
  if (value.starts_with('"')) value.remove_prefix(1);
  value.remove_prefix(std::min(value.find_first_not_of(' '), value.size()));
  return std::string(value.substr(0, value.find('"')));
}

int WPParseAttrInt(std::string_view value) {
  if (value.starts_with('"')) value.remove_prefix(1);
  std::int64_t number = 0;
  for (size_t i = 0; i < value.size() && IsDigit(value[i]); ++i)
    number = std::min<std::int64_t>(number * 10 + (value[i] - '0'), INT_MAX);
  return static_cast<int>(number);
}

std::string WPStripPathPrefix(std::string_view prefix, std::string_view path) {
  return std::string(AnsiSameText(path.substr(0, prefix.size()), prefix) ? path.substr(prefix.size()) : path);
}

}  // namespace quillbox::wp
