#include "wordproc/formats/objects/image.h"

#include "platform/base/byte_order.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/properties.h"
#include "wordproc/document/defs/messages.h"
#include "wordproc/document/defs/names.h"
#include "wordproc/document/objects/registry.h"
#include "wordproc/formats/html/escaping.h"
#include "wordproc/formats/rtf/rtf_reader.h"
#include "wordproc/formats/rtf/rtf_writer.h"
#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp {
namespace {

constexpr int kTwipsPerPixel = kTwipsPerInch / kScreenPixelsPerInch;

// The bytes in "data:image/png;base64,...".
std::string BytesOfDataAddress(std::string_view address) {
  constexpr std::string_view kDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
  std::string bytes;
  unsigned bits = 0, count = 0;
  for (const char c : address.substr(std::min(address.find(','), address.size()))) {
    const size_t digit = kDigits.find(c);
    if (digit == kDigits.npos) continue;
    bits = bits << 6 | static_cast<unsigned>(digit);
    if ((count += 6) >= 8) bytes += static_cast<char>(bits >> (count -= 8));
  }
  return bytes;
}

}  // namespace

// In its own form it loses nothing; other programs see the standard one.
TWPOImage::TWPOImage() { WriteRTFMode = wobBoth; }

const ClassInfo& TWPOImage::Info() {
  static const ClassInfo info = ClassTable<TWPOImage>("TWPOImage", TWPOImageObject::Info())
                                    .Field<std::string>("FileName", &TWPOImage::FileName, std::string())
                                    .Field<std::string>("URL", &TWPOImage::URL, std::string())
                                    .Field<bool>("Transparent", &TWPOImage::Transparent)
                                    .Field("TransparentColor", &TWPOImage::TransparentColor);
  return info;
}
const ClassInfo& TWPOImage::Class() const { return Info(); }

void TWPOImage::Assign(const TPersistent& source) {
  std::optional<Picture> picture = PictureOfGraphic ? PictureOfGraphic(source) : std::nullopt;
  if (picture)
    SetPicture(*std::move(picture));
  else
    TWPOImageObject::Assign(source);
}

std::string TWPOImage::GetFileFilter() const { return WPLoadMessage(meObjGraphicFilter); }

bool TWPOImage::Take(Picture picture) {
  if (picture.Empty()) return false;
  SetPicture(std::move(picture));
  SetWidthTW(ClampTwips(GetNaturalWidth()));
  SetHeightTW(ClampTwips(GetNaturalHeight()));
  DataExt = GetDataExt();
  return DataLoaded = true;
}

void TWPOImage::ReadRTFPicture(TStream& stream) {
  if (const auto* reader = dynamic_cast<const TWPRtfReader*>(Reader))
    Take(rtf::PictureFromRtf(reader->PictureState, stream.ReadToEnd()));
}

bool TWPOImage::LoadMetafileData(TStream& stream, int width, int height, int mapping_mode) {
  constexpr size_t kReserved = 22, kRecordHeaderAt = 2;
  constexpr std::uint64_t kRecordHeaderWords = 9;
  constexpr int kHundredthsOfMmMappingMode = 8;
  stream.SetPosition(0);
  const std::string data = stream.ReadToEnd();
  const std::string_view records = std::string_view(data).substr(std::min(kReserved, data.size()));
  if (LittleAt(records, kRecordHeaderAt, 2) != kRecordHeaderWords) return false;
  rtf::PictureState state;
  state.width = width;
  state.height = height;
  state.mapping_mode = mapping_mode;
  if (!Take(rtf::PictureFromRtf(state, records))) return false;
  const auto twips = [mapping_mode](int extent) {
    return ClampTwips(mapping_mode == kHundredthsOfMmMappingMode ? MulDiv(extent, 144, 254) : extent);
  };
  SetWidthTW(twips(width));
  SetHeightTW(twips(height));
  return true;
}

bool TWPOImage::ReadOLEObject(TStream& stream) {
  constexpr size_t kBeforeRecords = 8;
  const auto* reader = dynamic_cast<const TWPRtfReader*>(Reader);
  if (!TWPObject::ReadOLEObject(stream) || &Class() != &Info()) return false;
  const ScopeExit forget([this] { ClearDataStreams(); });
  if (const TWPObjectDataStream* drawing = GetDataStream("METAFILEPICT"); drawing && reader) {
    const std::string_view data = drawing->Text();
    return Take(rtf::PictureFromRtf(reader->PictureState, data.substr(std::min(kBeforeRecords, data.size()))));
  }
  const TWPObjectDataStream* bitmap = GetDataStream("PBRUSH");
  return bitmap && Take(Picture::FromBytes(std::string(bitmap->Text())));
}

bool TWPOImage::ReadHTMLTag(std::string_view tag, TWPCustomTextReader& reader) {
  if (!ascii::Same(tag, "img")) return false;
  const auto value = [&reader](std::string_view name) { return reader.GetTagParam(name).value_or(""); };
  const auto twips = [&](std::string_view name) {
    return ClampTwips(std::int64_t{WPParseAttrInt(value(name))} * kTwipsPerPixel);
  };
  if (Reference) Reference->Name = value("alt");
  SetWidthTW(0);
  SetHeightTW(0);
  if (const std::string source = value("src"); ascii::StartsWith(source, "data:"))
    Take(Picture::FromBytes(BytesOfDataAddress(source)));
  else
    FileName = StreamName = ascii::Trim(source);
  FromPage = true;
  if (twips("width") > 0) SetWidthTW(twips("width"));
  if (twips("height") > 0) SetHeightTW(twips("height"));
  return false;
}

void TWPOImage::WriteRTF(TStream& stream) {
  auto* writer = dynamic_cast<TWPRTFWriter*>(Writer);
  if (!writer) return;
  if (!LinkedFile().empty()) {
    std::u16string path;  // a backslash is doubled in the instruction, and again in RTF
    for (const char16_t c : DecodeName(LinkedFile())) path.append(c == u'\\' ? 2 : c != u'"', c);
    writer->WriteRaw("\r{\\field{\\*\\fldinst{INCLUDEPICTURE \"" + rtf::EscapeRtfText(path) + "\" MERGEFORMAT}}}");
    return;
  }
  TSize whole = WholeSize({GetWidthTW(), GetHeightTW()});
  const bool in_own_size = GetPicture().Format() == PictureFormat::Bmp;  // and scaled
  const bool cropped = Crop() != TRect{};
  if (cropped && !in_own_size) whole = {2 * whole.cx, 2 * whole.cy};
  const rtf::RtfPicture picture = rtf::RtfOfPicture(GetPicture(), whole, writer->WriteBitmapMode);
  if (picture.words.empty()) return;
  const bool floats = Reference && Reference->Type == RefType::ParRelative;
  if (floats) writer->WriteRaw(rtf::ShapeAround(*Reference));
  writer->WriteRaw("{\\pict");
  if (floats) {
    writer->WriteRaw("\\ppar\\relx" + std::to_string(Reference->RelX) + "\\rely" + std::to_string(Reference->RelY) +
                     "\\picwrap" + std::to_string(Reference->Wrap));
  }
  if (!WriteCustomRTFPicture(stream)) {
    // Some programs take the crop from the size only of a scaled picture.
    if (cropped && !in_own_size) writer->WriteRaw("\\picscalex50\\picscaley50");
    writer->WriteRaw(picture.words + rtf::CropWords(Crop(), in_own_size ? GetPicture().Twips() : whole) + "\r\n");
    writer->WriteData(picture.data);
  }
  writer->WriteRaw(floats ? "}}}}}" : "}");
}

std::string TWPOImage::SourceForHtml(const std::string& folder) {
  std::string source = URL.empty() ? LinkedFile() : URL;
  if (Text->Header.HTMLStoreOptions.Has(soCreateImageEventForAllImages)) source.clear();
  const bool creates = Text->Io.HTMLCreateImages == wpciCreateImages;
  if (!source.empty() && !(creates && (LosesLink(source, folder) || GetPicture().IsMetafile()))) return source;
  if (creates) {
    WriteHTMLImage(folder);
    if (HTMLImageFile.empty() && !folder.empty() && !GetPicture().Empty())
      throw EWriteError("The pictures of the page cannot be written to the folder " + folder + ".");
    return ExtractFileName(HTMLImageFile);
  }
  if (Text->Io.HTMLCreateImages == wpciCreateImageEvent && Text->Events.OnHTMLCreateImage)
    Text->Events.OnHTMLCreateImage(Text->Sender(), *this, folder, source, GetPicture());
  return source;
}

void TWPOImage::WriteHTML(TWPCustomTextWriter& writer) {
  const std::string source = Text ? SourceForHtml(writer.HTMLFilePath) : "";
  if (source.empty()) return;
  const TSize whole = WholeSize({GetWidthTW(), GetHeightTW()});  // a page cannot crop it
  const auto pixels = [](const std::string& name, int twips) {
    return twips > 0 ? " " + name + "=\"" + std::to_string((twips + kTwipsPerPixel / 2) / kTwipsPerPixel) + "\""
                     : "";
  };
  std::string tag = "<IMG SRC=\"" + html::EscapedLink(DecodeName(source)) + "\"" + pixels("WIDTH", whole.cx) +
                    pixels("HEIGHT", whole.cy);
  if (Reference && !Reference->Name.empty()) tag += " ALT=\"" + html::Escaped(Reference->Name) + "\"";
  if (Reference && Reference->Type == RefType::ParRelative) {
    const int room_to_the_right = Text->Header.Page.TextWidth() - Reference->RelX - Reference->Width;
    tag += room_to_the_right < Reference->RelX ? " ALIGN=\"right\"" : " ALIGN=\"left\"";
  }
  writer.WriteRaw(tag + GetCustomHTMLAttr() + "/>");
}

}  // namespace quillbox::wp
