#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/component.h"
#include "platform/base/errors.h"
#include "platform/base/streams.h"
#include "platform/ui/graphics.h"

namespace quillbox {

class TMetafile;  // metafile/metafile.h

QUILLBOX_ERROR(EInvalidGraphic, Exception);  // an unknown, damaged or too large picture

class TGraphic : public TPersistent {
 public:
  void DefineProperties(TFiler& filer) override;  // "Data"
  void ReadData(TStream& stream);                 // its file behind its length, inside other streams
  void WriteData(TStream& stream) const;
  virtual void Draw(TCanvas& canvas, const TRect& rect) const = 0;
  virtual bool Empty() const = 0;
  virtual int GetWidth() const = 0;
  virtual int GetHeight() const = 0;
  virtual void LoadFromStream(TStream& stream) = 0;
  virtual void SaveToStream(TStream& stream) const = 0;
  virtual std::unique_ptr<TGraphic> Clone() const = 0;
  void LoadFromFile(const std::string& name);
  void SaveToFile(const std::string& name) const;  // through SaveFile
  TNotifyEvent OnChange;

 protected:
  void Changed() {
    if (OnChange) OnChange(this);
  }
};

// The depth of a bitmap's BMP file; pfDevice is 24 bits.
enum TPixelFormat { pfDevice, pf1bit, pf4bit, pf8bit, pf15bit, pf16bit, pf24bit, pf32bit };

// 32-bit pixels in memory, 0xAARRGGBB. Where it has alpha, the colours are already
// multiplied by it.
class TBitmap : public TGraphic {
 public:
  TBitmap();
  TBitmap(int width, int height);  // white
  TBitmap(const TBitmap& other);
  TBitmap& operator=(const TBitmap& other);
  ~TBitmap() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;

  void Draw(TCanvas& canvas, const TRect& rect) const override;
  bool Empty() const override;
  int GetWidth() const override;
  int GetHeight() const override;
  void SetSize(int width, int height);  // keeps what fits
  void Fill(TColor color);              // clNone: all see-through, and it has alpha from then on
  bool HasAlpha() const;
  // The same one for its whole life, whatever its size. Drawing on it fires OnChange.
  TCanvas& Canvas();
  std::uint32_t* ScanLine(int y);
  const std::uint32_t* ScanLine(int y) const;

  // The colour that is not drawn: fixed, or that of the bottom left pixel.
  bool Transparent = false;
  TColor GetTransparentColor() const;
  void SetTransparentColor(TColor color);  // clDefault: the bottom left pixel
  void SetMonochrome(bool on);
  TPixelFormat PixelFormat = pfDevice;

  void LoadFromStream(TStream& stream) override;      // any picture that can be read, by its content
  void SaveToStream(TStream& stream) const override;  // BMP: 1 bit when monochrome, else as PixelFormat says
  void SaveAs(TStream& stream, const std::string& format) const;  // also "JPEG", "PNG"
  std::unique_ptr<TGraphic> Clone() const override;
  TBitmap Greyed() const;     // as it looks on something that is disabled
  TBitmap WithAlpha() const;  // its transparent colour has become see-through pixels
  // Its dark pixels in one colour, the others see-through: drawn light and then dark,
  // one pixel apart, it looks embossed.
  TBitmap Silhouette(TColor color) const;

  struct Impl;
  Impl& impl() const { return *impl_; }

 private:
  std::unique_ptr<Impl> impl_;
  TColor transparent_color_ = clDefault;
  bool monochrome_ = false;
};

// A bitmap with see-through pixels whose file is an ICO; of several sizes in a file
// the largest is taken.
class TIcon : public TBitmap {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void SaveToStream(TStream& stream) const override;
  std::unique_ptr<TGraphic> Clone() const override;
};

enum TProgressStage { psStarting, psRunning, psEnding };
using TProgressEvent = TEvent<TProgressStage, int, bool>;  // stage, per cent, there is more to show

// Holds any graphic; loads by content (BMP, PNG, JPEG, GIF, ICO, EMF, WMF). A picture
// file is outside input: dimensions and memory are bounded.
class TPicture : public TPersistent {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;  // a picture or a graphic
  TGraphic* GetGraphic() const { return graphic_.get(); }
  void SetGraphic(std::unique_ptr<TGraphic> graphic);
  TBitmap& Bitmap();  // makes an empty one when it holds something else
  bool Empty() const { return !graphic_ || graphic_->Empty(); }
  int GetWidth() const { return graphic_ ? graphic_->GetWidth() : 0; }
  int GetHeight() const { return graphic_ ? graphic_->GetHeight() : 0; }
  void LoadFromFile(const std::string& name);
  void LoadFromStream(TStream& stream);
  void SaveToFile(const std::string& name) const;
  void DefineProperties(TFiler& filer) override;
  TNotifyEvent OnChange;
  TProgressEvent OnProgress;  // of loading

 private:
  std::unique_ptr<TGraphic> graphic_;
};

class TImageList;

// Hears of the changes of one image list; either may die first.
class TChangeLink {
 public:
  TChangeLink() = default;
  ~TChangeLink();
  TChangeLink(const TChangeLink&) = delete;
  TChangeLink& operator=(const TChangeLink&) = delete;
  TImageList* Sender() const { return sender_; }
  TNotifyEvent OnChange;

 private:
  friend class TImageList;
  TImageList* sender_ = nullptr;
};

class TImageList : public TComponent {
 public:
  explicit TImageList(TComponent* owner = nullptr, int width = 16, int height = 16);
  ~TImageList() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  int GetWidth() const { return width_; }
  int GetHeight() const { return height_; }
  int Count() const { return static_cast<int>(images_.size()); }
  int Add(const TBitmap& bitmap, TColor transparent = clNone);  // a wider one gives several
  void Replace(int index, const TBitmap& bitmap, TColor transparent = clNone);
  void RegisterChanges(TChangeLink& link);  // it leaves the list that it followed before
  void UnRegisterChanges(TChangeLink& link);
  void Draw(TCanvas& canvas, int x, int y, int index) const;
  const TBitmap& GetBitmap(int index) const { return *images_.at(index); }

 private:
  void Changed();
  std::vector<TChangeLink*> links_;
  int width_, height_;
  std::vector<std::unique_ptr<TBitmap>> images_;
};

// Line pictures of the program, drawn at the wanted size in one style and colour:
// "open", "save", "print", "find", "filter", "add", "delete", "edit", "chart", ...
// An unknown name gives an empty bitmap.
TBitmap NamedGlyph(const std::string& name, int size = 16, TColor color = clBtnText);
std::vector<std::string> GlyphNames();
TBitmap ProgramIcon(int size);  // that of all windows

}  // namespace quillbox
