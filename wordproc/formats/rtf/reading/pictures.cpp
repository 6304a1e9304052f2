#include "wordproc/formats/rtf/reading/pictures.h"

#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/document/objects/registry.h"
#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp::rtf {
namespace {

using PictureKind = PictureState::Kind;

std::string WithSingleBackslashes(std::string_view name) {
  std::string single;
  for (const char c : name)
    if (c != '"' && !(c == '\\' && single.ends_with('\\'))) single += c;
  return single;
}

}  // namespace

void Pictures::Begin(const Command& command) {
  Group& group = reading_.group;
  if (command.word == Word::Shape) shape_ = {};
  const bool in_text = reading_.InDocument() && !group.in_shape;
  const bool of_shape = command.word == Word::Pict ? group.in_shape_picture : group.in_drawing;
  const bool wanted = command.word == Word::PictureFile || in_text || of_shape;
  const bool is_part_of_shape = command.word == Word::Shape || command.word == Word::ShapeText ||
                                command.word == Word::ShapeProperty || command.word == Word::ShapeValue;
  if (!wanted || group.deleted) return reading_.scanner.SkipGroup();
  if (reading_.Loads(loIgnoreGraphics) && !is_part_of_shape) {  // the text of a shape stays
    if (group.in_shape_picture) shape_.is_taken = !shape_.in_group;
    return reading_.scanner.SkipGroup();
  }
  switch (command.word) {
    case Word::Shape:
      shape_.in_group = std::exchange(group.in_drawing, true);
      return reading_.Enter(Destination::Dropped);
    case Word::ShapeText: return BeginTextBox();
    case Word::ShapeProperty:
      return reading_.Enter(Destination::Collected, [this](std::u16string_view name) { shape_property_ = name; });
    case Word::ShapeValue:
      group.in_shape_picture = group.in_drawing && shape_property_ == u"pib";
      return TakeShapeCrop();
    case Word::Pict: return BeginData(&Pictures::InsertPicture);
    case Word::NativeObject: return BeginData(&Pictures::InsertNativeObject);
    case Word::ObjectData: return BeginData(&Pictures::InsertForeignObject);
    case Word::Background: return BeginData(&Pictures::SetBackground);
    case Word::ModernPicture: behind_picture_ = {}; return;
    case Word::FallbackPicture:
      if (FollowsDirectly(behind_picture_)) reading_.scanner.SkipGroup();
      return;
    default:
      state_ = {};
      reading_.Enter(Destination::Collected, [this](std::u16string_view name) { InsertLinked(NameOf(name)); });
  }
}

void Pictures::BeginData(void (Pictures::*at_end)()) {
  state_ = {};
  data_.clear();
  high_digit_ = -1;
  reading_.Enter(Destination::PictureData, [this, at_end](std::u16string_view) {
    (this->*at_end)();
    state_ = {};
  });
}

void Pictures::Apply(const Command& command) {
  const int value = command.value;
  switch (command.word) {
    case Word::Metafile:
      state_.kind = PictureKind::Metafile;
      state_.mapping_mode = value;
      break;
    case Word::EnhancedMetafile: state_.kind = PictureKind::EnhancedMetafile; break;
    case Word::Png: state_.kind = PictureKind::Png; break;
    case Word::Jpeg: state_.kind = PictureKind::Jpeg; break;
    case Word::IndependentBitmap: state_.kind = PictureKind::IndependentBitmap; break;
    case Word::DeviceBitmap: state_.kind = PictureKind::DeviceBitmap; break;
    case Word::BitmapFile: state_.kind = PictureKind::BitmapFile; break;
    case Word::GoalWidth: state_.goal_width = value; break;
    case Word::GoalHeight: state_.goal_height = value; break;
    case Word::CropLeft: state_.crop.left = value; break;
    case Word::CropTop: state_.crop.top = value; break;
    case Word::CropRight: state_.crop.right = value; break;
    case Word::CropBottom: state_.crop.bottom = value; break;
    case Word::ScaleX: state_.scale_x = value; break;
    case Word::ScaleY: state_.scale_y = value; break;
    case Word::PictureWidth: state_.width = value; break;
    case Word::PictureHeight: state_.height = value; break;
    case Word::BitsPerPixel: state_.bits_per_pixel = value; break;
    case Word::BytesPerRow: state_.bytes_per_row = value; break;
    case Word::Anchor: state_.anchor = static_cast<RefType>(value); break;
    case Word::PositionX: state_.position.x = ClampTwips(value); break;
    case Word::PositionY: state_.position.y = ClampTwips(value); break;
    case Word::Wrap:
      state_.wrap = static_cast<std::uint8_t>(std::clamp<int>(value, kAutomaticSide, kNothingBeside));
      break;
    case Word::ShapeLeft: shape_.place.left = ClampTwips(value); break;
    case Word::ShapeTop: shape_.place.top = ClampTwips(value); break;
    case Word::ShapeRight: shape_.place.right = ClampTwips(value); break;
    case Word::ShapeBottom: shape_.place.bottom = ClampTwips(value); break;
    case Word::ShapeWrap: shape_.wrap = value; break;
    case Word::ShapeByParagraph: shape_.by_paragraph = true; break;
    case Word::ObjectWidth: object_size_.cx = ClampTwips(value); break;
    case Word::ObjectHeight: object_size_.cy = ClampTwips(value); break;
    case Word::Object:
      object_size_ = {};
      behind_foreign_ = {};
      break;
    case Word::ObjectResult:
      if (FollowsDirectly(behind_foreign_)) reading_.scanner.SkipGroup();
      break;
    default: break;
  }
}

void Pictures::TakeHex(std::string_view digits) {
  for (const char c : digits) {
    const int digit = HexDigitValue(c);
    if (digit < 0) continue;
    if (high_digit_ >= 0) data_ += static_cast<char>(high_digit_ << 4 | digit);
    high_digit_ = high_digit_ < 0 ? digit : -1;
  }
}

ObjectPtr Pictures::CreateObject(std::string_view extension) const {
  if (WPGetObjectClassForExt(extension).empty()) return nullptr;
  ObjectPtr object = WPCreateObjectForExt(extension);
  if (object) object->Text = &reading_.text;
  return object;
}

void Pictures::InsertPicture() {
  if (FollowsDirectly(std::exchange(behind_native_, {}))) return;
  const ObjectPtr object = CreateObject(state_.DataType());
  if (!object) return;
  const ScopedValue reader(object->Reader, &reading_.reader);
  TMemoryStream data(data_);
  object->DataExt = state_.DataType();
  object->ReadRTFPicture(data);
  auto* image = dynamic_cast<TWPOImageObject*>(object.get());
  if (image && image->GetPicture().Empty()) return;
  TSize size = state_.ScaledGoal();
  if (image) {
    image->SetCrop(shape_.crop != TRect{} ? shape_.crop : state_.Crop());
    size = image->ShownSize(size);
  }
  if (reading_.group.in_shape_picture) PlaceAsShape(size);
  InsertObject(object, size);
  behind_picture_ = EndOf(reading_.Paragraph());
}

// Its text becomes lines of its own where it is anchored.
void Pictures::BeginTextBox() {
  if (shape_.in_group) return reading_.scanner.SkipGroup();  // the result of the group has them all
  reading_.group.in_drawing = false;
  reading_.group.in_text_box = true;
  reading_.BeginLine();
  reading_.Enter(Destination::Document, [this, before = reading_.Paragraph().Length()](std::u16string_view) {
    shape_.is_taken = true;
    reading_.BeginLine();
    if (reading_.Paragraph().Length() == before) reading_.gap_pending = {};
  });
}

// A shape names it in 65,536ths.
void Pictures::TakeShapeCrop() {
  constexpr std::pair<std::u16string_view, int TRect::*> kSides[] = {{u"cropFromLeft", &TRect::left},
                                                                     {u"cropFromTop", &TRect::top},
                                                                     {u"cropFromRight", &TRect::right},
                                                                     {u"cropFromBottom", &TRect::bottom}};
  for (const auto& [name, side] : kSides) {
    if (shape_property_ != name) continue;
    reading_.Enter(Destination::Collected, [this, side = side](std::u16string_view value) {
      const std::string digits = NameOf(value);
      std::string_view rest = digits;
      shape_.crop.*side = MulDiv(ascii::ReadNumber(rest, 0), kWholePicture, 1 << 16);
    });
  }
}

// One that is placed from the page, or in a table, stands in the text where it is anchored.
void Pictures::PlaceAsShape(TSize& size) {
  constexpr int kAboveAndBelow = 1, kWithoutWrapping = 3;
  const TRect place = shape_.place;
  shape_.crop = {};
  shape_.is_taken = !shape_.in_group;
  if (place.Empty()) return;
  size = {place.Width(), place.Height()};
  if (!shape_.by_paragraph || reading_.group.in_row || place.left < 0 || place.top < 0) return;
  state_.anchor = RefType::ParRelative;
  state_.position = place.TopLeft();
  state_.wrap = shape_.wrap == kAboveAndBelow     ? kNothingBeside
                : shape_.wrap == kWithoutWrapping ? kNoWrapping
                                                  : kAutomaticSide;
}

void Pictures::InsertLinked(std::string_view file) {
  if (FollowsDirectly(std::exchange(behind_native_, {})) || reading_.Loads(loIgnoreGraphics)) return;
  const std::string name = WithSingleBackslashes(file), extension = ExtractFileExt(name);
  const ObjectPtr object = extension.empty() ? nullptr : CreateObject(extension);
  if (!object) return;
  object->FileName = object->StreamName = name;
  object->DataExt = UpperCase(extension.substr(1));
  InsertObject(object, state_.ScaledGoal());
}

void Pictures::InsertNativeObject() {
  TMemoryStream data(data_);
  ObjectPtr object = WPCreateObjectFromStream(&reading_.text, data);
  if (!object) return;
  const TSize size{object->GetWidthTW(), object->GetHeightTW()};
  const std::string description = object->Extra;
  const TTextObj* same =
      object->ObjName.empty() ? nullptr : reading_.text.References.FindObjectByName(object->ObjName);
  if (same) object = same->Object;
  try {
    const ScopedValue reader(object->Reader, &reading_.reader);
    data.SetPosition(0);
    if (!same) object->ReadObjectStream(&data);
    if (auto* image = dynamic_cast<TWPOImageObject*>(object.get()); image && !same) image->SetCrop(state_.Crop());
  } catch (const Exception&) {
    return;  // its standard form may follow
  }
  object->CustomHTMLWriteAttribute.clear();  // it would be markup from someone else in a page of hers
  TTextObj& entry = reading_.text.References.AddObject(object);
  entry.Width = size.cx;
  entry.Height = size.cy;
  entry.Name = description;
  InsertEntry(entry);
  behind_native_ = EndOf(reading_.Paragraph());
}

void Pictures::InsertForeignObject() {
  const ObjectPtr object = CreateObject("OLE");
  if (!object) return;
  const ScopedValue reader(object->Reader, &reading_.reader);
  TMemoryStream data(data_);
  state_.goal_width = object_size_.cx;
  state_.goal_height = object_size_.cy;
  if (!object->ReadOLEObject(data)) return;
  InsertObject(object, object_size_);
  behind_foreign_ = EndOf(reading_.Paragraph());
}

void Pictures::SetBackground() {
  PageBackground& background = reading_.text.Background;
  Picture picture = Picture::FromBytes(data_);
  if (!background.LoadFromFile || picture.Empty()) return;
  background.Image = std::move(picture);
  background.Changed = true;
}

void Pictures::InsertObject(const ObjectPtr& object, TSize twips) {
  if (twips.cx > 0) object->SetWidthTW(twips.cx);
  if (twips.cy > 0) object->SetHeightTW(twips.cy);
  InsertEntry(reading_.reader.AddObjectEntry(object));
}

void Pictures::InsertEntry(TTextObj& entry) {
  entry.Type = state_.anchor;
  entry.RelX = state_.position.x;
  entry.RelY = state_.position.y;
  entry.Wrap = state_.wrap;
  reading_.WriteEntryChar(entry, reading_.TextAttr());
}

}  // namespace quillbox::wp::rtf
