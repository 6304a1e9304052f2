#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/data/engine/files/table_layout.h"

namespace quillbox {

// Reads and writes fields in the bytes of a record as the file has them. Texts
// are in the page of the process. Memos are only numbers here.
class RecordFields {
 public:
  explicit RecordFields(const TableLayout& layout) : layout_(&layout) {}

  // --- reading ---
  bool IsEmpty(const FieldInfo& field, const char* record) const;
  // Bytes of a string, without what the field does not use, in the page of the file.
  std::string_view Bytes(const FieldInfo& field, const char* record) const;
  double Number(const FieldInfo& field,
                const char* record) const;  // also logical (0, 1), date, time stamp in ms
  std::uint32_t MemoBlock(const FieldInfo& field, const char* record) const;
  void GetText(const FieldInfo& field, const char* record,
               std::string& text) const;  // strings at full length

  bool DifferInMemosOnly(const char* a, const char* b) const;

  // The record as the data sets see it; the places are those of the file.
  void MakeImage(const char* record, char* image) const;

  // --- writing ---
  void Clear(char* record) const;
  void SetEmpty(const FieldInfo& field, char* record) const;
  void SetText(const FieldInfo& field, char* record, std::string_view text,
               const TextOrigins* origins = nullptr) const;
  void SetImageBytes(const FieldInfo& field, char* record, std::string_view bytes) const;  // as in the image
  void SetMemoBlock(const FieldInfo& field, char* record, std::uint32_t block) const;

  const TextEncoding& Encoding() const { return layout_->encoding; }

 private:
  bool Flag(int bit, const char* record) const;
  void SetFlag(int bit, char* record, bool on) const;
  void SetNumber(const FieldInfo& field, char* record, double value) const;
  void SetDigits(const FieldInfo& field, char* record, std::string_view digits) const;  // right-aligned
  [[noreturn]] static void Refuse(const FieldInfo& field, std::string_view value);
  const TableLayout* layout_;
};

// The number at the start of a text; 0 without one. Blanks before it are passed over.
double ParseNumber(std::string_view text);
std::string NumberText(double value, int decimals);  // "12.50"
std::string ShortestNumber(double value);            // "12.5"

}  // namespace quillbox
