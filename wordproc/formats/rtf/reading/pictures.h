#pragma once

#include "wordproc/formats/rtf/reading/reading.h"

namespace quillbox::wp::rtf {

// Pictures, this program's own objects, and the objects of other programs. Files often hold one
// thing in two forms, the better one first: the second is then passed over.
class Pictures {
 public:
  explicit Pictures(Reading& reading) : reading_(reading), state_(reading.reader.PictureState) {}

  void Begin(const Command& command);  // a destination
  void Apply(const Command& command);
  void TakeHex(std::string_view digits);
  void TakeBytes(std::string_view bytes) { data_ += bytes; }
  bool ShapeWasTaken() const { return shape_.is_taken; }  // the last one; its result says the same
  void InsertLinked(std::string_view file);

 private:
  void BeginData(void (Pictures::*at_end)());
  void InsertPicture();
  void BeginTextBox();
  void TakeShapeCrop();
  void PlaceAsShape(TSize& size);
  void InsertNativeObject();
  void InsertForeignObject();
  void SetBackground();
  ObjectPtr CreateObject(std::string_view extension) const;
  void InsertObject(const ObjectPtr& object, TSize twips);
  void InsertEntry(TTextObj& entry);
  bool FollowsDirectly(TextPos place) const { return place == EndOf(reading_.Paragraph()); }

  Reading& reading_;
  PictureState& state_;
  std::string data_;
  int high_digit_ = -1;
  struct Shape {
    TRect place;  // from its paragraph
    TRect crop;
    int wrap = 0;
    bool by_paragraph = false;
    bool in_group = false;  // of shapes
    bool is_taken = false;
  };
  Shape shape_;
  std::u16string shape_property_;
  TSize object_size_;
  TextPos behind_native_;   // the last object of this program
  TextPos behind_foreign_;  // of another program
  TextPos behind_picture_;
};

}  // namespace quillbox::wp::rtf
