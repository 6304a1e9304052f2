// Single cases of a study, and the files that it stands on.
#include <limits>

#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "study/pass.h"
#include "study/study.h"
#include "tableaccess/errors.h"

namespace quillbox::study {

// A pass that is under way finds the order and the cursor as it left them.
void Study::KeepingPlace(const std::function<void()>& look) {
  TAdsTable& table = data_.Table1();
  const std::string order = table.GetIndexName();
  const int current = table.Eof() ? 0 : table.GetRecordNum();
  const auto go_back = [&] {
    table.SetIndexName(order);
    current ? table.GotoRecord(current) : table.Last();
  };
  try {
    look();
  } catch (...) {
    go_back();
    throw;
  }
  go_back();
}

// The order of the filter would go on to a neighbour of a record that it hides.
void Study::AtRecord(int record_number, const std::function<void()>& act) {
  KeepingPlace([&] {
    TAdsTable& table = data_.Table1();
    table.SetIndexByOrder(0);
    table.GotoRecord(record_number);
    if (table.GetRecordNum() != record_number)
      throw Exception(Format("Case %d has been deleted from the data file.", {record_number}));
    act();
  });
}

TField& Study::TextField(int text_variable) {
  return data_.Table1().FieldByName(data_.TextVariables().at(static_cast<size_t>(text_variable)));
}

std::string Study::CaseText(int record_number, int text_variable) {
  return CaseText(record_number, text_variable, {}).text;
}

OwnPassages Study::CaseText(int record_number, int text_variable, const EngineOptions& result) {
  data_.RefuseToReadChanges();
  OwnPassages text;
  AtRecord(record_number,
           [&] { text = OwnPassages(memos_.Read(data_.Cases().StoredText(text_variable), result.Segments)); });
  return text;
}

std::string Study::FieldText(int record_number, const std::string& field, const EngineOptions& result) {
  const std::vector<std::string>& texts = data_.TextVariables();
  for (size_t i = 0; i < texts.size(); ++i)
    if (AnsiSameText(texts[i], field)) return ShownPart(CaseText(record_number, static_cast<int>(i), result));
  data_.RefuseToReadChanges();
  TField& source = data_.Table1().FieldByName(field);
  std::string text;
  AtRecord(record_number, [&] { text = memos_.ShownValue(source.GetAsString(), result.Segments); });
  return text;
}

std::string Study::StoredCaseText(int record_number, int text_variable) {
  std::string text;
  AtRecord(record_number, [&] { text = data_.Cases().StoredText(text_variable); });
  return text;
}

std::string Study::BytesOfCaseText(int record_number, int text_variable) {
  std::string bytes;
  AtRecord(record_number, [&] {
    if (!data_.Cases().StoredText(text_variable).empty())
      bytes = data_.Table1().GetStoredText(TextField(text_variable).GetFieldName());
  });
  return bytes;
}

bool Study::HasFormattedTexts(int text_variable) {
  std::string text;
  KeepingPlace([&] {
    TAdsTable& table = data_.Table1();
    table.SetIndexByOrder(0);
    for (table.First(); !table.Eof() && text.empty(); table.Next()) text = data_.Cases().StoredText(text_variable);
  });
  return IsFormattedMemo(text);
}

std::optional<int> Study::CaseFrom(int record_number, Step step) {
  TAdsTable& table = data_.Table1();
  int found = 0;
  KeepingPlace([&] {
    switch (step) {
      case Step::First: table.First(); break;
      case Step::Last: table.Last(); break;
      case Step::Previous: found = table.RecordBeside(record_number, -1); return;
      case Step::Next: found = table.RecordBeside(record_number, 1); return;
    }
    found = table.GetRecordNum();
  });
  return found ? std::optional(found) : std::nullopt;
}

int Study::PositionOfCase(int record_number) {
  int position = 0;
  KeepingPlace([&] {
    data_.Table1().GotoRecord(record_number);
    if (data_.Table1().GetRecordNum() == record_number) position = data_.Position();
  });
  return position;
}

void Study::SetCaseText(int record_number, int text_variable, const std::string& text,
                        const std::optional<TextOrigins>& origins) {
  {
    const Pass pass(*this);
    TAdsTable& table = data_.Table1();
    TField& field = TextField(text_variable);
    const int room = field.IsBlob() ? std::numeric_limits<int>::max() : field.GetSize();
    if (std::ssize(text) > room)
      throw ETextTooLong(
          Format("The variable %s holds at most %d characters. Shorten the text.", {field.GetFieldName(), room}));
    AtRecord(record_number, [&] {
      data_.Write([&] {
        table.Edit();
        try {
          if (origins) table.SetTextOrigins(*origins);
          field.SetAsString(text);
          table.Post();
        } catch (const EADSDatabaseError& refusal) {
          table.Cancel();
          const bool too_long = refusal.ErrorCode == kAdsValueRefused && std::ssize(AnsiToUtf8(text)) > room;
          if (!too_long || table.GetEncoding() != "UTF-8") throw;
          throw ETextTooLong(
              Format("The variable %s has room for %d letters without accents. Those with accents "
                     "take more room. Shorten the text.",
                     {field.GetFieldName(), room}));
        } catch (...) {
          table.Cancel();
          throw;
        }
      });
    });
  }
  CasesEdited();
  data_.SettleChanges();
}

void Study::CasesEdited() {
  data_.CountRecords();
  codes_.reset();
  codes_in_file_.clear();
  Outdate();
}

// Its cases cannot be read again (RefuseToReadChanges), but no result may pass for one of the new data.
void Study::LookAtData() {
  const bool changed = data_.ChangedOutside(), news = changed && !data_is_changed_;
  data_is_changed_ = changed;
  if (news) Outdate();
}

void Study::RefuseOwnFile(const std::string& name) const {
  std::vector<std::string> own = data_.Files();
  own.insert(own.end(), {settings_.FileName(), words_.Dictionary().Name(), words_.ExclusionList().Name()});
  for (const std::string& file : own)
    if (SameFile(name, file))
      throw Exception(Format("This would replace \"%s\", which belongs to the open study. Choose another name.",
                             {ExtractFileName(file)}));
}

}  // namespace quillbox::study
