#pragma once

#include <cstdint>

// The numbers by which the files name their records and settings.
namespace quillbox::metafile {

enum class Emf : std::uint32_t {
  Header = 1,
  PolyBezier = 2,
  Polygon = 3,
  Polyline = 4,
  PolyBezierTo = 5,
  PolylineTo = 6,
  PolyPolyline = 7,
  PolyPolygon = 8,
  WindowExtent = 9,
  WindowOrigin = 10,
  ViewportExtent = 11,
  ViewportOrigin = 12,
  End = 14,
  Pixel = 15,
  MapMode = 17,
  GroundMode = 18,
  FillMode = 19,
  MixMode = 20,
  StretchMode = 21,
  TextAlign = 22,
  TextColor = 24,
  GroundColor = 25,
  MoveTo = 27,
  ExcludeClip = 29,
  IntersectClip = 30,
  ScaleViewport = 31,
  ScaleWindow = 32,
  Save = 33,
  Restore = 34,
  SetTransform = 35,
  ModifyTransform = 36,
  Select = 37,
  CreatePen = 38,
  CreateBrush = 39,
  Delete = 40,
  Ellipse = 42,
  Rectangle = 43,
  RoundRect = 44,
  Arc = 45,
  Chord = 46,
  Pie = 47,
  LineTo = 54,
  ArcTo = 55,
  ArcDirection = 57,
  BeginPath = 59,
  EndPath = 60,
  CloseFigure = 61,
  FillPath = 62,
  StrokeAndFillPath = 63,
  StrokePath = 64,
  ClipToPath = 67,
  AbortPath = 68,
  FillRegion = 71,
  PaintRegion = 74,
  ClipToRegion = 75,
  Copy = 76,
  StretchCopy = 77,
  PlaceBitmap = 80,
  StretchBitmap = 81,
  CreateFont = 82,
  NarrowText = 83,
  WideText = 84,
  PolyBezier16 = 85,
  Polygon16 = 86,
  Polyline16 = 87,
  PolyBezierTo16 = 88,
  PolylineTo16 = 89,
  PolyPolyline16 = 90,
  PolyPolygon16 = 91,
  CreateMonoBrush = 93,
  CreatePatternBrush = 94,
  CreateWidePen = 95,
  Blend = 114,
  KeyedCopy = 116,
};

enum class Wmf : std::uint16_t {
  End = 0,
  Save = 0x1E,
  CreatePalette = 0xF7,
  GroundMode = 0x102,
  MapMode = 0x103,
  MixMode = 0x104,
  FillMode = 0x106,
  StretchMode = 0x107,
  Restore = 0x127,
  Select = 0x12D,
  TextAlign = 0x12E,
  CreatePatternBrush = 0x142,
  Delete = 0x1F0,
  CreateOldPatternBrush = 0x1F9,
  GroundColor = 0x201,
  TextColor = 0x209,
  WindowOrigin = 0x20B,
  WindowExtent = 0x20C,
  OffsetWindow = 0x20F,
  LineTo = 0x213,
  MoveTo = 0x214,
  CreatePen = 0x2FA,
  CreateFont = 0x2FB,
  CreateBrush = 0x2FC,
  Polygon = 0x324,
  Polyline = 0x325,
  ScaleWindow = 0x410,
  ExcludeClip = 0x415,
  IntersectClip = 0x416,
  Ellipse = 0x418,
  Rectangle = 0x41B,
  Pixel = 0x41F,
  Text = 0x521,
  PolyPolygon = 0x538,
  RoundRect = 0x61C,
  FillRect = 0x61D,
  CreateRegion = 0x6FF,
  Arc = 0x817,
  Pie = 0x81A,
  Chord = 0x830,
  Copy = 0x940,
  SpacedText = 0xA32,
  StretchCopy = 0xB41,
  StretchBitmap = 0xF43,
};

inline constexpr std::uint32_t kEmfSignature = 0x464D4520, kPlaceableKey = 0x9AC6CDD7;
inline constexpr std::uint32_t kStockObject = 0x80000000;
inline constexpr int kPlaceableHeaderSize = 22, kWmfHeaderWords = 9, kBitmapHeaderSize = 40, kFaceNameLength = 32;

enum MapMode : int { kMapPixels = 1, kMapIsotropic = 7, kMapAnisotropic = 8 };
enum GroundMode : int { kGroundClear = 1, kGroundOpaque = 2 };
enum FillMode : int { kFillAlternate = 1, kFillWinding = 2 };
enum ClipMode : int { kClipAnd = 1, kClipOr = 2, kClipXor = 3, kClipWithout = 4, kClipCopy = 5 };
enum BrushKind : unsigned { kBrushSolid = 0, kBrushNone = 1, kBrushHatched = 2 };
inline constexpr int kStretchByAveraging = 4;
inline constexpr int kNormalWeight = 400, kBoldWeight = 700;

// A pen's style: its dashes in the order of TPenStyle, its ends in that of TPenEndStyle.
enum PenBits : unsigned {
  kPenDashes = 0xF,
  kPenEnds = 0xF00,
  kPenEndShift = 8,
  kPenCorners = 0xF000,
  kPenMitred = 0x2000,
  kPenGeometric = 0x10000
};
enum TextAlignBits : unsigned {
  kAlignAtPen = 1,
  kAlignRight = 2,
  kAlignCentre = 6,
  kAlignBottom = 8,
  kAlignBaseLine = 24
};
enum TextBits : unsigned { kTextOpaque = 2, kTextClipped = 4, kTextGlyphs = 0x10, kTextAdvancePairs = 0x2000 };

// How a bitmap, the brush and what is there are combined.
enum RasterOperation : std::uint32_t {
  kRasterCopy = 0xCC0020,
  kRasterXor = 0x660046,
  kRasterAnd = 0x8800C6,
  kRasterOr = 0xEE0086,
  kRasterBrush = 0xF00021,
  kRasterBlack = 0x000042,
  kRasterWhite = 0xFF0062,
};
inline constexpr RasterOperation kRasterOfCopyMode[] = {kRasterCopy, kRasterXor, kRasterAnd, kRasterOr};

}  // namespace quillbox::metafile
