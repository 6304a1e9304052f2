#include <filesystem>

#include "platform/base/files.h"
#include "wordproc/document/objects/entries.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/document/objects/registry.h"
#include "wordproc/document/tests/fixture.h"

namespace quillbox::wp {
namespace {

using namespace std::string_literals;

const std::string kPng = "\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\0\x60\0\0\0\x30"s;  // 96 x 48

std::string StreamOf(TWPObject& object) {
  TMemoryStream stream;
  object.WriteObjectStream(stream);
  return std::string(stream.Text());
}

ObjectPtr ObjectFrom(std::string_view bytes) {
  TMemoryStream stream(bytes);
  ObjectPtr object = WPCreateObjectFromStream(nullptr, stream);
  if (object) object->ReadObjectStream(&stream);
  return object;
}

std::string HtmlOf(TWPObject& object) {
  TMemoryStream stream;
  TWPCustomTextWriter writer;
  writer.SetStream(stream);
  object.WriteHTML(writer);
  return std::string(stream.Text());
}

TEST(Objects, TravelThroughTheirStream) {
  const auto rule = MakeObject<TWPOHorzLine>();
  EXPECT_TRUE(StreamOf(*rule).starts_with("\x11\x0E\x0D\0TWPOHorzLine\0TPF0"s));

  const auto tag = MakeObject<TWPTagField>();
  tag->Tag = "b";
  tag->Code = "<b>";
  tag->ObjName = "name";
  tag->BoxOpt = {wpfoBox};
  tag->WriteRTFMode = wobBoth;
  tag->SetWidthTW(333);
  const auto copy = std::dynamic_pointer_cast<TWPTagField>(ObjectFrom(StreamOf(*tag)));
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->GetFieldText(false) + HtmlOf(*copy) + copy->ObjName, " b <b>name");
  EXPECT_TRUE(copy->BoxOpt == tag->BoxOpt && copy->WriteRTFMode == wobBoth && copy->GetWidthTW() == 333);

  WPRegisterClass<TWPOImageObject>();
  const auto image = MakeObject<TWPOImageObject>();
  image->SetPicture(Picture::FromBytes(kPng));
  const ObjectPtr read = ObjectFrom(StreamOf(*image));
  EXPECT_EQ(read->DataExt, "PNG");
  EXPECT_EQ(read->GetClipboardData().Bytes(), kPng);
  EXPECT_EQ(image->Clone()->GetNaturalWidth(), 1440);
}

TEST(Objects, ALinkedOneAsksForItsData) {
  const auto linked = MakeObject<TWPObject>();
  linked->StreamName = "logo.bmp";
  const std::string bytes = StreamOf(*linked);
  EXPECT_TRUE(bytes.ends_with("\0\0\0\0\0\0"s));
  const ObjectPtr read = ObjectFrom(bytes);
  EXPECT_FALSE(read->DataLoaded);
  int calls = 0;
  read->OnLoadStream = [&](TObject*, const std::string&, TWPOCurrState, bool& done) { done = ++calls > 0; };
  read->DoubleClicked();
  read->DoubleClicked();
  EXPECT_EQ(calls, 1);
}

TEST(Objects, AStreamMakesNothingButTextObjects) {
  RegisterClass<TComponent>();
  EXPECT_FALSE(ObjectFrom("\x11\x0E\x0B\0TComponent\0TPF0"s));
  const ObjectPtr parent = ObjectFrom("\x11\x0E\x0A\0TWPObject\0TPF0\x09TWPObject\0\0\x0ATComponent\0\0\0\0"s);
  EXPECT_EQ(parent->ComponentCount(), 0);

  EXPECT_THROW(WPCreateObjectByClassName("TLate"), EClassNotFound);
  EXPECT_FALSE(WPCreateObjectByClassName("TLate"));
  WPRegisterClass<TWPOHorzLine>("TLate");
  WPRegisterObjectExt("TWPObject", "xyz");
  WPRegisterObjectExt("TLate", ".XYZ");
  EXPECT_EQ(WPCreateObjectForExt("xyz")->GetHeightTW(), 10);
}

TEST(Objects, ReadEmbeddedBlocksThatFit) {
  const auto block = [](char version, char size, const std::string& data) {
    return version + "\x05\0\0\x02\0\0\0\x04\0\0\0Pic\0\0\0\0\0\0\0\0\0"s + size + "\0\0\0"s + data;
  };
  const auto object = MakeObject<TWPObject>();
  for (const auto& [bytes, data] : std::map<std::string, std::string>{
           {block(1, 3, "one") + block(1, 3, "two"), "two"},
           {block(2, 3, "one"), ""},
           {block(1, 9, "one"), ""},
           {"\x01\x05\0\0\x02\0\0\0\xFF\xFF\xFF\xFF"s + std::string(20, 'x'), ""},
       }) {
    TMemoryStream stream(bytes);
    EXPECT_EQ(object->ReadOLEObject(stream), !data.empty());
    if (!data.empty()) {
      EXPECT_EQ(object->GetDataStream("PIC")->Text(), data);
    }
  }
}

TEST(Objects, GoWithTheirLastEntry) {
  Sketched text("@");
  const std::weak_ptr<TWPObject> object = text.References.FindReference(1)->Object;
  text.SelectedObject = &text.References.AddObject(object.lock());
  int told = 0;
  text.Events.OnTextObjectDestroying = [&](TObject*, TWPObject&) { ++told; };
  text.References.DeleteItem(2);
  EXPECT_EQ(object.lock()->Reference, text.References.FindReference(1));
  EXPECT_FALSE(text.SelectedObject);
  text.Clear();
  EXPECT_TRUE(object.expired());
  EXPECT_EQ(told, 1);
}

TEST(Objects, AreOfferedToTheEditorUntilItIsContent) {
  Sketched text("@");
  int offers = 0;
  text.Events.OnTextObjectCheck = [&](TObject*, ObjectPtr& object, bool& call_again) {
    object = MakeObject<TWPOHorzLine>();
    call_again = ++offers < 2;
  };
  for (int i = 0; i < 3; ++i) InitializeObjects(text);
  EXPECT_EQ(offers, 2);
  TWPObject& rule = *text.References.FindReference(1)->Object;
  EXPECT_EQ(rule.GetWidthTW(), 12240 - 2 * 1880 - 10);
  EXPECT_EQ(HtmlOf(rule), "<hr SIZE=2/>\r\n");
  rule.SetHeightTW(29);
  EXPECT_EQ(HtmlOf(rule), "<hr/>\r\n");
}

TEST(Fields, ShowPagesAndReferences) {
  Sketched text("@|two|[three]");
  auto& field = static_cast<TWPObjectField&>(*text.References.FindReference(1)->Object);
  text.Page = {.Number = 1, .Count = 12};
  for (const auto& [name, shown] : std::map<std::string, std::string>{
           {"page", "1"}, {"PRIORPAGE", " "}, {"NEXTPAGE", "2"}, {"NUMPAGES", "12"}, {"other", "<other>"}}) {
    field.FieldName = name;
    EXPECT_EQ(field.GetFieldText(false), shown);
  }
  field.FieldName = "PAGE";
  EXPECT_EQ(field.GetFieldText(true), "99");

  for (const int index : {1, 2}) text.Par(index).ParFlags.Add(parNewPage);
  TTextObj* reference =
      text.References.FindReference(text.References.AddNamedReference("Code", kPageReferenceKind));
  for (const auto& [format, shown] :
       std::map<std::string, std::string>{{"", "3"}, {"page %d%%", "page 3%"}, {"%s%n", "3"}, {"%d %d", "3"}}) {
    reference->Name = format;
    EXPECT_EQ(GetFieldText(text, reference, {}), shown);
  }
  text.Body().DeleteParagraph(text.Par(2));
  EXPECT_EQ(GetFieldText(text, reference, {}), "[?]");
}

TEST(Pictures, TellFormatAndSizeFromTheirBytes) {
  struct Case {
    std::string bytes;
    std::string_view type;
    TSize twips;
  };
  for (const Case& c : std::initializer_list<Case>{
           {kPng, "PNG", {1440, 720}},
           {"\xFF\xD8\xFF\xE0\0\x04xx\xFF\xC2\0\x11\x08\0\x02\0\x04"s, "JPG", {60, 30}},
           {"BM" + std::string(12, '\0') + "\x28\0\0\0\x04\0\0\0\xFE\xFF\xFF\xFF"s, "BMP", {60, 30}},
           {"\xD7\xCD\xC6\x9A\0\0\0\0\0\0\xE8\x03\xF4\x01\xE8\x03"s, "WMF", {1440, 720}},
           {kPng.substr(0, 18), "", {}},
           {"BM" + std::string(12, '\0') + "\x28\0\0\0\xFF\xFF\xFF\x7F\x01\0\0\0"s, "", {}},
       }) {
    const Picture picture = Picture::FromBytes(c.bytes);
    EXPECT_EQ(picture.Type(), c.type);
    EXPECT_EQ(picture.Twips(), c.twips) << c.type;
  }
}

TEST(Pictures, AreWrittenToNewFilesAndLinkedOnlyInsideTheFolder) {
  const std::string folder = TempFileName("pictures", "");
  ForceDirectories(folder);
  SaveFile(JoinPath(folder, "PIC0001.PNG"), "taken");
  const auto image = MakeObject<TWPOImageObject>();
  image->SetPicture(Picture::FromBytes(kPng));
  image->WriteHTMLImage(folder);
  EXPECT_EQ(ReadFile(JoinPath(folder, "PIC0001.PNG")) + ReadFile(image->HTMLImageFile), "taken" + kPng);

  SaveFile(folder + "-secret", "secret");
  std::filesystem::create_symlink(folder + "-secret", folder + "/link");
  EXPECT_TRUE(ResolveLinkedFile(folder, ".\\pic0001.png"));
  for (const std::string& name : {"../" + ExtractFileName(folder) + "-secret", "link"s, "/dev/zero"s, "."s})
    EXPECT_FALSE(ResolveLinkedFile(folder, name)) << name;
}

}  // namespace
}  // namespace quillbox::wp
