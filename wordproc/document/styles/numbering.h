#pragma once

#include <array>
#include <string>

#include "wordproc/document/lists/published_items.h"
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

struct NumberingValues : NumberingLook {
  int Number = 0;  // by which paragraphs name it
  int IndentLeft = 0;
  int IndentFirst = 0;
  int ListId = 0;  // of the file's list that it came from
  TWPRTFNumberingStyleLocked Locked;
};

class TWPRTFNumberingStyle : public ValueItem<NumberingValues> {
 public:
  TWPRTFNumberingStyle() = default;
  explicit TWPRTFNumberingStyle(TCollection* collection);  // with the next number, at least 20
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;  // without the two indents

  std::u16string NumberText(int value) const;
  std::string GetDisplayName() const override;  // with its group and what is odd about it, for developers
};

std::u16string FormatNumber(int value, TWPNumberStyle style);

class TWPRTFNumberingStyleCollection : public ItemCollection<TWPRTFNumberingStyle> {
 public:
  using Levels = std::array<TWPRTFNumberingStyle*, kNumberingLevels>;  // [0] is level 1

  TWPRTFNumberingStyleCollection() { ResetDefaults(true); }

  int FindOrAddStyle(const NumberingLook& look);                   // an Indent or Size of 0 matches any
  TWPRTFNumberingStyle* GetGroupLevelStyle(int group, int level);  // added when missing
  // A negative number names the outline group.
  TWPRTFNumberingStyle* FindStyle(int number, int level) const;
  TWPRTFNumberingStyle* StyleOfParagraph(const ParProperties& par) const {
    return FindStyle(par.Number, par.NumLevel);
  }
  int LoadGroupLevels(int group, Levels& levels) const;  // how many there are

  void RemoveUnlocked();
  void ResetDefaults(bool keep_existing);

 private:
  TWPRTFNumberingStyle* FindInGroup(int group, int level) const;  // any level for 0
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
