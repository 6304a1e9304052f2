// The commands of the dictionary page, each on the entry that is meant.
#include <gtest/gtest.h>

#include "app/tests/main_window_fixture.h"
#include "controls/entry/outline.h"
#include "dictionaries/drag_list.h"
#include "platform/base/numbers.h"
#include "platform/ui/quick_hand.h"

using namespace quillbox;
using namespace quillbox::outline;
using namespace quillbox::study;
using namespace quillbox::testing;

namespace {

constexpr TShiftState kAlt{.alt = true};

class DictionaryCommandsTest : public MainWindowTest {
 protected:
  void Start(const std::string& dictionary, const std::string& options = "") {
    SaveFile(pets, dictionary);
    folder.WriteOptions("Category List=Pets.CAT\r\n" + options);
    Open(folder.Line());
  }
  TOutlineCPlus& Tree() { return Find<TOutlineCPlus>(*form, "ListBox"); }
  TPoint TextAt(int index) {
    constexpr int kBoxAndMargin = 26;
    const int height = Tree().GetItemHeight();
    const TOutlineNodePlus& node = *Tree().GetItem(index);
    return {node.GetLevel() * height + kBoxAndMargin,
            (Tree().Tree().RowOf(node) - Tree().GetTopRow()) * height + height / 2};
  }

  const TableFolder folder{"TEXT,M,10,0;", {{"The train and the bus"}}};
  const std::string pets = folder.InFolder("Pets.CAT");
};

// A dictionary as its lines alone, in the simplest way that can be right.
struct Model {
  struct Line {
    int level;
    std::string text;
    bool ticked = true;
  };
  std::vector<Line> lines;

  int Count() const { return static_cast<int>(lines.size()); }
  int End(int i) const {
    int end = i + 1;
    while (end < Count() && lines[end].level > lines[i].level) ++end;
    return end;
  }
  int Parent(int i) const {
    int up = i;
    while (up >= 0 && lines[up].level >= lines[i].level) --up;
    return up;
  }
  int Above(int i) const {  // the sibling, or -1
    for (int up = i - 1; up > Parent(i); --up)
      if (lines[up].level == lines[i].level) return up;
    return -1;
  }
  bool IsWord(int i) const {
    const size_t mark = lines[i].text.find(" (");
    return mark != std::string::npos && (End(i) == i + 1 || IsDigit(lines[i].text[mark + 2]));
  }
  std::string Key(int i) const {
    const std::string& text = lines[i].text;
    return IsWord(i) ? text.substr(0, text.find(" (") + 2) : text;
  }
  bool Holds(int category, const std::string& key, int but) const {
    for (int i = 0; i < Count(); ++i)
      if (i != but && Parent(i) == category && Key(i) == key) return true;
    return false;
  }
  bool HasTick(int category) const {
    return std::any_of(lines.begin() + category, lines.begin() + End(category),
                       [](const Line& l) { return l.ticked; });
  }
  // In front of `to`, as a child of `category`. False: it cannot stand there.
  bool Move(int i, int to, int category) {
    if (category != Parent(i) && Holds(category, Key(i), i)) return false;
    const int end = End(i), deeper = (category < 0 ? 1 : lines[category].level + 1) - lines[i].level;
    for (int k = i; k < end; ++k)
      if (lines[k].level + deeper > 10) return false;
    std::vector<Line> branch(lines.begin() + i, lines.begin() + end);
    for (Line& line : branch) line.level += deeper;
    lines.insert(lines.begin() + to, branch.begin(), branch.end());
    const int old = to <= i ? i + end - i : i;
    lines.erase(lines.begin() + old, lines.begin() + old + (end - i));
    return true;
  }
  std::string Text() const {
    std::string text;
    for (const Line& line : lines) text += std::string(line.level - 1, '\t') + line.text + "\n";
    return text;
  }
};

Model ModelOf(const std::string& text) {
  Model model;
  ForEachLine(text, [&](std::string_view line) {
    const size_t tabs = line.find_first_not_of('\t');
    model.lines.push_back({static_cast<int>(tabs) + 1, std::string(line.substr(tabs))});
  });
  return model;
}

}  // namespace

TEST_F(DictionaryCommandsTest, ActOnTheEntryThatIsMeant) {
  const std::string twins =
      "PEOPLE\n\tTRAIN (1)\n\tTRAIN\n\t\tBUS (1)\n\tΚΑΛΟ (1)\n\tΚΑΚΟ (0,5)\n"
      "PEOPLE\n\tTRAIN (1)\n\tΠΟΛΗ\n\t\tBUS (2)\n\t\tΠΟΛΥ (1)\n\tΠΟΛΥ\n\t\tBUS (1) note\n\t\tBus (1)\n"
      "PEOPLE (1)\nHEALTH (GENERAL)\n\tPEOPLE (1)\n\tR&D (-1)\n";
  Start(twins, "Select items=1\r\n");
  Model model = ModelOf(twins);
  RandomGenerator random(29);
  for (int step = 0; step < 300; ++step) {
    if (random.Next(40) == 0) {
      form->Close();
      Open(folder.Line());
    }
    if (model.Count() < 8) {
      model = ModelOf(twins);
      SaveFile(pets, twins);
      study->RefreshWordFiles();
      for (int k = 1; k <= model.Count(); ++k) Tree().GetItem(k)->SetChecked(true);
    }
    Tree().FullExpand();
    int i = random.Next(model.Count());
    Tree().SetSelectedItem(i + 1);
    if (random.Next(8) == 0) {  // somebody else adds an entry meanwhile
      const int before = random.Next(model.Count());
      const int category = model.Parent(before);
      const bool counts = category < 0 || model.HasTick(category);
      model.lines.insert(model.lines.begin() + before, {model.lines[before].level, "NEW" + IntToStr(step), counts});
      i += before <= i;
      SaveFile(pets, model.Text());
    }
    const Model old = model;
    const std::string name = model.lines[i].text;
    const int what = random.Next(11), parent = model.Parent(i), above = model.Above(i), end = model.End(i);
    const bool last = end == model.Count() || model.lines[end].level < model.lines[i].level;
    bool refused = false;
    messages.clear();
    if (what == 0) {
      PressKey(Tree(), vkDelete);
      model.lines.erase(model.lines.begin() + i, model.lines.begin() + end);
    } else if (what == 1) {
      PressKey(Tree(), vkUp, kAlt);
      if (above >= 0) model.Move(i, above, parent);
    } else if (what == 2) {
      PressKey(Tree(), vkDown, kAlt);
      if (!last) model.Move(i, model.End(end), parent);
    } else if (what == 3) {
      PressKey(Tree(), vkLeft, kAlt);
      if (parent >= 0) refused = !model.Move(i, model.End(parent), model.Parent(parent));
    } else if (what == 4) {
      PressKey(Tree(), vkRight, kAlt);
      if (above >= 0 && !model.IsWord(above)) refused = !model.Move(i, i, above);
    } else if (what == 5) {
      const bool word = model.IsWord(i);
      const std::string typed = IntToStr(step + 1);
      WhenModal([&](TForm& dialog) {
        Find<TEdit>(dialog, word ? "EntryWeight" : "EntryName").SetText(typed);
        Click(Find<TButton>(dialog, "OK"));
      });
      PressKey(Tree(), vkF2);
      const size_t start = name.find(" (") + 2;
      model.lines[i].text = word ? std::string(name).replace(start, name.find(')') - start, typed) : typed;
    } else if (what < 8) {
      const int category = model.IsWord(i) ? parent : i;
      const bool word = what == 6;
      if (category < 0 || model.lines[category].level > 8) {
        study->RefreshWordFiles();
        continue;
      }
      WhenModal([&](TForm& dialog) {
        if (!word) Click(Find<TRadioButton>(dialog, "Categories"));
        Find<TEdit>(dialog, "FromStr").SetText("TRAIN");
        Click(Find<TButton>(dialog, "OK"));
      });
      PressKey(Tree(), vkInsert);
      const int place = word ? category : model.Parent(category);  // a new category stands beside the chosen one
      const bool counts = place < 0 || model.HasTick(place);
      if (!model.Holds(place, word ? "TRAIN (" : "TRAIN", -1))
        model.lines.insert(model.lines.begin() + (place < 0 ? model.Count() : model.End(place)),
                           {place < 0 ? 1 : model.lines[place].level + 1, word ? "TRAIN (1)" : "TRAIN", counts});
    } else if (what == 8) {
      PressKey(Tree(), vkSpace);
      const bool ticked = !model.lines[i].ticked;
      for (int k = i; k < end; ++k) model.lines[k].ticked = ticked;
    } else {
      study->RefreshWordFiles();
      Tree().FullExpand();
      Tree().SetSelectedItem(i + 1);
      const int onto = random.Next(model.Count());
      const TPoint to = TextAt(onto + 1);
      if (!Tree().ClientRect().Contains(to)) continue;
      Drag(Tree(), TextAt(i + 1), to);
      const bool word = model.IsWord(onto);
      if (onto < i || onto >= end)
        refused = !model.Move(i, word ? onto : model.End(onto), word ? model.Parent(onto) : onto);
    }
    SCOPED_TRACE(Format("step %d: command %d on line %d, %s\n", {step, what, i + 1, name}) + old.Text());
    ASSERT_EQ(ReadFile(pets), model.Text());
    ASSERT_EQ(std::count_if(messages.begin(), messages.end(),
                            [](const std::string& text) {
                              return text.find("in this place") != text.npos || text.find("at most") != text.npos;
                            }),
              refused);
    study->RefreshWordFiles();
    ASSERT_EQ(Tree().GetItemCount(), model.Count());
    for (int k = 0; k < model.Count(); ++k)
      ASSERT_EQ(Tree().GetItem(k + 1)->GetChecked(), model.lines[k].ticked) << k + 1;
  }
}

TEST_F(DictionaryCommandsTest, ANewCategoryMayWaitForItsWords) {
  Start("TRAVEL\n\tTRAIN (1)\n");
  Tree().SetSelectedItem(1);
  WhenModal([](TForm& dialog) {
    Click(Find<TRadioButton>(dialog, "Categories"));
    Find<TOutlinePlus>(dialog, "ToStr").SetSelectedItem(2);
    Find<TEdit>(dialog, "FromStr").SetText("ROADS");
    Click(Find<TButton>(dialog, "OK"));
  });
  PressKey(Tree(), vkInsert);
  EXPECT_EQ(ReadFile(pets), "TRAVEL\n\tTRAIN (1)\n\tROADS\n");
  form->Recount();
  EXPECT_TRUE(messages.empty()) << messages[0];
}

TEST_F(DictionaryCommandsTest, ANewCategoryStandsBesideTheLastOneUnlessSheChoosesAPlace) {
  Start("TRAVEL\n\tTRAIN (1)\n");
  Tree().SetSelectedItem(2);
  for (const char* name : {"WAR", "HEALTH"}) {
    WhenModal([&](TForm& dialog) {
      Click(Find<TRadioButton>(dialog, "Categories"));
      Find<TEdit>(dialog, "FromStr").SetText(name);
      Click(Find<TButton>(dialog, "OK"));
    });
    PressKey(Tree(), vkInsert);
  }
  EXPECT_EQ(ReadFile(pets), "TRAVEL\n\tTRAIN (1)\nWAR\nHEALTH\n");

  // From a result, with "New category there:"
  const auto send = [&](const std::string& word, const std::string& new_category, int place) {
    WhenModal([&](TForm& dialog) {
      if (place > 0) Find<TOutlinePlus>(dialog, "ToStr").SetSelectedItem(place);
      Find<TEdit>(dialog, "NewCategory").SetText(new_category);
      Click(Find<TButton>(dialog, "OK"));
    });
    form->AddToDictionary({word});
    ProcessEvents();
    return Info();
  };
  EXPECT_EQ(send("AND", "PARTY", 0), "1 new in the dictionary, in PARTY");
  EXPECT_EQ(send("THE", "", 0), "1 new in the dictionary, in PARTY");
  EXPECT_EQ(send("BUS", "CLASS", 4), "1 new in the dictionary, in HEALTH\\CLASS");
  EXPECT_EQ(ReadFile(pets),
            "TRAVEL\n\tTRAIN (1)\nWAR\nHEALTH\n\tCLASS\n\t\tBUS (1)\nPARTY\n\tAND (1)\n\tTHE (1)\n");
}

TEST_F(DictionaryCommandsTest, RemovingARowLeavesItsNamesakes) {
  const std::string rest = "TRAIN\n\tFAMILY\n\t\tMUM (1)\nCROWD\n\tMANY\n";
  Start(rest + "\t\tTRAIN (1)\n\t\tBUS (1)\n", "Category level=3\r\n");
  form->Recount();
  EXPECT_TRUE(form->RemoveFromDictionary({"TRAIN"}));
  EXPECT_EQ(ReadFile(pets), rest + "\t\tBUS (1)\n");
  form->ShowState("Shown: 1");  // by the page, from which the row goes
  ProcessEvents();
  EXPECT_EQ(Info(), "Deleted: CROWD\\MANY\\TRAIN");
  form->Recount();  // now the name of the category is counted
  ProcessEvents();
  EXPECT_FALSE(form->RemoveFromDictionary({"TRAIN"}));
  EXPECT_THAT(Info(), HasSubstr("a category has this name"));

  study->ChangeOptions([](Options& options) { options.IncludeLevel = 1; });
  form->Recount();
  answer = mrNo;
  EXPECT_FALSE(form->RemoveFromDictionary({"CROWD"}));
  EXPECT_THAT(messages, ::testing::ElementsAre(HasSubstr("CROWD with 2 entries")));
}

TEST_F(DictionaryCommandsTest, AWordThatEqualsACategoryIsHandedOverWithoutItsMark) {
  SaveFile(folder.InFolder("Own.EXC"), "OF\n");
  Start("BUS\n\tCAR (1)\n",
        "Exclusion List=Own.EXC\r\nExclude category names=1\r\nAdd words=1\r\nMinimum frequency=1\r\n");
  form->Recount();
  ASSERT_GE(study->LastCount()->CountedWords().IndexOf("_BUS"), 0);
  WhenModal([](TForm& dialog) {
    Find<TOutlinePlus>(dialog, "ToStr").SetSelectedItem(2);
    Click(Find<TButton>(dialog, "OK"));
  });
  EXPECT_TRUE(form->AddToDictionary({"_BUS"}));
  EXPECT_EQ(ReadFile(pets), "BUS\n\tCAR (1)\n\tBUS (1)\n");
  EXPECT_TRUE(form->AddToExclusionList({"_BUS"}));
  EXPECT_EQ(ReadFile(folder.InFolder("Own.EXC")), "BUS\nOF\n");
  EXPECT_THAT(messages, ::testing::ElementsAre(HasSubstr("whole categories")));  // BUS goes with the word
}

TEST_F(DictionaryCommandsTest, TheSelectionStaysWhereTheNextDeleteIsMeant) {
  SaveFile(folder.InFolder("Own.EXC"), "ALL\nHERE\nOF\n");
  Start("A\n\tX (1)\nB\n\tC\nC\n", "Exclusion List=Own.EXC\r\n");
  Tree().SetSelectedItem(5);
  Tree().GetItem(3)->Expand();
  Drag(Tree(), TextAt(5), TextAt(3));
  EXPECT_THAT(messages, ::testing::ElementsAre(HasSubstr("in this place already")));
  EXPECT_EQ(Tree().GetSelectedItem(), 5);

  Click(Find<TRadioButton>(*form, "Exclusion list"));
  auto& list = Find<TOutlinePlus>(*form, "EListBox");
  list.SetSelectedItem(3);
  form->AddToExclusionList({"AND"});
  ProcessEvents();  // it says at last what has changed
  EXPECT_EQ(list.SelectedNode()->GetText(), "OF");
  PressKey(list, vkDelete);
  EXPECT_EQ(ReadFile(folder.InFolder("Own.EXC")), "ALL\nAND\nHERE\n");
  EXPECT_EQ(Info(), "Deleted: OF");

  WhenModal([](TForm& dialog) {
    dialog.GetActiveControl()->SetText("xylo");
    PressKey(*dialog.GetActiveControl(), vkReturn);
  });
  Click(Find<TRadioButton>(*form, "Exclusion list"));
  Click(Find<TButton>(*form, "Add..."));
  ProcessEvents();
  EXPECT_EQ(form->GetActiveControl(), &list) << "where an arrow key changes no figures";
  EXPECT_EQ(list.SelectedNode()->GetText(), "XYLO");
}

TEST_F(DictionaryCommandsTest, TheKeyboardIsInTheTreeThatIsShown) {
  SaveFile(folder.InFolder("Own.EXC"), "OF\n");
  Start("", "Exclusion List=Own.EXC\r\n");
  const auto show = [&](const char* list) {
    Click(Find<TRadioButton>(*form, list));
    ProcessEvents();
    return form->GetActiveControl();
  };
  EXPECT_EQ(show("Exclusion list"), &Find<TOutlinePlus>(*form, "EListBox"));
  show("Categories");  // nothing stands there yet
  WhenModal([](TForm& dialog) {
    dialog.GetActiveControl()->SetText("zither");
    PressKey(*dialog.GetActiveControl(), vkReturn);
  });
  Click(Find<TButton>(*form, "Add..."));
  ProcessEvents();
  EXPECT_EQ(form->GetActiveControl(), &Tree());
  show("Exclusion list");
  EXPECT_EQ(show("Categories"), &Tree());
}

TEST_F(DictionaryCommandsTest, SeveralWordsLeaveTheExclusionListAtOnce) {
  SaveFile(folder.InFolder("Own.EXC"), "ALL\nAND\nHERE\nOF\nON\nTHE\nWE\n");
  Start("A\n", "Exclusion List=Own.EXC\r\n");
  Click(Find<TRadioButton>(*form, "Exclusion list"));
  auto& list = Find<TOutlinePlus>(*form, "EListBox");
  const auto click = [&](int row, TShiftState shift = {}) {
    Click(list, 60, list.GetItemHeight() * row + 5, mbLeft, shift);
  };
  list.SetFocus();
  TypeText(list, "on");
  EXPECT_EQ(list.SelectedNode()->GetText(), "ON");
  click(3);
  click(1, {.shift = true});
  PressKey(list, vkDelete);
  EXPECT_EQ(ReadFile(folder.InFolder("Own.EXC")), "ALL\nON\nTHE\nWE\n");
  EXPECT_EQ(Info(), "Deleted: 3 entries");
  PressKey(list, vkDelete);
  EXPECT_EQ(ReadFile(folder.InFolder("Own.EXC")), "ALL\nTHE\nWE\n") << "only one is selected now";
}

TEST_F(DictionaryCommandsTest, TheDragEditorKeepsItsPlaceWhileContextsAreLookedAt) {
  Start("TRAVEL\n");
  Press(*form, "DragBtn");
  TForm& editor = *Screen().Forms().back();
  auto& words = Find<DragList>(editor, "Words");
  ASSERT_GT(words.Items().GetCount(), 3);
  Click(words, 20, words.ItemRect(2).top + 5);
  Press(editor, "Key-Word-In-Context");
  Press(*form, "DragBtn");
  EXPECT_EQ(words.GetItemIndex(), 2);
}

TEST_F(DictionaryCommandsTest, TheDragEditorAddsOnlyWhereAndWhenItIsTold) {
  const std::string twins = "PLACE\n\tHERE (1)\nPLACE\n\tTHERE (1)\n";
  Start(twins);
  Press(*form, "DragBtn");
  TForm& editor = *Screen().Forms().back();
  auto& categories = Find<TOutlineCPlus>(editor, "AllCat");
  PressKey(vkReturn);  // after a notice of the count
  EXPECT_EQ(ReadFile(pets), twins);
  Find<TEdit>(editor, "Filter").SetText("TRAIN");
  categories.SetSelectedItem(3);
  PressKey(vkReturn);
  EXPECT_EQ(ReadFile(pets), twins);
  auto& words = Find<DragList>(editor, "Words");
  const int row = categories.GetItemHeight();
  Drag(words, {20, 5}, words.ScreenToClient(categories.ClientToScreen({40, row * 3 / 2})));
  EXPECT_EQ(ReadFile(pets), twins + "\tTRAIN (1)\n");

  // What went to the wrong category is mended here too.
  categories.FullExpand();
  const auto at = [&](int line) { return TPoint{3 * row, row * (2 * line - 1) / 2}; };
  Drag(categories, at(5), at(1));
  EXPECT_EQ(ReadFile(pets), "PLACE\n\tHERE (1)\n\tTRAIN (1)\nPLACE\n\tTHERE (1)\n");
  WhenModal([](TForm& dialog) {
    Find<TEdit>(dialog, "EntryName").SetText("plane");
    Click(Find<TButton>(dialog, "OK"));
  });
  PressKey(categories, vkF2);  // what was moved is selected, and then what was renamed
  PressKey(categories, vkDelete);
  EXPECT_EQ(ReadFile(pets), twins);
  Find<TEdit>(editor, "Filter").SetText("");
  PressKey(words, 'A', {.ctrl = true});
  EXPECT_EQ(words.SelCount(), 4);
}

TEST_F(DictionaryCommandsTest, TheDragEditorListsWordsThatAreFreeAgain) {
  Start("TRAVEL\n\tCAR (1)\n\tTRAIN (1)\n\tBUS (1)\n");
  Press(*form, "DragBtn");
  TForm& editor = *Screen().Forms().back();
  auto& words = Find<DragList>(editor, "Words");
  EXPECT_EQ(words.Items().GetTextStr(), "THE\r\nAND\r\n");
  Tree().SetSelectedItem(4);
  form->Show();
  PressKey(Tree(), vkDelete);
  editor.Show();
  ProcessEvents();
  EXPECT_EQ(words.Items().GetTextStr(), "THE\r\nAND\r\nBUS\r\n");
  auto& categories = Find<TOutlineCPlus>(editor, "AllCat");
  categories.FullExpand();
  categories.SetSelectedItem(3);
  categories.SetFocus();
  PressKey(vkDelete);
  EXPECT_EQ(words.Items().GetTextStr(), "THE\r\nAND\r\nBUS\r\nTRAIN\r\n");
  PressKey(vkDelete);  // the next entry
  EXPECT_EQ(ReadFile(pets), "TRAVEL\n");

  categories.SetSelectedItem(1);
  words.SetFocus();
  HoldKey(vkReturn, 5);  // one word at a time
  EXPECT_EQ(ReadFile(pets), "TRAVEL\n\tTHE (1)\n");
}

TEST_F(DictionaryCommandsTest, TheDragEditorListsWordsThatShareTheirNameWithACategory) {
  Start("TRAVEL\n\tTRAIN\n\t\tCAR (1)\n");
  Press(*form, "DragBtn");
  TForm& editor = *Screen().Forms().back();
  EXPECT_EQ(Find<DragList>(editor, "Words").Items().GetTextStr(), "THE\r\nAND\r\nBUS\r\nTRAIN\r\n");
}

TEST_F(DictionaryCommandsTest, TheStatusLineSaysWhatWasMovedWhere) {
  Start("ROADS\n\tBUS (1)\n\tCAR (1)\nRAIL\n");
  struct Step {
    int entry, key;
    const char* status;
  };
  const Step steps[] = {
      {2, vkDown, "Moved: ROADS\\BUS, to the end"},           {4, vkUp, "Moved: RAIL, before ROADS"},
      {2, vkRight, "Moved: ROADS with 2 entries, into RAIL"}, {3, vkLeft, "Moved: RAIL\\ROADS\\CAR, into RAIL"},
      {4, vkLeft, "Moved: RAIL\\CAR, to the top level"},
  };
  for (const Step& step : steps) {
    Tree().FullExpand();
    Tree().SetSelectedItem(step.entry);
    PressKey(Tree(), step.key, kAlt);
    EXPECT_EQ(Info(), step.status);
  }
}

TEST_F(DictionaryCommandsTest, BlanksInARowPartTwoWordsOnce) {
  Start("TRAVEL\n\tBUS (1)\n");
  Tree().SetSelectedItem(2);
  WhenModal([](TForm& dialog) {
    Find<TEdit>(dialog, "EntryName").SetText("the  bus");
    Click(Find<TButton>(dialog, "OK"));
  });
  PressKey(Tree(), vkF2);
  EXPECT_EQ(ReadFile(pets), "TRAVEL\n\tTHE_BUS (1)\n");
}

TEST_F(DictionaryCommandsTest, SignsThatNoWordCanHaveAreNotDroppedInSilence) {
  Start("TOOLS\n");
  for (const int reply : {mrNo, mrYes}) {
    answer = reply;
    messages.clear();
    WhenModal([reply](TForm& dialog) {
      Find<TEdit>(dialog, "FromStr").SetText("c++ tool");
      Click(Find<TButton>(dialog, "OK"));
      if (reply == mrNo) Click(Find<TButton>(dialog, "Cancel"));
    });
    PressKey(Tree(), vkInsert);
    EXPECT_THAT(messages, ::testing::ElementsAre(HasSubstr("\"c++\" as C")));
    EXPECT_EQ(ReadFile(pets), reply == mrNo ? "TOOLS\n" : "TOOLS\n\tC (1)\n\tTOOL (1)\n");
  }
  WhenModal([](TForm& dialog) {
    Click(Find<TRadioButton>(dialog, "Categories"));
    Find<TEdit>(dialog, "FromStr").SetText("NEW\tTOOLS");  // in the file a tab begins another level
    Click(Find<TButton>(dialog, "OK"));
  });
  PressKey(Tree(), vkInsert);
  EXPECT_THAT(ReadFile(pets), HasSubstr("NEW TOOLS"));
}

TEST_F(DictionaryCommandsTest, TheLinesOfAPastedListAreWholeEntries) {
  Start("TOOLS\n");
  std::string list = "lab\r\ngraduate school\r\n\r\nseminar room, desk\r\n", entries;
  const auto paste = [&](const char* mode) {
    Tree().SetSelectedItem(1);
    WhenModal([&, mode](TForm& dialog) {
      Click(Find<TRadioButton>(dialog, mode));
      Clipboard().SetText(list);
      Find<TEdit>(dialog, "FromStr").PasteFromClipboard();
      entries = Find<TEdit>(dialog, "FromStr").GetText();
      Click(Find<TButton>(dialog, "OK"));
      if (mode[0] == 'C') Click(Find<TButton>(dialog, "Cancel"));
    });
    PressKey(Tree(), vkInsert);
  };
  paste("Words");
  EXPECT_EQ(entries, "lab graduate_school seminar_room desk");
  EXPECT_EQ(ReadFile(pets), "TOOLS\n\tLAB (1)\n\tGRADUATE_SCHOOL (1)\n\tSEMINAR_ROOM (1)\n\tDESK (1)\n");

  list = "- summer school\r\n";  // from somebody's notes
  paste("Words");
  EXPECT_EQ(entries, "summer_school");
  list.clear();
  for (int i = 0; i < 9000; ++i)
    list += std::string("WORD") + char('A' + i % 26) + char('A' + i / 26 % 26) + char('A' + i / 676) + "\n";
  paste("Categories");
  EXPECT_THAT(messages, ::testing::ElementsAre(HasSubstr("at most 200 letters")));
  paste("Words");
  EXPECT_EQ(Tree().GetItemCount(), 1 + 4 + 1 + 9000);
}

TEST_F(DictionaryCommandsTest, ExcludingARowAsksForWhatElseItTakes) {
  SaveFile(folder.InFolder("Own.EXC"), "OF\n");
  struct Case {
    const char *options, *row, *asked;
  };
  const Case cases[] = {
      {"", "TRAVEL", "Exclude whole categories?"},
      {"", "THE_BUS", "will count less:\r\n\r\nTHE_BUS"},
      {"", "_TRAVEL", "will be counted.\r\n\r\nTRAVEL\r\n"},
      {"", "THE", "will count less:\r\n\r\nTHE_BUS"},
      {"", "AND", ""},
      {"Category level=2\r\n", "TRAIN", ""},  // a word, and no category of others
      {"Category level=2\r\n", "THE_BUS", ""},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.row);
    Start("TRAVEL\n\tTRAIN (1)\n\tTHE_BUS (1)\n", std::string("Exclusion List=Own.EXC\r\n") + c.options);
    form->Recount();
    ProcessEvents();
    messages.clear();
    answer = mrNo;
    EXPECT_EQ(form->AddToExclusionList({c.row}), !*c.asked);
    ASSERT_EQ(messages.size(), *c.asked ? 1u : 0u);
    EXPECT_THAT(messages.empty() ? "" : messages[0], HasSubstr(c.asked));
    SaveFile(folder.InFolder("Own.EXC"), "OF\n");
  }
}

TEST_F(DictionaryCommandsTest, APhraseThatIsTypedAsWordsIsRemarkedOnAtOnce) {
  SaveFile(folder.InFolder("Own.EXC"), "NO\nOF\nTHE\n");
  Start("SHOPS\n\tBUS (1)\n", "Exclusion List=Own.EXC\r\n");
  const std::pair<const char*, const char*> cases[] = {
      {"madam of the house", "OF and THE are on the exclusion list. For a phrase, write MADAM_OF_THE_HOUSE."},
      {"no_clue", "NO_CLUE does not count: NO is on the exclusion list."},
      {"noise no_clue bus", "NO_CLUE does not count: NO is on the exclusion list."},
      {"bad planning", ""},
      {"bad planning, weak team; noise", "For phrases, write BAD_PLANNING, WEAK_TEAM."},
      {"lack of time, lack of money",
       "OF is on the exclusion list. For phrases, write LACK_OF_TIME, LACK_OF_MONEY."},
      {"no clue, bus", "NO is on the exclusion list."}};
  WhenModal([&](TForm& dialog) {
    for (const auto& [typed, remark] : cases) {
      Find<TEdit>(dialog, "FromStr").SetText(typed);
      EXPECT_EQ(Find<TLabel>(dialog, "Remark").GetCaption(), remark) << typed;
    }
    Click(Find<TButton>(dialog, "Cancel"));
  });
  Tree().SetSelectedItem(1);
  PressKey(Tree(), vkInsert);
}

TEST_F(DictionaryCommandsTest, TypedWordsAreStoredAsTheyAreAlsoWithStemming) {
  const std::string exclusion = folder.InFolder("Own.EXC");
  SaveFile(exclusion, "OF\n");
  ForceDirectories(folder.InFolder("installed/Proof"));
  SaveFile(folder.InFolder("installed/Proof/Plurals.lem"), "[Exceptions]\r\nbuses=bus\r\n[1]\r\ns=\r\n");
  Start("SHOPS\n\tBUS (1)\n", "Exclusion List=Own.EXC\r\nStemming=1\r\nStemming rules=Plurals\r\n");
  struct Case {
    const char *viewer, *typed, *file;
    int key;
  };
  const Case cases[] = {
      {"Categories", "cars, close_early; trains_*",
       "SHOPS\n\tBUS (1)\n\tCARS (1)\n\tCLOSE_EARLY (1)\n\tTRAINS_* (1)\n", vkInsert},
      {"Categories", "cars", "SHOPS\n\tCARS (1)\n", vkF2},
      {"Exclusion list", "cars, train,", "CARS\nOF\nTRAIN\n", vkInsert},
      {"Exclusion list", "CARS", "CARS\n", vkF2},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.typed);
    SaveFile(pets, "SHOPS\n\tBUS (1)\n");
    SaveFile(exclusion, "OF\n");
    study->RefreshWordFiles();
    Click(Find<TRadioButton>(*form, c.viewer));
    const bool words = c.viewer[0] == 'C';
    auto& tree = words ? static_cast<TCustomOutline&>(Tree()) : Find<TOutlinePlus>(*form, "EListBox");
    tree.SetSelectedItem(words ? 2 : 1);
    messages.clear();
    answer = mrYes;
    WhenModal([&](TForm& dialog) {
      dynamic_cast<TEdit&>(*dialog.GetActiveControl()).SetText(c.typed);
      Click(Find<TButton>(dialog, "OK"));
    });
    PressKey(tree, c.key);
    EXPECT_THAT(messages, ::testing::ElementsAre());
    EXPECT_EQ(ReadFile(words ? pets : exclusion), c.file);
  }
}
