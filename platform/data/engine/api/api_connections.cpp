#include "platform/base/dates.h"
#include "platform/base/files.h"
#include "platform/data/engine/api/api_call.h"
#include "platform/data/engine/api/connection.h"
#include "platform/data/engine/engine_dates.h"

namespace quillbox {

namespace {

std::vector<Cursor*> TablesOf(TAdsHandle connection) {
  std::vector<Cursor*> tables;
  for (HandleObject* object : Handles().All(HandleKind::Table))
    if (auto* cursor = static_cast<Cursor*>(object); cursor->ConnectionHandle() == connection)
      tables.push_back(cursor);
  return tables;
}

std::uint32_t EndTransaction(TAdsHandle handle, bool keep) {
  return Call([&] {
    Connection& connection = Resolve<Connection>(handle);
    if (!connection.in_transaction) throw EngineError(kAdsNothingToCancel, "No transaction is active.");
    connection.in_transaction = false;
    for (Cursor* cursor : TablesOf(handle)) {
      cursor->Data().EndTransaction(keep);
      if (!keep) cursor->Refresh();
    }
  });
}

std::uint32_t NextFile(TAdsHandle find, std::string& name) {
  return Call([&] {
    FileSearch& search = Resolve<FileSearch>(find);
    if (search.next == search.names.size()) throw EngineError(kAdsNoMoreTables, "There are no more tables.");
    name = search.names[search.next++];
  });
}

}  // namespace

std::uint32_t AdsConnect(std::string_view folder, TAdsHandle& connection) {
  return Call([&] {
    std::string path(folder);
    if (path.size() > 1 && (path.back() == '/' || path.back() == '\\')) path.pop_back();
    if (!path.empty() && !DirectoryExists(path))
      throw EngineError(kAdsFileNotFound, "The folder \"" + path + "\" does not exist.");
    connection = Handles().Add(std::make_unique<Connection>(path));
  });
}

std::uint32_t AdsConnect60(std::string_view path, int, std::string_view, std::string_view, int,
                           TAdsHandle& connection) {
  return AdsConnect(path, connection);
}

std::uint32_t AdsDisconnect(TAdsHandle connection) {
  return Call([&] {
    if (!Handles().Find(connection)) throw EngineError(kAdsNotConnected, "There is no such connection.");
    Resolve<Connection>(connection);
    for (const Cursor* cursor : TablesOf(connection)) Handles().Close(cursor->Handle());
    Handles().Close(connection);
  });
}

std::uint32_t AdsGetConnectionType(TAdsHandle connection, int& type) {
  return Call([&] {
    Resolve<Connection>(connection);
    type = 1;
  });
}

std::uint32_t AdsGetServerName(TAdsHandle connection, std::string& name) {
  return Call([&] { name = Resolve<Connection>(connection).folder; });
}

std::uint32_t AdsGetServerTime(TAdsHandle connection, std::string& date, std::string& time, std::int32_t& ms) {
  return Call([&] {
    if (connection) Resolve<Connection>(connection);
    int parts[4] = {};
    const TDateTime now = Now();
    DecodeTime(now, parts[0], parts[1], parts[2], parts[3]);
    char text[32];
    std::snprintf(text, sizeof text, "%02d:%02d:%02d", parts[0], parts[1], parts[2]);
    int year = 0, month = 0, day = 0;
    DecodeDate(now, year, month, day);
    date = EngineDatePicture().Format(EncodeDate(year, month, day) + kJulianOfDayZero);
    time = text;
    ms = ((parts[0] * 60 + parts[1]) * 60 + parts[2]) * 1000 + parts[3];
  });
}

std::uint32_t AdsGetNumActiveLinks(TAdsHandle connection, int& count) {
  return Call([&] {
    Resolve<Connection>(connection);
    count = 0;
  });
}

std::uint32_t AdsGetActiveLinkInfo(TAdsHandle connection, int, std::string&) {
  return Call([&] {
    Resolve<Connection>(connection);
    throw EngineError(kAdsNoMoreObjects, "The connection has no links.");
  });
}

std::uint32_t AdsCloseCachedTables(TAdsHandle connection) {
  return Call([&] { Resolve<Connection>(connection); });
}

std::uint32_t AdsBeginTransaction(TAdsHandle handle) {
  return Call([&] {
    Connection& connection = Resolve<Connection>(handle);
    if (connection.in_transaction) throw EngineError(kAdsBadArgument, "A transaction is active already.");
    connection.in_transaction = true;
    for (Cursor* cursor : TablesOf(handle)) cursor->Data().BeginTransaction();
  });
}

std::uint32_t AdsCommitTransaction(TAdsHandle connection) { return EndTransaction(connection, true); }
std::uint32_t AdsRollbackTransaction(TAdsHandle connection) { return EndTransaction(connection, false); }

std::uint32_t AdsFindFirstTable(TAdsHandle connection, std::string_view mask, std::string& name, TAdsHandle& find) {
  const std::uint32_t result = Call([&] {
    Resolve<Connection>(connection);
    std::string folder = ExtractFileDir(mask);
    if (folder.empty()) folder = Resolve<Connection>(connection).folder;
    find = Handles().Add(std::make_unique<FileSearch>(FindFiles(folder, ExtractFileName(mask))));
  });
  return result ? result : NextFile(find, name);
}

std::uint32_t AdsFindNextTable(TAdsHandle, TAdsHandle find, std::string& name) { return NextFile(find, name); }

std::uint32_t AdsFindFirstTable62(TAdsHandle connection, std::string_view mask, std::string& dictionary,
                                  std::string& name, TAdsHandle& find) {
  dictionary.clear();
  return AdsFindFirstTable(connection, mask, name, find);
}

std::uint32_t AdsFindNextTable62(TAdsHandle, TAdsHandle find, std::string& dictionary, std::string& name) {
  dictionary.clear();
  return NextFile(find, name);
}

std::uint32_t AdsFindClose(TAdsHandle, TAdsHandle find) {
  return Call([&] {
    Resolve<FileSearch>(find);
    Handles().Close(find);
  });
}

std::uint32_t AdsDDGetTableProperty(TAdsHandle, std::string_view, int, std::string&) {
  return AdsSetLastError(kAdsNoProperty, "There is no data dictionary.");
}
std::uint32_t AdsDDGetUserProperty(TAdsHandle, std::string_view, int, std::string&) {
  return AdsSetLastError(kAdsNoProperty, "There is no data dictionary.");
}
std::uint32_t AdsDDFindFirstObject(TAdsHandle, int, std::string_view, std::string&, TAdsHandle& find) {
  find = 0;
  return AdsSetLastError(kAdsNoMoreObjects, "There is no data dictionary.");
}
std::uint32_t AdsDDFindNextObject(TAdsHandle, TAdsHandle, std::string&) {
  return AdsSetLastError(kAdsNoMoreObjects, "There is no data dictionary.");
}
std::uint32_t AdsDDFindClose(TAdsHandle, TAdsHandle) { return kAdsOk; }

}  // namespace quillbox
