#pragma once

#include <map>
#include <optional>
#include <set>

#include "wordproc/formats/rtf/reading/fonts_and_colors.h"

namespace quillbox::wp::rtf {

// Numbering: the old \pn groups, and the list table with \ls and \ilvl. The file's first list
// becomes the outline group; each further one gets a group of its own when it is first used.
// What is inserted into a text with lists leaves their look alone.
class Lists {
 public:
  Lists(Reading& reading, FontTable& fonts) : reading_(reading), fonts_(fonts) {}

  void Begin(const Command& command);  // a destination
  void Apply(const Command& command);
  bool IsReadingLevel() const;
  void ApplyToLevel(const Command& command);  // a character or paragraph word
  void FitToParagraphs();                     // once they are read

 private:
  struct List {
    std::vector<TWPRTFNumberingStyle> levels;
    int id = 0;
    int position = 0;  // in the file, from 1
    int group = 0;
  };
  void BeginNumbering(int level, bool of_section);
  void EndNumbering();
  void EndSectionNumbering();
  void EndLevel();
  void EndList();
  void SplitLevelText(int level);
  void Store(const TWPRTFNumberingStyle& read, int group, int level);
  bool JoinsOtherLists();
  int GroupOf(List& list);
  void SelectList(int override_number);
  void SelectLevel(int level);

  Reading& reading_;
  FontTable& fonts_;
  TWPRTFNumberingStyle level_;  // being read
  std::u16string level_text_;
  bool tab_follows_ = false;  // the number, and nothing tells how far it reaches
  int start_ = 0;
  List list_;                     // being read
  std::map<int, List> lists_;     // by id
  std::map<int, int> overrides_;  // the ids of the lists that \ls names
  int override_id_ = 0;
  int override_count_ = 0;
  std::set<TWPRTFNumberingStyle*> until_tab_;
  std::optional<bool> joins_other_lists_;
  int last_group_ = 0;
  std::pair<int, int> given_indents_;  // left and first, as the list gave them to the paragraph
};

}  // namespace quillbox::wp::rtf
