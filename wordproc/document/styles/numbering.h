#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "wordproc/document/text/paragraph.h"

namespace quillbox::wp {

class TWPRTFText;

inline constexpr int kNumberingLevels = 9;
inline constexpr int kOutlineGroup = 1;

enum NumberingLock : std::uint8_t { wpClearDoesNotDelete, wpLoadDoesNotOverride };
using TWPRTFNumberingStyleLocked = EnumSet<NumberingLock>;

// How a bullet or number looks.
struct NumberingLook {
  TWPNumberStyle Style = wp_none;
  std::u16string TextB;  // before the number
  std::u16string TextA;  // after it
  std::string Font;
  int Size = 0;
  int Indent = 0;
  int Group = 0;         // 0: a list of one level
  int LevelInGroup = 0;  // 1..9
  bool UsePrev = false;  // the numbers of the higher levels come first

  friend bool operator==(const NumberingLook&, const NumberingLook&) = default;
};

struct TWPRTFNumberingStyle : NumberingLook {
  int Number = 0;  // by which paragraphs name it
  int IndentLeft = 0;
  int IndentFirst = 0;
  int ListId = 0;  // of the file's list that it came from
  TWPRTFNumberingStyleLocked Locked;

  std::u16string NumberText(int value) const;
  void Assign(const TWPRTFNumberingStyle& source);  // without the two indents
};

std::u16string FormatNumber(int value, TWPNumberStyle style);

class TWPRTFNumberingStyleCollection {
 public:
  using Levels = std::array<TWPRTFNumberingStyle*, kNumberingLevels>;  // [0] is level 1

  TWPRTFNumberingStyleCollection() { ResetDefaults(true); }

  int Count() const { return static_cast<int>(items_.size()); }
  TWPRTFNumberingStyle& GetItem(int index) const { return *items_.at(index); }
  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }

  TWPRTFNumberingStyle& Add();                                     // with the next number, at least 20
  int FindOrAddStyle(const NumberingLook& look);                   // an Indent or Size of 0 matches any
  TWPRTFNumberingStyle* GetGroupLevelStyle(int group, int level);  // added when missing
  // A negative number names the outline group.
  TWPRTFNumberingStyle* FindStyle(int number, int level) const;
  TWPRTFNumberingStyle* StyleOfParagraph(const ParProperties& par) const {
    return FindStyle(par.Number, par.NumLevel);
  }
  int LoadGroupLevels(int group, Levels& levels) const;  // how many there are
  std::string GetDisplayName(const TWPRTFNumberingStyle& style) const;

  void RemoveUnlocked();
  void ResetDefaults(bool keep_existing);
  void Assign(const TWPRTFNumberingStyleCollection& source);

 private:
  TWPRTFNumberingStyle* FindInGroup(int group, int level) const;  // any level for 0
  std::vector<std::unique_ptr<TWPRTFNumberingStyle>> items_;
};

struct NumberingText {
  const TWPRTFNumberingStyle* style = nullptr;
  std::u16string text;
};
NumberingText GetNumberingText(const TWPRTFText& text, const TWPParRecord& par);

// Gives the paragraphs their NumberValue and marks those whose number changed. It walks
// the whole chain: call it when numbered paragraphs came, went or were filled.
void UpdateNumbering(TWPRTFText& text);  // the edited text
void UpdateNumbering(TWPRTFText& text, ParChain& chain);

}  // namespace quillbox::wp
