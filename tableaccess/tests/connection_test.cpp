#include "tableaccess/connection.h"

#include "platform/base/filer.h"
#include "platform/base/ini_files.h"
#include "tableaccess/settings.h"
#include "tableaccess/sql_params.h"
#include "tableaccess/tests/fixture.h"

namespace quillbox {
namespace {

class ConnectionTest : public TableTest {
 protected:
  ConnectionTest() {
    SetFolders({folder_, folder_, folder_});
    TIniFile ini(Path("ads.ini"));
    ini.WriteString("Databases", "OLD", folder_ + "\\;NTX");
    ini.WriteString("Databases", "PLAIN", folder_);
    ini.WriteString("Databases", "STUDY", folder_ + ";cdx");
    ini.UpdateFile();
  }
  ~ConnectionTest() override { SetFolders({}); }
};

TEST_F(ConnectionTest, AnAliasGivesFolderAndKindOfTable) {
  struct Case {
    std::string name, folder;
    TAdsTableTypes type;
  };
  const Case cases[] = {
      {"OLD", folder_, ttAdsNTX},     {"PLAIN", folder_, ttAdsADT}, {"study", folder_, ttAdsCDX},
      {"D:\\X\\", "D:\\X", ttAdsCDX}, {"\\", "\\", ttAdsCDX},       {"NOWHERE", "NOWHERE", ttAdsCDX},
  };
  for (const Case& c : cases) {
    TAdsTable table;
    table.SetTableType(ttAdsCDX);
    table.SetDatabaseName(c.name);
    EXPECT_EQ(table.GetDatabasePath(), c.folder) << c.name;
    EXPECT_EQ(table.GetTableType(), c.type) << c.name;
  }
  TAdsTable table;
  table.SetDatabaseName("OLD");
  EXPECT_EQ(MessageOf([&] { table.SetTableType(ttAdsCDX); }),
            "The table type must remain identical to the table type associated with the alias.");
}

TEST_F(ConnectionTest, TablesFollowTheConnectionThatTheyName) {
  CreatePeople();
  table_.Close();
  TComponent form;
  auto* const connection = new TAdsConnection(&form);
  connection->SetName("Main");
  connection->SetConnectPath(folder_);
  std::string events;
  connection->AfterConnect = [&](TObject*) { events += "connected "; };
  connection->AfterDisconnect = [&](TObject*) { events += "gone "; };
  table_.SetDatabaseName("main");
  EXPECT_EQ(table_.GetAdsConnection(), connection);
  EXPECT_EQ(MessageOf([&] { table_.SetDatabaseName(""), table_.SetAdsConnection(nullptr), table_.Open(); }),
            "One of the DatabaseName property or the AdsConnection property must have a value.");
  table_.SetDatabaseName("Main");
  connection->SetName("Other");
  EXPECT_EQ(table_.GetDatabaseName(), "Other");
  table_.Open();
  EXPECT_EQ(List(), "Eve31 Adam40 Bob25 Adam12 Cleo55");
  EXPECT_EQ(connection->GetConnectionType(), "Local");
  EXPECT_THROW(connection->SetConnectPath("elsewhere"), AdsConnectionError);
  TStringList names;
  connection->GetTableNames(&names, "*.dbf");
  EXPECT_EQ(names.GetCommaText(), "PEOPLE.DBF");
  EXPECT_NEAR(connection->GetServerTime() - kDayOffset, Now(), 0.01);

  connection->Disconnect();
  EXPECT_FALSE(table_.GetActive());
  EXPECT_EQ(events, "connected gone ");
  connection->ReadOnly = true;
  table_.Open();
  EXPECT_TRUE(table_.GetReadOnly());
  connection->Free();
  EXPECT_FALSE(table_.GetActive());
  EXPECT_EQ(table_.GetAdsConnection(), nullptr);
}

TEST_F(ConnectionTest, ATransactionCanBeTakenBack) {
  CreatePeople();
  table_.Close();
  TAdsConnection connection;
  EXPECT_EQ(MessageOf([&] { connection.BeginTransaction(); }), "No connection to database server.");
  EXPECT_EQ(MessageOf([&] { connection.Connect(); }),
            "Must specify connection string before getting a server connection.");
  connection.SetAliasName("UNKNOWN");
  EXPECT_EQ(MessageOf([&] { connection.Connect(); }), "TAdsConnection.AliasName is not valid");
  connection.SetAliasName("STUDY");
  table_.SetDatabaseName("");
  table_.SetAdsConnection(&connection);
  table_.Open();
  connection.BeginTransaction();
  Add("Dora", 7);
  table_.First();
  table_.Edit();
  table_.FieldByName("AGE").SetAsInteger(99);
  table_.Post();
  EXPECT_EQ(List(), "Eve99 Adam40 Bob25 Adam12 Cleo55 Dora7");
  connection.Rollback();
  table_.Refresh();
  EXPECT_EQ(List(), "Eve31 Adam40 Bob25 Adam12 Cleo55");
  EXPECT_FALSE(connection.TransactionActive());
}

TEST_F(ConnectionTest, TheFolderOfADictionaryIsTheOneItLiesIn) {
  TAdsConnection connection;
  for (const auto& [path, folder] :
       std::vector<std::pair<std::string, std::string>>{{"C:\\DATA\\SALES.ADD", "C:\\DATA"},
                                                        {"/data/sales.add", "/data"},
                                                        {"SALES.ADD", ".\\"},
                                                        {"C:\\DATA", "C:\\DATA"},
                                                        {".ADD", ".ADD"}}) {
    connection.SetConnectPath(path);
    EXPECT_EQ(connection.GetConnectionFolder(), folder);
  }
  connection.SetConnectPath("/data/sales.add");
  connection.SetName("Sales");
  std::string asked;
  TAdsConnection::LoginDialog = [&](const std::string& name, std::string&, std::string&) {
    asked = name;
    return false;
  };
  EXPECT_EQ(MessageOf([&] { connection.Connect(); }), "Cannot connect to database 'Sales'");
  EXPECT_EQ(asked, "Sales");
  TAdsConnection::LoginDialog = nullptr;
}

TEST(Settings, TheDateFormatIsTheProgramsOwnToo) {
  struct Case {
    const char* format;
    const char* kept;
    const char* program;
    char separator;
  };
  const Case cases[] = {
      {"MM/DD/YY", "MM/DD/YY", "MM/DD/yy", '/'},
      {"MM/dd/ccyy", "MM/dd/ccyy", "MM/dd/yyyy", '/'},
      {"", "MM/dd/ccyy", "MM/dd/yyyy", '/'},
      {"dd.mm.ccyy    ", "dd.mm.ccyy  ", "dd.mm.yyyy    ", '.'},
  };
  Formats() = FormatSettings();
  {
    TAdsSettings settings;
    for (const Case& c : cases) {
      settings.SetDateFormat(c.format);
      EXPECT_EQ(settings.GetDateFormat(), c.kept);
      EXPECT_EQ(Formats().short_date_format, c.program);
      EXPECT_EQ(Formats().date_separator, c.separator);
    }
    EXPECT_THROW(settings.SetDateFormat("nothing"), AdsError);
    EXPECT_EQ(settings.GetDateFormat(), "dd.mm.ccyy  ");
    EXPECT_EQ(MessageOf([&] { settings.SetAdsServerTypes(0); }), "At least one server type must be selected.");
    EXPECT_EQ(MessageOf([&] { settings.SetNumCachedCursors(-1); }),
              "NumCachedCursors value must be greater than zero.");
    EXPECT_EQ(MessageOf([] { TAdsSettings second; }), "Only one AdsSettings component is allowed per application");
    settings.SetDateFormat("MM/DD/YY");
  }
  EXPECT_EQ(MessageOf([] { TAdsSettings again; }), "");
  Formats() = FormatSettings();
}

TEST(Statements, NamesAfterAColonAreParameters) {
  struct Case {
    const char* sql;
    const char* names;
    const char* prepared;
  };
  const Case cases[] = {
      {"SELECT * FROM t WHERE a=:x AND b='::y'", "x,", "SELECT * FROM t WHERE a=? AND b='::y'"},
      {"a=:x, b=:\"two words\", c=:x)", "x,two words,x,", "a=?, b=?, c=?)"},
      {"a::b = ':no' and c = :last", "last,", "a:b = ':no' and c = ?"},
  };
  for (const Case& c : cases) {
    TParams params;
    std::string prepared, names;
    CreateParamsFromSQL(c.sql, params, prepared);
    for (int i = 0; i < params.Count(); ++i) names += params[i].GetName() + ",";
    EXPECT_EQ(names, c.names);
    EXPECT_EQ(prepared, c.prepared);
  }
}

}  // namespace
}  // namespace quillbox
