#include <algorithm>
#include <filesystem>

#include "outline/outline_tree.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

// The text file of an outline. Files are read in windows of 4096 bytes, each up to
// its last line end; that decides which lines are too long.
namespace quillbox::outline {
namespace {

constexpr size_t kWindow = 4096;
constexpr char kEndMark = '\x1A';

// Where the window that begins at `start` ends: behind the last line end in it, or at
// the end of the data. npos: a line does not fit in.
size_t WindowEnd(std::string_view data, size_t start) {
  if (data.size() - start < kWindow) return data.size();
  const size_t at = data.rfind('\r', start + kWindow - 2);
  if (at == std::string_view::npos || at <= start) return std::string_view::npos;
  return data[at + 1] == '\n' ? at + 2 : at + 1;
}

bool SameFile(const std::string& a, const std::string& b) {
  std::error_code error;
  return std::filesystem::equivalent(NameToSystem(a), NameToSystem(b), error);
}

}  // namespace

// ---- Reading ----

void TOutlineTree::Parse(std::string_view data) {
  TOutlineNodePlus* last = &root_;
  int last_depth = 0;
  size_t at = 0;
  while (at < data.size()) {
    const size_t end = WindowEnd(data, at);
    if (end == std::string_view::npos) throw EOutlineError("Line too long");
    while (at < end) {
      if (data[at] == kEndMark) return;
      const size_t text = std::min(data.find_first_not_of(" \t", at), end);
      size_t stop = text;
      while (stop < end && data[stop] != '\r' && data[stop] != kEndMark) ++stop;

      const int depth = static_cast<int>(text - at);
      TOutlineNodePlus* parent = last;
      if (last_depth < depth || last == &root_) {
        if (depth - last_depth > 1) throw EOutlineError("File load error");
      } else {
        for (int up = last_depth - depth + 1; up > 0; --up) {
          parent = parent->parent_;
          if (!parent) throw EOutlineError("File load error");
        }
      }
      TOutlineNodePlus* node = NewNode(std::string(data.substr(text, stop - text)));
      Attach(*node, *parent, nullptr);
      last = node;
      last_depth = depth;

      at = stop;
      if (at < end && data[at] == '\r') ++at;
      if (at < end && at > stop && data[at] == '\n') ++at;
    }
  }
}

void TOutlineTree::Load(std::string_view data, const std::string& source) {
  ++quiet_;
  Clear();
  incomplete_ = false;
  incomplete_source_.clear();
  const auto done = [this] {
    --quiet_;
    listener_->TreeLoaded();
  };
  try {
    Parse(data);
  } catch (...) {
    incomplete_ = true;
    incomplete_source_ = source;
    done();
    throw;
  }
  done();
}

void TOutlineTree::LoadFromStream(TStream& stream) { Load(stream.ReadToEnd(), {}); }

void TOutlineTree::LoadFromFile(const std::string& name) { Load(ReadFile(name), ExpandFileName(name)); }

// ---- Writing ----

std::string TOutlineTree::FileText(bool checked_only) {
  std::string text;
  for (const TOutlineNodePlus* node = root_.first_child_; node;) {
    const bool left_out =
        checked_only && !node->checked_ && !node->first_child_ && node->text_.find('(') != std::string::npos;
    if (!left_out) {
      text.append(node->level_ - 1, '\t');
      text += node->text_;
      text += "\r\n";
    }
    if (node->first_child_) {
      node = node->first_child_;
    } else {
      while (node && !node->next_) node = node->parent_;
      if (node) node = node->next_;
    }
  }
  // What could not be read back must not replace a file that can.
  for (size_t at = 0; at < text.size();) {
    const size_t end = WindowEnd(text, at);
    if (end == std::string::npos) {
      const size_t start = std::min(text.find_first_not_of("\t\r\n", at), text.size());
      throw EOutlineError(
          Format("The entry \"%s...\" is too long to be saved. Shorten it.", {text.substr(start, 40)}));
    }
    at = end;
  }
  return text;
}

void TOutlineTree::SaveToStream(TStream& stream, bool checked_only) { stream.WriteText(FileText(checked_only)); }

void TOutlineTree::SaveToFile(const std::string& name, bool checked_only) {
  if (!incomplete_source_.empty() && SameFile(name, incomplete_source_)) {
    throw EOutlineError(
        Format("\"%s\" could not be read whole when it was opened, so it is not written over. "
               "Save under another name.",
               {name}));
  }
  SaveFile(name, FileText(checked_only));
}

}  // namespace quillbox::outline
