#include "platform/base/filer.h"
#include "platform/base/testing_streams.h"
#include "tableaccess/classes.h"
#include "tableaccess/connection.h"
#include "tableaccess/query.h"
#include "tableaccess/settings.h"
#include "tableaccess/tests/fixture.h"

namespace quillbox {
namespace {

TEST(TableClasses, WhatCanBeSetComesBackFromAStream) {
  RegisterTableClasses();
  testing::StreamCheck check;
  check.exceptions = {
      {"TAdsConnection.IsConnected", "it needs a folder"},
      {"TAdsDataSet.Active", "it needs a table"},
      {"TAdsQuery.SQL", "it takes statements alone"},
      {"TAdsSettings", "there is only one at a time"},
  };
  EXPECT_EQ(check.Run(), "");
}

std::string StoredBytes(TComponent& component) {
  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(component);
  return std::string(stream.Text());
}

TEST(TableClasses, AFormSetsTheSettingsAgain) {
  {
    TAdsSettings settings;
    const std::string stored = StoredBytes(settings);
    for (const PropertyInfo& property : settings.Class().OwnProperties()) {
      const PropertyValue now = property.get(settings);
      PropertyValue other = std::string("dd.MM.ccyy");
      if (const auto* flag = std::get_if<bool>(&now)) other = !*flag;
      if (const auto* number = std::get_if<std::int64_t>(&now))
        other = property.kind == PropertyKind::Set ? std::int64_t{stADS_LOCAL} : *number + 1;
      property.set(settings, other);
      EXPECT_NE(StoredBytes(settings), stored) << property.name;
      TMemoryStream stream(stored);
      TReader(stream).ReadRootComponent(&settings);
      EXPECT_EQ(StoredBytes(settings), stored) << property.name;
    }
  }
  Formats() = FormatSettings();
}

TEST(TableClasses, ANumberWithoutANameIsNoKindOfFilter) {
  TAdsTable table;
  EXPECT_THROW(SetProperty(table.AdsTableOptions(), "AdsAOFType", std::int64_t{3}), EConvertError);
}

TEST(TableClasses, NoPasswordIsStored) {
  TAdsConnection connection;
  TAdsTable table;
  connection.Username = "ann";
  SetProperty(connection, "Password", std::string("secret"));
  SetProperty(table, "EncryptionPassword", std::string("secret"));
  EXPECT_EQ((StoredBytes(connection) + StoredBytes(table)).find("secret"), std::string::npos);
}

// As older programs wrote it.
struct OldQuery : TAdsQuery {
  void DefineProperties(TFiler& filer) override {
    filer.DefineBinaryProperty(
        "Data", {}, [](TStream& stream) { stream.WriteText("plan"); }, true);
    filer.DefineProperty(
        "WaitCursor", {}, [](TWriter& writer) { writer.WriteBoolean(true); }, true);
  }
};

TEST(TableClasses, AnOldQueryKeepsItsDataUntilItsTextChanges) {
  OldQuery old;
  TMemoryStream stream(StoredBytes(old));
  TAdsQuery query;
  TReader(stream).ReadRootComponent(&query);
  EXPECT_NE(StoredBytes(query).find("plan"), std::string::npos);
  EXPECT_EQ(StoredBytes(query).find("WaitCursor"), std::string::npos);
  query.SQL().Add("SELECT 1");
  EXPECT_EQ(StoredBytes(query).find("plan"), std::string::npos);
}

TEST(TableClasses, AParameterComesBackWithTheSameMeaning) {
  Formats().decimal_separator = ',';
  const std::pair<TFieldType, Variant> params[] = {
      {ftBoolean, std::int64_t{1}}, {ftInteger, true}, {ftFloat, 0.1}, {ftString, 0.1}, {ftString, true}};
  for (const auto& [type, value] : params) {
    TAdsQuery query, copy;
    query.SQL().Add("SELECT :value");
    query.Params()[0].SetDataType(type);
    query.Params()[0].SetValue(value);
    TMemoryStream stream(StoredBytes(query));
    TReader(stream).ReadRootComponent(&copy);
    if (type == ftString)
      EXPECT_EQ(copy.Params()[0].GetAsString(), query.Params()[0].GetAsString());
    else
      EXPECT_EQ(copy.Params()[0].GetAsFloat(), query.Params()[0].GetAsFloat()) << type;
  }
  Formats() = FormatSettings();
}

// Components that are stored together, as in a form.
struct Module : TComponent {
  void GetChildren(const std::function<void(TComponent*)>& visit) override {
    for (int i = 0; i < ComponentCount(); ++i) visit(Components(i));
  }
};

TEST_F(TableTest, AStoredQueryGivesTheSameRows) {
  RegisterTableClasses();
  CreatePeople();
  table_.Close();
  Module module;
  auto* const query = new TAdsQuery(&module);
  auto* const table = new TAdsTable(&module);
  auto* const connection = new TAdsConnection(&module);
  connection->SetName("People");
  connection->SetConnectPath(folder_);
  table->SetName("Table");
  table->SetAdsConnection(connection);
  table->SetTableName("PEOPLE.DBF");
  table->SetTableType(ttAdsCDX);
  table->Open();
  query->SetName("Query");
  query->SetAdsConnection(connection);
  query->SetSourceTableType(ttAdsCDX);
  query->SQL().Add("SELECT NAME FROM PEOPLE WHERE AGE + 0 > :age AND :all AND NAME <> :none");
  query->ParamByName("age").SetValue(39.5);
  query->ParamByName("all").SetValue(true);
  query->ParamByName("none").SetAsString("");
  query->Open();
  EXPECT_EQ(query->RecordCount(), 2);

  Formats().decimal_separator = ',';
  TMemoryStream stream(StoredBytes(module));
  Formats().decimal_separator = '.';
  Module copy;
  TReader(stream).ReadRootComponent(&copy);
  auto& again = dynamic_cast<TAdsQuery&>(*copy.FindComponent("Query"));
  EXPECT_TRUE(again.GetActive());
  EXPECT_EQ(again.RecordCount(), 2);
  EXPECT_EQ(List(dynamic_cast<TAdsTable&>(*copy.FindComponent("Table"))), "Eve31 Adam40 Bob25 Adam12 Cleo55");
}

}  // namespace
}  // namespace quillbox
