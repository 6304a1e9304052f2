#pragma once

#include <gtest/gtest.h>

#include "platform/ui/clipboard.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/forms.h"
#include "platform/ui/testing.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {

inline constexpr TShiftState kShift{.shift = true};
inline constexpr TShiftState kCtrl{.ctrl = true};

// A window that one editor fills. Messages are collected, and errors of handlers fail the test.
template <class Editor = TWPRichText>
class EditorWindow {
 protected:
  EditorWindow() {
    SetMessageHandler([this](const std::string& text, TMsgDlgType, unsigned) {
      messages_.push_back(text);
      return answer_;
    });
    Application().OnException = [](TObject*, const std::exception& error) { ADD_FAILURE() << error.what(); };
    Clipboard().Clear();
    editor_.SetAlign(alClient);
    editor_.SetEditOptions(editor_.GetEditOptions() | TWPEditOptions{wpActivateRedo});
    editor_.OnChange = [this](TObject*) { ++changes_; };
    form_.Show();
    form_.SetClientSize(802, 402);  // a little wider than the screen of tests, within which a window opens
    editor_.SetFocus();
    testing::ProcessEvents();
  }
  ~EditorWindow() {
    SetMessageHandler({});
    Application().OnException = nullptr;
    TFileDialog::Answer = nullptr;
  }

  void Load(const std::string& text) {
    editor_.SetText(text);
    editor_.SetCursorPosition(0);
    editor_.SetModified(false);
    testing::ProcessEvents();
    changes_ = 0;
  }
  void Type(const std::string& text) { testing::TypeText(editor_, text); }
  void Press(int key, TShiftState shift = {}) { testing::PressKey(editor_, key, shift); }
  TWPParRecord& Par(int index) { return *editor_.Document().Edited().At(index); }
  WrtStyle StyleAt(int position) {
    const TextPos place = editor_.Document().Edited().PosAt(position);
    return place.par->AttrAt(place.offset).Style;
  }
  // Just inside the character there.
  TPoint PointOf(int position) {
    TWPRTFTextInput& engine = editor_.Engine();
    const TRect caret = engine.View.ToWindow(engine.Positions.CaretRect(engine.Text.Edited().PosAt(position)));
    return {caret.left + 1, (caret.top + caret.bottom) / 2};
  }
  void ClickAt(int position, TShiftState shift = {}, TMouseButton button = mbLeft) {
    testing::Click(editor_, PointOf(position).x, PointOf(position).y, button, shift);
  }
  void DoubleClickAt(int position) { testing::DoubleClick(editor_, PointOf(position).x, PointOf(position).y); }

  std::vector<std::string> messages_;
  int answer_ = mrOk;
  int changes_ = 0;
  TForm form_;
  Editor& editor_ = *Make<Editor>(&form_);
};

}  // namespace quillbox::wp
