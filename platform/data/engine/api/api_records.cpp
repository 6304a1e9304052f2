#include <tuple>

#include "platform/data/engine/api/api_call.h"

namespace quillbox {

namespace {

void CopyImage(Cursor& cursor, const char* record, std::span<char> image) {
  const std::size_t length = static_cast<std::size_t>(cursor.Data().Layout().record_length);
  if (image.size() < length)
    throw EngineError(kAdsBadArgument, "A record of the table needs " + std::to_string(length) + " bytes.");
  cursor.Data().Fields().MakeImage(record, image.data());
}

}  // namespace

std::uint32_t AdsGotoTop(TAdsHandle order) {
  return Call([&] {
    const auto [cursor, view] = ResolveOrder(order);
    cursor.GotoTop(view);
  });
}

std::uint32_t AdsGotoBottom(TAdsHandle order) {
  return Call([&] {
    const auto [cursor, view] = ResolveOrder(order);
    cursor.GotoBottom(view);
  });
}

std::uint32_t AdsGotoBOF(TAdsHandle order) {
  return Call([&] {
    const auto [cursor, view] = ResolveOrder(order);
    cursor.GotoBof(view);
  });
}

std::uint32_t AdsSkip(TAdsHandle order, std::int32_t count) {
  return Call([&] {
    const auto [cursor, view] = ResolveOrder(order);
    cursor.Skip(view, count);
  });
}

std::uint32_t AdsAtBOF(TAdsHandle table, bool& at_bof) {
  return Call([&] { at_bof = ResolveOrder(table).cursor.AtBof(); });
}

std::uint32_t AdsAtEOF(TAdsHandle table, bool& at_eof) {
  return Call([&] { at_eof = ResolveOrder(table).cursor.AtEof(); });
}

std::uint32_t AdsGotoRecord(TAdsHandle table, std::uint32_t record) {
  return Call([&] { ResolveOrder(table).cursor.GotoRecord(record); });
}

std::uint32_t AdsIsRecordVisible(TAdsHandle order, bool& visible) {
  return Call([&] {
    const auto [cursor, view] = ResolveOrder(order);
    visible = cursor.IsVisible(view);
  });
}

std::uint32_t AdsRefreshRecord(TAdsHandle table) {
  return Call([&] {
    Cursor& cursor = Resolve<Cursor>(table);
    cursor.CurrentRecord();
    cursor.Refresh();
  });
}

std::uint32_t AdsGetBookmarkLength(TAdsHandle order, int& length) {
  return Call([&] {
    ResolveOrder(order);
    length = sizeof(TAdsBookmark);
  });
}

std::uint32_t AdsGetBookmark(TAdsHandle table, TAdsBookmark& bookmark) {
  return Call([&] { bookmark = ResolveOrder(table).cursor.CurrentRecord(); });
}

std::uint32_t AdsGetBookmark60(TAdsHandle order, TAdsBookmark& bookmark) { return AdsGetBookmark(order, bookmark); }
std::uint32_t AdsGotoBookmark(TAdsHandle table, TAdsBookmark bookmark) { return AdsGotoRecord(table, bookmark); }

std::uint32_t AdsCompareBookmarks(TAdsHandle order, TAdsBookmark a, TAdsBookmark b, int& result) {
  return Call([&] {
    OrderView* const view = ResolveOrder(order).view;
    const auto rank = [view](TAdsBookmark record) {
      const std::uint32_t place = view ? view->order.PlaceOf(record) : 0;
      return std::tuple(place == 0, place, record);
    };
    result = rank(a) < rank(b) ? -1 : rank(a) > rank(b);
  });
}

std::uint32_t AdsGetRecordCount(TAdsHandle handle, int mode, std::uint32_t& count) {
  return Call([&] {
    if (const HandleObject* object = Handles().Find(handle); object && object->Kind() == HandleKind::Statement) {
      count = static_cast<const StatementObject*>(object)->ChangedRows();
      return;
    }
    const auto [cursor, view] = ResolveOrder(handle);
    count = cursor.CountRecords(view, mode);
  });
}

std::uint32_t AdsGetKeyCount(TAdsHandle order, int mode, std::uint32_t& count) {
  return Call([&] {
    OrderView& view = Resolve<OrderView>(order);
    count = view.cursor.CountRecords(&view, mode);
  });
}

std::uint32_t AdsGetKeyNum(TAdsHandle order, int mode, std::uint32_t& position) {
  return Call([&] {
    OrderView& view = Resolve<OrderView>(order);
    position = view.cursor.PlaceOfCurrent(&view, mode);
  });
}

std::uint32_t AdsGetRelKeyPos(TAdsHandle order, double& position) {
  return Call([&] {
    const auto [cursor, view] = ResolveOrder(order);
    position = cursor.Share(view);
  });
}

std::uint32_t AdsSetRelKeyPos(TAdsHandle order, double position) {
  return Call([&] {
    const auto [cursor, view] = ResolveOrder(order);
    cursor.GotoShare(view, position);
  });
}

std::uint32_t AdsGetRecord(TAdsHandle table, std::span<char> image) {
  return Call([&] {
    Cursor& cursor = ResolveOrder(table).cursor;
    CopyImage(cursor, cursor.Bytes(), image);
  });
}

std::uint32_t AdsGetNullRecord(TAdsHandle table, std::span<char> image) {
  return Call([&] {
    Cursor& cursor = ResolveOrder(table).cursor;
    CopyImage(cursor, cursor.Data().LookAtEmpty().record, image);
  });
}

std::uint32_t AdsClearRecordBuffer(TAdsHandle table, std::span<char> image) {
  return AdsGetNullRecord(table, image);
}

std::uint32_t AdsGetRecordNum(TAdsHandle table, int, std::uint32_t& record) {
  return Call([&] { record = ResolveOrder(table).cursor.CurrentRecord(); });
}

std::uint32_t AdsAppendRecord(TAdsHandle table) {
  return Call([&] { Resolve<Cursor>(table).Append(); });
}

std::uint32_t AdsWriteRecord(TAdsHandle table) {
  return Call([&] { Resolve<Cursor>(table).Write(); });
}

std::uint32_t AdsCancelUpdate(TAdsHandle table) {
  return Call([&] {
    if (!Resolve<Cursor>(table).Cancel()) throw EngineError(kAdsNothingToCancel, "There is no change to cancel.");
  });
}

std::uint32_t AdsDeleteRecord(TAdsHandle table) {
  return Call([&] { Resolve<Cursor>(table).Delete(); });
}

std::uint32_t AdsIsRecordDeleted(TAdsHandle table, bool& deleted) {
  return Call([&] { deleted = Resolve<Cursor>(table).Bytes()[0] == '*'; });
}

std::uint32_t AdsLockRecord(TAdsHandle table, std::uint32_t record) {
  return Call([&] {
    Cursor& cursor = Resolve<Cursor>(table);
    if (!cursor.Data().LockRecord(record, &cursor))
      throw EngineError(kAdsRecordLocked, "Record " + std::to_string(record) + " is being changed elsewhere.");
  });
}

std::uint32_t AdsUnlockRecord(TAdsHandle table, std::uint32_t record) {
  return Call([&] {
    Cursor& cursor = Resolve<Cursor>(table);
    cursor.Data().UnlockRecord(record, &cursor);
  });
}

}  // namespace quillbox
