#include "controls/el/tools/multi_tree.h"

#include <utility>

#include "controls/el/tools/streams.h"
#include "platform/base/errors.h"
#include "platform/base/scope_guards.h"

namespace quillbox::el {

TElMTreeItem* TElMTree::AddItem(TElMTreeItem* parent, std::any data) {
  if (!parent) parent = &root_;
  TElMTreeItem& item = *parent->children.emplace_back(std::make_unique<TElMTreeItem>());
  item.parent = parent;
  item.data = std::move(data);
  ++count_;
  return &item;
}

void TElMTree::DeleteChildren(TElMTreeItem& item) {
  for (const auto& child : std::exchange(item.children, {})) {
    DeleteChildren(*child);
    DoDeleteData(*child, child->data);
    --count_;
  }
}

void TElMTree::DeleteItem(TElMTreeItem* item) {
  if (!item) return;
  DeleteChildren(*item);
  if (!item->parent) return;
  DoDeleteData(*item, item->data);
  std::erase_if(item->parent->children, [item](const auto& child) { return child.get() == item; });
  --count_;
}

void TElMTree::Clear() { DeleteChildren(root_); }

void TElMTree::SaveSubTreeToStream(TElMTreeItem* item, TStream& stream) {
  if (!item) item = &root_;
  WriteNumber(stream, static_cast<std::int32_t>(item->children.size()));
  if (item != &root_) DoSaveData(*item, stream);
  for (const auto& child : item->children) SaveSubTreeToStream(child.get(), stream);
}

void TElMTree::LoadSubTreeFromStream(TElMTreeItem* item, TStream& stream) {
  constexpr int kDeepest = 256;
  if (!item) item = &root_;
  const ScopedValue<int> depth(loading_depth_, loading_depth_ + 1);
  const auto count = ReadNumber<std::int32_t>(stream);
  if (item != &root_) DoLoadData(*item, stream);
  const std::int64_t room_for = (stream.GetSize() - stream.GetPosition()) / std::int64_t{sizeof count};
  if (count < 0 || count > room_for || loading_depth_ > kDeepest) throw EReadError("The stored tree is damaged.");
  for (int i = 0; i < count; ++i) LoadSubTreeFromStream(AddItem(item, {}), stream);
}

void TElMTree::DoSaveData(TElMTreeItem& item, TStream& stream) {
  if (OnSaveData) OnSaveData(this, item, stream);
}

void TElMTree::DoLoadData(TElMTreeItem& item, TStream& stream) {
  if (OnLoadData) OnLoadData(this, item, stream);
}

void TElMTree::DoDeleteData(TElMTreeItem& item, std::any& data) {
  if (OnDeleteData) OnDeleteData(this, item, data);
}

}  // namespace quillbox::el
