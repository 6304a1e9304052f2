#include <chrono>
#include <filesystem>

#include "app/case_editor/case_editor.h"
#include "app/tests/case_editor_fixture.h"
#include "platform/ui/clipboard.h"
#include "spell/ui/proof_spell.h"

using namespace quillbox;
using namespace quillbox::study;
using namespace quillbox::testing;

TEST_F(CaseEditorTest, OpensAtTheKeywordFarDownInALongParagraph) {
  std::string words;
  for (int i = 0; i < 3000; ++i) words += "word ";
  const std::string text = words + "bees " + words;
  Start("TEXT,M,10,0;", {{text}, {R"({\rtf1\ansi )" + text + "}"}});
  WhenModal([](TForm& editor) {
    ProcessEvents();
    CaseMemo& memo = Text(editor);
    EXPECT_GE(memo.CaretLine(), memo.View().TopLine());
    EXPECT_LT(memo.CaretLine(), memo.View().TopLine() + memo.View().VisibleLines());
    editor.Close();
  });
  form->EditCase({1, 0, static_cast<int>(words.size()), 4});

  WhenModal([](TForm& editor) {
    ProcessEvents();
    auto& formatted = Find<wp::TWPRichText>(editor, "FormattedText");
    const int opened_at = formatted.Engine().View.ScrollY();
    formatted.KeepCursorVisible();
    EXPECT_GT(opened_at, 0);
    EXPECT_EQ(formatted.Engine().View.ScrollY(), opened_at);
    editor.Close();
  });
  form->EditCase({2, 0, static_cast<int>(words.size()), 4});
}

TEST_F(CaseEditorTest, AChangeIsWrittenOnlyWhenTheUserAgrees) {
  Start("TEXT,M,10,0;", {{"first"}, {"Busy\nlazy bees"}});
  for (const int reply : {mrNo, mrYes}) {
    answer = reply;
    WhenModal([reply](TForm& editor) {
      EXPECT_EQ(Text(editor).GetSelText(), "lazy");
      const bool first = reply == mrNo;
      EXPECT_EQ(Find<TCheckBox>(editor, "Edit text").GetChecked(), !first) << "as it was left";
      if (first) TypeText(Text(editor), "x");
      EXPECT_FALSE(Text(editor).Modified) << "it opens for reading";
      const char* const wanted = "To change the text, tick \"Edit text\" first.";
      EXPECT_EQ(FindControl(editor, wanted) != nullptr, first);
      Find<TCheckBox>(editor, "Edit text").SetChecked(true);
      EXPECT_FALSE(FindControl(editor, wanted));
      Type(editor, "old");
      editor.Close();
    });
    EXPECT_EQ(form->EditCase({2, 0, 5, 4}), reply == mrYes);
    EXPECT_EQ(study->RecountNeeded(), reply == mrYes);
    EXPECT_EQ(study->CaseText(2, 0), reply == mrYes ? "Busy\nold bees" : "Busy\nlazy bees");
  }
}

TEST_F(CaseEditorTest, TheEndOfASessionLosesNoText) {
  Start("TEXT,M,10,0;", {{"busy bees"}, {"{\\rtf1\\ansi busy owls}"}, {"lazy owls"}});
  answer = mrNo;
  const auto end_while_editing = [this](int record, const std::function<void(TForm&)>& act) {
    WhenModal([&](TForm& editor) {
      act(editor);
      dynamic_cast<CaseEditor&>(editor).KeepUnsaved();
      editor.Close();
    });
    EXPECT_FALSE(form->EditCase({record, 0}));
  };
  end_while_editing(1, [](TForm& editor) { Type(editor, "v\xE9ry "); });
  EXPECT_EQ(ReadFile(folder->InFolder("Study case 1 TEXT kept.txt")), "v\xC3\xA9ry busy bees");
  end_while_editing(2, [](TForm& editor) { TypeText(Formatted(editor), "very "); });
  EXPECT_EQ(MemoReader().Text(ReadFile(folder->InFolder("Study case 2 TEXT kept.rtf"))), "very busy owls");
  end_while_editing(3, [](TForm&) {});
  EXPECT_FALSE(FileExists(folder->InFolder("Study case 3 TEXT kept.txt")));
  EXPECT_EQ(study->CaseText(1, 0), "busy bees");
}

TEST_F(CaseEditorTest, ATextThatCannotBeSavedIsKeptBesideTheData) {
  Start("TEXT,M,10,0;", {{"busy bees"}});
  WhenModal([this](TForm& editor) {
    Type(editor, "very ");
    Press(editor, "Save");
    EXPECT_TRUE(FindControl(editor, "Saved: Case 1, TEXT"));
    TypeText(Text(editor), "very ");
    EXPECT_FALSE(FindControl(editor, "Saved: Case 1, TEXT"));
    const std::string memos = NameToSystem(folder->InFolder("Study.FPT"));
    std::filesystem::last_write_time(memos, std::filesystem::last_write_time(memos) + std::chrono::hours(1));
    for (int i = 0; i < 2; ++i) Press(editor, "Save");
    answer = mrNo;
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_THAT(messages[0], HasSubstr("Study case 1 TEXT kept.txt"));
  EXPECT_EQ(messages[1], messages[0]) << "one file is enough";
  EXPECT_EQ(ReadFile(folder->InFolder("Study case 1 TEXT kept.txt")), "very very busy bees");
}

TEST_F(CaseEditorTest, TheListOfContextsFollowsAKeywordThatHasMoved) {
  Start("TEXT,M,10,0;", {{"our bees hum"}});
  form->Show();
  form->ShowKeyword("BEES", KwicSource::UserDefined);
  CaseMemo& shown = Find<CaseMemo>(form->Page(TForm1::kKwic), "CaseText");
  answer = mrYes;
  for (const std::string typed : {"Yes, ", "More bees: ", "owls", "wasps"}) {
    WhenModal([typed](TForm& editor) {
      EXPECT_EQ(Text(editor).GetSelText(), "bees");
      if (typed.ends_with(' ')) Text(editor).Editor().Select(0, 0);
      Type(editor, typed);
      editor.Close();
    });
    Press(form->Page(TForm1::kKwic), "EditBtn");
    EXPECT_EQ(shown.GetSelText(), typed == "wasps" ? "" : "bees");
  }
  EXPECT_EQ(study->CaseText(1, 0), "More wasps: Yes, our owls hum");
}

TEST_F(CaseEditorTest, AKeywordThatWasMendedMeanwhileLeadsIntoNoOtherWord) {
  const std::string formatted = "{\\rtf1\\ansi ";
  for (const auto& [begin, end] : {std::pair<std::string, std::string>(), {formatted, "}"}}) {
    Start("TEXT,M,10,0;", {{begin + "You know he never came" + end}});
    form->ShowKeyword("HE", KwicSource::UserDefined);
    for (const std::string now : {"You know she never came", "I never came"}) {
      study->SetCaseText(1, 0, begin + now + end);
      WhenModal([&](TForm& editor) {
        EXPECT_TRUE(FindControl(editor, "The word is no longer in this text."));
        Find<TCheckBox>(editor, "Edit text").SetChecked(true);
        TypeText(*editor.GetActiveControl(), ".");
        Press(editor, "Save");
        editor.Close();
      });
      Press(form->Page(TForm1::kKwic), "EditBtn");
      EXPECT_EQ(study->CaseText(1, 0), now + ".");
    }
  }
}

TEST_F(CaseEditorTest, AfterACorrectionTheListsStayWhereTheyWere) {
  Start("TEXT,M,10,0;",
        {{"ants bees"}, {"ants bees"}, {"bees freind"}, {"bees ants one, ants two, ants three"}, {"owls"}});
  const auto correct = [&] {
    WhenModal([](TForm& editor) {
      Type(editor, "owls");
      editor.Close();
    });
    Press(Kwic(), "EditBtn");
  };
  ClickTab(TForm1::kFrequencies);
  TAdvStringGrid& words = Grid(TForm1::kFrequencies);
  const int row = RowOf(words, "FREIND");
  ASSERT_GT(row, 2);
  words.SetRow(row);
  form->ShowKeyword("FREIND", KwicSource::Leftover);
  correct();
  ClickTab(TForm1::kFrequencies);
  EXPECT_EQ(words.GetRow(), std::min(row, words.GetRowCount() - 1));

  form->ShowKeyword("BEES", KwicSource::Leftover);
  Kwic().Grid().SetRow(2);
  ProcessEvents();
  correct();
  Press(Kwic(), "  Go");
  EXPECT_EQ(Kwic().Grid().GetCellText(0, Kwic().Grid().GetRow()), "3") << "the next one";

  form->ShowKeyword("ANTS", KwicSource::UserDefined);
  Kwic().Grid().SetRow(1);
  ProcessEvents();
  correct();
  Kwic().Grid().SetRow(2);
  ProcessEvents();
  const std::string next = Kwic().Grid().GetCellText(3, 2);
  Press(Kwic(), "  Go");
  EXPECT_EQ(Kwic().Grid().GetCellText(3, Kwic().Grid().GetRow()), next) << "of the same text";
}

TEST_F(CaseEditorTest, ARefusedTextStaysOnTheScreen) {
  Start("TEXT,C,8,0;", {{"bees"}, {"owls"}});
  WhenModal([this](TForm& editor) {
    Type(editor, "very busy ");
    Press(editor, "NextBtn");
    EXPECT_THAT(messages.back(), HasSubstr("at most 8 characters"));
    EXPECT_EQ(Text(editor).StoredText(), "very busy bees");
    answer = mrNo;
    Press(editor, "NextBtn");
    EXPECT_EQ(Text(editor).StoredText(), "owls");
    EXPECT_FALSE(Find<TButton>(editor, "NextBtn").GetEnabled());
    editor.Close();
  });
  EXPECT_FALSE(form->EditCase({1, 0}));
  EXPECT_EQ(study->CaseText(1, 0), "bees");
}

TEST_F(CaseEditorTest, EnterGoesOnWithASearchAndLeavesTheFoundWord) {
  Start("TEXT,M,10,0;", {{"sleep and no sleep"}});
  WhenModal([](TForm& editor) {
    Type(editor, "");
    WhenModal([](TForm& question) {
      question.GetActiveControl()->SetText("sleep");
      PressKey(*question.GetActiveControl(), vkReturn);
    });
    PressKey(Text(editor), 'F', {.ctrl = true});
    PressKey(Text(editor), vkReturn);
    EXPECT_EQ(Text(editor).StoredText(), "sleep and no sleep");
    EXPECT_EQ(Text(editor).GetSelStart(), 18) << "behind the second one";
    Text(editor).SetSelLength(0);
    PressKey(Text(editor), vkReturn);
    EXPECT_EQ(Text(editor).StoredText(), "sleep and no sleep\r\n");
    editor.Close();
  });
  answer = mrNo;
  form->EditCase({1, 0});
}

TEST(CaseSearch, FindsWordsAsTheyAreCounted) {
  const std::string text =
      "The neigh\xAD"
      "bour's caf\xC9, the neighbour\x92s";
  using Found = std::optional<std::pair<int, int>>;
  EXPECT_EQ(FindAsCounted(text, "Neighbour's", 0), Found({4, 16}));
  EXPECT_EQ(FindAsCounted(text, "neighbour\x92s", 5), Found({27, 38}));
  EXPECT_EQ(FindAsCounted(text, "neigh", 30), Found({4, 9})) << "from the start again";
  EXPECT_EQ(FindAsCounted(text, "caf\xE9", 0), Found({17, 21}));
  EXPECT_EQ(FindAsCounted(text, "bours", 0), std::nullopt);
  EXPECT_EQ(FindAsCounted(text, "\xAD", 0), std::nullopt);
}

TEST_F(CaseEditorTest, TheSelectedWordsLeadToTheirContexts) {
  Start("TEXT,M,10,0;", {{"In New York, in new\r\nyork, in York"}});
  WhenModal([](TForm& editor) { Press(editor, "Key-Word-In-Context"); });
  form->EditCase({1, 0, 3, 8});
  EXPECT_EQ(form->Notebook().GetPageIndex(), TForm1::kKwic);
  EXPECT_EQ(Grid(TForm1::kKwic).GetRowCount(), 1 + 2);
}

TEST_F(CaseEditorTest, SpellingGoesFromCaseToCase) {
  Start("TEXT,M,10,0;", {{"teh bees"}, {"all is well"}, {"a quuxer and a freind"}, {"one more quuxer"}});
  UseTheBuiltResources();
  std::vector<std::string> asked;
  WhenModal([&](TForm& editor) {
    CheckSpelling(editor, [&](TForm& dialog) {
      asked.push_back(Text(editor).GetSelText());
      ClickOn(dialog, asked.back() == "quuxer" ? "AddButton" : "ChangeButton");
    });
    EXPECT_FALSE(Find<TCheckBox>(editor, "Edit text").GetChecked()) << "as it was before";
    editor.Close();
  });
  EXPECT_TRUE(form->EditCase({1, 0}));
  EXPECT_THAT(asked, ::testing::ElementsAre("teh", "quuxer", "freind"));
  EXPECT_EQ(study->CaseText(1, 0), "the bees");
  EXPECT_EQ(study->CaseText(3, 0), "a quuxer and a friend");
  EXPECT_THAT(messages, ::testing::ElementsAre(HasSubstr("has been corrected"), HasSubstr("complete")));
}

TEST_F(CaseEditorTest, SpellingSaysWhichTextsItHasPassedOver) {
  Start("TEXT,M,10,0;", {{"teh bees"}, {"all is well"}});
  UseTheBuiltResources();
  TProgress progress;
  for (const int record : {1, 2, 1}) {
    if (messages.size() == 2) study->SetFilter({true, "RECNO()=1", "", ""}, progress);
    WhenModal([](TForm& editor) {
      CheckSpelling(editor, [](TForm& dialog) { ClickOn(dialog, "IgnoreButton"); });
      editor.Close();
    });
    form->EditCase({record, 0});
  }
  EXPECT_THAT(messages, ::testing::ElementsAre(::testing::Not(HasSubstr("before")), HasSubstr("before Case 2"),
                                               HasSubstr("Only cases that pass the filter")));
}

TEST_F(CaseEditorTest, UndoGoesBackOverAllTextsOfTheSpellingCheck) {
  const TableFolder::Rows rows{
      {"a freind"}, {"the dog"}, {R"({\rtf1\ansi a {\b freind} teh})"}, {"teh cat"}, {"teh end"}};
  Start("TEXT,M,10,0;", rows);
  UseTheBuiltResources();
  const auto texts = [&] {
    std::string all;
    for (int record = 1; record <= std::ssize(rows); ++record) all += study->CaseText(record, 0) + '|';
    return all;
  };
  struct Step {
    const char *button, *selected, *texts;  // the word in question before it
  };
  const Step steps[] = {{"ChangeAllButton", "freind", "a freind|the dog|a freind teh|teh cat|teh end|"},
                        {"IgnoreButton", "teh", "a friend|the dog|a freind teh|teh cat|teh end|"},
                        {"ChangeButton", "teh", "a friend|the dog|a friend teh|teh cat|teh end|"},
                        {"UndoButton", "teh", "a friend|the dog|a friend teh|the cat|teh end|"},
                        {"UndoButton", "teh", "a friend|the dog|a friend teh|the cat|teh end|"},
                        {"UndoButton", "teh", "a friend|the dog|a friend teh|teh cat|teh end|"},
                        {"ChangeButton", "freind", "a friend|the dog|a freind teh|teh cat|teh end|"},
                        {"IgnoreAllButton", "freind", "a friend|the dog|a freind teh|teh cat|teh end|"},
                        {"ChangeButton", "teh", "a friend|the dog|a freind teh|teh cat|teh end|"},
                        {"UndoButton", "teh", "a friend|the dog|a freind the|teh cat|teh end|"},
                        {"CancelButton", "teh", "a friend|the dog|a freind the|teh cat|teh end|"}};
  const Step* step = std::begin(steps);
  WhenModal([&](TForm& editor) {
    CheckSpelling(editor, [&](TForm& dialog) {
      if (step == std::end(steps)) return dialog.Close();
      if (step == steps) dialog.Show();
      EXPECT_EQ(Find<TEdit>(dialog, "NotFoundEdit").GetText(), step->selected) << step - steps;
      EXPECT_EQ(texts(), step->texts) << step - steps;
      ClickOn(dialog, (step++)->button);
    });
    EXPECT_TRUE(
        FindControl(editor, "Stopped at Case 3, TEXT. The texts behind it were neither checked nor changed."));
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_EQ(step, std::end(steps));
  EXPECT_EQ(texts(), "a friend|the dog|a freind teh|teh cat|teh end|") << "as the screen has shown them";
  EXPECT_THAT(messages, ::testing::SizeIs(1)) << "the one question about saving";
}

TEST_F(CaseEditorTest, ChangeAllHoldsForTheWholeTextWhereTheCheckIsLeft) {
  Start("TEXT,M,10,0;", {{"teh cat, a freind, teh dog, a freind"}, {"teh end"}});
  UseTheBuiltResources();
  WhenModal([](TForm& editor) {
    CheckSpelling(editor, [&](TForm& dialog) {
      ClickOn(dialog, Find<TEdit>(dialog, "NotFoundEdit").GetText() == "teh" ? "ChangeAllButton" : "CancelButton");
    });
    EXPECT_EQ(Text(editor).GetText(), "the cat, a freind, the dog, a freind");
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_EQ(study->CaseText(2, 0), "teh end");
}

TEST_F(CaseEditorTest, OneYesIsEnoughForManyTexts) {
  Start("TEXT,M,10,0;", {{"a dog"}, {"a cat"}, {"a freind"}, {"teh end"}, {"teh very end"}});
  UseTheBuiltResources();
  const auto change_all = [](TForm& dialog) { ClickOn(dialog, "ChangeAllButton"); };
  WhenModal([&](TForm& editor) {
    answer = mrAll;
    for (const char* bar : {"", "Saved: Case 1, TEXT"}) {
      EXPECT_EQ(Find<workbench::PassBar>(editor, "StatusLine").StatusText(), bar);
      Type(editor, "oh ");
      Press(editor, "NextBtn");
    }
    CheckSpelling(editor, change_all);
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_EQ(study->CaseText(2, 0), "oh a cat");
  EXPECT_EQ(study->CaseText(5, 0), "the very end");
  EXPECT_THAT(messages, ::testing::ElementsAre(HasSubstr("Save the changes"), HasSubstr("check is complete")));

  messages.clear();
  answer = mrYes;
  WhenModal([&](TForm& editor) {
    for (const char* slip : {"freind ", "alot "}) {  // in the last text: it is saved when she leaves it
      Type(editor, slip);
      CheckSpelling(editor, change_all);
    }
    editor.Close();
  });
  form->EditCase({5, 0});
  EXPECT_THAT(messages, ::testing::ElementsAre(HasSubstr("complete"), HasSubstr("complete"), HasSubstr("Save")));
}

TEST_F(CaseEditorTest, ClosingTheWindowAsksWhateverWasAgreedBefore) {
  const auto type_over = [](TForm& editor) {
    Text(editor).Editor().Select(0, Text(editor).TextLength());
    Type(editor, "x");
  };
  const std::function<void(TForm&)> ways[] = {[&](TForm& editor) {
                                                answer = mrAll;
                                                Type(editor, "oh, ");
                                                Press(editor, "NextBtn");
                                                type_over(editor);
                                              },
                                              [&](TForm& editor) {
                                                CheckSpelling(
                                                    editor, [](TForm& dialog) { ClickOn(dialog, "ChangeButton"); });
                                                type_over(editor);
                                              },
                                              [&](TForm& editor) {
                                                CheckSpelling(editor, [&](TForm& dialog) {
                                                  const bool first = Text(editor).GetSelText() == "freind";
                                                  if (first) return ClickOn(dialog, "ChangeButton");
                                                  type_over(editor);
                                                  editor.Close();
                                                });
                                              }};
  for (const auto& way : ways) {
    Start("TEXT,M,10,0;", {{"a freind"}, {"teh end"}});
    UseTheBuiltResources();
    answer = mrYes;
    WhenModal([&](TForm& editor) {
      way(editor);
      answer = mrNo;
      PressKey(Text(editor), vkEscape);
    });
    form->EditCase({1, 0});
    EXPECT_THAT(messages.back(), HasSubstr("Case 2, TEXT has been changed"));
    EXPECT_THAT(study->CaseText(2, 0), HasSubstr("end"));
  }
}

TEST_F(CaseEditorTest, WhatCannotBeSavedIsAskedAboutAfterYesToAllToo) {
  Start("TEXT,C,10,0;", {{"a dog"}, {"a cat"}});
  WhenModal([&](TForm& editor) {
    answer = mrAll;
    Type(editor, "oh ");
    Press(editor, "NextBtn");
    Type(editor, "too long by far ");
    Press(editor, "PriorBtn");
    EXPECT_THAT(messages.back(), HasSubstr("at most 10 characters"));
    answer = mrNo;
    Press(editor, "PriorBtn");
    EXPECT_EQ(Text(editor).StoredText(), "oh a dog");
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_EQ(study->CaseText(2, 0), "a cat");
}

TEST_F(CaseEditorTest, ASpellingCheckGoesOnWhereACorrectionHasNoRoom) {
  Start("TEXT,C,10,0;", {{"realy good"}, {"teh owl"}, {"alot to do"}, {"a freind"}});
  UseTheBuiltResources();
  WhenModal([&](TForm& editor) {
    CheckSpelling(editor, [&](TForm& dialog) {
      const std::string slip = Find<TEdit>(dialog, "NotFoundEdit").GetText();
      if (slip == "realy") Find<TEdit>(dialog, "ReplaceWithEdit").SetText("really");
      if (slip == "alot") Find<TEdit>(dialog, "ReplaceWithEdit").SetText("a lot");
      ClickOn(dialog, "ChangeButton");
    });
    EXPECT_FALSE(Find<TButton>(editor, "Save").GetEnabled());
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_EQ(study->CaseText(1, 0), "realy good");
  EXPECT_EQ(study->CaseText(2, 0), "the owl");
  EXPECT_EQ(study->CaseText(4, 0), "a friend");
  ASSERT_EQ(messages.size(), 2U);
  EXPECT_THAT(messages[1], ::testing::AllOf(HasSubstr("complete"), HasSubstr("Case 1, TEXT"),
                                            HasSubstr("Case 3, TEXT"), ::testing::Not(HasSubstr("Case 2"))));
}

TEST_F(CaseEditorTest, SpellingThatIsLeftOnTheWayIsNotComplete) {
  std::string text;
  for (int i = 0; i < 25000; ++i) text += "the dog ";  // long enough for the window to live in between
  Start("TEXT,M,10,0;", study::TableFolder::Rows(30, {text}));
  UseTheBuiltResources();
  WhenModal([](TForm& editor) {
    TTimer user(nullptr);
    user.OnTimer = [&](TObject*) { editor.Close(); };
    user.SetInterval(1);
    user.SetEnabled(true);
    Press(editor, "Check spelling");
    EXPECT_NE(editor.GetModalResult(), mrNone);
  });
  form->EditCase({1, 0});
  EXPECT_THAT(messages, ::testing::IsEmpty());
}

TEST_F(CaseEditorTest, ACharacterThatTheCodePageLacksIsRefused) {
  Start("TEXT,M,10,0;", {{"bees"}});
  WhenModal([this](TForm& editor) {
    Type(editor, "?");
    TKeyMessage omega;
    omega.key = '?';
    omega.wide = u'\u03A9';
    EXPECT_THROW(Text(editor).WMChar(omega), Exception);
    omega.key = 'L';
    omega.wide = u'\u0141';  // with its stroke
    EXPECT_THROW(Text(editor).WMChar(omega), Exception);
    Clipboard().Set({{}, {{"UTF-8 Text", "Dvo\u0159\u00E1k"}}});
    EXPECT_THROW(Text(editor).PasteFromClipboard(), Exception);
    EXPECT_EQ(Text(editor).StoredText(), "?bees");
    answer = mrNo;
    editor.Close();
  });
  form->EditCase({1, 0});
}

TEST_F(CaseEditorTest, CharactersThatCannotBeShownGoWithTheirText) {
  folder = std::make_unique<TableFolder>(
      "TEXT,M,10,0;",
      TableFolder::Rows{{"éèà This one moves. 王小明 agreed. 李大华 left Białystok. The end."}, {"Here:"}});
  std::string table = ReadFile(folder->DataFileName());
  table[29] = 0;  // it does not name its character set
  SaveFile(folder->DataFileName(), table);
  Open(folder->Line());
  const auto move = [](CaseMemo& memo, const std::string& piece, const std::string& behind, size_t from = 0) {
    memo.SetSelStart(static_cast<int>(memo.GetText().find(piece, from)));
    memo.SetSelLength(static_cast<int>(piece.size()));
    memo.CutToClipboard();
    memo.SetSelStart(static_cast<int>(memo.GetText().find(behind) + behind.size()));
    memo.PasteFromClipboard();
  };
  const auto saved = [&](TForm& editor, const std::string& text) {
    Press(editor, "Save");
    return ReadFile(ChangeFileExt(folder->DataFileName(), ".FPT")).find(text) != std::string::npos;
  };
  WhenModal([&](TForm& editor) {
    CaseMemo& memo = Text(editor);
    Find<TCheckBox>(editor, "Edit text").SetChecked(true);
    move(memo, "This one moves. ", "agreed. ");
    move(memo, "Bialystok", "end.");
    EXPECT_TRUE(saved(editor, "éèà 王小明 agreed. This one moves. 李大华 left . The end.Białystok"));
    memo.Undo();
    memo.Undo();
    EXPECT_TRUE(saved(editor, "李大华 left Białystok. The end."));
    const std::string before = memo.GetText();
    move(memo, "\x95\x95\x95", "moves. ");
    move(memo, "\x95\x95\x95", "\xE9\xE8\xE0 ", memo.GetText().find("\x95\x95\x95 left"));
    EXPECT_EQ(memo.GetText(), before);
    EXPECT_TRUE(saved(editor, "李大华 agreed. This one moves. 王小明 left")) << "they only look alike";
    memo.SetSelStart(static_cast<int>(memo.GetText().find("Bialystok")));
    memo.SetSelLength(9);
    memo.CopyToClipboard();
    EXPECT_EQ(Clipboard().GetFormat("UTF-8 Text"), "Białystok") << "for formatted texts and other programs";
    Press(editor, "NextBtn");
    memo.SetSelStart(memo.TextLength());
    memo.PasteFromClipboard();
    EXPECT_TRUE(saved(editor, "Here:Białystok"));
    Clipboard().Set({{}, {{"UTF-8 Text", "Biaĺystok"}}});  // it reads the same here
    EXPECT_THROW(memo.PasteFromClipboard(), Exception);
    editor.Close();
  });
  EXPECT_TRUE(form->EditCase({1, 0}));
}

TEST_F(CaseEditorTest, WordsInADictionaryOfTheUsersChoiceAreKnownTheNextTime) {
  Start("TEXT,M,10,0;", {{"a quuxer"}});
  UseTheBuiltResources();
  int questions = 0;
  for (int time = 0; time < 2; ++time) {
    WhenModal([&](TForm& editor) {
      CheckSpelling(editor, [&](TForm& dialog) {
        ++questions;
        dynamic_cast<spelling::TProofSpell3&>(*dialog.Owner()).Configuration().SetActiveCustom("My trade.adu");
        ClickOn(dialog, "AddButton");
      });
      editor.Close();
    });
    form->EditCase({1, 0});
  }
  EXPECT_EQ(questions, 1);
}

TEST_F(CaseEditorTest, TheChoiceOfLanguageAndOptionsOutlivesTheEditor) {
  Start("TEXT,M,10,0;", {{"los perros comieron comieron"}});
  UseTheBuiltResources();
  const auto edit = [this](const std::function<void(spelling::TProofSpell3&)>& steps) {
    WhenModal([&](TForm& editor) {
      for (int i = 0; i < editor.ComponentCount(); ++i)
        if (auto* spell = dynamic_cast<spelling::TProofSpell3*>(editor.Components(i))) steps(*spell);
      editor.Close();
    });
    form->EditCase({1, 0});
  };
  edit([](spelling::TProofSpell3& spell) {
    EXPECT_TRUE(spell.WordKnown("perros")) << "the language of the texts";
    spell.Configuration().GetMainDictionaries().Put(0, "French.adm");
  });
  edit([](spelling::TProofSpell3& spell) {
    EXPECT_FALSE(spell.WordKnown("perros"));
    spell.Configuration().GetMainDictionaries().Put(0, "Spanish.adm");
    spell.Configuration().SetSpellOptions({});
  });
  edit([](spelling::TProofSpell3& spell) {
    EXPECT_FALSE(spell.HasWordInQuestion("los perros comieron comieron"));
    for (const char* right : {"canciones", "países", "luces", "empecé", "mantuvieron", "diciéndole", "rapidísimo"})
      EXPECT_TRUE(spell.WordAccepted(Utf8ToAnsi(right))) << right;
    for (const char* wrong : {"canciónes", "luzes", "empezé", "estan", "penso", "leido", "NOSOTORS"})
      EXPECT_FALSE(spell.WordAccepted(Utf8ToAnsi(wrong))) << wrong;
    spell.Configuration().GetMainDictionaries().Clear();
  });
  edit([](spelling::TProofSpell3& spell) { EXPECT_TRUE(spell.WordKnown("perros")); });  // none is no choice
}

TEST_F(CaseEditorTest, EnterMeansChangeWhateverWindowCameBetween) {
  Start("TEXT,M,10,0;", {{"teh big big bees"}, {"a freind"}});
  UseTheBuiltResources();
  WhenModal([&](TForm& editor) {
    bool was_in_text = false;
    CheckSpelling(editor, [&](TForm& dialog) {
      if (!std::exchange(was_in_text, true)) return editor.Show();
      if (!Find<TButton>(dialog, "IgnoreButton").GetEnabled()) return dialog.Show();
      PressKey(vkReturn);
    });
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_EQ(study->CaseText(1, 0), "the big bees");
  EXPECT_EQ(study->CaseText(2, 0), "a friend");
}

TEST_F(CaseEditorTest, WordsInSegmentsThatWereLeftOutHaveNoColour) {
  const std::string stored = R"({\rtf1\ansi A cat? {\*\bkmkstart Answer}A dog.{\*\bkmkend Answer} An owl})";
  Start("TEXT,M,10,0;", {{stored}});
  CountWith("PETS\r\n\tCAT (1)\r\n\tDOG (1)\r\n\tOWL (1)\r\n", {CodesMode::OnlyCodes, {"Answer"}});
  WhenModal([](TForm& editor) {
    wp::TWPRichText& text = Formatted(editor);
    wp::TWPParRecord& par = *text.GetFirstParagraph();
    std::u16string coloured;
    for (int i = 0; i < par.Length(); ++i)
      if (text.Engine().Events.OnGetCharColor({&par, i}) != clNone) coloured += par.CharAt(i);
    EXPECT_EQ(coloured, u"dog");
    editor.Close();
  });
  form->EditCase({1, 0});

  CaseMemo& under_contexts = Find<CaseMemo>(*form, "CaseText");
  under_contexts.ShowText(stored, {1, 0});
  EXPECT_EQ(Coloured(under_contexts), "dog");
  under_contexts.ShowText("A plain dog has no code", {1, 0});
  EXPECT_EQ(Coloured(under_contexts), "");
}

TEST_F(CaseEditorTest, APhraseOverTwoLinesFollowsAnEditInEither) {
  Start("TEXT,M,10,0;", {{"the night\r\nbus"}});
  CountWith("TRANSPORT\r\n\tNIGHT_BUS (1)\r\n");
  answer = mrNo;
  WhenModal([](TForm& editor) {
    EXPECT_EQ(Coloured(Text(editor)), "nightbus");
    Text(editor).SetSelStart(Text(editor).TextLength());
    Type(editor, "h");
    EXPECT_EQ(Coloured(Text(editor)), "");
    PressKey(Text(editor), vkBack);
    EXPECT_EQ(Coloured(Text(editor)), "nightbus");
    Text(editor).BeginUpdate();  // several words are replaced at once
    Text(editor).SetSelText("h");
    Text(editor).SetSelStart(0);
    Text(editor).SetSelText("by ");
    Text(editor).EndUpdate();
    EXPECT_EQ(Coloured(Text(editor)), "");
    editor.Close();
  });
  form->EditCase({1, 0});
}

TEST_F(CaseEditorTest, ABracketLeftOpenHidesWordsOfTheNextVariableAsInTheCount) {
  Start("FIRST,M,10,0;SECOND,M,10,0;", {{"a cat [laughs", "a dog] an owl"}});
  study->ChangeOptions([](Options& options) { options.IgnoreBracket = true; });
  CountWith("PETS\r\n\tCAT (1)\r\n\tDOG (1)\r\n\tOWL (1)\r\n");
  WhenModal([](TForm& editor) {
    EXPECT_EQ(Coloured(Text(editor)), "owl");
    editor.Close();
  });
  form->EditCase({1, 1});
}
