#include "platform/base/filer.h"
#include "platform/data/dataset/data_source.h"
#include "platform/ui/metafile/metafile.h"
#include "wordproc/document/objects/fields.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/engine/objects/form_controls.h"
#include "wordproc/engine/objects/paint_box.h"
#include "wordproc/engine/objects/shape.h"
#include "wordproc/ui/classes.h"
#include "wordproc/ui/data_aware/db_rich_text.h"
#include "wordproc/ui/dialogs/value_edit.h"
#include "wordproc/ui/ruler/ruler.h"
#include "wordproc/ui/tests/editor_window.h"
#include "wordproc/ui/toolbar/tool_bar.h"

namespace quillbox::wp {
namespace {

class NoStyles : public TWPCustomStyleCollection {
 public:
  using TWPCustomStyleCollection::TWPCustomStyleCollection;
  std::vector<std::string> StyleNames() const override { return {}; }
  bool FillStyle(std::string_view, TWPRTFText&, TWPRTFTextStyle&) const override { return false; }
  void ApplyStyles(TWPRTFText&, TWPParRecord*) override {}
  void ApplyStyleForNewParagraph(TWPRTFText&, TWPParRecord&) override {}
  void SaveToStream(TStream&) const override {}
  void LoadFromStream(TStream&) override {}
};

class PlainGutter : public TWPCustomGutter {
 public:
  using TWPCustomGutter::TWPCustomGutter;
  void UpdateGutter() override {}
};

template <class T>
TPersistent* MakeOwned(TComponent* owner) {
  return new T(owner);
}

// Documents make the objects in their text by themselves.
template <class... T>
void RegisterTextObjects() {
  (RegisterClass(T::Info(),
                 [](TComponent* owner) -> TPersistent* {
                   auto* object = new T();
                   if (owner) owner->InsertComponent(object);
                   return object;
                 }),
   ...);
}

TEST(WordProcessorClasses, WhatCanBeSetComesBackFromAStream) {
  RegisterWordProcessorClasses();
  RegisterTextObjects<TWPOHorzLine, TWPTagField, TWPOPaintBox, TWPOShape, TWPOEdit, TWPOComboBox, TWPOCheckBox,
                      TWPOMemo>();
  testing::StreamCheck check = testing::StreamCheckOfControls();
  for (const auto target : {MakeOwned<NoStyles>, MakeOwned<PlainGutter>, MakeOwned<TScrollBar>, MakeOwned<TImage>,
                            MakeOwned<TDataSource>})
    check.targets.push_back(target);
  check.exceptions = {{"TWPCustomRtfEdit.Header.MarginHeader", "at least 254 once the page is measured"},
                      {"TWPCustomRtfEdit.Header.MarginFooter", "at least 254 once the page is measured"},
                      {"TWPCustomRtfEdit.NumberStyles", "the text brings those that are not locked"},
                      {"TWPCustomRtfEdit.PaperDefs", "those of the printer are read anew"},
                      {"TWPCustomRtfEdit.RtfText", "its fonts stand in the order in which they were first used"},
                      {"TWPObject.UsePageWidth", "with it the page gives the width"},
                      {"TWPOHorzLine.WidthTW", "the page gives it"},
                      {"TWPOComboBox.ItemIndex", "its items are no property but data of the object"}};
  EXPECT_EQ(check.Run(), "");
}

class PublishedEditor : public ::testing::Test, protected EditorWindow<> {};

TEST_F(PublishedEditor, AStreamKeepsTheTextAndWhatIsLocked) {
  editor_.GetHeader().SetPageSize(wp_DinA4);
  Load(R"({\rtf1\paperw8000\paperh9000 plain {\b bold}})");
  TWPRTFNumberingStyle& numbering = editor_.Document().NumberStyles.AddItem();
  numbering.TextB = u"\u0416";
  numbering.Locked = {wpClearDoesNotDelete};
  editor_.PaperDefs().Add({"", "Label", 1000, 2000, 0, true});
  editor_.Engine().DefaultFont.SetStyle({afsItalic});
  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(editor_);
  EXPECT_NE(stream.Text().find("afsItalic"), std::string::npos);
  stream.SetPosition(0);
  TWPRichText copy(nullptr);
  TReader(stream).ReadRootComponent(&copy);
  EXPECT_FALSE(copy.GetModified());
  EXPECT_EQ(copy.GetText(), "plain bold");
  EXPECT_EQ(copy.GetHeader().GetPageWidth(), 8000);
  EXPECT_TRUE(copy.Document().FirstPar()->AttrAt(6).Style.Has(afsBold));
  EXPECT_EQ(copy.Document().NumberStyles.GetItem(0).TextB, u"\u0416");
  ASSERT_EQ(copy.PaperDefs().Count(), 1);
  EXPECT_EQ(copy.PaperDefs().Items(0).ComparePaperSize(1000, 2000), 0);
}

TEST_F(PublishedEditor, AFormIsReadWithItsTools) {
  auto* tool_bar = Make<TWPToolBar>(&form_);
  auto* ruler = Make<TWPRuler>(&form_);
  Make<TWPValueEdit>(&form_);
  auto* record = Make<TDBWPRichText>(&form_);
  record->SetText("text of a record");
  tool_bar->SetName("Bar");
  ruler->SetName("Ruler");
  editor_.SetName("Editor");
  editor_.Tools.SetWPToolBar(tool_bar);
  editor_.Tools.SetWPRuler(ruler);
  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(form_);
  EXPECT_EQ(stream.Text().find("text of a record"), std::string::npos);

  RegisterWordProcessorClasses();
  stream.SetPosition(0);
  TForm copy;
  TReader(stream).ReadRootComponent(&copy);
  EXPECT_EQ(copy.ComponentCount(), 5);
  auto& editor = testing::Find<TWPRichText>(copy, "Editor");
  EXPECT_EQ(editor.Tools.GetWPToolBar(), &testing::Find<TWPToolBar>(copy, "Bar"));
  EXPECT_EQ(editor.Tools.GetWPRuler(), &testing::Find<TWPRuler>(copy, "Ruler"));
}

TEST_F(PublishedEditor, ABackgroundByNameIsNoMetafileEither) {
  TPicture drawing;
  drawing.Assign(TMetafile());
  EXPECT_THROW(SetProperty(editor_, "BackgroundImage", &drawing), Exception);
}

TEST_F(PublishedEditor, ATextObjectStoresNoFontOfItsText) {
  const auto edit = MakeObject<TWPOEdit>();
  edit->SetParentFont(true);
  TMemoryStream stream;
  edit->WriteObjectStream(stream);
  EXPECT_EQ(stream.Text().find("Font."), std::string::npos);
  EXPECT_NE(stream.Text().find("Color"), std::string::npos);
  EXPECT_TRUE(edit->Clone()->GetParentFont());
}

TEST_F(PublishedEditor, WhatTheCursorStandsInIsSetByName) {
  Load(R"({\rtf1\trowd\cellx3000\intbl cell\cell\row})");
  std::string lost;
  for (const PropertyInfo* property : TWPSetModeControl::Info().AllProperties()) {
    const PropertyValue now = property->get(editor_.SetModeControl);
    PropertyValue other = std::string("x");
    if (std::holds_alternative<bool>(now)) other = !std::get<bool>(now);
    if (std::holds_alternative<std::int64_t>(now)) other = std::get<std::int64_t>(now) == 1 ? std::int64_t{2} : 1;
    if (property->kind == PropertyKind::Object) continue;
    property->set(editor_.SetModeControl, other);
    if (property->get(editor_.SetModeControl) != other) lost += property->name + " ";
  }
  EXPECT_EQ(lost, "");
}

}  // namespace
}  // namespace quillbox::wp
