// Texts with formats and coded segments in the window of the case.
#include <deque>
#include <random>

#include "app/case_editor/document_parser.h"
#include "app/tests/case_editor_fixture.h"
#include "platform/base/ansi.h"
#include "platform/ui/find_dialogs.h"
#include "platform/ui/printers.h"
#include "platform/ui/quick_hand.h"
#include "wordproc/engine/paint/print_layout.h"
#include "wordproc/ui/base/context.h"

using namespace quillbox;
using namespace quillbox::study;
using namespace quillbox::testing;

TEST_F(CaseEditorTest, AFormattedTextKeepsItsLookAndItsCodes) {
  Start("TEXT,M,10,0;", {{R"({\rtf1\ansi One\par {\b Bold} {\*\bkmkstart PETS}dogs te{\*\bkmkend PETS}h end})"}});
  UseTheBuiltResources();
  WhenModal([this](TForm& editor) {
    EXPECT_EQ(Find<wp::TWPRichText>(editor, "FormattedText").GetSelText(), "dogs");
    CheckSpelling(editor, [](TForm& dialog) { ClickOn(dialog, "ChangeButton"); });
    editor.Close();
  });
  EXPECT_TRUE(form->EditCase({1, 0, 10, 4}));
  const std::string stored = study->StoredCaseText(1, 0);
  MemoReader reader;
  EXPECT_EQ(reader.Text(stored), "One\r\nBold dogs the end");
  EXPECT_THAT(ShownPart(reader.Read(stored, {CodesMode::OnlyCodes, {"PETS"}})),
              ::testing::AllOf(HasSubstr("dogs t"), ::testing::Not(HasSubstr("end"))));
  EXPECT_THAT(stored, ::testing::ContainsRegex(R"(\\b ?[^ ]* ?Bold)"));
}

TEST_F(CaseEditorTest, AClickLeadsOnFromTextToTextWhateverTheirKind) {
  const std::string formatted = R"({\rtf1\ansi bees})";
  Start("TEXT,M,10,0;", {{"bees"}, {formatted}, {formatted}, {"bees"}});
  WhenModal([](TForm& editor) {
    for (const char* text : {"FormattedText", "FormattedText", "Text"}) {
      ClickFast(Find<TButton>(editor, "NextBtn"), 1);
      ProcessEvents();
      EXPECT_EQ(editor.GetActiveControl(), FindControl(editor, text));
    }
    editor.Close();
  });
  form->EditCase({1, 0});
}

TEST_F(CaseEditorTest, ChangeAllCorrectsAFormattedTextInOneChange) {
  constexpr int kWords = 40;
  std::string stored = R"({\rtf1\ansi )", right;
  for (int i = 0; i < kWords; ++i) {
    const std::string code = "C" + std::to_string(i);
    stored += R"(Teh te{\*\bkmkstart )" + code + R"(}h {\b dog}s{\*\bkmkend )" + code + "}. ";
    right += "Teh thee dogs. ";
  }
  Start("TEXT,M,10,0;", {{stored + "My freind}"}});
  UseTheBuiltResources();
  int changes = 0;
  std::vector<std::string> asked;
  WhenModal([&](TForm& editor) {
    wp::TWPRichText& text = Formatted(editor);
    const TNotifyEvent on_change = text.OnChange;
    text.OnChange = [&](TObject* sender) { ++changes, on_change(sender); };
    CheckSpelling(editor, [&](TForm& dialog) {
      asked.push_back(Find<TEdit>(dialog, "NotFoundEdit").GetText());
      if (asked.back() == "Teh") return ClickOn(dialog, "IgnoreAllButton");
      if (asked.back() == "teh") Find<TEdit>(dialog, "ReplaceWithEdit").SetText("thee");
      ClickOn(dialog, asked.size() == 3 ? "UndoButton" : "ChangeAllButton");
    });
    text.Undo();
    text.Undo();
    EXPECT_THAT(text.GetText(), HasSubstr("Teh teh dogs. Teh teh dogs."));
    for (int i = 0; i < 2; ++i) text.Redo();
    editor.Close();
  });
  EXPECT_TRUE(form->EditCase({1, 0}));
  EXPECT_THAT(asked, ::testing::ElementsAre("Teh", "teh", "freind", "teh", "freind"));
  EXPECT_LE(changes, 1 + 1 + 2 + 4) << "all words, taken back, once more with the friend; steps";
  const std::string saved = study->StoredCaseText(1, 0);
  MemoReader reader;
  EXPECT_EQ(reader.Text(saved), right + "My friend");
  EXPECT_THAT(ShownPart(reader.Read(saved, {CodesMode::OnlyCodes, {"C17"}})), HasSubstr("dogs"));
}

TEST_F(CaseEditorTest, OneUndoTakesBackAllThatChangeAllHasChanged) {
  const auto text = [](const std::string& ignored, const std::string& the) {
    return "I " + ignored + " cat " + the + " dgo " + the + " cat " + the + " qqz " + the;
  };
  Start("TEXT,M,10,0;", {{"{\\rtf1\\ansi " + text("teh", "teh") + "}"}, {text("hte", "hte")}});
  UseTheBuiltResources();
  WhenModal([&](TForm& editor) {
    wp::TWPRichText& rich = Formatted(editor);
    for (const std::string slip : {"teh", "hte"}) {
      CheckSpelling(editor, [&, ignored = false](TForm& dialog) mutable {
        const bool is_slip = Find<TEdit>(dialog, "NotFoundEdit").GetText() == slip;
        if (is_slip && !std::exchange(ignored, true)) return ClickOn(dialog, "IgnoreButton");
        if (is_slip) Find<TEdit>(dialog, "ReplaceWithEdit").SetText("the");
        ClickOn(dialog, is_slip ? "ChangeAllButton" : "CancelButton");
      });
      const bool formatted = slip == "teh";
      const auto shown = [&] { return formatted ? rich.GetText() : Text(editor).GetText(); };
      EXPECT_EQ(shown(), text(slip, "the"));
      formatted ? rich.Undo() : Text(editor).Undo();
      EXPECT_EQ(shown(), text(slip, slip));
      if (formatted) Press(editor, "NextBtn");
    }
    editor.Close();
  });
  form->EditCase({1, 0});
}

// Whatever the order: a check may begin in the middle and go on at the start, and its Undo goes back.
TEST_F(CaseEditorTest, CorrectionsOfOneUpdateStandWhereTheirWordsStood) {
  Start("TEXT,M,10,0;",
        {{R"({\rtf1\ansi The {\b dog}s and {\*\bkmkstart A}ca{\*\bkmkend A}ts in\par the old house.})"}});
  std::mt19937 random(7);
  WhenModal([&](TForm& editor) {
    wp::TWPRichText& text = Formatted(editor);
    PlacedText words;
    DocumentParser parser(text, [&]() -> const PlacedText& { return words = WordsOf(text.Document()); });
    std::string model = WordsOf(text.Document()).text;
    for (int round = 0; round < 200; ++round) {
      parser.InOneUpdate([&] {
        for (int i = random() % 6; i >= 0; --i) {
          size_t start = random() % model.size();
          while (start > 0 && IsCharAlpha(model[start - 1])) --start;
          size_t end = start;
          while (end < model.size() && IsCharAlpha(model[end])) ++end;
          if (end == start) continue;
          const std::string fresh = std::string(1 + random() % 7, static_cast<char>('a' + random() % 26));
          parser.SetPosition(static_cast<int>(end), 0, spelling::PositionKind::Current);
          parser.StartWord(static_cast<int>(end - start));
          parser.ReplaceWord(fresh, 0);
          model.replace(start, end - start, fresh);
        }
      });
      ASSERT_EQ(WordsOf(text.Document()).text, model) << round;
    }
    text.SetModified(false);
    editor.Close();
  });
  form->EditCase({1, 0});
}

// The dialog shows the letters of the character set: Lodzz.
TEST_F(CaseEditorTest, AFormattedWordKeepsForeignLettersUnlessItBecomesAnother) {
  Start("TEXT,M,10,0;", {{R"({\rtf1\ansi In \u321?odzz and \u321?odzz t{\b eh} end})"}});
  UseTheBuiltResources();
  WhenModal([](TForm& editor) {
    Formatted(editor);
    CheckSpelling(editor, [corrections = std::deque<std::string>{"Lodz", "London", "the"}](TForm& dialog) mutable {
      Find<TEdit>(dialog, "ReplaceWithEdit").SetText(corrections.front());
      corrections.pop_front();
      ClickOn(dialog, "ChangeButton");
    });
    editor.Close();
  });
  EXPECT_TRUE(form->EditCase({1, 0}));
  EXPECT_EQ(study->CaseText(1, 0), "In Lodz and London the end");
  EXPECT_THAT(study->StoredCaseText(1, 0), HasSubstr(R"(In \u321 ?odz and London t\plain)"))
      << "and the looks of teh";
}

TEST_F(CaseEditorTest, APictureIsStoredAsTextInEveryCharacterSet) {
  const std::string png =
      "89504e470d0a1a0a0000000d49484452000000010000000108000000003a7e9b550000000a4944415478da63"
      "38010000ca00c9344227f30000000049454e44ae426082";
  Start("TEXT,M,10,0;",
        {{R"({\rtf1\ansi My {\pict\pngblip\picw1\pich1\picwgoal300\pichgoal300 )" + png + "} dog}"}});
  WhenModal([](TForm& editor) {
    TypeText(Formatted(editor), "See ");
    Press(editor, "Save");
    editor.Close();
  });
  EXPECT_TRUE(form->EditCase({1, 0}));
  const std::string stored = study->StoredCaseText(1, 0);
  EXPECT_THAT(stored, HasSubstr(png.substr(0, 40)));
  EXPECT_TRUE(
      std::ranges::all_of(stored, [](unsigned char c) { return c >= ' ' ? c < 0x7F : c == '\r' || c == '\n'; }));
}

TEST_F(CaseEditorTest, ADamagedFormattedTextCannotBeChanged) {
  Start("TEXT,M,10,0;", {{R"({\rtf1\ansi The first half {\b of it)"}});
  WhenModal([](TForm& editor) {
    Find<TCheckBox>(editor, "Edit text").SetChecked(true);
    auto& text = Find<wp::TWPRichText>(editor, "FormattedText");
    TypeText(text, "x");
    EXPECT_EQ(text.GetText(), "The first half of it");
    editor.Close();
  });
  EXPECT_FALSE(form->EditCase({1, 0}));
}

TEST_F(CaseEditorTest, ReplaceDoesNotWorkOnAFormattedTextThatIsOutOfSight) {
  Start("TEXT,M,10,0;", {{R"({\rtf1\ansi My dogs})"}, {R"({\rtf1\ansi Old dogs})"}, {"Plain dogs"}});
  WhenModal([](TForm& editor) {
    Formatted(editor).Search.ReplaceDialog();
    for (const bool formatted : {true, false}) {
      Press(editor, "NextBtn");
      EXPECT_EQ(wp::WPContext().ReplaceDialog->Window()->Showing(), formatted);
    }
    editor.Close();
  });
  form->EditCase({1, 0});
}

TEST_F(CaseEditorTest, AnAsteriskIsReplacedAlone) {
  Start("TEXT,M,10,0;", {{R"({\rtf1\ansi Well *laughs* I do})"}});
  WhenModal([](TForm& editor) {
    TReplaceDialog dialog(nullptr);
    dialog.FindText = "*laughs*";
    dialog.ReplaceText = "(laughs)";
    dialog.Options = frDown | frReplaceAll;
    Formatted(editor).Search.Replace(dialog);
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_EQ(study->CaseText(1, 0), "Well (laughs) I do");
}

TEST_F(CaseEditorTest, CorrectingTheEdgesOfASegmentKeepsItsCode) {
  Start("TEXT,M,10,0;", {{R"({\rtf1\ansi My {\*\bkmkstart PETS}xold dogz{\*\bkmkend PETS}})"}});
  WhenModal([](TForm& editor) {
    wp::TWPRichText& text = Formatted(editor);
    text.SetCursorPosition(3);
    PressKey(text, vkDelete);
    PressKey(text, vkEnd);
    PressKey(text, vkBack);
    TypeText(text, "s");
    text.SetCursorPosition(3);
    PressKey(text, vkInsert);
    TypeText(text, "O");
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_EQ(Coded("PETS"), "Old dogs");
}

TEST_F(CaseEditorTest, APrintedTextHasASignForWhatIsLeftOut) {
  const std::pair<const char*, const char*> cases[] = {
      {R"(I saw {\*\bkmkstart A}{\b Ann Lee}{\*\bkmkend A}. She left.)", "I saw [...] . She left."},
      {R"({\*\bkmkstart A}Ann\par left{\*\bkmkend A}\par {\*\bkmkstart A}and{\*\bkmkend A} went)", "[...] went"},
      {R"(Yes\par {\*\bkmkstart A}Ann {\*\bkmkstart B}Lee{\*\bkmkend A} went{\*\bkmkend B}\par home)",
       "Yes\r\n[...] went\r\nhome"},
      {R"(It is {\*\bkmkstart B}here{\*\bkmkend B})", "It is here"}};
  wp::TWPRichText text(nullptr);
  text.Io().TextLoadFormat = "RTF";
  for (const auto& [stored, printed] : cases) {
    text.SetAsString(R"({\rtf1\ansi )" + std::string(stored) + "}");
    PutSignsForLeftOut(text, {CodesMode::WithoutCodes, {"A"}});
    EXPECT_EQ(WordsOf(text.Document()).text, printed);
  }

  // It is asked first, whether or not somebody has counted with the choice.
  Start("TEXT,M,10,0;", {{std::string(R"({\rtf1\ansi )") + cases[0].first + "}"}});
  int printed = 0;
  SetPrinterChoice([&](PrintRange&) { return ++printed, false; });
  WhenModal([&](TForm& editor) {
    Press(editor, "PrintBtn");
    EXPECT_THAT(messages, ::testing::IsEmpty());
    study->ChangeOptions([](Options& options) { options.Segments = {CodesMode::WithoutCodes, {"A"}}; });
    for (const int reply : {mrYes, mrNo, mrCancel}) {
      answer = reply;
      Press(editor, "PrintBtn");
    }
    EXPECT_EQ(Formatted(editor).GetModified(), false);
    editor.Close();
  });
  form->EditCase({1, 0});
  SetPrinterChoice({});
  EXPECT_EQ(printed, 3);
  EXPECT_THAT(messages, ::testing::AllOf(::testing::SizeIs(3), ::testing::Each(HasSubstr("coded segments: A"))));
}

TEST_F(CaseEditorTest, AFormattedTextIsPrintedWithItsCodesAndWords) {
  Start("TEXT,M,10,0;",
        {{R"({\rtf1\ansi\pard\keepn Pets\par\pard I like {\*\bkmkstart PETS}dogs{\*\bkmkend PETS}})"}});
  WhenModal([&](TForm& editor) {
    wp::TWPRichText& text = Formatted(editor);
    EXPECT_THAT(text.GetAsString(), HasSubstr("\\keepn"));
    text.Engine().Events.OnGetCharColor = [](wp::TextPos place) { return place.offset == 0 ? clRed : clNone; };
    TBitmap page(816, 300);
    page.Fill(clWhite);
    {
      const wp::PrintLayout paper(text.Engine());
      text.Engine().Painter.PaintPage(page.Canvas(), 0, {});
    }
    const auto shows = [&](unsigned pixel) {
      for (int y = 0; y < page.GetHeight(); ++y)
        for (int x = 0; x < page.GetWidth(); ++x)
          if ((page.ScanLine(y)[x] & 0xFF'FFFF) == pixel) return true;
      return false;
    };
    EXPECT_TRUE(shows(0x00'8000)) << "the name of the code";
    EXPECT_TRUE(shows(0xFF'0000)) << "a word of the dictionary";
    editor.Close();
  });
  form->EditCase({1, 0});
}

TEST_F(CaseEditorTest, ACopyHasASignForWhatIsLeftOutIfWanted) {
  Start("TEXT,M,10,0;",
        {{R"({\rtf1\ansi {\*\bkmkstart A}Ann{\*\bkmkend A} and {\*\bkmkstart A}Ben{\*\bkmkend A} went home})"}});
  study->ChangeOptions([](Options& options) { options.Segments = {CodesMode::WithoutCodes, {"A"}}; });
  std::vector<std::string> copied;
  WhenModal([&](TForm& editor) {
    wp::TWPRichText& text = Formatted(editor);
    const PlacedText words = WordsOf(text.Document());
    const auto copy = [&](const std::string& from, const std::string& to, int reply) {
      answer = reply;
      SelectWords(text, words, static_cast<int>(words.text.find(from)),
                  static_cast<int>(words.text.find(to) + to.size()));
      Clipboard().Clear();
      text.CopyToClipboard();
      copied.push_back(Clipboard().GetText());
    };
    copy("went", "home", mrCancel);  // nobody is asked
    for (const int reply : {mrYes, mrNo, mrCancel}) copy("and", "went", reply);
    EXPECT_FALSE(text.GetModified());
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_THAT(copied, ::testing::ElementsAre("went home", "and [...] went", "and Ben went", ""));
  EXPECT_THAT(messages, ::testing::SizeIs(3));
}

TEST_F(CaseEditorTest, PicturesMoveNoWord) {
  const std::string picture = R"({\pict\wbitmap0\wbmbitspixel24\wbmwidthbytes4\picw1\pich1 01020300})";
  const std::string caption = R"({\shp{\*\shpinst{\sp{\sn shapeType}{\sv 202}}{\shptxt Figure}}})";
  Start("TEXT,M,10,0;", {{R"({\rtf1\ansi One)" + picture + " two " + picture + caption + " the dog sleeps}"}});
  MemoReader reader;
  const std::string counted(reader.Text(study->StoredCaseText(1, 0)));
  ASSERT_THAT(counted, HasSubstr("the dog"));
  EXPECT_THAT(counted, HasSubstr("Figure"));
  WhenModal([&](TForm& editor) {
    EXPECT_EQ(Formatted(editor).GetSelText(), "dog");
    EXPECT_EQ(WordsOf(Formatted(editor).Document()).text, counted);
    editor.Close();
  });
  form->EditCase({1, 0, static_cast<int>(counted.find("dog")), 3});
}

TEST_F(CaseEditorTest, OnlyCodesHaveMarks) {
  const auto marked = [](const std::string& name) {
    return R"({\rtf1 {\*\bkmkstart )" + name + "}bees{\\*\\bkmkend " + name + "}}";
  };
  Start("TEXT,M,10,0;", {{R"({\rtf1 bees})"}, {marked("_GoBack")}, {marked("PETS")}});
  std::vector<int> widths;
  WhenModal([&](TForm& editor) {
    for (int i = 0; i < 3; ++i, Press(editor, "NextBtn")) {
      PressKey(Formatted(editor), vkEnd);
      widths.push_back(Formatted(editor).Engine().View.CaretRect().left);
    }
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_EQ(widths[1], widths[0]);
  EXPECT_GT(widths[2], widths[0]);
}

TEST_F(CaseEditorTest, AnEmptyTextAmongFormattedOnesTakesFormatsAndCodes) {
  Start("TEXT,M,10,0;",
        {{""}, {R"({\rtf1\ansi My {\*\bkmkstart PETS}{\b old} dogs{\*\bkmkend PETS}})"}, {"plain"}});
  WhenModal([](TForm& editor) {
    Formatted(editor).SelectAll();
    Formatted(editor).CopyToClipboard();
    Press(editor, "FirstBtn");
    Formatted(editor).PasteFromClipboard();
    editor.Close();
  });
  EXPECT_TRUE(form->EditCase({2, 0}));
  EXPECT_EQ(study->CaseText(1, 0), "My old dogs");
  EXPECT_EQ(Coded("PETS"), "old dogs");
  EXPECT_THAT(study->StoredCaseText(1, 0), HasSubstr("\\b"));
}

TEST_F(CaseEditorTest, WhatASavedTextWouldLoseIsNamedFirst) {
  Start("TEXT,M,10,0;", {{R"({\rtf1\ansi My {\*\bkmkstart PETS}old dogs{\*\bkmkend PETS}{\*\annotation Ask}})"}});
  answer = mrNo;
  WhenModal([this](TForm& editor) {
    wp::TWPRichText& text = Formatted(editor);
    text.SetSelection(0, 13);
    TypeText(text, "The");
    Press(editor, "Save");
    EXPECT_THAT(messages, ::testing::ElementsAre(::testing::AllOf(HasSubstr("\"PETS\""), HasSubstr("comments"))));
    while (text.Document().History.CanUndo()) text.Undo();
    answer = mrYes;
    editor.Close();
  });
  EXPECT_FALSE(form->EditCase({1, 0})) << "all was undone";
}

TEST_F(CaseEditorTest, AMarkMovedAwayFromItsSegmentIsALostCode) {
  Start("TEXT,M,10,0;", {{R"({\rtf1\ansi My {\*\bkmkstart PETS}old dogs{\*\bkmkend PETS} bark.})"}});
  answer = mrNo;
  WhenModal([this](TForm& editor) {
    wp::TWPRichText& text = Formatted(editor);
    text.SetSelection(3, 1);  // as a double click on the name of the code does
    text.CutToClipboard();
    text.SetCursorPosition(0);
    text.PasteFromClipboard();
    Press(editor, "Save");
    EXPECT_THAT(messages, ::testing::ElementsAre(HasSubstr("\"PETS\" on 1 segment")));
    editor.Close();
  });
  EXPECT_FALSE(form->EditCase({1, 0}));
}

TEST_F(CaseEditorTest, APieceMovedOutOfASegmentIsALostCode) {
  const std::string stored = R"({\rtf1\ansi My {\*\bkmkstart PETS}old and very tired dogs{\*\bkmkend PETS} bark.})";
  Start("TEXT,M,10,0;", TableFolder::Rows(3, {stored}));
  answer = mrNo;
  const std::pair<int, bool> kPlaces[] = {
      {4, false}, {-1, false}, {0, true}};  // within the segment, nowhere, outside
  for (int i = 0; i < 3; ++i) {
    WhenModal([&](TForm& editor) {
      wp::TWPRichText& text = Formatted(editor);
      text.SetSelection(8, 15);
      text.CutToClipboard();
      text.SetCursorPosition(std::max(kPlaces[i].first, 0));
      if (kPlaces[i].first >= 0) text.PasteFromClipboard();
      Press(editor, "Save");
      editor.Close();
    });
    EXPECT_EQ(form->EditCase({i + 1, 0}), !kPlaces[i].second);
    EXPECT_EQ(messages.size(), kPlaces[i].second ? 2U : 0U) << study->CaseText(i + 1, 0);
  }
  EXPECT_THAT(messages.front(), HasSubstr("\"PETS\" on what was moved out"));
}

TEST_F(CaseEditorTest, APastedPartOfASegmentCodesNothingElse) {
  Start("TEXT,M,10,0;", {{R"({\rtf1\ansi My {\*\bkmkstart PETS}old dogs{\*\bkmkend PETS} and the weather})"}});
  WhenModal([](TForm& editor) {
    wp::TWPRichText& text = Formatted(editor);
    text.SetSelection(0, 7);
    text.CopyToClipboard();
    text.HideSelection();
    text.SetCursorPosition(14);
    text.PasteFromClipboard();
    editor.Close();
  });
  EXPECT_TRUE(form->EditCase({1, 0}));
  EXPECT_EQ(study->CaseText(1, 0), "My old dogs My old and the weather");
  EXPECT_THAT(Coded("PETS"), ::testing::AnyOf("old dogs", "old dogsold"));
}

TEST_F(CaseEditorTest, GoingBackToWhatWasStoredBeforeLosesNothing) {
  Start("TEXT,M,10,0;", {{R"({\rtf1\ansi My {\*\bkmkstart PETS}old dogs{\*\bkmkend PETS} bark.})"}});
  WhenModal([this](TForm& editor) {
    wp::TWPRichText& text = Formatted(editor);
    text.SetSelection(3, 9);
    text.CopyToClipboard();
    PressKey(text, vkEnd);
    text.PasteFromClipboard();
    Press(editor, "Save");
    EXPECT_EQ(Coded("PETS"), "old dogsold dogs");
    text.Undo();
    Press(editor, "Save");
    EXPECT_EQ(Coded("PETS"), "old dogs");
    EXPECT_THAT(messages, ::testing::IsEmpty());
    text.SetSelection(0, 13);
    TypeText(text, "x");
    answer = mrNo;
    Press(editor, "Save");
    EXPECT_THAT(messages, ::testing::ElementsAre(HasSubstr("\"PETS\"")));
    editor.Close();
  });
  form->EditCase({1, 0});
}

TEST_F(CaseEditorTest, BothPartsOfASegmentThatIsMovedInPartKeepTheirCode) {
  Start("TEXT,M,10,0;", {{R"({\rtf1\ansi My {\*\bkmkstart PETS}old dogs{\*\bkmkend PETS} bark.})"}});
  const std::tuple<int, int, std::string> kMoves[] = {{0, 7, "dogsold"}, {3, 3, "dooldgs"}};  // the head, the tail
  for (const auto& [from, length, coded] : kMoves) {
    WhenModal([from = from, length = length](TForm& editor) {
      wp::TWPRichText& text = Formatted(editor);
      text.SetSelection(from, length);
      text.CutToClipboard();
      PressKey(text, vkEnd);
      text.PasteFromClipboard();
      editor.Close();
    });
    EXPECT_TRUE(form->EditCase({1, 0}));
    EXPECT_EQ(Coded("PETS"), coded) << study->CaseText(1, 0);
  }
  EXPECT_THAT(messages, ::testing::Each(HasSubstr("has been changed")));  // nothing is lost
}
