#include "platform/base/files.h"
#include "wordproc/document/defs/class_registry.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/document/io/copying.h"
#include "wordproc/document/io/format_choice.h"
#include "wordproc/document/tests/fixture.h"

namespace quillbox::wp {
namespace {

// Reads sketches; "!" is damage.
class SketchReader : public TWPCustomTextReader {
 public:
  void Init(TStream&) override {}
  IoResult Read(TStream& stream, ParChain& chain) override {
    const std::string sketch = stream.ReadToEnd();
    Sketch(*Text, chain, sketch);
    if (sketch.ends_with('!')) throw EReadError("damaged");
    return IoResult::Ok;
  }
  void PutChar(char16_t) override {}
  void PutCharRaw(char16_t) override {}
  void PutControlChar(char16_t) override {}
  void PutTab(char16_t) override {}
};

// Writes the sketch of the chain and the range in it; fails on a "!".
class SketchWriter : public TWPCustomTextWriter {
 public:
  IoResult Write(TStream&) override {
    const std::string sketch = SketchOf(Start.par->Chain());
    WriteRaw(End ? sketch.substr(Start.Absolute(), End.Absolute() - Start.Absolute()) : sketch);
    return sketch.ends_with('!') ? IoResult::Failed : IoResult::Ok;
  }
};

class Stored : public Sketched {
 public:
  explicit Stored(std::string_view sketch = {}) : Sketched(sketch) {
    WPRegisterClass<SketchReader>("SketchReader");
    WPRegisterClass<SketchWriter>("SketchWriter");
    Io.TextLoadFormat = "sketchreader";
    Io.TextSaveFormat = "SketchWriter";
  }
  IoResult Load(std::string_view sketch) {
    TMemoryStream stream(sketch);
    return Io.LoadFromStream(stream);
  }
  std::string SavedSelection() {
    TMemoryStream stream;
    Io.SaveSelectionToStream(stream);
    return std::string(stream.Text());
  }
};

TEST(Formats, AreChosenByNameExtensionOrContent) {
  struct Case {
    const char* format;
    const char* extension;
    std::string content;
    const char* reader;
  };
  for (const Case& c : std::initializer_list<Case>{
           {"AUTO", "", "   {\\rtf1", "TWPRTFReader"},
           {"AUTO", "", std::string(3998, ' ') + "{\\rtf1", "TWPRTFReader"},
           {"AUTO", "", "{\\RTF", "TWPTextReader"},
           {"", "", "<meta charset=x><BODY>", "TWPHTMLReader"},
           {"AUTO", "", "<table><body bgcolor=red>", "TWPTextReader"},
           {"AUTO", "", std::string(2000, 'x') + "<p>", "TWPTextReader"},
           {"auto", ".DOC", "text", "TWPRTFReader"},
           {"AUTO", ".TXT", "{\\rtf1", "TWPTextReader"},
           {"ansi", ".RTF", "{\\rtf1", "TWPTextReader"},
           {"Mine", ".RTF", "", "Mine"},
       }) {
    TMemoryStream stream("?" + c.content);
    stream.SetPosition(1);
    EXPECT_EQ(ChooseReader(c.format, c.extension, stream), c.reader) << c.content;
    EXPECT_EQ(stream.GetPosition(), 1);
  }
  WPRegisterClass<SketchWriter>("SketchWriter");
  EXPECT_THROW(CreateReader("SketchWriter"), EClassNotFound);
}

TEST(Loading, FillsAnEmptyTextAndInsertsIntoAnother) {
  Stored text;
  EXPECT_EQ(text.Load("one|two"), IoResult::Ok);
  EXPECT_EQ(text.GetCursorPos(), 7);
  EXPECT_FALSE(text.History.CanUndo());

  text.SetCursorPos(1);
  const ScopedValue pasting(text.Io.InsertUndoKind, UndoAction::Paste);
  text.Load("X|Y");
  EXPECT_EQ(text.Shown(), "oX|Yne|two");
  text.Events.OnBeforePaste = [](TObject*, bool& do_it, ParChain&) { do_it = false; };
  EXPECT_EQ(text.Load("Z"), IoResult::Refused);
  text.History.Undo();
  EXPECT_EQ(text.Shown(), "one|two");
}

TEST(Loading, SaysSoWhenTheReaderFails) {
  Stored empty;
  EXPECT_EQ(empty.Load("half@!"), IoResult::Failed);
  EXPECT_TRUE(empty.IsEmpty() && !empty.LayoutIsOff());
  EXPECT_EQ(empty.Io.LastErrorMessage, "damaged");

  Stored filled("mine");
  EXPECT_EQ(filled.Load("half!"), IoResult::Failed);
  EXPECT_EQ(filled.Shown(), "mine");
  filled.Io.TextLoadFormat = "Unknown";
  EXPECT_THROW(filled.Load("x"), EWPIOClassError);
}

TEST(Saving, NeverCostsTheOldFile) {
  const std::string name = TempFileName("doc", ".rtf");
  const std::string backup = ChangeFileExt(name, ".BAK");
  Stored("old").Io.SaveToFile(name);
  EXPECT_THROW(Stored("cut!").Io.SaveToFile(name), EFileError);
  EXPECT_EQ(ReadFile(name), "old");

  Stored text("new");
  text.Io.SaveToFile(name);
  EXPECT_FALSE(FileExists(backup));
  text.Header.StoreOptions.Add(soDontDeleteBAKFile);
  SetParagraphText(text, 0, u"newer");
  text.Io.SaveToFile(name);
  EXPECT_EQ(ReadFile(backup) + ReadFile(name), "newnewer");
  EXPECT_THROW(text.Io.SaveToFile(JoinPath(name, "below.rtf")), EFileError);
  EXPECT_NE(text.Io.LastIOResult, IoResult::Ok);
}

TEST(Saving, WritesTheWholeTextAlsoWhileAHeaderIsEdited) {
  const std::string name = TempFileName("doc", ".rtf");
  Stored text("body");
  text.SelectHeaderFooterText(TextLayer::Header);
  text.Io.SaveToFile(name);
  EXPECT_EQ(ReadFile(name), "body");
}

TEST(Saving, WritesSelectedTextCellsOrObject) {
  Stored text("x@y|a,b,c;d,e,f;");
  EXPECT_EQ(text.SavedSelection(), "");
  text.SelectedObject = text.References.FindReference(1);
  EXPECT_EQ(text.SavedSelection(), "@");
  text.SelStart = text.Pos(3);
  text.SelEnd = text.Pos(1);
  EXPECT_EQ(text.SavedSelection(), "@y");
  SelectCellRange(text, &text.Par(1), &text.Par(5));
  EXPECT_EQ(text.SavedSelection(), "a,b;d,e;");
}

TEST(Copying, TranslatesEveryNumber) {
  Sketched source("[a]@@|b,c;");
  TWPParRecord& first = source.Par(0);
  source.Header.AddFont("Arial");
  TWPCharAttrRecord look = Look({afsIsFootnote}, source.Footnotes.AddEntry(u"note", u'*', 1));
  look.Font = static_cast<std::uint8_t>(source.Header.AddFont("Courier"));
  look.Color = static_cast<std::uint8_t>(source.Header.GetColorIndex(RGB(200, 100, 50)));
  first.Append(u'*', look);
  first.Attr = look;
  first.Tabs.set(source.Header.AddTab(900, TabKind::Right));
  first.StyleNo = source.Styles.AddStyle("Heading");
  first.Number = source.NumberStyles.FindOrAddStyle({.Style = wp_1, .TextB = u"No. ", .TextA = {}, .Font = {}});
  for (const int entry : {2, 3}) source.References.FindReference(entry)->Object->ObjName = "twin";
  const int table = source.Tables.AddTable({.Name = "prices", .Text = {}, .Left = 300});
  for (const int cell : {1, 2}) source.Par(cell).GetParExtraData().TableNo = table;

  Sketched target("@x;");
  for (const char* font : {"Courier", "Times"}) target.Header.AddFont(font);
  target.Header.GetColorIndex(RGB(10, 200, 90));
  target.Header.AddTab(450, TabKind::Left);
  target.Styles.AddStyle("Other");
  target.Tables.AddTable();
  target.NumberStyles.Add();
  DocumentCopier(target, source).AppendParagraphsFrom(source.FirstPar(), target.Body());

  ASSERT_EQ(target.Shown(), "@x;[a]@@*|b,c;");
  const TWPParRecord& copy = target.Par(1);
  const auto entry_at = [&](int offset) { return target.References.FindReference(copy.AttrAt(offset).Obj); };
  for (const TWPCharAttrRecord& attr : {copy.AttrAt(5), copy.Attr}) {
    EXPECT_EQ(target.Header.Fonts[attr.Font].Name, "Courier");
    EXPECT_EQ(target.Header.ColorOfIndex(attr.Color), RGB(200, 100, 50));
  }
  EXPECT_EQ(target.Footnotes.ItemByNumber(copy.AttrAt(5).Obj)->Text, u"note");
  EXPECT_GE(target.Header.FindTab(900, TabKind::Right, copy.Tabs), 0);
  EXPECT_EQ(target.Styles.GetStyleName(copy.StyleNo), "heading");
  EXPECT_EQ(target.NumberStyles.StyleOfParagraph(copy)->TextB, u"No. ");
  EXPECT_TRUE(entry_at(0) == entry_at(2) && entry_at(0)->FieldName == "code");
  EXPECT_TRUE(entry_at(3) != entry_at(4) && entry_at(3)->Object == entry_at(4)->Object);
  EXPECT_NE(entry_at(3)->Object, source.References.FindReference(2)->Object);
  EXPECT_EQ(target.Par(2).Cell()->TableNo, target.Par(3).Cell()->TableNo);
  EXPECT_EQ(target.Tables.TableOf(target.Par(2).Cell()->TableNo)->Left, 300);
}

TEST(Copying, TakesWholeDocumentsAndHeaders) {
  Stored source("one|[two]");
  source.Header.SetLandscape(true);
  TMemoryStream head("top@");
  source.Io.LoadHeaderFooterFromStream(wpraOnFirstPage, wpIsHeader, head);
  source.SelectHeaderFooterText(TextLayer::Header, wpraOnFirstPage);

  Stored target("old");
  target.Assign(source);
  EXPECT_EQ(target.Shown(), "one|[two]");
  EXPECT_TRUE(target.Header.Page.Landscape);
  TMemoryStream saved;
  target.Io.SaveHeaderFooterToStream(wpraOnFirstPage, wpIsHeader, saved);
  EXPECT_EQ(saved.Text(), "top@");
  SetHeaderFooterFromText(target, wpraOnFirstPage, wpIsHeader, nullptr);
  EXPECT_EQ(target.HeaderFooters.Count(), 0);

  target.Par(1).ParFlags.Add(parNewPage);
  Sketched sink;
  DocumentCopier copier(sink, target);
  TWPCharAttrRecord attr;
  const TWPParRecord* par = nullptr;
  for (char16_t c = 0; GetNextChar(target, attr, c, par);) copier.AppendChar(attr, c, *par);
  EXPECT_EQ(sink.Shown(), "one|[two]");
  EXPECT_EQ(sink.CountPages(), 2);
}

}  // namespace
}  // namespace quillbox::wp
