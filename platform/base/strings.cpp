#include <algorithm>

#include "platform/base/collation.h"
#include "platform/base/errors.h"
#include "platform/base/filer.h"
#include "platform/base/files.h"
#include "platform/base/lists.h"
#include "platform/base/properties.h"

namespace quillbox {

const ClassInfo& TStrings::Info() {
  static const ClassInfo info("TStrings", &TPersistent::Info());
  return info;
}

const ClassInfo& TStrings::Class() const { return Info(); }

void TStrings::IndexError(int index) {
  throw EStringListError("List index out of bounds (" + std::to_string(index) + ")");
}

void TStrings::Put(int index, const std::string& text) {
  TObject* object = GetObject(index);
  Delete(index);
  InsertObject(index, text, object);
}

int TStrings::Add(const std::string& text) {
  const int index = GetCount();
  Insert(index, text);
  return index;
}

int TStrings::AddObject(const std::string& text, TObject* object) {
  const int index = Add(text);
  PutObject(index, object);
  return index;
}

void TStrings::InsertObject(int index, const std::string& text, TObject* object) {
  Insert(index, text);
  PutObject(index, object);
}

void TStrings::Exchange(int a, int b) {
  BeginUpdate();
  const std::string text = Get(a);
  TObject* const object = GetObject(a);
  Put(a, Get(b));
  PutObject(a, GetObject(b));
  Put(b, text);
  PutObject(b, object);
  EndUpdate();
}

void TStrings::Move(int from, int to) {
  if (from == to) return;
  BeginUpdate();
  const std::string text = Get(from);
  TObject* const object = GetObject(from);
  Delete(from);
  InsertObject(to, text, object);
  EndUpdate();
}

int TStrings::IndexOf(const std::string& text) const {
  for (int i = 0, count = GetCount(); i < count; ++i)
    if (AnsiSameText(Get(i), text)) return i;
  return -1;
}

int TStrings::IndexOfObject(const TObject* object) const {
  for (int i = 0, count = GetCount(); i < count; ++i)
    if (GetObject(i) == object) return i;
  return -1;
}

int TStrings::IndexOfName(const std::string& name) const {
  for (int i = 0, count = GetCount(); i < count; ++i) {
    const std::string line = Get(i);
    const size_t equals = line.find('=');
    if (equals != std::string::npos && AnsiSameText(std::string_view(line).substr(0, equals), name)) return i;
  }
  return -1;
}

std::string TStrings::GetValue(const std::string& name) const {
  const int index = IndexOfName(name);
  return index < 0 ? std::string() : Get(index).substr(Get(index).find('=') + 1);
}

void TStrings::AddStrings(const TStrings& other) {
  BeginUpdate();
  for (int i = 0, count = other.GetCount(); i < count; ++i) AddObject(other.Get(i), other.GetObject(i));
  EndUpdate();
}

std::string TStrings::GetTextStr() const {
  std::string text;
  for (int i = 0, count = GetCount(); i < count; ++i) text.append(Get(i)).append("\r\n");
  return text;
}

void TStrings::SetTextStr(std::string_view text) {
  BeginUpdate();
  Clear();
  for (size_t at = 0; at < text.size();) {
    const size_t end = std::min(text.find_first_of("\r\n", at), text.size());
    Add(std::string(text.substr(at, end - at)));
    at = end + (text.substr(end, 2) == "\r\n" ? 2 : 1);
  }
  EndUpdate();
}

void TStrings::LoadFromStream(TStream& stream) { SetTextStr(stream.ReadToEnd()); }
void TStrings::SaveToStream(TStream& stream) const { stream.WriteText(GetTextStr()); }

void TStrings::LoadFromFile(const std::string& name) {
  TMemoryStream stream(ReadFile(name));
  LoadFromStream(stream);
}

void TStrings::SaveToFile(const std::string& name) const {
  SaveFile(name, [this](TStream& stream) { SaveToStream(stream); });
}

// "a","b c",d: commas or blanks between; quotes around what holds either, doubled inside.
std::string TStrings::GetCommaText() const {
  std::string out;
  const int count = GetCount();
  for (int i = 0; i < count; ++i) {
    const std::string line = Get(i);
    if (i > 0) out += ',';
    const bool plain = std::all_of(line.begin(), line.end(), [](char c) {
      return static_cast<unsigned char>(c) > ' ' && c != ',' && c != '"';
    });
    if (plain && !(line.empty() && count == 1)) {
      out += line;
      continue;
    }
    out += '"';
    for (const char c : line) out.append(c == '"' ? 2 : 1, c);
    out += '"';
  }
  return out;
}

void TStrings::SetCommaText(std::string_view text) {
  const auto blank = [](char c) { return static_cast<unsigned char>(c) <= ' '; };
  BeginUpdate();
  Clear();
  size_t i = 0;
  const auto skip_blanks = [&] {
    while (i < text.size() && blank(text[i])) ++i;
  };
  skip_blanks();
  while (i < text.size()) {
    std::string line;
    if (text[i] == '"') {
      for (++i; i < text.size(); ++i) {
        if (text[i] == '"' && !(i + 1 < text.size() && text[i + 1] == '"')) break;
        if (text[i] == '"') ++i;
        line += text[i];
      }
      ++i;
    } else {
      while (i < text.size() && !blank(text[i]) && text[i] != ',') line += text[i++];
    }
    Add(line);
    skip_blanks();
    if (i < text.size() && text[i] == ',') {
      ++i;
      skip_blanks();
      if (i >= text.size()) Add("");
    }
  }
  EndUpdate();
}

void TStrings::BeginUpdate() {
  if (update_count_++ == 0) SetUpdateState(true);
}

void TStrings::EndUpdate() {
  if (--update_count_ == 0) SetUpdateState(false);
}

void TStrings::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TStrings*>(&source);
  if (!other) return TPersistent::Assign(source);
  if (other == this) return;
  BeginUpdate();
  Clear();
  AddStrings(*other);
  EndUpdate();
}

void TStrings::DefineProperties(TFiler& filer) {
  filer.DefineProperty(
      "Strings",
      [this](TReader& reader) {
        reader.ReadListBegin();
        BeginUpdate();
        Clear();
        while (!reader.EndOfList()) Add(reader.ReadString());
        EndUpdate();
        reader.ReadListEnd();
      },
      [this](TWriter& writer) {
        writer.WriteListBegin();
        for (int i = 0; i < GetCount(); ++i) writer.WriteString(Get(i));
        writer.WriteListEnd();
      },
      GetCount() > 0);
}

}  // namespace quillbox
