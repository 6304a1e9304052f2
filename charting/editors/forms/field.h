#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/ui/controls.h"

// The words in which an editor says what it holds: controls, each with the property that it shows and
// writes and with when it is enabled, in rows, columns and groups. See README.md.
namespace quillbox::chart {

class TEditorForm;
struct FieldSpec;

using Condition = std::function<bool()>;
using Names = std::vector<std::string>;
using ItemPainter = std::function<void(TCanvas& canvas, int index, const TRect& symbol)>;

class Field {
 public:
  explicit Field(std::shared_ptr<FieldSpec> spec);
  Field(const Field& other);
  Field& operator=(const Field& other);
  ~Field();
  const FieldSpec& Spec() const { return *spec_; }

  Field& EnabledIf(Condition condition);
  Field& ShownIf(Condition condition);            // what is not shown does not ask for its property
  Field& Then(std::function<void()> call);        // after the user has changed it
  Field& AllowIf(std::function<bool(int)> test);  // of a spin box: narrower limits

  // In place of the plain property.
  Field& Reads(std::function<int()> read);
  Field& Writes(std::function<void(int)> write);
  Field& ReadsText(std::function<std::string()> read);
  Field& WritesText(std::function<void(const std::string&)> write);
  Field& ItemsFrom(std::function<Names()> items);
  Field& CaptionFrom(std::function<std::string()> caption);

  Field& Items(Names items);
  Field& Values(std::vector<int> values);  // of its items, where they are not 0, 1, 2, ...
  Field& Step(int step);                   // of a spin box's arrows and of a track bar's arrow keys
  Field& Ticks(int every);
  Field& Wraps();
  Field& Unit(const char* text);
  Field& Columns(int count);
  Field& Symbols(ItemPainter painter);  // before the items of an open list
  Field& ReportsErrors();               // otherwise a text that is no number is passed over
  Field& Grows();                       // takes the room that is left

 private:
  std::shared_ptr<FieldSpec> spec_;
};

using Fields = std::initializer_list<Field>;

// A path names a property of the editor's subject, "Marks.Font.Color"; an empty one, the subject itself.
namespace fields {

using Name = const char*;
using Caption = const char*;
using Path = const char*;

Field Check(Name name, Caption caption, Path path = "");  // also for an enumeration of two values
Field Radio(Name name, Caption caption);
Field Spin(Name name, Caption caption, Path path, int least, int most);
Field Track(Name name, Caption caption, Path path, int least, int most);
// The place of an item is the value of the property.
Field Choice(Name name, Caption caption, Path path, std::initializer_list<const char*> items = {});
Field Radios(Name name, Caption caption, Path path, std::initializer_list<const char*> items);
Field TextBox(Name name, Caption caption, Path path);
Field NumberBox(Name name, Caption caption, Path path);
Field FormatBox(Name name, Caption caption, Path path);  // shown with the user's own separators
Field Memo(Name name, Caption caption, Path path);       // a list of lines, or a text with CR between them
Field Readout(Name name, Caption caption, std::function<std::string()> text);

Field Action(Name name, Caption caption, std::function<void()> click);
Field ColorButton(Name name, Caption caption, Path path);
Field PenButton(Name name, Caption caption, Path path);
Field BrushButton(Name name, Caption caption, Path path);
Field GradientButton(Name name, Caption caption, Path path);
Field FontButton(Name name, Caption caption, Path path);
Field Swatch(Name name, Path path);         // a colour; a click changes it
Field PictureButton(Name name, Path path);  // browses for a picture or clears it
Field PicturePreview(Name name, Path path);
// Any other control; `show` runs whenever the editor is refreshed.
Field Custom(Name name, std::function<TControl*(TWinControl* parent)> make, std::function<void()> show = {});

Field Column(Fields children);              // labels that follow each other are lined up
Field Row(Fields children);                 // one line
Field Beside(Fields children);              // columns and groups, with their tops in line
Field Table(int columns, Fields children);  // a label takes a cell of its own
Field Group(Caption caption, Fields children);
Field Pages(Name name, Fields pages);
Field Page(Name name, Caption caption, Fields children);
// The pages of a framed text, among those of Pages; and pages that hold the editor of a font or a gradient.
Field ShapePages(Path path);
Field FontPage(Name name, Caption caption, Path path);
Field GradientPage(Name name, Caption caption, Path path);

Condition Both(Condition first, Condition second);
Condition Not(Condition condition);

}  // namespace fields
}  // namespace quillbox::chart
