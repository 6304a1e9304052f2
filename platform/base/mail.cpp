#include "platform/base/mail.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <cstdlib>
#include <sstream>
#include <vector>

#include "platform/base/ansi.h"
#include "platform/base/files.h"

namespace quillbox {
namespace {

// Folders of the search path that are not absolute would let a file beside the user's data be run.
std::string FindHelper() {
  const char* search_path = std::getenv("PATH");
  std::istringstream folders(search_path ? search_path : "");
  for (std::string folder; std::getline(folders, folder, ':');)
    if (std::string path = folder + "/xdg-email"; folder.starts_with('/') && access(path.c_str(), X_OK) == 0)
      return path;
  return {};
}

// The helper fails at once or not at all, but it may last as long as the mail program does.
int AwaitEarlyEnd(pid_t helper) {
  constexpr int kLooks = 75, kMicrosecondsBetween = 20'000;
  static std::vector<pid_t> still_running;
  std::erase_if(still_running, [](pid_t earlier) { return waitpid(earlier, nullptr, WNOHANG) != 0; });
  for (int look = 0; look < kLooks; ++look) {
    int status = 0;
    if (waitpid(helper, &status, WNOHANG) == helper)
      return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
    usleep(kMicrosecondsBetween);
  }
  still_running.push_back(helper);
  return 0;
}

}  // namespace

bool CanSendMail() { return !FindHelper().empty(); }

int ComposeMail(const std::string& subject, const std::string& attachment) {
  std::vector<std::string> words{FindHelper(),        "--utf8",   "--subject",
                                 AnsiToUtf8(subject), "--attach", NameToSystem(ExpandFileName(attachment))};
  if (words[0].empty()) return ENOENT;
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  pid_t helper = 0;
  const int error = posix_spawn(&helper, arguments[0], nullptr, nullptr, arguments.data(), environ);
  return error != 0 ? error : AwaitEarlyEnd(helper);
}

std::string PlainMailLink(std::string_view link) {
  constexpr std::string_view kStart = "mailto:";
  link.remove_prefix(std::min(kStart.size(), link.size()));
  const std::string address(link.substr(0, link.find('?')));
  // Helpers part their arguments at quotes, commas and "&", written as they are or as "%27".
  const bool plain = std::all_of(address.begin(), address.end(), [](char c) {
    return static_cast<unsigned char>(c) >= 0x80 || std::isalnum(static_cast<unsigned char>(c)) ||
           std::string_view("@.+-_").find(c) != std::string_view::npos;
  });
  return plain && address.find('@', 1) != std::string::npos ? std::string(kStart) + address : std::string();
}

}  // namespace quillbox
