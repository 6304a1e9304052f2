#pragma once

#include "platform/base/lists.h"

namespace quillbox::memo {

class TKeywordMemo;

// The text of a memo as a list. Every change is an edit that can be undone.
class TKeywordMemoStrings : public TStrings {
 public:
  explicit TKeywordMemoStrings(TKeywordMemo& memo) : memo_(memo) {}
  void DefineProperties(TFiler& filer) override;  // "Strings", by paragraphs
  void Assign(const TPersistent& source) override;
  std::string GetTextStr() const override;
  void SetTextStr(std::string_view text) override;
  void Clear() override;
  void LoadFromStream(TStream& stream) override;
  void SaveToStream(TStream& stream) const override;

 protected:
  void SetUpdateState(bool updating) override;
  int AddParagraph(const std::string& text);  // returns its number
  void ReplaceRange(int from, int to, std::string_view text);
  TKeywordMemo& memo_;
};

// An item for each paragraph; an empty last one is not counted.
class TMemoParaStrings : public TKeywordMemoStrings {
 public:
  using TKeywordMemoStrings::TKeywordMemoStrings;
  std::string Get(int index) const override;
  int GetCount() const override;
  void Put(int index, const std::string& text) override;
  int Add(const std::string& text) override { return AddParagraph(text); }
  void Delete(int index) override;
  void Insert(int index, const std::string& text) override;
};

// An item for each display line; an empty last one is not counted.
class TMemoLinesStrings : public TKeywordMemoStrings {
 public:
  using TKeywordMemoStrings::TKeywordMemoStrings;
  std::string Get(int index) const override;
  int GetCount() const override;
  void Put(int index, const std::string& text) override;
  int Add(const std::string& text) override;
  void Delete(int index) override;
  void Insert(int index, const std::string& text) override;

 private:
  bool HasLine(int index) const;
};

}  // namespace quillbox::memo
