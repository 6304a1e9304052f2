#include "platform/ui/metafile/metafile.h"

#include <gtest/gtest.h>

#include <array>
#include <cstring>

#include "platform/ui/clipboard.h"
#include "platform/ui/metafile/bytes.h"
#include "platform/ui/metafile/records.h"
#include "platform/ui/tests/pixel_art.h"

namespace quillbox {
namespace {

using metafile::ByteWriter;
using metafile::Emf;
using metafile::Wmf;

std::string Saved(TMetafile picture, bool enhanced) {
  TMemoryStream file;
  picture.SetEnhanced(enhanced);
  picture.SaveToStream(file);
  return std::string(file.Text());
}

TMetafile Loaded(const std::string& bytes) {
  TMemoryStream file(bytes);
  TMetafile picture;
  picture.LoadFromStream(file);
  return picture;
}

TBitmap Seen(const TMetafile& picture) { return picture.ToBitmap(picture.GetWidth(), picture.GetHeight()); }

int ClearlyDifferentPixels(const TBitmap& a, const TBitmap& b) {
  int count = 0;
  for (int y = 0; y < a.GetHeight(); ++y) {
    for (int x = 0; x < a.GetWidth(); ++x) {
      const auto apart = [&](int shift) {
        return std::abs(int(a.ScanLine(y)[x] >> shift & 255) - int(b.ScanLine(y)[x] >> shift & 255));
      };
      count += std::max({apart(0), apart(8), apart(16)}) > 110;
    }
  }
  return count;
}

struct Scene {
  const char* name;
  std::function<void(TCanvas&)> draw;
};

const Scene kScenes[] = {
    {"rectangle",
     [](TCanvas& c) {
       c.Brush().SetColor(clRed);
       c.Rectangle({5, 5, 60, 40});
     }},
    {"pie",
     [](TCanvas& c) {
       c.SetSmoothing(true);
       c.Brush().SetColor(clBlue);
       c.DrawPath(TPath().AddPie({4, 4, 76, 56}, 30, 250));
     }},
    {"wide line",
     [](TCanvas& c) {
       c.SetSmoothing(true);
       c.Pen().SetWidth(9);
       c.Pen().SetEndStyle(esFlat);
       c.LineF({10, 10}, {70, 50});
     }},
    {"clip",
     [](TCanvas& c) {
       c.Brush().SetColor(clGreen);
       c.IntersectClipRect({10, 10, 30, 30});
       c.FillRect({0, 0, 80, 60});
       c.ResetClip();
       c.FillRect({50, 0, 80, 20});
     }},
    {"gradient in a shape",
     [](TCanvas& c) {
       c.FillGradient(TPath().AddEllipse({0, 0, 80, 60}),
                      {TGradient::Kind::Linear, {0, 0}, {80, 0}, {clRed, clBlue}});
     }},
    {"text",
     [](TCanvas& c) {
       c.Font().SetHeight(-30);
       c.Font().SetStyle(fsBold | fsUnderline);
       c.TextOut(2, 8, "H\xE9ll");
     }},
    {"turned text",
     [](TCanvas& c) {
       c.Font().SetHeight(-26);
       c.Font().SetOrientation(900);
       c.TextOut(20, 58, "HFE");
     }},
    {"bitmap", [](TCanvas& c) { c.Draw(20, 6, ProgramIcon(48)); }},
};

TEST(Metafile, LooksLikeTheScreenWhenReplayedAndAfterEitherFile) {
  for (const Scene& scene : kScenes) {
    SCOPED_TRACE(scene.name);
    TBitmap screen(80, 60);
    scene.draw(screen.Canvas());
    const int allowed = ClearlyDifferentPixels(screen, TBitmap(80, 60)) / 12;
    const TMetafile recorded = TMetafile::Record(80, 60, scene.draw);
    const TMetafile nested = TMetafile::Record(80, 60, [&](TCanvas& c) { c.Draw(0, 0, recorded); });
    for (const TMetafile& picture :
         {recorded, nested, Loaded(Saved(recorded, true)), Loaded(Saved(recorded, false))}) {
      ASSERT_EQ(picture.GetWidth(), 80);
      ASSERT_EQ(picture.GetHeight(), 60);
      EXPECT_LT(ClearlyDifferentPixels(screen, Seen(picture)), allowed);
    }
  }
}

TEST(Metafile, IsStretchedAndLeavesTheCanvasAsItWas) {
  const TMetafile picture = TMetafile::Record(4, 2, [](TCanvas& c) {
    c.Brush().SetColor(clBlack);
    c.FillRect({2, 0, 9, 1});  // reaches out of the picture
  });
  TBitmap bitmap(10, 4);
  bitmap.Canvas().StretchDraw({0, 0, 8, 4}, picture);
  bitmap.Canvas().SetPixel(9, 3, clBlack);
  EXPECT_EQ(Art(bitmap), "....####..\n....####..\n..........\n.........#\n");
}

std::vector<size_t> PlacesOf(Emf kind, const std::string& file) {
  std::vector<size_t> places;
  for (size_t at = 0; at + 8 <= file.size();) {
    std::uint32_t head[2];
    std::memcpy(head, &file[at], sizeof head);
    if (head[0] == static_cast<std::uint32_t>(kind)) places.push_back(at);
    at += std::max<std::uint32_t>(head[1], 8);
  }
  return places;
}

// Other programs put a wider font in the place of one that is missing, and its letters would touch each other.
TEST(Metafile, AFileNamesTheFontThatItWasMeasuredWith) {
  for (const auto& [font, named] : {std::pair{"Tahoma", "DejaVu Sans Condensed"}, {"Arial", "Arial"}}) {
    const std::string file = Saved(TMetafile::Record(80, 60,
                                                     [font](TCanvas& c) {
                                                       c.Font().SetName(font);
                                                       c.TextOut(2, 2, "Percent");
                                                     }),
                                   true);
    ByteWriter name;
    for (const char c : std::string_view(named)) name.U16(static_cast<unsigned char>(c));
    EXPECT_NE(file.find(name.Data()), file.npos) << font;
  }
}

// Not every program heeds a clip that is no rectangle when it draws a bitmap.
TEST(Metafile, PatternsStayInTheirShapeWithoutTheClipOfTheFile) {
  TBitmap dots(8, 8), opaque(20, 60);
  opaque.Fill(clRed);
  dots.Fill(clNone);
  for (int y = 0; y < 8; ++y) dots.ScanLine(y)[y] = 0xFF000000;
  const auto draw = [&](TCanvas& c) {
    c.IntersectClipPath(TPath().AddEllipse({4, 4, 76, 56}));
    for (int x = 0; x < 80; x += 8)
      for (int y = 0; y < 60; y += 8) c.Draw(x, y, dots);
    c.Draw(0, 0, opaque);
  };
  std::string file = Saved(TMetafile::Record(80, 60, draw), true);
  constexpr char kComment = 70;
  const std::vector<size_t> clips = PlacesOf(Emf::ClipToPath, file);
  EXPECT_FALSE(clips.empty());
  for (const size_t at : clips) file[at] = kComment;
  TBitmap screen(80, 60);
  draw(screen.Canvas());
  EXPECT_LT(ClearlyDifferentPixels(screen, Seen(Loaded(file))), 12);
}

TEST(Metafile, EmfKeepsTranslucenceAndSaysItsOwnLength) {
  const std::string file = Saved(TMetafile::Record(20, 20,
                                                   [](TCanvas& c) {
                                                     c.Brush().SetColor(clBlack);
                                                     c.Brush().SetOpacity(128);
                                                     c.FillPath(TPath().AddEllipse({0, 0, 20, 20}));
                                                   }),
                                 true);
  TBitmap seen = Loaded(file).ToBitmap(20, 20, clRed);
  EXPECT_NEAR(RedOf(seen.Canvas().GetPixel(10, 10)), 127, 2);
  EXPECT_EQ(GreenOf(seen.Canvas().GetPixel(10, 10)), 0);
  EXPECT_EQ(seen.Canvas().GetPixel(0, 0), clRed);
  EXPECT_EQ(metafile::ByteReader(std::string_view(file).substr(48)).U32(),
            file.size());  // other programs stop there
}

// Some programs would tint all around it.
TEST(Metafile, EmfTintsNothingInAShapeWithoutArea) {
  const auto tints = [](std::span<const TPointF> corners) {
    const auto draw = [&](TCanvas& c) {
      c.Brush().SetOpacity(128);
      c.FillPath(TPath().AddPolygon(corners));
    };
    return PlacesOf(Emf::Blend, Saved(TMetafile::Record(20, 20, draw), true)).size();
  };
  EXPECT_EQ(tints(std::array<TPointF, 4>{{{5, 5}, {5, 5}, {15, 10}, {5, 5}}}), 0u);
  EXPECT_EQ(tints(std::array<TPointF, 4>{{{5, 5}, {15, 10}, {15, 5}, {5, 10}}}), 1u);
}

// A bare WMF of 8 x 4 units whose y grows upwards, as another program would write it.
std::string ForeignWmf() {
  ByteWriter file;
  file.U16(1).U16(9).U16(0x300).U32(0).U16(3).U32(0).U16(0);
  const auto add = [&](Wmf type, std::initializer_list<int> words) {
    file.U32(3 + words.size()).U16(static_cast<int>(type));
    for (const int word : words) file.U16(word);
  };
  add(Wmf::WindowOrigin, {4, 0});
  add(Wmf::WindowExtent, {-4, 8});
  add(Wmf::CreatePalette, {0x300, 0});  // takes number 0
  add(Wmf::CreatePen, {psClear, 0, 0, 0, 0});
  add(Wmf::CreateBrush, {0, 0, 0, 0});
  add(static_cast<Wmf>(0x7777), {1, 2, 3});
  add(Wmf::Polygon, {500, 1, 1});  // promises more than it holds
  add(Wmf::Select, {1});
  add(Wmf::Select, {2});
  add(Wmf::Rectangle, {0, 3, 1, 0});
  add(Wmf::End, {});
  return file.Take();
}

TEST(Metafile, SkipsWhatItDoesNotKnowAndKeepsTheBytesForSaving) {
  const TMetafile picture = Loaded(ForeignWmf());
  EXPECT_FALSE(picture.GetEnhanced());
  EXPECT_EQ(Art(Seen(picture)), "........\n........\n........\n###.....\n");
  EXPECT_EQ(Saved(picture, false).substr(metafile::kPlaceableHeaderSize), ForeignWmf());
  EXPECT_EQ(Art(Seen(Loaded(Saved(picture, true)))), Art(Seen(picture)));
}

TEST(Metafile, RefusesFilesThatAreCutOrAskTooMuchAndKeepsTheOldPicture) {
  TMetafile picture = TMetafile::Record(80, 60, kScenes[0].draw);
  const std::string emf = Saved(picture, true), wmf = Saved(picture, false);
  ByteWriter huge;  // a bitmap of 30,000 x 30,000 pixels
  huge.U32(static_cast<int>(Emf::StretchBitmap)).U32(120).PadTo(48).U32(80).U32(40).U32(120).U32(0).PadTo(80);
  huge.U32(40).U32(30'000).U32(30'000).U16(1).U16(8).U32(1).PadTo(120);
  const std::string greedy = emf.substr(0, 108) + huge.Data() + emf.substr(108);
  for (const std::string& bad :
       {emf.substr(0, emf.size() - 30), wmf.substr(0, wmf.size() - 10), greedy, std::string("text")}) {
    TMemoryStream file(bad);
    EXPECT_THROW(picture.LoadFromStream(file), EInvalidGraphic);
    EXPECT_EQ(Saved(picture, true), emf);
  }
}

TEST(Metafile, TravelsInPicturesAndOnTheClipboard) {
  const TMetafile recorded = TMetafile::Record(80, 60, kScenes[0].draw);
  TPicture picture;
  TMemoryStream file(Saved(recorded, true));
  picture.LoadFromStream(file);
  ASSERT_TRUE(dynamic_cast<TMetafile*>(picture.GetGraphic()));

  Clipboard().SetGraphic(*picture.GetGraphic());
  EXPECT_FALSE(Clipboard().HasBitmap()) << "office programs would take that";
  const std::unique_ptr<TGraphic> pasted = Clipboard().GetGraphic();
  EXPECT_EQ(Saved(dynamic_cast<TMetafile&>(*pasted), true), file.Text());
  Clipboard().SetText("words");
  EXPECT_FALSE(Clipboard().HasPicture());
}

}  // namespace
}  // namespace quillbox
