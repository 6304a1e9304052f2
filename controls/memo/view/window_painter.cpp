#include "controls/memo/view/window_painter.h"

#include "controls/memo/keyword_memo.h"
#include "controls/memo/view/line_painter.h"

namespace quillbox::memo {
namespace {

class WindowPainter {
 public:
  WindowPainter(TKeywordMemo& memo, TCanvas& canvas)
      : memo_(memo),
        view_(memo.View()),
        editor_(memo.Editor()),
        canvas_(canvas),
        area_(canvas.ClipRect().Intersected(memo.ClientRect())),
        height_(view_.LineHeight()),
        lines_(canvas, memo, memo.Layout().Measure(), height_) {}

  void Paint() {
    PaintGround();
    const int first = view_.TopLine() + memo_.YToLine(area_.top);
    const int last = view_.TopLine() + memo_.YToLine(area_.bottom - 1);
    memo_.Layout().ThroughLine(last);
    for (int line = first; line <= std::min(last, memo_.LineCount() - 1); ++line) PaintLine(line);
    PaintEndOfText();
    PaintRightLine();
  }

 private:
  void PaintGround() {
    lines_.Fill(area_, memo_.GetColor());
    const TPicture& picture = memo_.BackgroundBmp();
    if (picture.Empty()) return;
    for (int y = -(view_.VerticalPosition() % picture.GetHeight()); y < area_.bottom; y += picture.GetHeight()) {
      for (int x = -(view_.HorizontalPosition() % picture.GetWidth()); x < area_.right; x += picture.GetWidth())
        canvas_.Draw(x, y, *picture.GetGraphic());
    }
  }

  void PaintLine(int number) {
    const PlacedLine line = view_.Placed(number);
    const int top = memo_.LineToY(number - view_.TopLine());
    if (line.Paragraph().background != kNoColor)
      lines_.Fill({area_.left, top, area_.right, top + height_}, line.Paragraph().background);
    lines_.Paint(line, top);
    if (editor_.HasSelection() && (memo_.Focused() || !memo_.GetHideSelection())) PaintSelection(number, line, top);
  }

  void PaintSelection(int number, const PlacedLine& line, int top) {
    const int start = memo_.Store().ParagraphStart(memo_.Store().ParagraphOfLine(number));
    const int from = editor_.From() - start, to = editor_.To() - start;
    if (to < line.Start() || from > line.End() || (from == line.End() && !line.EndsParagraph())) return;
    const int character = view_.CharacterWidth();
    TRect rect{line.X(from), top, line.X(to), top + height_};
    if (editor_.Block) {
      rect.left = view_.Room().left + editor_.Block->Left() * character;
      rect.right = view_.Room().left + editor_.Block->Right() * character;
    } else if (to > line.End() && editor_.Has(pmoFullLineSelect)) {
      rect.right = memo_.ClientWidth();
    } else if (to > line.End() && line.EndsParagraph() && memo_.ShowEndParSelected) {
      Emphasize({rect.right, top + height_ / 3, rect.right + character / 2 + 1, top + height_ * 2 / 3}, line, top);
    }
    Emphasize(rect, line, top);
  }

  void Emphasize(const TRect& rect, const PlacedLine& line, int top) {
    const TRect seen = rect.Intersected(area_);
    if (seen.Empty()) return;
    if (!editor_.Has(pmoWindowsSelColors)) return canvas_.InvertRect(seen);
    const SavedCanvas saved(canvas_);
    canvas_.IntersectClipRect(seen);
    lines_.Fill(seen, memo_.GetSelBackColor());
    lines_.Paint(line, top, memo_.GetSelTextColor());
  }

  void PaintEndOfText() {
    const TPen& pen = memo_.EndOfTextMark();
    const int below = memo_.LineCount() - view_.TopLine();
    if (pen.GetColor() == kNoColor || below > view_.VisibleLines()) return;
    const int y = memo_.LineToY(below) + pen.GetWidth() / 2;
    Line(pen, {0, y}, {memo_.ClientWidth(), y});
  }

  void PaintRightLine() {
    const int position = memo_.GetRightLinePos();
    if (position == 0) return;
    const int x = view_.Room().left + (position > 0 ? position * view_.CharacterWidth() : -position);
    Line(memo_.RightLinePen(), {x, 0}, {x, memo_.ClientHeight()});
  }

  void Line(const TPen& pen, TPoint from, TPoint to) {
    canvas_.Pen().Assign(pen);
    canvas_.Brush().SetStyle(bsClear);
    canvas_.MoveTo(from.x, from.y);
    canvas_.LineTo(to.x, to.y);
  }

  TKeywordMemo& memo_;
  MemoView& view_;
  const MemoEditor& editor_;
  TCanvas& canvas_;
  const TRect area_;
  const int height_;
  LinePainter lines_;
};

}  // namespace

void PaintMemo(TKeywordMemo& memo, TCanvas& canvas) { WindowPainter(memo, canvas).Paint(); }

}  // namespace quillbox::memo
