// make_sample SOURCE OUTPUT
//
// Makes the sample study in the folder OUTPUT from the readable files in SOURCE
// (see resources/README.md).
#include <cstdio>
#include <sstream>
#include <vector>

#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "tableaccess/table.h"

namespace quillbox {
namespace {

// In the order of their codes in the field PLACE.
constexpr const char* kPlaces[] = {"city", "suburb", "coast", "village"};

struct Case {
  int place = 0, age = 0, satisfaction = 0, years = 0;
  std::string sex;
  std::string likes, changes;
};

std::string WithCrLf(const std::string& text) {
  std::string result;
  for (const char c : text) result += c == '\n' ? "\r\n" : std::string(1, c);
  return result;
}

// A blank line parts two paragraphs; in the memo that is one line break.
void AppendParagraph(const std::string& line, std::string& text) {
  if (!line.empty()) text += (text.empty() ? "" : "\r\n") + line;
}

std::vector<Case> ReadCases(const std::string& file, int place) {
  std::vector<Case> cases;
  std::istringstream lines(Utf8ToAnsi(ReadFile(file)));
  std::string* text = nullptr;
  for (std::string line; std::getline(lines, line);) {
    if (line.starts_with("@ ")) {
      Case& added = cases.emplace_back();
      added.place = place;
      std::istringstream facts(line.substr(2));
      if (!(facts >> added.age >> added.sex >> added.satisfaction >> added.years)) {
        throw Exception(file + ": not understood: " + line);
      }
      text = &added.likes;
    } else if (!text) {
      throw Exception(file + " does not begin with a respondent.");
    } else if (line.starts_with("> ")) {
      text = &cases.back().changes;
      AppendParagraph(line.substr(2), *text);
    } else {
      AppendParagraph(line, *text);
    }
  }
  return cases;
}

void WriteTable(const std::vector<Case>& cases, const std::string& folder) {
  const std::string name = "Neighbourhood.DBF";
  TAdsTable table;
  table.SetDatabaseName(folder);
  table.SetTableName(name);
  table.SetTableType(ttAdsCDX);
  table.SetExclusive(true);
  table.CreateTable(JoinPath(folder, name), ttAdsCDX, false, 64,
                    "PLACE,N,1,0;AGEGROUP,N,1,0;SEX,C,1,0;SATISF,N,1,0;YEARS,N,2,0;LIKES,M,10,0;CHANGES,M,10,0;");
  table.Open();
  for (const Case& c : cases) {
    table.Append();
    table.FieldByName("PLACE").SetAsInteger(c.place);
    table.FieldByName("AGEGROUP").SetAsInteger(1 + (c.age >= 30) + (c.age >= 45) + (c.age >= 65));
    table.FieldByName("SEX").SetAsString(c.sex);
    table.FieldByName("SATISF").SetAsInteger(c.satisfaction);
    table.FieldByName("YEARS").SetAsInteger(c.years);
    table.FieldByName("LIKES").SetAsString(c.likes);
    table.FieldByName("CHANGES").SetAsString(c.changes);
    table.Post();
  }
  table.Close();
}

void MakeSample(const std::string& source, const std::string& folder) {
  ForceDirectories(folder);
  std::vector<std::vector<Case>> places;
  for (const char* place : kPlaces) {
    places.push_back(ReadCases(JoinPath(source, std::string(place) + ".txt"), static_cast<int>(places.size()) + 1));
  }
  // In turns, so that the first screen already shows all kinds of places.
  std::vector<Case> cases;
  for (size_t i = 0, found = 1; found > 0; ++i) {
    found = 0;
    for (const std::vector<Case>& place : places) {
      if (i >= place.size()) continue;
      cases.push_back(place[i]);
      ++found;
    }
  }
  WriteTable(cases, folder);
  for (const char* extension : {".STR", ".VLB", ".CAT", ".OPT"}) {
    // Whoever works with the sample changes its dictionary and options: those stay.
    const std::string name = JoinPath(folder, std::string("Neighbourhood") + extension);
    const bool users = std::string_view(extension) == ".CAT" || std::string_view(extension) == ".OPT";
    if (users && FileExists(name)) continue;
    SaveFile(name, WithCrLf(Utf8ToAnsi(ReadFile(JoinPath(source, std::string("neighbourhood") + extension)))));
  }
}

}  // namespace
}  // namespace quillbox

int main(int argc, char** argv) try {
  using namespace quillbox;
  if (argc != 3) {
    std::fprintf(stderr, "usage: make_sample SOURCE OUTPUT\n");
    return 2;
  }
  MakeSample(NameFromSystem(argv[1]), NameFromSystem(argv[2]));
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "make_sample: %s\n", error.what());
  return 1;
}
