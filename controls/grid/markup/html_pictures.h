#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/lists.h"
#include "platform/ui/pictures.h"

namespace quillbox {

// A picture that keeps its file as it was read and decodes it for drawing; of a moving
// GIF one frame is shown.
class THTMLPicture : public TGraphic {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;
  void Draw(TCanvas& canvas, const TRect& rect) const override;
  bool Empty() const override { return image_.Empty(); }
  int GetWidth() const override { return image_.GetWidth(); }
  int GetHeight() const override { return image_.GetHeight(); }
  void LoadFromStream(TStream& stream) override;  // raises for what is no picture
  void SaveToStream(TStream& stream) const override;
  std::unique_ptr<TGraphic> Clone() const override;
  // Regular files of bounded size only; whatever fails leaves the picture empty.
  void LoadFromFile(const std::string& name);
  void LoadFromURL(const std::string& url);  // "FILE://name" and "RES://name"
  const std::string& LoadedURL() const { return url_; }

  const TBitmap& Image() const { return image_; }  // of the shown frame; it always fills the rectangle given
  bool Stretch = false;
  int GetFrame() const { return frame_; }
  void SetFrame(int frame);  // 1 .. FrameCount()
  int FrameCount() const;    // -1: no GIF
  bool IsGIF() const;
  TRect FrameRect() const { return frame_rect_; }  // of the shown frame, in the whole picture
  TSize FrameSize() const;                         // of the whole picture
  TNotifyEvent OnFrameChange;

 private:
  void Decode();
  std::string data_;
  std::string url_;
  TBitmap image_;
  int frame_ = 1;
  TRect frame_rect_;
};

// Pictures that texts have named, loaded once for each grid.
class THTMLPictureCache {
 public:
  THTMLPicture* FindPicture(const std::string& url) const;
  THTMLPicture* AddPicture();

 private:
  std::vector<std::unique_ptr<THTMLPicture>> pictures_;
};

class TPictureItem : public TCollectionItem {
 public:
  using TCollectionItem::TCollectionItem;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;
  THTMLPicture Picture;
  std::string Name;
  int Tag = 0;
};

// Named pictures for the texts of several grids.
class TPictureContainer : public TComponent {
 public:
  explicit TPictureContainer(TComponent* owner = nullptr);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  TCollection& Items() { return items_; }
  THTMLPicture* FindPicture(const std::string& name) const;  // in any letter case

 private:
  TCollection items_;
};

}  // namespace quillbox
