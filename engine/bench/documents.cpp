// Reading, writing and counting formatted text, and the document itself.
#include <random>

#include "engine/engine.h"
#include "engine/memo_reader.h"
#include "platform/base/files.h"
#include "wordproc/document/bench/model_benchmarks.h"
#include "wordproc/formats/formats.h"

using namespace quillbox;

namespace {

// Made-up words, a few of them frequent and most of them rare.
class Words {
 public:
  std::string Next() {
    const char* const kSyllables[] = {"a", "be", "con", "da", "en", "fi", "go", "hu", "in", "ja", "ke", "lo"};
    std::string word;
    for (auto rank = static_cast<size_t>(std::exp(log_rank_(random_))); rank > 0; rank /= std::size(kSyllables))
      word += kSyllables[rank % std::size(kSyllables)];
    return word;
  }

 private:
  std::mt19937 random_{1};
  std::uniform_real_distribution<double> log_rank_{0, std::log(50000)};
};

constexpr std::string_view kPrologue =
    "{\\rtf1\\ansi\\ansicpg1252{\\fonttbl{\\f0\\fcharset0 Arial;}{\\f1\\fcharset0 Times New Roman;}}"
    "{\\colortbl;\\red200\\green0\\blue0;}";

// 50 words, some of them stressed, one with an accent.
std::string Paragraph(Words& words) {
  std::string rtf = "\\pard\\plain\\qj\\fi360\\sa120\\f1\\fs24 ";
  for (int i = 0; i < 50; ++i) {
    const std::string word = words.Next() + (i == 20 ? "\\'e9" : "");
    rtf += (i % 16 == 9 ? "{\\b\\cf1 " + word + "}" : word) + (i % 10 == 9 ? ". " : " ");
  }
  return rtf;
}

std::string Coded(const std::string& code, const std::string& rtf) {
  return "{\\*\\bkmkstart " + code + "}" + rtf + "{\\*\\bkmkend " + code + "}";
}

std::string Document(int pieces, const std::function<std::string(int)>& piece) {
  std::string rtf(kPrologue);
  for (int i = 0; i < pieces; ++i) rtf += piece(i);
  return rtf + "}";
}

// The least that can be done with RTF: one pass that drops the control words.
size_t DropControlWords(std::string_view rtf) {
  std::string text;
  text.reserve(rtf.size());
  for (size_t i = 0; i < rtf.size();) {
    const char c = rtf[i++];
    if (c == '\\') {
      while (i < rtf.size() && ((rtf[i] >= 'a' && rtf[i] <= 'z') || IsDigit(rtf[i]))) ++i;
    } else if (c != '{' && c != '}') {
      text += c;
    }
  }
  bench::Keep(text.data());
  return text.size();
}

void Read(wp::TWPRTFText& text, const std::string& rtf) {
  TMemoryStream stream(rtf);
  text.Clear();
  if (text.Io.LoadFromStream(stream) != wp::IoResult::Ok || text.IsEmpty()) std::abort();
}

std::string Write(wp::TWPRTFText& text) {
  TMemoryStream stream;
  if (text.Io.SaveToStream(stream) != wp::IoResult::Ok) std::abort();
  return std::string(stream.Text());
}

void CompareSizes(bench::Group& group, const std::string& what, int pieces,
                  const std::function<std::string(int)>& piece) {
  const std::string small = Document(pieces / 10, piece), large = Document(pieces, piece);
  const auto convert = [](const std::string& rtf) {
    wp::TWPRTFText text;
    Read(text, rtf);
    bench::Keep(Write(text).size());
  };
  group.Ratio(
      "read and write " + what + " / a tenth", 12, [&] { convert(small); }, [&] { convert(large); }, 15);
}

void ReadAndWrite(bench::Group& group) {
  constexpr int kParagraphsOf300Pages = 3000;
  Words words;
  const auto paragraph = [&](int) { return Paragraph(words) + "\\par\r\n"; };
  const std::string book = Document(kParagraphsOf300Pages, paragraph);
  const auto reference = [&] { bench::Keep(DropControlWords(book)); };
  wp::TWPRTFText text;
  group.Ratio("read 300 pages / drop their control words", 30, reference, [&] { Read(text, book); });
  group.Ratio("write 300 pages / drop their control words", 30, reference,
              [&] { bench::Keep(Write(text).size()); });

  CompareSizes(group, "300 pages", kParagraphsOf300Pages, paragraph);
  CompareSizes(group, "10,000 bookmarks", 10000, [&](int i) {
    return Coded("Code " + std::to_string(i), words.Next() + " " + words.Next()) + (i % 5 == 4 ? "\\par" : " ");
  });
  CompareSizes(group, "10,000 cells", 10000, [&](int i) {
    const std::string row = "\\trowd\\cellx1500\\cellx3000\\cellx4500\\cellx6000\\cellx7500";
    return (i % 5 == 0 ? row : "") + "\\pard\\intbl " + words.Next() + (i % 5 == 4 ? "\\cell\\row" : "\\cell");
  });
}

class FormattedCases : public MemoryCaseSource {
 public:
  using MemoryCaseSource::MemoryCaseSource;
  Passages Text(int variable) override { return memos_.Text(MemoryCaseSource::Text(variable).text); }

 private:
  MemoReader memos_;
};

// The memos are what the program's own writer stores, with all its tables.
void Count(bench::Group& group) {
  Words words;
  wp::TWPRTFText text;
  MemoReader reader;
  FormattedCases formatted(std::vector<std::string>{});
  MemoryCaseSource plain(std::vector<std::string>{});
  for (int i = 0; i < 50000; ++i) {
    Read(text, Document(4, [&](int n) { return Coded(n % 2 ? "Money" : "Family", Paragraph(words)) + "\\par"; }));
    const std::string memo = Write(text);
    formatted.cases.push_back({{memo}, {}, 0});
    plain.cases.push_back({{std::string(reader.Text(memo))}, {}, 0});
  }
  TProgress progress;
  Engine engine;
  group.Ratio(
      "count 50,000 formatted memos / the same texts plain", 8, [&] { engine.CountWords(plain, progress); },
      [&] { engine.CountWords(formatted, progress); }, 3);
}

}  // namespace

int main() {
  const std::string folder = TempFolder();
  SetFolders({folder, folder, folder});
  wp::RegisterFormats();
  bench::Group group("documents");
  wp::RunModelBenchmarks(group);
  ReadAndWrite(group);
  Count(group);
  return group.Finish();
}
