// Single cases of a study, and the files that it stands on.
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "study/pass.h"
#include "study/study.h"

namespace quillbox::study {

// A pass that is under way finds the cursor where it left it.
std::string Study::ReadRecord(int record_number, const std::function<std::string()>& read) {
  TableCaseSource& cases = data_.Cases();
  const bool at_end = cases.Eof();
  const int current = at_end ? 0 : cases.RecordNumber();
  const ScopeExit go_back([&] {
    if (!in_pass_) return;
    if (!at_end) return cases.GotoRecord(current);
    data_.Table1().Last();
    cases.Next();
  });
  cases.GotoRecord(record_number);
  return read();
}

TField& Study::TextField(int text_variable) {
  return data_.Table1().FieldByName(data_.TextVariables().at(static_cast<size_t>(text_variable)));
}

std::string Study::CaseText(int record_number, int text_variable) {
  return ReadRecord(record_number, [&] { return std::string(memos_.Text(TextField(text_variable).AsText())); });
}

std::string Study::FieldText(int record_number, const std::string& field) {
  TField& source = data_.Table1().FieldByName(field);
  return ReadRecord(record_number, [&] { return std::string(memos_.Text(source.GetAsString())); });
}

std::string Study::StoredCaseText(int record_number, int text_variable) {
  return ReadRecord(record_number, [&] { return TextField(text_variable).GetAsString(); });
}

std::optional<int> Study::CaseFrom(int record_number, Step step) {
  TAdsTable& table = data_.Table1();
  std::optional<int> found;
  ReadRecord(record_number, [&] {
    switch (step) {
      case Step::First: table.First(); break;
      case Step::Previous: table.Prior(); break;
      case Step::Next: table.Next(); break;
      case Step::Last: table.Last(); break;
    }
    const bool ran_out = step == Step::First || step == Step::Next ? table.Eof() : table.Bof();
    if (!ran_out) found = table.GetRecordNum();
    return std::string();
  });
  return found;
}

int Study::PositionOfCase(int record_number) {
  int position = 0;
  ReadRecord(record_number, [&] {
    position = data_.Cases().Position();
    return std::string();
  });
  return position;
}

void Study::SetCaseText(int record_number, int text_variable, const std::string& text) {
  {
    const Pass pass(*this);
    TAdsTable& table = data_.Table1();
    TField& field = TextField(text_variable);
    if (!field.IsBlob() && static_cast<int>(text.size()) > field.GetSize())
      throw Exception(Format("The variable %s holds at most %d characters. Shorten the text.",
                             {field.GetFieldName(), field.GetSize()}));
    table.GotoRecord(record_number);
    data_.Write([&] {
      table.Edit();
      try {
        field.SetAsString(text);
        table.Post();
      } catch (...) {
        table.Cancel();
        throw;
      }
    });
  }
  CasesEdited();
  FlushFile(data_.FileName());
}

void Study::CasesEdited() {
  data_.CountRecords();
  codes_.reset();
  Outdate();
}

void Study::RefuseOwnFile(const std::string& name) const {
  std::vector<std::string> own = data_.Files();
  own.insert(own.end(), {settings_.FileName(), dictionary_.Name(), exclusion_list_.Name()});
  for (const std::string& file : own)
    if (SameFile(name, file))
      throw Exception(Format("This would replace \"%s\", which belongs to the open study. Choose another name.",
                             {ExtractFileName(file)}));
}

}  // namespace quillbox::study
