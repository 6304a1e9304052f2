#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/passages.h"

namespace quillbox {

// The cases that a pass visits, one at a time, in the order of the active index:
// each has one or more text variables and the values of the further variables.
// Text variables and further variables are numbered from 0 here.
class CaseSource {
 public:
  virtual ~CaseSource() = default;

  // ---- The cursor ----
  virtual void First() = 0;
  virtual void Next() = 0;
  // Goes on by `count` cases. Past the end it stays on the last case with Eof() true.
  virtual void Skip(int count) = 0;
  virtual bool Eof() = 0;          // at once true after First() when there is no case
  virtual int CaseCount() = 0;     // for the progress; 0 when unknown
  virtual int Position() = 0;      // of the current case in the order, from 1
  virtual int RecordNumber() = 0;  // physical; it names the case everywhere in the program

  // ---- The current case ----
  // Lasts until the next text or case is asked for.
  virtual Passages Text(int text_variable) = 0;
  virtual std::string Value(int variable) = 0;
  // Of a date or time, whose text does not tell its order: days. None for other variables.
  virtual std::optional<double> Moment(int variable) { return std::nullopt; }
  // The first further variable that is empty, unreadable or a missing value; -1: all have a value.
  virtual int VariableWithoutValue() = 0;

  // ---- The variables ----
  virtual int TextVariableCount() const = 0;
  virtual int OtherVariableCount() const = 0;
  virtual std::string TextVariableName(int text_variable) const = 0;
  virtual std::string VariableName(int variable) const = 0;
  virtual bool IsMemo(int text_variable) const = 0;  // may hold paragraphs
  virtual std::string ValueLabel(int variable, const std::string& value) const { return value; }
};

// Cases held in memory, for tests and for text that lies in no table.
class MemoryCaseSource : public CaseSource {
 public:
  struct Case {
    std::vector<std::string> texts;   // one for each text variable
    std::vector<std::string> values;  // one for each further variable
    int record_number = 0;            // 0: its place in the list, from 1
  };

  // `variables` names the text variables first, then the further variables.
  MemoryCaseSource(std::vector<std::string> text_variables, std::vector<std::string> variables)
      : text_names_(std::move(text_variables)), names_(std::move(variables)) {}
  // One text variable, no further ones.
  explicit MemoryCaseSource(const std::vector<std::string>& texts) : text_names_{"TEXT"} {
    for (const auto& text : texts) cases.push_back({{text}, {}, 0});
  }

  std::vector<Case> cases;
  bool memo = true;

  void First() override { at_ = 0, end_ = cases.empty(); }
  void Next() override { Skip(1); }
  void Skip(int count) override {
    if (at_ + count < Size()) {
      at_ += count;
    } else {
      at_ = Size() - 1;
      end_ = true;
    }
  }
  bool Eof() override { return end_; }
  int CaseCount() override { return Size(); }
  int Position() override { return at_ + 1; }
  int RecordNumber() override { return cases[at_].record_number ? cases[at_].record_number : at_ + 1; }
  Passages Text(int text_variable) override { return cases[at_].texts[text_variable]; }
  std::string Value(int variable) override { return cases[at_].values[variable]; }
  int VariableWithoutValue() override {
    const auto& values = cases[at_].values;
    const auto empty = std::ranges::find(values, "");
    return empty == values.end() ? -1 : static_cast<int>(empty - values.begin());
  }
  int TextVariableCount() const override { return static_cast<int>(text_names_.size()); }
  int OtherVariableCount() const override { return static_cast<int>(names_.size()); }
  std::string TextVariableName(int text_variable) const override { return text_names_[text_variable]; }
  std::string VariableName(int variable) const override { return names_[variable]; }
  bool IsMemo(int text_variable) const override { return memo; }

 private:
  int Size() const { return static_cast<int>(cases.size()); }
  std::vector<std::string> text_names_, names_;
  int at_ = 0;
  bool end_ = true;
};

}  // namespace quillbox
