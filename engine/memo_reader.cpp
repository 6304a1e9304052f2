#include "engine/memo_reader.h"

#include <map>

#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/unicode.h"
#include "wordproc/document/objects/fields.h"
#include "wordproc/formats/formats.h"
#include "wordproc/formats/rtf/rtf_reader.h"

namespace quillbox {
namespace {

constexpr std::string_view kLineEnd = "\r\n";

// Makes the text of one document.
class TextMaker {
 public:
  TextMaker(wp::TWPRTFText& document, const CodedSegments& segments, std::string& text,
            std::vector<Stretch>& left_out)
      : document_(document),
        segments_(segments),
        text_(text),
        left_out_(left_out),
        hidden_(document.HiddenStyles()) {}

  void Run() {
    text_.clear();
    left_out_.clear();
    for (const wp::TWPParRecord& par : document_.Body()) {
      par.Content().ForEachRun(0, par.Length(), [&](int start, int end, const wp::TWPCharAttrRecord& attr) {
        TakeRun(par.Text().substr(start, end - start), attr, par.IsDisplayable());
      });
      if (par.Next()) text_ += kLineEnd;
    }
    EndStretch();
  }

  // Slower: character by character.
  std::vector<int> RunWithPlaces() {
    std::vector<int> places;
    int end_of_text = 0;
    for (const wp::TWPParRecord& par : document_.Body()) {
      const int first = par.Start();
      par.Content().ForEachRun(0, par.Length(), [&](int start, int end, const wp::TWPCharAttrRecord& attr) {
        const std::u16string_view chars = par.Text().substr(start, end - start);
        for (size_t i = 0; i < chars.size();) {
          const size_t character = i;
          NextCodePoint(chars, i);
          TakeRun(chars.substr(character, i - character), attr, par.IsDisplayable());
          places.resize(text_.size(), first + start + static_cast<int>(character));
        }
      });
      if (par.Next()) text_ += kLineEnd;
      end_of_text = first + par.Length();
      places.resize(text_.size(), end_of_text);
    }
    EndStretch();
    places.push_back(end_of_text);
    return places;
  }

 private:
  void TakeRun(std::u16string_view chars, const wp::TWPCharAttrRecord& attr, bool displayed) {
    const bool shown = displayed && !attr.Style.HasAny(hidden_);
    if (attr.Style.Has(wp::afsIsObject)) {
      for (const char16_t c : chars) {
        if (c != wp::kObjectChar) TakeMark(c, attr.Obj);
        if (c == wp::kObjectChar && shown && !IsPicture(attr.Obj)) text_ += ' ';
      }
    } else if (shown && !attr.Style.HasAny({wp::afsIsFootnote, wp::afsIsInsertpoint})) {
      const bool is_symbols = document_.Header.Fonts[attr.Font].Charset == wp::kSymbolCharset;
      is_symbols ? void(text_.append(chars.size(), ' ')) : Append(chars);
    }
  }

  void Append(std::u16string_view chars) {
    const size_t start = text_.size();
    text_.resize(start + chars.size());
    char* const bytes = text_.data() + start;
    unsigned unusual = 0;  // gets a high bit from a control character and from one beyond ASCII
    for (size_t i = 0; i < chars.size(); ++i) {
      bytes[i] = static_cast<char>(chars[i]);
      unusual |= chars[i] | static_cast<char16_t>(chars[i] - u' ');
    }
    if (unusual < 0x80) return;
    text_.resize(start);
    constexpr char32_t kSoftHyphenOfUnicode = 0xAD;
    for (size_t i = 0; i < chars.size();) {
      const char32_t c = NextCodePoint(chars, i);
      if (c == wp::kLineBreak)
        text_ += kLineEnd;
      else if (c != kSoftHyphenOfUnicode)
        AppendToAnsi(c, text_, kStandInOfTexts);
    }
  }

  // Or another object that is no text. The counting pass does not read them, so they have no place in the words.
  bool IsPicture(int reference) const {
    const wp::TTextObj* entry = document_.References.FindReference(reference);
    return entry && entry->Object && !dynamic_cast<const wp::TWPObjectField*>(entry->Object.get());
  }

  // A stretch lies inside at least one chosen segment, or inside none.
  void TakeMark(char16_t mark, int reference) {
    const wp::TTextObj* entry = document_.References.FindReference(reference);
    if (segments_.Mode == CodesMode::AllText || !entry) return;
    const auto is_its_code = [entry](const std::string& code) { return AnsiSameText(code, entry->FieldName); };
    if (std::none_of(segments_.Codes.begin(), segments_.Codes.end(), is_its_code)) return;
    int& depth = depths_[reference];
    const int step = mark == wp::kRangeStart ? 1 : -std::min(depth, 1);
    if ((open_ == 0) != (open_ + step == 0)) EndStretch();
    depth += step;
    open_ += step;
  }

  void EndStretch() {
    const size_t start = std::exchange(stretch_start_, text_.size());
    const bool left_out = segments_.Mode == (open_ > 0 ? CodesMode::WithoutCodes : CodesMode::OnlyCodes);
    if (left_out && start < text_.size()) left_out_.push_back({start, text_.size()});
  }

  wp::TWPRTFText& document_;
  const CodedSegments& segments_;
  std::string& text_;
  std::vector<Stretch>& left_out_;
  const wp::WrtStyle hidden_;
  std::map<int, int> depths_;  // of the chosen bookmarks
  int open_ = 0;
  size_t stretch_start_ = 0;
};

}  // namespace

bool IsFormattedMemo(std::string_view stored) {
  return stored.substr(std::min(stored.find_first_not_of(" \r\n\t"), stored.size())).starts_with("{\\rtf");
}

int PlacedText::OffsetOf(int place) const {
  return static_cast<int>(std::lower_bound(places.begin(), places.end() - 1, place) - places.begin());
}

PlacedText WordsOf(wp::TWPRTFText& document, const CodedSegments& segments) {
  PlacedText words;
  words.places = TextMaker(document, segments, words.text, words.left_out).RunWithPlaces();
  return words;
}

MemoReader::MemoReader() = default;
MemoReader::~MemoReader() = default;

void MemoReader::Load(std::string_view memo) {
  if (!document_) {
    wp::RegisterFormats();
    document_ = std::make_unique<wp::TWPRTFText>();
    document_->Header.LoadOptions = {wp::loIgnoreGraphics,
                                     wp::loIgnoreHeaderFooter,
                                     wp::loIgnoreColorTable,
                                     wp::loIgnoreOutlineStyles,
                                     wp::loDontAddRTFVariables,
                                     wp::loDontAddReadParagraphStyleNames,
                                     wp::loDontLockAttrDifferentToStyle};
  }
  document_->Clear();
  TMemoryStream stream(memo.substr(memo.find('{')));
  wp::TWPRtfReader reader;
  try {
    damaged_ = document_->Io.ReadFromStream(stream, reader) != wp::IoResult::Ok || reader.BrokeOff();
  } catch (const EStreamError&) {
    damaged_ = true;
  }
}

Passages MemoReader::Read(std::string_view stored, const CodedSegments& segments) {
  damaged_ = false;
  if (IsFormattedMemo(stored)) {
    Load(stored);
    TextMaker(*document_, segments, text_, left_out_).Run();
    return {text_, left_out_};
  }
  left_out_.clear();
  if (segments.Mode == CodesMode::OnlyCodes) left_out_.push_back({0, std::string::npos});
  return {stored, left_out_};
}

std::string MemoReader::ShownValue(std::string_view stored, const CodedSegments& segments) {
  return IsFormattedMemo(stored) ? ShownPart(Read(stored, segments)) : std::string(stored);
}

std::vector<std::string> MemoReader::Codes(std::string_view stored) {
  damaged_ = false;
  if (!IsFormattedMemo(stored) || stored.find("\\bkmkstart") == stored.npos) return {};
  Load(stored);
  std::vector<std::string> codes = document_->References.GetFieldNames(wp::kBookmarkKind, false);
  std::erase_if(codes, [](const std::string& name) { return !IsCodeName(name); });
  return codes;
}

void MemoReader::CountCharacters(std::string_view stored, std::map<char32_t, std::uint64_t>& counts) {
  constexpr char32_t kAscii = 0x80;
  if (!IsFormattedMemo(stored)) return;
  Load(stored);
  for (const wp::TWPParRecord& par : document_->Body())
    for (std::size_t at = 0; at < par.Text().size();)
      if (const char32_t code = NextCodePoint(par.Text(), at); code >= kAscii && !HasNoWidth(code)) ++counts[code];
}

}  // namespace quillbox
