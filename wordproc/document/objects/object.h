#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "platform/base/colors.h"
#include "platform/base/streams.h"
#include "wordproc/document/defs/defaults.h"
#include "wordproc/document/defs/options.h"
#include "wordproc/document/objects/object_base.h"
#include "wordproc/document/objects/picture.h"

namespace quillbox::wp {

class TWPCustomTextReader;
class TWPCustomTextWriter;

// The font of an object, without a device.
class ObjectFont : public TPersistent {
 public:
  enum class Look : std::uint8_t { Bold, Italic, Underline, StrikeOut };
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;

  std::string Name = "Arial";
  int Size = WPDefaultFontSize;  // points
  TColor Color = clWindowText;
  EnumSet<Look> Style;
};

// One block of an embedded object's data.
class TWPObjectDataStream : public TMemoryStream {
 public:
  using TMemoryStream::TMemoryStream;
  std::uint32_t FormatId = 0;
  std::uint32_t TopicLength = 0;
  std::uint32_t ItemLength = 0;
};

// The occasion on which a linked object asks for its data.
enum class TWPOCurrState { Read, Initialized, Painted, Clicked, DoubleClicked };
using TWPTextObjectLoadStreamEvent = TEvent<const std::string& /*name*/, TWPOCurrState, bool& /*done*/>;

// Anything that stands in the text for one character: picture, line, field, control.
// A descendant has a default constructor, a property table and a registration.
class TWPObject : public TWPObjectBase {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  // ---- Properties ----
  int GetWidthTW() const;  // with UsePageWidth, that of the text less 10
  void SetWidthTW(int twips);
  int GetHeightTW() const { return height_; }
  void SetHeightTW(int twips);
  bool UsePageWidth = false;
  bool Transparent = false;
  bool Selectable = true;
  bool Opaque = false;        // it paints all of its rectangle
  bool RTFFieldFlag = false;  // the RTF writer must keep it as an object, not as a field
  TWPObjectWriteRTFMode WriteRTFMode = wobOnlyStandard;
  std::string StreamName;  // the file of a linked object
  std::string Extra;       // carries its entry's Name through the object stream
  std::string URL;
  std::string CustomHTMLWriteAttribute;
  std::string HTMLImageFile;  // written for it by WriteHTMLImage
  std::string GetCustomHTMLAttr() const;

  ObjectFont& Font() { return font_; }  // call FontChanged after changing it
  const ObjectFont& Font() const { return font_; }
  virtual void FontChanged();
  TColor GetColor() const { return color_; }
  void SetColor(TColor color);
  bool GetParentFont() const { return parent_font_; }
  void SetParentFont(bool on);
  bool GetParentColor() const { return parent_color_; }
  void SetParentColor(bool on);
  bool HasOwnFont() const { return !parent_font_; }  // only then it is stored
  bool HasOwnColor() const { return !parent_color_; }
  virtual std::string GetText() const { return text_; }
  virtual void SetText(const std::string& text) { text_ = text; }
  virtual void SetTextValue(int index, const std::string& value) { SetText(value); }
  TNotifyEvent OnChange;

  // ---- The object stream: class name, properties, data ----
  void WriteObjectStream(TStream& stream);
  void ReadObjectStream(TStream* stream);  // from its start; null does nothing
  virtual void WriteProperties(TStream& stream);
  virtual bool ReadProperties(TStream& stream);
  virtual ObjectPtr Clone();  // null when it fails

  // ---- Its own data ----
  std::string DataExt;  // its type, such as "BMP"
  bool DataLoaded = false;
  virtual void LoadData(TStream& stream) {}
  virtual void SaveData(TStream& stream) {}
  virtual std::string GetDataExt() const { return "???"; }
  virtual std::string GetFileFilter() const { return {}; }
  virtual void LoadFromFile(const std::string& name);
  virtual void SaveToFile(const std::string& name);
  TWPTextObjectLoadStreamEvent OnLoadStream;  // should open only what ResolveLinkedFile allows
  void AskForData(TWPOCurrState state);       // when it is linked and has none yet

  // ---- For readers and writers, which put themselves here while they use the object ----
  TWPCustomTextReader* Reader = nullptr;
  TWPCustomTextWriter* Writer = nullptr;
  virtual void WriteRTF(TStream& stream) {}
  virtual void WriteHTML(TWPCustomTextWriter& writer) {}
  virtual void WriteHTMLImage(const std::string& folder) {}
  virtual void ReadRTFPicture(TStream& stream) {}
  virtual bool ReadHTMLTag(std::string_view tag, TWPCustomTextReader& reader) { return false; }  // its start tag
  virtual void ReadHTMLChar(char16_t c) {}
  virtual bool HTMLTagContinues(std::string_view tag) { return false; }  // false at its end tag
  virtual bool ReadOLEObject(TStream& stream);                           // into the data streams
  TWPObjectDataStream* GetDataStream(std::string_view name) const;       // rewound
  void AddDataStream(std::string_view name, std::unique_ptr<TWPObjectDataStream> stream);
  void ClearDataStreams() { data_streams_.clear(); }

  // ---- Painting ----
  void Draw();  // what the painting layer calls, with Canvas set
  void Paint() override;
  virtual void PaintTo(ObjectCanvas& canvas, const TRect& rect);
  virtual Picture CreateBitmap();  // at 96 pixels to the inch; empty without a host that draws
  int GetScreenHeight() const;
  void ValidateObjectRect();
  bool PaintedOnce = false;
  bool PaintPending = false;
  virtual void ClearPaintPending() { PaintPending = false; }

  // ---- Mouse, clipboard, and the window control that some objects hold ----
  virtual void Clicked();
  virtual void DoubleClicked();
  void EditEnd() override;
  virtual void StopEdit() { EditEnd(); }
  virtual void EditCaption();
  virtual Picture GetClipboardData() { return {}; }
  virtual bool CopyToClipboard();
  bool CopyingToClipboard() const { return copying_to_clipboard_; }
  bool Editing = false;
  TRef<TComponent> ParentWindow;
  virtual TComponent* GetControl() const { return nullptr; }
  virtual void SetControl(TComponent* control) {}
  virtual TComponent* SetParentWindow(TComponent* window);  // returns the control

 protected:
  virtual void BeforeReadObject() {}
  virtual void BeforeWriteObject() {}
  virtual void AfterWriteObject() {}
  virtual bool ReaderError(const std::string& message) { return true; }  // true: go on without it
  virtual void MoveControlTo(TComponent* window) {}                      // hides it and gives it that parent

 private:
  bool IsSelected() const;
  TWPObjectWriteRTFMode GetWriteRTFMode() const { return WriteRTFMode; }
  void SetWriteRTFMode(TWPObjectWriteRTFMode mode) { WriteRTFMode = std::min(mode, wobBoth); }

  int width_ = 1440;
  int height_ = 720;
  ObjectFont font_;
  TColor color_ = clWindow;
  bool parent_font_ = false;
  bool parent_color_ = false;
  bool drawing_ = false;
  bool in_load_event_ = false;
  bool copying_to_clipboard_ = false;
  std::string text_;
  std::map<std::string, std::unique_ptr<TWPObjectDataStream>> data_streams_;
};

// Objects belong to the entries that hold them, never to a component.
template <class T>
std::shared_ptr<T> AdoptObject(T* object) {
  return std::shared_ptr<T>(object, [](T* last) { last->Free(); });
}
template <class T>
std::shared_ptr<T> MakeObject() {
  return AdoptObject(new T());
}

// The class that an object stream names; empty when it is none. Leaves the stream behind the name.
std::string ReadObjectClassName(TStream& stream);

}  // namespace quillbox::wp
