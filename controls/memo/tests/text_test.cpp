#include "controls/memo/memo_control_parser.h"
#include "controls/memo/tests/memo_window.h"
#include "platform/base/filer.h"
#include "spell/checker/proof_spell_base.h"

namespace quillbox::memo {
namespace {

using namespace std::string_literals;

std::string Saved(TKeywordMemo& memo) {
  TMemoryStream stream;
  memo.SaveToStream(stream);
  return std::string(stream.Text());
}

TEST(MemoText, CountsABreakAsTwoCharacters) {
  TKeywordMemo memo(nullptr);
  EXPECT_EQ(memo.Paragraphs().GetCount(), 0);
  EXPECT_EQ(memo.GetCharAt(0), '\r');
  memo.SetText("ab\r\nc");
  EXPECT_EQ(memo.TextLength(), 5);
  EXPECT_EQ(memo.GetCharAt(6), '\n');
  EXPECT_THROW(memo.GetCharAt(7), ERangeError);
  EXPECT_EQ(memo.GetTextRange(3, 99), "\nc");
  char buffer[] = "......";
  EXPECT_EQ(memo.GetTextBuf(buffer + 1, 0), 0);
  EXPECT_STREQ(buffer, "......");
  EXPECT_EQ(memo.GetTextBuf(buffer, 4), 3);
  EXPECT_STREQ(buffer, "ab\r");
}

TEST(MemoText, LoadsAndSavesEveryKindOfLineEnd) {
  TKeywordMemo memo(nullptr);
  memo.SetText("a\n\r\rb\r\n");
  EXPECT_EQ(Saved(memo), "a\r\n\r\nb\r\n");
  memo.SetOptions(kDefaultOptions | pmoAutoLineBreak);
  memo.SetText("a \x02\x01\x02x\nb ");
  EXPECT_EQ(Saved(memo), "a \x01x\nb ");
  memo.Modified = false;
  memo.SetOptions(pmoDiscardTrailingSpaces);
  EXPECT_EQ(memo.GetParagraph(1), "b");
  EXPECT_FALSE(memo.Modified);

  TMemoryStream stream("ab\0cd"s);
  memo.LoadFromStream(stream);
  EXPECT_EQ(memo.GetText(), "ab");
  EXPECT_EQ(stream.GetPosition(), 2);
  memo.NullReplacement = ' ';
  memo.SetText("ab\0cd"s);
  EXPECT_EQ(memo.GetText(), "ab cd");
}

TEST(MemoText, IsAListOfParagraphs) {
  TKeywordMemo memo(nullptr);
  int changes = 0;
  memo.OnChange = [&](TObject*) { ++changes; };
  TStrings& list = memo.Paragraphs();
  list.BeginUpdate();
  EXPECT_EQ(list.Add("one"), 0);
  EXPECT_EQ(list.Add("two"), 1);
  list.Insert(1, "between");
  list.Delete(0);
  memo.SetSelStart(10);
  list.Put(0, "1");
  EXPECT_EQ(memo.GetSelStart(), 4);
  list.Put(4, "far");
  list.EndUpdate();
  EXPECT_EQ(memo.GetText(), "1\r\ntwo\r\n\r\n\r\nfar");
  EXPECT_EQ(changes, 1);
}

TEST(MemoText, ComesBackFromAFormsStream) {
  TKeywordMemo memo(nullptr), copy(nullptr);
  memo.Keywords().AddKeyWord("x", kWholeWord, kBold, 1, 0, kNoColor, clRed);
  memo.StartStopKeys().AddStartStopKey("{", "}", 0, kItalic, 2, 0, clYellow, kNoColor, true);
  memo.SetOptions(pmoAutoIndent | pmoPlainClipboard);
  memo.SetText("\r\nx {" + std::string(600, 'y') + "\x05\r\nx");
  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(memo);
  stream.SetPosition(0);
  TReader(stream).ReadRootComponent(&copy);
  EXPECT_EQ(Marked(copy), Marked(memo));
  EXPECT_EQ(copy.GetOptions(), memo.GetOptions());
  EXPECT_EQ(copy.Keywords().GetKeyInfo(0).background, kNoColor);
  EXPECT_FALSE(copy.CanUndo());
}

TEST_F(MemoWindow, KeepsLinesAndMarksInItsStateStream) {
  memo_->Keywords().AddKeyWord("two", 0, kBold, 1, 0, kNoColor, kNoColor);
  memo_->SetText("one two three four five six\r\nseven");
  TMemoryStream stream;
  memo_->SaveLayoutToStream(stream);
  TKeywordMemo copy(nullptr);  // it has no keywords, and measures nothing
  stream.SetPosition(0);
  copy.LoadLayoutFromStream(stream, false);
  EXPECT_EQ(Marked(copy), Marked(*memo_));
  EXPECT_EQ(copy.GetLineText(1), "five six");

  TMemoryStream cut(stream.Text().substr(0, stream.Text().size() - 2));
  EXPECT_THROW(copy.LoadLayoutFromStream(cut, false), EStreamError);
  EXPECT_EQ(copy.GetText(), "");
}

TEST(MemoNavigator, StaysWithItsCharacterAndIsToldOfTheMemosEnd) {
  auto memo = std::make_unique<TKeywordMemo>(nullptr);
  memo->SetText("abc\r\ndef");
  TMemoNavigator inside(memo->Store(), 2), follower(memo->Store(), 2), behind(memo->Store(), 7);
  follower.FollowEnd = true;
  memo->SetSelStart(1);
  memo->SetSelLength(5);
  memo->SetSelText("12");
  EXPECT_EQ(inside.GetOffset(), 1);
  EXPECT_EQ(follower.GetOffset(), 3);
  EXPECT_EQ(behind.CharAt(), 'f');
  int told = 0;
  behind.OnDestroy = [&](TObject*) { ++told; };
  memo.reset();
  EXPECT_EQ(told, 1);
  TComponent other;
  EXPECT_THROW(TMemoNavigator{&other}, Exception);
}

TEST(MemoParser, ReadsReplacesAndKeepsItsLimit) {
  TKeywordMemo memo(nullptr);
  memo.SetText("ab\r\ncd ef");
  TKeywordMemoControlParser parser;
  parser.Initialize(&memo);
  const auto read_on = [&] {
    std::string read;
    do read += parser.GetChar();
    while (parser.MoveNext());
    return read;
  };
  EXPECT_EQ(read_on(), "ab\r\ncd ef\0"s);
  for (int i = 0; i < 3; ++i) EXPECT_FALSE(parser.MoveNext());
  EXPECT_EQ(parser.GetChar(), '\0');

  parser.SetPosition(7, 0, spelling::PositionKind::EndLimit);
  parser.SetPosition(2, 0, spelling::PositionKind::Current);
  parser.StartWord(2);
  EXPECT_EQ(memo.GetSelText(), "ab");
  parser.ReplaceWord("abbey", 0);
  EXPECT_EQ(read_on(), "\r\ncd e");
}

// The file may hold another letter than the one that stands for it here.
TEST(MemoParser, KeepsTheLettersThatACorrectionDoesNotChange) {
  struct Case {
    std::string word, correction;
    int written;
  };
  for (const auto& [word, correction, written] : {Case{"Lodzz", "Lodz", 0},
                                                  {"Ldz", "Lodz", 1},
                                                  {"aab", "ab", 0},
                                                  {"cafe", "coffee", 6},
                                                  {"same", "same", 0}}) {
    TKeywordMemo memo(nullptr);
    memo.SetText("(" + word + ") end");
    TKeywordMemoControlParser parser;
    parser.Initialize(&memo);
    const int length = static_cast<int>(word.size());
    parser.SetPosition(1 + length, 0, spelling::PositionKind::Current);
    parser.StartWord(length);
    parser.ReplaceWord(correction, 0);
    EXPECT_EQ(memo.GetText(), "(" + correction + ") end");
    EXPECT_EQ(parser.GetChar(), ')') << word;
    int new_characters = 0;
    for (const TextPiece& piece : memo.Editor().Pieces().All())
      if (piece.from == TextPiece::kWritten) new_characters += piece.length;
    EXPECT_EQ(new_characters, written) << word;
  }
}

// A long paragraph would be laid out anew for each of them.
TEST(MemoParser, ShowsTheWordsOfChangeAllTogether) {
  TKeywordMemo memo(nullptr);
  memo.SetText("teh a teh b teh c teh end");
  int shown = 0;
  memo.OnChange = [&](TObject*) { ++shown; };
  spelling::TProofSpell3Base spell(nullptr);
  spell.SetConfigStorage(spelling::csNone);
  bool taken_back = false;
  spell.OnPromptWord = [&](TObject*, const std::string& word, bool) {
    if (word == "teh") return spell.ChangeAll("x");
    EXPECT_EQ(memo.GetText(), "x a x b x c x end");
    if (std::exchange(taken_back, true)) return spell.Ignore();
    EXPECT_EQ(std::exchange(shown, 0), 1);
    spell.Undo();
    EXPECT_EQ(memo.GetText(), "teh a teh b teh c teh end");
    EXPECT_EQ(std::exchange(shown, 0), 1);
  };
  auto parser = std::make_unique<TKeywordMemoControlParser>();
  parser->Initialize(&memo);
  spell.CheckParser(std::move(parser), spelling::CheckMode::WholeText);
  EXPECT_TRUE(taken_back);
}

}  // namespace
}  // namespace quillbox::memo
