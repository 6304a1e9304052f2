#pragma once

#include <string>
#include <string_view>

#include "platform/data/engine/text/common_runs.h"
#include "platform/data/engine/text/text_encoding.h"

namespace quillbox {

// The texts of one field between the file and the program.
class StoredText {
 public:
  // `soft_breaks`: the file marks where an old editor wrapped its lines; they read as blanks.
  explicit StoredText(const TextEncoding& encoding, bool soft_breaks = false)
      : encoding_(encoding), soft_breaks_(soft_breaks && !encoding.IsUtf8()) {}

  bool Plain() const { return encoding_.Same() && !soft_breaks_; }  // shown as it is stored
  void Show(std::string& text) const;                               // in place

  // The bytes for `text`, which is an edit of what `old_stored` shows: characters that were
  // only shown by a stand-in stay as they were. `origins` says where these went; without it a
  // comparison of the texts has to. Raises kAdsValueRefused, naming `column`, rather than lose a character.
  std::string Store(std::string_view text, std::string_view old_stored, const std::string& column,
                    const TextOrigins* origins = nullptr) const;

 private:
  bool NamesItsOwnEncoding(std::string_view text) const;
  std::size_t SoftBreakAt(std::string_view stored) const;  // its length, or 0

  const TextEncoding& encoding_;
  bool soft_breaks_;
};

}  // namespace quillbox
