#pragma once

#include "charting/editors/forms/field.h"

// What a Field has been told; for the editor form and its builder.
namespace quillbox::chart {

enum class FieldKind {
  Check,
  Radio,
  Spin,
  Track,
  Choice,
  Radios,
  TextBox,
  NumberBox,
  FormatBox,
  Memo,
  Readout,
  Action,
  ColorButton,
  PenButton,
  BrushButton,
  GradientButton,
  FontButton,
  Swatch,
  PictureButton,
  PicturePreview,
  Custom,
  Column,
  Row,
  Beside,
  Table,
  Group,
  Pages,
  Page,
  ShapePages,
  FontPage,
  GradientPage
};

struct FieldSpec {
  FieldKind kind = FieldKind::Column;
  std::string name, caption, path, unit;
  Names items;
  std::vector<int> values;
  int least = 0, most = 0, step = 1, ticks = 1, columns = 1;
  bool wraps = false, reports_errors = false, grows = false;
  Condition enabled, shown;
  std::function<void()> click, then, show;
  std::function<bool(int)> allow;
  std::function<int()> read;
  std::function<void(int)> write;
  std::function<std::string()> read_text, caption_from;
  std::function<void(const std::string&)> write_text;
  std::function<Names()> items_from;
  std::function<TControl*(TWinControl*)> make;
  ItemPainter symbols;
  std::vector<Field> children;
};

}  // namespace quillbox::chart
