#include "platform/data/engine/api/api_call.h"

namespace quillbox {

OrderTarget ResolveOrder(TAdsHandle handle) {
  HandleObject* const object = Handles().Find(handle);
  if (object && object->Kind() == HandleKind::Order) {
    OrderView& view = static_cast<OrderView&>(*object);
    return {view.cursor, &view};
  }
  return {Resolve<Cursor>(handle), nullptr};
}

const FieldInfo& ResolveField(Cursor& cursor, const TAdsField& field) {
  const std::vector<FieldInfo>& fields = cursor.Data().Layout().fields;
  const int index = field.Number() ? field.Number() - 1 : cursor.Data().Layout().FindField(field.Name());
  if (index >= 0 && index < static_cast<int>(fields.size())) return fields[static_cast<std::size_t>(index)];
  const std::string name =
      field.Number() ? std::to_string(field.Number()) : "\"" + std::string(field.Name()) + "\"";
  throw EngineError(kAdsNoSuchField, "The table \"" + cursor.Data().Name() + "\" has no field " + name + ".");
}

namespace {

template <class Work>
std::uint32_t WithField(TAdsHandle table, const TAdsField& field, Work&& work) {
  return Call([&] {
    Cursor& cursor = Resolve<Cursor>(table);
    work(cursor, ResolveField(cursor, field));
  });
}

// ---- The key that an order is given field by field ----

// What is looked for is never refused: a text becomes what the field would hold of it.
std::string FittingText(std::string_view text, const FieldInfo& field, const TextEncoding& encoding) {
  std::string fitting = encoding.ToFile(text).substr(0, static_cast<std::size_t>(field.length));
  fitting.resize(encoding.ToProcess(fitting.data(), fitting.size()));
  return fitting;
}

void SetKeyField(OrderView& view, const TAdsField& field, std::string_view value, bool image) {
  const FieldInfo& info = ResolveField(view.cursor, field);
  if (view.key_record.empty()) throw EngineError(kAdsBadArgument, "No key has been started.");
  const RecordFields& fields = view.cursor.Data().Fields();
  const std::string cut = info.IsText() ? FittingText(value, info, fields.Encoding()) : std::string(value);
  if (image)
    fields.SetImageBytes(info, view.key_record.data(), cut);
  else
    fields.SetText(info, view.key_record.data(), cut);
  const int index = static_cast<int>(&info - view.cursor.Data().Layout().fields.data());
  if (info.IsText()) view.key_texts[index] = fields.Encoding().ToFile(cut);
}

}  // namespace

std::uint32_t AdsGetNumFields(TAdsHandle table, int& count) {
  return Call([&] { count = static_cast<int>(Resolve<Cursor>(table).Data().Layout().fields.size()); });
}

std::uint32_t AdsGetFieldName(TAdsHandle table, int number, std::string& name) {
  return WithField(table, number, [&](Cursor&, const FieldInfo& info) { name = info.name; });
}

std::uint32_t AdsGetFieldNum(TAdsHandle table, std::string_view name, int& number) {
  return WithField(table, name, [&](Cursor& cursor, const FieldInfo& info) {
    number = static_cast<int>(&info - cursor.Data().Layout().fields.data()) + 1;
  });
}

std::uint32_t AdsGetFieldType(TAdsHandle table, TAdsField field, int& type) {
  return WithField(table, field, [&](Cursor&, const FieldInfo& info) { type = info.type; });
}

std::uint32_t AdsGetFieldLength(TAdsHandle table, TAdsField field, int& length) {
  return WithField(table, field, [&](Cursor&, const FieldInfo& info) { length = info.length; });
}

std::uint32_t AdsGetFieldDecimals(TAdsHandle table, TAdsField field, int& decimals) {
  return WithField(table, field, [&](Cursor&, const FieldInfo& info) { decimals = info.decimals; });
}

std::uint32_t AdsGetFieldOffset(TAdsHandle table, TAdsField field, int& offset) {
  return WithField(table, field, [&](Cursor&, const FieldInfo& info) { offset = info.offset; });
}

std::uint32_t AdsGetColumnPermissions(TAdsHandle table, int number, int& permissions) {
  return WithField(table, number,
                   [&](Cursor&, const FieldInfo& info) { permissions = info.auto_number ? 0 : 2 + 4; });
}

std::uint32_t AdsGetField(TAdsHandle table, TAdsField field, std::string& value) {
  return WithField(table, field, [&](Cursor& cursor, const FieldInfo& info) { cursor.GetText(info, value); });
}

std::uint32_t AdsGetStoredText(TAdsHandle table, TAdsField field, std::string& bytes) {
  return WithField(table, field, [&](Cursor& cursor, const FieldInfo& info) { bytes = cursor.StoredBytes(info); });
}

std::uint32_t AdsSetTextOrigins(TAdsHandle table, const TextOrigins& origins) {
  return Call([&] { Resolve<Cursor>(table).SetTextOrigins(origins); });
}

std::uint32_t AdsIsEmpty(TAdsHandle table, TAdsField field, bool& empty) {
  return WithField(table, field, [&](Cursor& cursor, const FieldInfo& info) { empty = cursor.IsEmpty(info); });
}

std::uint32_t AdsGetMemoLength(TAdsHandle table, TAdsField field, std::uint32_t& length) {
  return WithField(table, field, [&](Cursor& cursor, const FieldInfo& info) {
    length = info.IsMemo() ? cursor.MemoLength(info) : static_cast<std::uint32_t>(info.length);
  });
}

std::uint32_t AdsGetBinaryLength(TAdsHandle table, TAdsField field, std::uint32_t& length) {
  return AdsGetMemoLength(table, field, length);
}

std::uint32_t AdsGetMemoDataType(TAdsHandle table, TAdsField field, int& type) {
  return WithField(table, field, [&](Cursor&, const FieldInfo& info) {
    type = info.type == kAdsMemo && info.binary ? kAdsBinary : info.type;
  });
}

std::uint32_t AdsSetField(TAdsHandle handle, TAdsField field, std::string_view value) {
  return Call([&] {
    const auto [cursor, view] = ResolveOrder(handle);
    if (view)
      SetKeyField(*view, field, value, false);
    else
      cursor.SetField(ResolveField(cursor, field), value);
  });
}

std::uint32_t AdsSetFieldRaw(TAdsHandle handle, TAdsField field, std::string_view bytes) {
  return Call([&] {
    const auto [cursor, view] = ResolveOrder(handle);
    if (view)
      SetKeyField(*view, field, bytes, true);
    else
      cursor.SetImageBytes(ResolveField(cursor, field), bytes);
  });
}

std::uint32_t AdsSetEmpty(TAdsHandle handle, TAdsField field) {
  return Call([&] {
    if (HandleObject* object = Handles().Find(handle); object && object->Kind() == HandleKind::Statement)
      return static_cast<StatementObject*>(object)->SetEmpty(field.Number());
    const auto [cursor, view] = ResolveOrder(handle);
    const FieldInfo& info = ResolveField(cursor, field);
    if (!view) return cursor.SetEmpty(info);
    SetKeyField(*view, field, std::string(info.IsText() ? static_cast<std::size_t>(info.length) : 0, ' '), false);
  });
}

std::uint32_t AdsInitRawKey(TAdsHandle order) {
  return Call([&] {
    OrderView& view = Resolve<OrderView>(order);
    Table& table = view.cursor.Data();
    view.key_record.assign(table.LookAtEmpty().record, static_cast<std::size_t>(table.Layout().record_length));
    view.key_texts.clear();
  });
}

std::uint32_t AdsBuildRawKey(TAdsHandle order, std::string& key) {
  return Call([&] {
    OrderView& view = Resolve<OrderView>(order);
    if (view.key_record.empty()) throw EngineError(kAdsBadArgument, "No key has been started.");
    KeyMaker& keys = view.order.Keys();
    if (keys.Source().Kind() != kAdsString || keys.Source().PlainFields().empty()) {
      key = keys.Full(view.cursor.Data().Look(0, view.key_record.data()));
      return;
    }
    std::string text;
    for (const int index : keys.Source().PlainFields()) {
      const auto given = view.key_texts.find(index);
      if (given != view.key_texts.end())
        text += given->second;
      else
        text.append(
            static_cast<std::size_t>(view.cursor.Data().Layout().fields[static_cast<std::size_t>(index)].length),
            ' ');
    }
    key = text.substr(0, static_cast<std::size_t>(keys.Format().length));
  });
}

}  // namespace quillbox
