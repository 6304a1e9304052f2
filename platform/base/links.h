#pragma once

#include <string>
#include <string_view>

namespace quillbox {

// A folder may come from somebody else, with symbolic links to any file of the user's in it. Whoever knows such a
// folder judges, while it lives, every file that is opened or replaced: by its name, and by the place where it
// really lies (RealPath). That is asked of the file when it is open, so no link can come between.
class FileJudge {
 public:
  FileJudge();
  virtual ~FileJudge();
  virtual void Judge(const std::string& name, const std::string& place) = 0;  // raises when it must stay closed
};
void JudgeFile(std::string_view name, const std::string& place);
void JudgeOpened(std::string_view name, int file);  // closes it when it raises

// The same file by a name without links.
std::string NameBehindLinks(std::string_view name);

}  // namespace quillbox
