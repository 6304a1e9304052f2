// make_interviews SOURCE OUTPUT
//
// Makes the second sample study, whose memos are formatted and coded, in the folder OUTPUT from
// the readable files in SOURCE (see resources/README.md).
#include <cstdio>
#include <sstream>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "tableaccess/table.h"
#include "wordproc/formats/formats.h"

namespace quillbox {
namespace {

struct Interview {
  std::string sex;
  int age_group = 0;
  std::string rtf;  // its paragraphs
};

std::string CodeStart(const std::string& code) { return "{\\*\\bkmkstart " + code + "}"; }
std::string CodeEnd(const std::string& code) { return "{\\*\\bkmkend " + code + "}"; }

std::string OfInterviewer(const std::string& look, const std::string& text) {
  return "{\\pard\\sb160\\sa60" + look + CodeStart("Interviewer") + text + CodeEnd("Interviewer") + "\\par}";
}

std::string Answer(const std::string& line) {
  std::string rtf = "\\pard\\sa60 ";
  std::vector<std::string> open;
  bool stressed = false;
  for (size_t i = 0; i < line.size(); ++i) {
    if (line[i] == '*') {
      stressed = !stressed;
      rtf += stressed ? "\\i " : "\\i0 ";
    } else if (const size_t colon = line.find(": ", i); line[i] == '[' && colon != line.npos) {
      rtf += CodeStart(open.emplace_back(line.substr(i + 1, colon - i - 1)));
      i = colon + 1;
    } else if (line[i] == ']' && !open.empty()) {
      rtf += CodeEnd(open.back());
      open.pop_back();
    } else {
      rtf += line[i];
    }
  }
  if (!open.empty() || stressed) throw Exception("A segment or a stress does not end: " + line);
  return rtf + "\\par";
}

std::vector<Interview> ReadInterviews(const std::string& file) {
  std::vector<Interview> interviews;
  std::istringstream lines(Utf8ToAnsi(ReadFile(file)));
  for (std::string line; std::getline(lines, line);) {
    if (line.empty()) continue;
    if (line.starts_with("@ ")) {
      Interview& added = interviews.emplace_back();
      std::istringstream facts(line.substr(2));
      std::string heading;
      if (!std::getline(facts >> added.sex >> added.age_group >> std::ws, heading))
        throw Exception(file + ": not understood: " + line);
      added.rtf = OfInterviewer("\\b\\fs28", heading);
    } else if (interviews.empty()) {
      throw Exception(file + " does not begin with a respondent.");
    } else {
      interviews.back().rtf += line.starts_with("? ") ? OfInterviewer("\\b\\cf1", line.substr(2)) : Answer(line);
    }
  }
  return interviews;
}

// As the program itself would store it.
std::string MemoOf(const Interview& interview) {
  wp::TWPRTFText text;
  TMemoryStream draft("{\\rtf1{\\fonttbl{\\f0 Arial;}}{\\colortbl;\\red0\\green0\\blue128;}\\fs22" +
                      interview.rtf.substr(0, interview.rtf.rfind("\\par")) + "}");
  TMemoryStream memo;
  if (text.Io.LoadFromStream(draft) != wp::IoResult::Ok || text.Io.SaveToStream(memo) != wp::IoResult::Ok)
    throw Exception("An interview cannot be formatted.");
  return std::string(memo.Text());
}

void WriteTable(const std::vector<Interview>& interviews, const std::string& folder) {
  const std::string name = "Interviews.DBF";
  TAdsTable table;
  table.SetDatabaseName(folder);
  table.SetTableName(name);
  table.SetTableType(ttAdsCDX);
  table.SetExclusive(true);
  table.CreateTable(JoinPath(folder, name), ttAdsCDX, false, 64, "SEX,C,1,0;AGEGROUP,N,1,0;INTERVIEW,M,10,0;");
  table.Open();
  for (const Interview& interview : interviews) {
    table.Append();
    table.FieldByName("SEX").SetAsString(interview.sex);
    table.FieldByName("AGEGROUP").SetAsInteger(interview.age_group);
    table.FieldByName("INTERVIEW").SetAsString(MemoOf(interview));
    table.Post();
  }
  table.Close();
}

void MakeInterviews(const std::string& source, const std::string& folder) {
  wp::RegisterFormats();
  ForceDirectories(folder);
  WriteTable(ReadInterviews(JoinPath(source, "interviews.txt")), folder);
  for (const std::string extension : {".STR", ".VLB", ".OPT"}) {
    const std::string name = JoinPath(folder, "Interviews" + extension);
    if (extension == ".OPT" && FileExists(name)) continue;  // the options may be the user's by now
    std::string with_cr_lf;
    for (const char c : Utf8ToAnsi(ReadFile(JoinPath(source, "interviews" + extension))))
      with_cr_lf += c == '\n' ? "\r\n" : std::string(1, c);
    SaveFile(name, with_cr_lf);
  }
}

}  // namespace
}  // namespace quillbox

int main(int argc, char** argv) try {
  using namespace quillbox;
  if (argc != 3) {
    std::fprintf(stderr, "usage: make_interviews SOURCE OUTPUT\n");
    return 2;
  }
  MakeInterviews(NameFromSystem(argv[1]), NameFromSystem(argv[2]));
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "make_interviews: %s\n", error.what());
  return 1;
}
