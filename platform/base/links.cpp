#include "platform/base/links.h"

#include <unistd.h>

#include <vector>

#include "platform/base/files.h"

namespace quillbox {
namespace {

// Each judges its own thread. Others open only what the program has written for itself, and can ask nobody.
thread_local std::vector<FileJudge*> judges;

}  // namespace

FileJudge::FileJudge() { judges.push_back(this); }
FileJudge::~FileJudge() { std::erase(judges, this); }

void JudgeFile(std::string_view name, const std::string& place) {
  for (FileJudge* judge : judges) judge->Judge(std::string(name), place);
}

void JudgeOpened(std::string_view name, int file) {
  try {
    const std::string place = RealPathOf(file);
    JudgeFile(name, place.empty() ? RealPath(name) : place);
  } catch (...) {
    close(file);
    throw;
  }
}

std::string NameBehindLinks(std::string_view name) { return NameFromSystem(RealPath(name)); }

}  // namespace quillbox
