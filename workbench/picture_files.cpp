#include "workbench/picture_files.h"

#include <algorithm>
#include <array>
#include <optional>

#include "controls/entry/png_writer.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"
#include "platform/ui/dialogs.h"
#include "workbench/file_choice.h"

namespace quillbox {

TBitmap PictureBitmap(const DrawnPicture& picture, const TRect& part, int fineness) {
  TBitmap bitmap(part.Width() * fineness, part.Height() * fineness);
  {
    const SavedCanvas saved(bitmap.Canvas());
    bitmap.Canvas().SetOrigin(-part.left * fineness, -part.top * fineness);
    if (fineness > 1) bitmap.Canvas().SetScale(fineness, fineness);
    picture.draw(bitmap.Canvas(), part);
  }
  return bitmap;
}

}  // namespace quillbox

namespace quillbox::workbench {

namespace {

struct PictureKind {
  std::string_view name;
  std::vector<std::string> extensions;  // the first one is proposed
};
const std::array<PictureKind, 3> kPictureKinds = {
    {{"PNG", {".png"}}, {"BMP", {".bmp"}}, {"JPEG", {".jpg", ".jpeg"}}}};

struct PictureFile {
  std::string name;
  std::string_view format;
};

std::optional<PictureFile> AskForPictureFile(Workbench& workbench, const std::string& proposal) {
  TSaveDialog dialog;
  dialog.Title = "Save picture";
  dialog.FileName = proposal;
  dialog.InitialDir = ExtractFileDir(workbench.GetStudy().Data().FileName());
  std::vector<FileKind> kinds;
  for (const PictureKind& format : kPictureKinds)
    kinds.push_back({std::string(format.name) + " pictures", format.extensions});
  const std::optional<ChosenFile> file = ChooseFileAndKind(dialog, kinds);
  if (!file) return std::nullopt;
  return PictureFile{file->name, kPictureKinds[file->kind].name};
}

TBitmap WholeBitmap(const DrawnPicture& picture) {
  constexpr int kLongestSide = 32'000;
  constexpr std::int64_t kMostPixels = 40'000'000;
  const TSize size = picture.size;
  if (std::max(size.cx, size.cy) > kLongestSide || std::int64_t{size.cx} * size.cy > kMostPixels)
    throw Exception(Format("With %d x %d pixels this picture is too large for that. Save it as PNG, or print it.",
                           {size.cx, size.cy}));
  return PictureBitmap(picture, TRect::Sized(0, 0, size.cx, size.cy));
}

// Draws the picture in bands, each when its first row is asked for. False when it was stopped.
bool WritePng(const DrawnPicture& picture, const std::string& name, TProgress& progress) {
  constexpr int kFineness = 2;
  constexpr int kPixelsOfBand = 500'000;
  const int band_rows = std::max(1, kPixelsOfBand / picture.size.cx);
  TBitmap band;
  try {
    SaveRowsAsPNG(name, {picture.size.cx * kFineness, picture.size.cy * kFineness}, [&](int y) {
      const int row_of_band = y % (band_rows * kFineness), top = y / kFineness;
      if (row_of_band == 0) {
        progress.Percent(std::max(1.0, 100.0 * top / picture.size.cy));
        if (progress.Stopped()) throw EAbort();
        const int rows = std::min(band_rows, picture.size.cy - top);
        band = PictureBitmap(picture, TRect::Sized(0, top, picture.size.cx, rows), kFineness);
      }
      return std::as_const(band).ScanLine(row_of_band);
    });
  } catch (const EAbort&) {
    return false;
  }
  return true;
}

bool WritePicture(const DrawnPicture& picture, const PictureFile& file, TProgress& progress) {
  progress.Status("Saving " + ExtractFileName(file.name));
  if (file.format == "PNG") return WritePng(picture, file.name, progress);
  const TBitmap bitmap = WholeBitmap(picture);
  SaveFile(file.name, [&](TStream& stream) { bitmap.SaveAs(stream, std::string(file.format)); });
  return true;
}

DrawnPicture NamingCases(DrawnPicture picture, const std::string& cases) {
  if (cases.empty()) return picture;
  constexpr int kLeft = 4;
  const auto write = [cases](TCanvas& canvas, TRect& lines, unsigned flags) {
    canvas.Font().Assign(TFont("Arial", 8));
    canvas.Font().SetColor(clGray);
    canvas.DrawText(cases, lines, flags | dtWordBreak | dtNoPrefix);
  };
  TRect lines{kLeft, picture.size.cy, picture.size.cx - kLeft, picture.size.cy};
  TBitmap measured(1, 1);
  write(measured.Canvas(), lines, dtCalcRect);
  picture.size = {std::max(picture.size.cx, lines.right + kLeft), lines.bottom + kLeft};
  picture.draw = [draw = picture.draw, write, lines](TCanvas& canvas, const TRect& part) mutable {
    draw(canvas, part);
    const SavedCanvas saved(canvas);
    if (part.bottom > lines.top) write(canvas, lines, 0);
  };
  return picture;
}

}  // namespace

bool SavePicture(Workbench& workbench, const DrawnPicture& drawn, const study::Origin& origin,
                 PassDisplay* display) {
  if (workbench.PassRuns() || drawn.size.cx <= 0 || drawn.size.cy <= 0) return false;
  const DrawnPicture picture = NamingCases(drawn, origin.For(study::Reader::Picture));
  const std::optional<PictureFile> file = AskForPictureFile(workbench, picture.title);
  if (!file) return false;
  return workbench.RunTask(
      {"Saved: " + file->name, "Nothing was saved"},
      [&](TProgress& progress) { return WritePicture(picture, *file, progress); }, display);
}

}  // namespace quillbox::workbench
