#include "wordproc/document/defs/class_registry.h"

#include <map>

#include "platform/base/ansi.h"

namespace quillbox::wp {
namespace {

std::map<std::pair<ClassRole, std::string>, ClassFactory>& Classes() {
  static std::map<std::pair<ClassRole, std::string>, ClassFactory> classes;
  return classes;
}

}  // namespace

void WPRegisterClass(const std::string& name, ClassRole role, ClassFactory factory) {
  WPFailedObjectClasses().erase(LowerCase(name));
  Classes().try_emplace({role, LowerCase(name)}, std::move(factory));
}

const ClassFactory* WPFindClass(const std::string& name, ClassRole role) {
  const auto found = Classes().find({role, LowerCase(name)});
  return found == Classes().end() ? nullptr : &found->second;
}

std::set<std::string>& WPFailedObjectClasses() {
  static std::set<std::string> names;
  return names;
}

}  // namespace quillbox::wp
