#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "platform/base/geometry.h"
#include "platform/base/object.h"

namespace quillbox::spelling {

enum class PositionKind { Current, EndLimit };

// The way in which the spell checker reads and changes a text, whatever holds it. A position is
// a character X of a line Y; each parser says where its own positions begin.
class TControlParser : public TObject {
 public:
  virtual void Initialize(TObject* control) = 0;  // binds the parser and resets its positions

  virtual char GetChar() = 0;  // 0 when there is none
  virtual std::string GetLine() = 0;
  virtual bool MoveNext() = 0;      // false at the end of the text and past the end limit
  virtual bool MovePrevious() = 0;  // false at the start
  virtual void SetPosition(int x, int y, PositionKind kind) = 0;
  virtual TPoint GetPosition() = 0;

  // The position is just past a word of this length: goes back to its start and selects it.
  virtual void StartWord(int length) = 0;
  // Both go on behind the marked word. `state` is the checker's code for the kind of change.
  virtual void ReplaceWord(const std::string& text, std::int32_t state) = 0;
  virtual void IgnoreWord(std::int32_t state) = 0;
  virtual void CenterOnWord() = 0;
  // Does `work`, and shows what it changed only at its end.
  virtual void InOneUpdate(const std::function<void()>& work) { work(); }

  virtual TPoint GetCursorPosition() = 0;
  virtual void GetSelectionPosition(TPoint& start, TPoint& end) = 0;
  virtual TRect GetControlRect() = 0;  // on the screen
  virtual TRect GetWordRect() = 0;
  // For a parser that must take a change back by itself.
  virtual void UndoLast(std::int32_t state, int action, std::int32_t& data) {}
};

}  // namespace quillbox::spelling
