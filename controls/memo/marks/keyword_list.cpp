#include "controls/memo/marks/keyword_list.h"

#include "platform/base/filer.h"

namespace quillbox::memo {

int TKeywordList::AddKeyWord(const std::string& key, unsigned options, unsigned style, int context, int cursor,
                             TColor background, TColor text_color) {
  return AddKey(key, {options, style, context, cursor, background, text_color});
}

int TKeywordList::AddKey(const std::string& key, const KeywordInfo& info) {
  const int index = Add(key);
  SetKeyInfo(index, info);
  return index;
}

KeywordInfo TKeywordList::GetKeyInfo(int index) const {
  const auto found = infos_.find(GetObject(index));
  return found != infos_.end() ? found->second->info : KeywordInfo{0, 0, 0, 0, 0, 0};
}

void TKeywordList::SetKeyInfo(int index, const KeywordInfo& info) {
  infos_.erase(GetObject(index));
  auto object = std::make_unique<InfoObject>();
  InfoObject* const held = object.get();
  held->info = info;
  infos_.emplace(held, std::move(object));
  PutObject(index, held);
  search_.reset();
}

void TKeywordList::SetUpperCaseType(TpmUpperCase how) {
  upper_case_ = how;
  search_.reset();
}

void TKeywordList::Clear() {
  infos_.clear();
  TStringList::Clear();
}

void TKeywordList::Delete(int index) {
  infos_.erase(GetObject(index));
  TStringList::Delete(index);
}

void TKeywordList::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TKeywordList*>(&source);
  if (!other || other == this) return;
  BeginUpdate();
  Clear();
  for (int i = 0; i < other->GetCount(); ++i) AddKey(other->Text(i), other->GetKeyInfo(i));
  EndUpdate();
}

void TKeywordList::DefineProperties(TFiler& filer) {
  const auto read = [this](TReader& reader) {
    Clear();
    reader.ReadListBegin();
    while (!reader.EndOfList()) {
      const std::string key = reader.ReadString();
      AddKey(key, KeywordInfo::Read(reader));
    }
    reader.ReadListEnd();
  };
  const auto write = [this](TWriter& writer) {
    writer.WriteListBegin();
    for (int i = 0; i < GetCount(); ++i) {
      writer.WriteString(Text(i));
      GetKeyInfo(i).Write(writer);
    }
    writer.WriteListEnd();
  };
  filer.DefineProperty("Strings", read, write, !Empty());
}

const KeywordSearch& TKeywordList::Search() {
  if (search_) return *search_;
  std::vector<KeywordSearch::Key> keys;
  keys.reserve(GetCount());
  for (int i = 0; i < GetCount(); ++i) keys.push_back({Text(i), GetKeyInfo(i)});
  search_ = std::make_unique<KeywordSearch>(keys, upper_case_);
  return *search_;
}

void TKeywordList::Changed() {
  search_.reset();
  TStringList::Changed();
}

}  // namespace quillbox::memo
