#pragma once

#include <memory>

#include "benchmark/bench.h"
#include "wordproc/engine/editing/input.h"
#include "wordproc/engine/finding/finder.h"

// The lines of the group "layout" that measure editing. Undo is on, as in the program's editors.
namespace quillbox::wp {

// Paragraphs of several lines, each with the word "marker" once; the cursor is in the middle.
inline std::unique_ptr<TWPRTFTextInput> EditedParagraphs(int count) {
  constexpr std::u16string_view kSentence = u"The answers were read twice and sorted into the categories agreed. ";
  auto engine = std::make_unique<TWPRTFTextInput>();
  TWPRTFText& text = engine->Text;
  TWPParRecord* par = text.FirstPar();
  for (int i = 0; i < count; ++i) {
    if (i > 0) par = &text.Body().InsertParagraphAfter(*par);
    for (int sentence = 0; sentence < 4; ++sentence) par->Append(kSentence, text.CurrentAttr);
    par->Append(u"A marker ends it.", text.CurrentAttr);
  }
  text.EditOptions |= {wpActivateUndo, wpActivateRedo};
  engine->View.SetWindowSize({900, 700});
  engine->FormatAndShow();
  text.Cursor = {text.Body().At(count / 2), 4};
  engine->View.KeepCursorVisible();
  return engine;
}

inline std::unique_ptr<TWPRTFTextInput> EditedPages(int pages) {
  constexpr int kSample = 300;
  return EditedParagraphs(pages * kSample / EditedParagraphs(kSample)->Layout.PageCount() + 1);
}

// A sentence key by key, long enough to need a new line, and back again.
inline void TypeAndErase(TWPRTFTextInput& engine) {
  constexpr std::u16string_view kTyped =
      u"some more words are typed here, one key after the other, up to a new line of text ";
  for (int round = 0; round < 20; ++round) {
    for (const char16_t& key : kTyped) engine.Typing.InputString(std::u16string_view(&key, 1));
    for (size_t i = 0; i < kTyped.size(); ++i) engine.Typing.InputString(u"\b");
  }
}

inline void MakeBoldAndPlain(TWPRTFTextInput& engine) {
  const int word = engine.Text.Cursor.par->Start() + 4;
  for (int round = 0; round < 2000; ++round) {
    engine.Selection.SetSelection(word, 7);
    engine.Selection.ChangeSelectionStyle({afsBold}, round % 2 == 0);
  }
}

inline void ReplaceToAndFro(TWPRTFTextInput& engine) {
  TWPTextFinder finder;
  finder.Text = &engine;
  const int there = finder.ReplaceAll(u"marker", u"much longer stand-in");
  finder.Reset();
  const int back = finder.ReplaceAll(u"much longer stand-in", u"marker");
  if (there != engine.Text.ParCount() || back != there) throw Exception("Not every marker was replaced");
  engine.Text.History.ClearUndo();
}

inline void RunEditingBenchmarks(bench::Group& group) {
  const auto few = EditedPages(3);
  const auto many = EditedPages(300);
  group.Ratio(
      "a key typed in 300 pages / in 3", 2, [&] { TypeAndErase(*few); }, [&] { TypeAndErase(*many); });
  group.Ratio(
      "a word made bold in 300 pages / in 3", 2, [&] { MakeBoldAndPlain(*few); }, [&] { MakeBoldAndPlain(*many); });
  const auto thousand = EditedParagraphs(1000);
  const auto ten_thousand = EditedParagraphs(10000);
  group.Ratio(
      "replacing 10,000 hits / 1,000", 12, [&] { ReplaceToAndFro(*thousand); },
      [&] { ReplaceToAndFro(*ten_thousand); });
}

}  // namespace quillbox::wp
