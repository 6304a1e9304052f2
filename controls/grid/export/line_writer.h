#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "controls/grid/grid_types.h"
#include "platform/base/files.h"

namespace quillbox {

// Lines on their way into a file; nothing of the old file is lost before all are written.
class LineWriter {
 public:
  explicit LineWriter(TStream& stream) : stream_(stream) {}
  ~LineWriter() = default;
  void Text(std::string_view text) {
    buffer_ += text;
    if (buffer_.size() > 1 << 16) Flush();
  }
  void Line(std::string_view text) {
    Text(text);
    buffer_ += "\r\n";
  }
  void Flush() {
    stream_.WriteText(buffer_);
    buffer_.clear();
  }

 private:
  TStream& stream_;
  std::string buffer_;
};

inline void RequireWritable(const std::string& file_name) {
  if (!FileIsWritable(file_name)) throw EAdvGridError("Cannot Create file " + file_name);
}

// With `append` the lines come behind those that the file has.
inline void WriteLines(const std::string& file_name, bool append, const std::function<void(LineWriter&)>& write) {
  RequireWritable(file_name);
  const std::string old = append && FileExists(file_name) ? ReadFile(file_name) : std::string();
  SaveFile(file_name, [&](TStream& stream) {
    LineWriter lines(stream);
    lines.Text(old);
    if (!old.empty() && old.back() != '\n') lines.Line("");
    write(lines);
    lines.Flush();
  });
}

}  // namespace quillbox
