#include "controls/entry/outline_lines.h"

#include <algorithm>

#include "platform/base/filer.h"

namespace quillbox {

using namespace outline;

const ClassInfo& TOutlineStrings::Info() {
  static const ClassInfo info = ClassTable<TOutlineStrings>("TOutlineStrings", TStrings::Info());
  return info;
}
const ClassInfo& TOutlineStrings::Class() const { return Info(); }

std::string TOutlineStrings::Get(int index) const {
  const TOutlineNodePlus* node = tree_->GetItem(index + 1);
  return std::string(node->GetLevel() - 1, '\t') + node->GetText();
}

void TOutlineStrings::Put(int index, const std::string& text) {
  TOutlineNodePlus* old = tree_->GetItem(index + 1);
  tree_->InsertBefore(*old, text)->Data = old->Data;
  tree_->Delete(*old);
}

TObject* TOutlineStrings::GetObject(int index) const { return tree_->GetItem(index + 1)->Data; }
void TOutlineStrings::PutObject(int index, TObject* object) { tree_->GetItem(index + 1)->Data = object; }

int TOutlineStrings::Add(const std::string& text) { return AddObject(text, nullptr); }

int TOutlineStrings::AddObject(const std::string& text, TObject* object) {
  const int depth = static_cast<int>(std::min(text.find_first_not_of(" \t"), text.size()));
  TOutlineNodePlus* parent = tree_->LastNode();
  if (!parent) parent = &tree_->Root();
  if (depth >= parent->GetLevel() + 2) throw EOutlineError("File load error");
  while (parent->GetLevel() > depth) parent = parent->Parent();
  return tree_->AddObject(parent->Index(), text.substr(depth), object) - 1;
}

void TOutlineStrings::Insert(int index, const std::string& text) { tree_->InsertObject(index + 1, text, nullptr); }

void TOutlineStrings::DefineProperties(TFiler& filer) {
  filer.DefineProperty(
      "Nodes",
      [this](TReader& reader) {
        std::string text;
        reader.ReadListBegin();
        while (!reader.EndOfList()) text += reader.ReadString() + "\r\n";
        reader.ReadListEnd();
        TMemoryStream stream(text);
        tree_->LoadFromStream(stream);
      },
      [this](TWriter& writer) {
        writer.WriteListBegin();
        for (int i = 0; i < GetCount(); ++i) writer.WriteString(Get(i));
        writer.WriteListEnd();
      },
      GetCount() > 0);
}

}  // namespace quillbox
