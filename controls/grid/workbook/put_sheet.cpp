#include "controls/grid/workbook/put_sheet.h"

#include <algorithm>
#include <filesystem>

#include "controls/grid/workbook/package.h"
#include "controls/grid/workbook/sheet_cells.h"
#include "platform/base/ansi.h"

namespace quillbox {
namespace {

using pugi::xml_node;

constexpr char kRelations[] = "http://schemas.openxmlformats.org/officeDocument/2006/relationships";
constexpr char kSheetType[] = "application/vnd.openxmlformats-officedocument.spreadsheetml.worksheet+xml";

bool IsOfKind(xml_node link, std::string_view kind) {
  return std::string_view(link.attribute("Type").value()).ends_with(kind);
}

// The parts of a workbook that say what it holds.
class Book {
 public:
  explicit Book(std::string bytes)
      : package_(std::move(bytes)),
        book_(package_.Open("xl/workbook.xml", "workbook")),
        links_(package_.Open("xl/_rels/workbook.xml.rels", "Relationships")),
        types_(package_.Open("[Content_Types].xml", "Types")) {}

  xml_node Entries() const { return book_.child("sheets"); }
  xml_node Styles() { return package_.Open(PartOf(LinkOfKind("/styles")), "styleSheet"); }
  xml_node Sheet(xml_node entry) {
    return package_.Open(PartOf(links_.find_child_by_attribute("Id", entry.attribute("r:id").value())),
                         "worksheet");
  }
  xml_node EntryNamed(const std::string& name) const;
  void AddSheet(const std::string& name, xml_node sheet);
  void ComputeAnew();
  std::string Pack() { return package_.Pack(); }

 private:
  xml_node LinkOfKind(std::string_view kind) const {
    return links_.find_child([kind](xml_node link) { return IsOfKind(link, kind); });
  }
  static std::string PartOf(xml_node link) {
    return (std::filesystem::path("/xl") / link.attribute("Target").value()).lexically_normal().relative_path();
  }

  WorkbookPackage package_;
  xml_node book_, links_, types_;
};

// Names that differ in case alone are one name in a workbook.
xml_node Book::EntryNamed(const std::string& name) const {
  const std::string wanted = AnsiUpperCase(Utf8ToAnsi(name));
  for (xml_node entry = Entries().last_child(); entry; entry = entry.previous_sibling()) {
    const std::string other = entry.attribute("name").value();
    if (AnsiUpperCase(Utf8ToAnsi(other)) == wanted) return entry;
  }
  return {};
}

void Book::AddSheet(const std::string& name, xml_node sheet) {
  if (!Entries()) ThrowUnreadableWorkbook();
  long long number = 1;
  for (const xml_node entry : Entries()) number = std::max(number, entry.attribute("sheetId").as_uint() + 1LL);
  const auto target = [&] { return "worksheets/sheet" + std::to_string(number) + ".xml"; };
  const auto id = [&] { return "rIdSheet" + std::to_string(number); };
  while (package_.Has("xl/" + target()) || links_.find_child_by_attribute("Id", id().c_str())) ++number;

  // With two selected sheets, what is typed into one goes into both.
  package_.Add("xl/" + target(), sheet).child("sheetViews").child("sheetView").remove_attribute("tabSelected");
  xml_node entry = Entries().append_child("sheet");
  entry.append_attribute("name") = name.c_str();
  entry.append_attribute("sheetId") = number;
  if (!book_.attribute("xmlns:r")) entry.append_attribute("xmlns:r") = kRelations;
  entry.append_attribute("r:id") = id().c_str();
  xml_node link = links_.append_child("Relationship");
  link.append_attribute("Id") = id().c_str();
  link.append_attribute("Type") = (std::string(kRelations) + "/worksheet").c_str();
  link.append_attribute("Target") = target().c_str();
  xml_node type = types_.append_child("Override");
  type.append_attribute("PartName") = ("/xl/" + target()).c_str();
  type.append_attribute("ContentType") = kSheetType;
}

// Formulas may depend on replaced cells, and the list of all formulas may name such cells.
void Book::ComputeAnew() {
  if (const xml_node settings = book_.child("calcPr")) AttributeOf(settings, "fullCalcOnLoad") = 1;
  for (const xml_node link : links_) {
    if (IsOfKind(link, "/worksheet")) ForgetResults(package_.Open(PartOf(link), "worksheet"));
  }
  const xml_node link = LinkOfKind("/calcChain");
  if (!link) return;
  const std::string part = PartOf(link);
  package_.Remove(part);
  types_.remove_child(types_.find_child_by_attribute("PartName", ("/" + part).c_str()));
  links_.remove_child(link);
}

}  // namespace

std::string WorkbookWithSheet(std::string workbook, std::string single, SheetExtent extent) {
  Book book(std::move(workbook)), source(std::move(single));
  const xml_node entry = source.Entries().child("sheet"), sheet = source.Sheet(entry);
  const std::string name = entry.attribute("name").value();
  MoveFormats(sheet, source.Styles(), book.Styles());
  if (const xml_node known = book.EntryNamed(name)) {
    RefillSheet(book.Sheet(known), sheet, extent);
    book.ComputeAnew();
  } else {
    book.AddSheet(name, sheet);
  }
  return book.Pack();
}

}  // namespace quillbox
