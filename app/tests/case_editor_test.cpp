#include "app/case_editor/case_editor.h"
#include "app/tests/main_window_fixture.h"
#include "engine/memo_reader.h"
#include "platform/ui/clipboard.h"
#include "spell/ui/proof_spell.h"
#include "wordproc/ui/rich_text/rich_text.h"
#include "workbench/case_memo.h"

using namespace quillbox;
using namespace quillbox::study;
using namespace quillbox::testing;
using workbench::CaseMemo;

namespace {

class CaseEditorTest : public MainWindowTest {
 protected:
  void Start(const std::string& fields, const TableFolder::Rows& rows) {
    folder = std::make_unique<TableFolder>(fields, rows);
    CommandLine line = folder->Line();
    if (line.text_variables.empty()) line.text_variables = {"TEXT"};
    line.variables.clear();
    Open(line);
    form->Recount();
  }
  ~CaseEditorTest() override {
    form.reset();
    study.reset();
  }
  static CaseMemo& Text(TForm& editor) { return Find<CaseMemo>(editor, "Text"); }
  static void Type(TForm& editor, const std::string& text) {
    Find<TCheckBox>(editor, "Edit text").SetChecked(true);
    Text(editor).SetFocus();
    TypeText(Text(editor), text);
  }
  void UseTheBuiltResources() const {
    SetFolders({folder->InFolder("program"), JoinPath(std::getenv("QUILLBOX_BUILD"), "resources"),
                folder->InFolder("settings")});
  }
  // `act` is called again and again while the dialog asks about a word.
  static void CheckSpelling(TForm& editor, const std::function<void(TForm& dialog)>& act) {
    TTimer user(nullptr);
    user.OnTimer = [&](TObject*) {
      for (TForm* dialog : Screen().Forms())
        if (dialog->GetVisible() && FindControl(*dialog, "ChangeButton")) return act(*dialog);
    };
    user.SetInterval(1);
    user.SetEnabled(true);
    Press(editor, "Check spelling");
  }
  static void ClickOn(TForm& dialog, const char* button) { Click(Find<TButton>(dialog, button)); }
  static wp::TWPRichText& Formatted(TForm& editor) {
    Find<TCheckBox>(editor, "Edit text").SetChecked(true);
    return Find<wp::TWPRichText>(editor, "FormattedText");
  }
  std::string Coded(const std::string& code) const {  // in the first case
    std::string text(MemoReader().Text(study->StoredCaseText(1, 0), {CodesMode::OnlyCodes, {code}}));
    std::erase(text, kLeftOut);
    return text;
  }
  void CountWith(const std::string& dictionary, const CodedSegments& segments = {}) {
    SaveFile(folder->InFolder("Own.CAT"), dictionary);
    study->OpenWordFile(study->Dictionary(), folder->InFolder("Own.CAT"));
    study->ChangeOptions([&](Options& options) {
      options.SubstitutionActive = true;
      options.Segments = segments;
    });
    form->Recount();
  }
  static std::string Coloured(CaseMemo& memo) {
    memo.Layout().All();
    std::string coloured;
    for (int i = 0; i < memo.GetParagraphCount(); ++i) {
      const memo::ParagraphRecord& paragraph = memo.Store().Paragraph(i);
      for (int column = 0; column < paragraph.Length(); ++column)
        if (paragraph.EntryAt(column).style & memo::kBold) coloured += paragraph.text[column];
    }
    return coloured;
  }

  std::unique_ptr<TableFolder> folder;
};

}  // namespace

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
    WhenModal([](TForm& editor) {
      EXPECT_EQ(Text(editor).GetSelText(), "lazy");
      TypeText(Text(editor), "x");
      EXPECT_FALSE(Text(editor).Modified) << "it opens for reading";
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

TEST_F(CaseEditorTest, TheListOfContextsFollowsAKeywordThatHasMoved) {
  Start("TEXT,M,10,0;", {{"our bees hum"}});
  form->Show();
  form->ShowKeyword("BEES", KwicSource::UserDefined);
  CaseMemo& shown = Find<CaseMemo>(form->Page(TForm1::kKwic), "CaseText");
  answer = mrYes;
  for (const bool goes : {false, true}) {
    WhenModal([goes](TForm& editor) {
      EXPECT_EQ(Text(editor).GetSelText(), "bees");
      if (!goes) Text(editor).Editor().Select(0, 0);
      Type(editor, goes ? "owls" : "Yes, ");
      editor.Close();
    });
    Press(form->Page(TForm1::kKwic), "EditBtn");
    EXPECT_EQ(shown.GetSelText(), goes ? "" : "bees");
  }
  EXPECT_EQ(study->CaseText(1, 0), "Yes, our owls hum");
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
    editor.Close();
  });
  EXPECT_TRUE(form->EditCase({1, 0}));
  EXPECT_THAT(asked, ::testing::ElementsAre("teh", "quuxer", "freind"));
  EXPECT_EQ(study->CaseText(1, 0), "the bees");
  EXPECT_EQ(study->CaseText(3, 0), "a quuxer and a friend");
  EXPECT_THAT(messages, ::testing::ElementsAre(HasSubstr("has been corrected"), HasSubstr("complete")));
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
  edit([](spelling::TProofSpell3& spell) { EXPECT_TRUE(spell.WordKnown("friend")); });  // none is no choice
}

TEST_F(CaseEditorTest, EnterMeansChangeWhateverWindowCameBetween) {
  Start("TEXT,M,10,0;", {{"teh big big bees"}, {"a freind"}});
  UseTheBuiltResources();
  WhenModal([&](TForm& editor) {
    bool was_in_text = false;
    CheckSpelling(editor, [&](TForm& dialog) {
      if (!std::exchange(was_in_text, true)) return editor.Show();
      if (!Find<TButton>(dialog, "IgnoreButton").GetEnabled()) return dialog.Show();
      PressKey(*dialog.GetActiveControl(), vkReturn);
    });
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_EQ(study->CaseText(1, 0), "the big bees");
  EXPECT_EQ(study->CaseText(2, 0), "a friend");
}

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
  EXPECT_THAT(std::string(reader.Text(stored, {CodesMode::OnlyCodes, {"PETS"}})),
              ::testing::AllOf(HasSubstr("dogs t"), ::testing::Not(HasSubstr("end"))));
  EXPECT_THAT(stored, ::testing::ContainsRegex(R"(\\b ?[^ ]* ?Bold)"));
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
