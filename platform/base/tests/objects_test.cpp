#include <gtest/gtest.h>

#include "platform/base/collation.h"
#include "platform/base/component.h"
#include "platform/base/errors.h"
#include "platform/base/filer.h"
#include "platform/base/lists.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

using namespace std::string_literals;

std::vector<std::string> g_log;

class Part : public TComponent {
 public:
  using TComponent::TComponent;
  ~Part() override { g_log.push_back("~" + GetName()); }
  static Part* Make(TComponent* owner, const std::string& name) {
    auto* part = new Part(owner);
    part->SetName(name);
    return part;
  }
  TComponent* friend_of = nullptr;

 protected:
  void BeforeDestruction() override { g_log.push_back("before " + GetName()); }
  void Notification(TComponent* component, TOperation operation) override {
    TComponent::Notification(component, operation);
    if (operation == TOperation::Removed && component == friend_of) friend_of = nullptr;
  }
};

TEST(Components, OwnerFreesWhileAllAreWhole) {
  g_log.clear();
  Part* owner = Part::Make(nullptr, "owner");
  Part::Make(owner, "a");
  Part* b = Part::Make(owner, "b");
  Part::Make(b, "c");
  owner->Free();
  EXPECT_EQ(g_log, (std::vector<std::string>{"before owner", "before b", "before c", "before a", "~owner", "~b",
                                             "~c", "~a"}));
}

TEST(Components, NobodyKeepsADeadReference) {
  g_log.clear();
  Part owner;
  Part* a = Part::Make(&owner, "a");
  Part* b = Part::Make(&owner, "b");
  Part* far = Part::Make(nullptr, "far");
  a->friend_of = b;
  far->friend_of = b;
  far->FreeNotification(b);
  const TRef<Part> guarded = b;
  EXPECT_TRUE(guarded);
  delete b;  // a plain delete leaves the owner's list as cleanly as Free
  EXPECT_FALSE(guarded);
  EXPECT_EQ(a->friend_of, nullptr);
  EXPECT_EQ(far->friend_of, nullptr);
  EXPECT_EQ(owner.ComponentCount(), 1);
  far->FreeNotification(a);
  far->Free();
  a->Free();
  EXPECT_EQ(owner.ComponentCount(), 0);
}

TEST(Components, NamesAreUniqueInTheirOwner) {
  TComponent owner;
  auto* a = new TComponent(&owner);
  auto* b = new TComponent(&owner);
  a->SetName("Edit1");
  EXPECT_EQ(owner.FindComponent("EDIT1"), a);
  EXPECT_THROW(b->SetName("edit1"), EComponentError);
  for (const char* wrong : {"1a", "a b", "\xE9", "a.b"}) EXPECT_THROW(b->SetName(wrong), EComponentError) << wrong;
  a->SetName("EDIT1");
  b->SetComponentIndex(0);
  EXPECT_EQ(a->GetComponentIndex(), 1);
}

TEST(StringLists, SortedListsKeepTheirRules) {
  TStringList list;
  list.SetSorted(true);
  TObject one;
  for (const char* text : {"pear", "Apple", "fig", "APPLE", "!x", "2"}) list.Add(text);
  EXPECT_EQ(list.GetCommaText(), "!x,2,Apple,fig,pear");
  EXPECT_EQ(list.AddObject("FIG", &one), 3);
  EXPECT_EQ(list.GetObject(3), nullptr) << "an ignored duplicate changes nothing";
  EXPECT_EQ(list.IndexOf("PEAR"), 4);
  int place = 0;
  EXPECT_FALSE(list.Find("grape", place));
  EXPECT_EQ(place, 4);
  EXPECT_THROW(list.Insert(0, "x"), EStringListError);
  EXPECT_THROW(list.Put(0, "x"), EStringListError);
  EXPECT_THROW(list.Get(5), EListError);
  list.Duplicates = TDuplicates::Error;
  EXPECT_THROW(list.Add("fig"), EStringListError);
  list.Duplicates = TDuplicates::Accept;
  list.Add("fig");
  EXPECT_EQ(list.GetCount(), 6);
}

// Additions in any order, now and then looked at in between, against a plain vector.
TEST(StringLists, SortedAdditionsStandWhereTheyWereReported) {
  RandomGenerator random(3);
  TStringList list;
  list.SetSorted(true);
  list.Duplicates = TDuplicates::Accept;
  std::vector<std::pair<std::string, TObject*>> expected;
  const std::vector<TObject> objects(20000);
  for (const TObject& object : objects) {
    const std::string text = IntToStr(random.Next(5000));
    const auto place =
        std::lower_bound(expected.begin(), expected.end(), text,
                         [](const auto& a, const std::string& t) { return AnsiCompareText(a.first, t) < 0; });
    auto* const slot = const_cast<TObject*>(&object);
    ASSERT_EQ(list.AddObject(text, slot), place - expected.begin());
    expected.insert(place, {text, slot});
    if (random.Next(2000) == 0) list.Text(0);
  }
  for (size_t i = 0; i < expected.size(); ++i) {
    ASSERT_EQ(list.Text(static_cast<int>(i)), expected[i].first);
    ASSERT_EQ(list.GetObject(static_cast<int>(i)), expected[i].second);
  }
}

TEST(StringLists, TextLinesValuesAndEvents) {
  TStringList list;
  int changes = 0;
  list.OnChange = [&](TObject*) { ++changes; };
  list.SetTextStr("a\r\nb\n\rc\r\n\r\nlast");
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(list.GetTextStr(), "a\r\nb\r\n\r\nc\r\n\r\nlast\r\n");
  list.SetCommaText("\"a b\", \"say \"\"x\"\"\" ,,z=1");
  EXPECT_EQ(list.GetTextStr(), "a b\r\nsay \"x\"\r\n\r\nz=1\r\n");
  TStringList copy;
  copy.SetCommaText(list.GetCommaText());
  EXPECT_EQ(copy.GetTextStr(), list.GetTextStr());
  EXPECT_EQ(list.GetValue("Z"), "1");
  list.Delete(3);
  EXPECT_EQ(list.GetCount(), 3);
  list.Move(0, 2);
  list.Exchange(0, 1);
  EXPECT_EQ(list.GetTextStr(), "\r\nsay \"x\"\r\na b\r\n");
  const TComponent stranger;
  EXPECT_THROW(list.Assign(stranger), EConvertError);
}

// ---- Streams of components ----

class Pen : public TPersistent {
 public:
  std::int64_t Width() const { return width_; }
  void SetWidth(std::int64_t w) { width_ = w; }
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info() {
    static const ClassInfo info =
        ClassTable<Pen>("Pen", TPersistent::Info()).Property("Width", &Pen::Width, &Pen::SetWidth, 1);
    return info;
  }

 private:
  std::int64_t width_ = 1;
};

class Item : public TCollectionItem {
 public:
  using TCollectionItem::TCollectionItem;
  std::string Text() const { return text_; }
  void SetText(const std::string& text) { text_ = text; }
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info() {
    static const ClassInfo info =
        ClassTable<Item>("Item", TCollectionItem::Info()).Property("Text", &Item::Text, &Item::SetText);
    return info;
  }
  void Assign(const TPersistent& source) override { CopyProperties(source, *this); }

 private:
  std::string text_;
};

class Shape : public TComponent {
 public:
  using TComponent::TComponent;
  double Size() const { return size_; }
  void SetSize(double size) {
    if (size < 0) throw Exception("Size below 0");
    size_ = size;
  }
  std::string Title() const { return title_; }
  void SetTitle(const std::string& t) { title_ = t; }
  bool Visible() const { return visible_; }
  void SetVisible(bool v) { visible_ = v; }
  int Kind() const { return kind_; }
  void SetKind(int k) { kind_ = k; }
  int Sides() const { return sides_; }
  void SetSides(int s) { sides_ = s; }
  Pen& GetPen() { return pen_; }
  TCollection& Items() { return items_; }
  Shape* next = nullptr;
  std::string raw;
  bool was_loading = false;
  void Loaded() override {
    was_loading = Loading();
    TComponent::Loaded();
  }

  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info() {
    static const ClassInfo info = [] {
      PropertyInfo next;
      next.name = "Next";
      next.kind = PropertyKind::Component;
      next.get = [](const TPersistent& o) -> PropertyValue {
        return static_cast<TPersistent*>(static_cast<const Shape&>(o).next);
      };
      next.set = [](TPersistent& o, const PropertyValue& v) {
        static_cast<Shape&>(o).next = dynamic_cast<Shape*>(std::get<TPersistent*>(v));
      };
      return ClassTable<Shape>("Shape", TComponent::Info())
          .Property("Size", &Shape::Size, &Shape::SetSize, 0)
          .Property("Title", &Shape::Title, &Shape::SetTitle)
          .Property("Visible", &Shape::Visible, &Shape::SetVisible, true)
          .Enumeration("Kind", {"skBox", "skRound"}, &Shape::Kind, &Shape::SetKind, 0)
          .Set("Sides", {"siLeft", "siTop", "siRight"}, &Shape::Sides, &Shape::SetSides, 0)
          .Object("Pen", &Shape::GetPen)
          .Object("Items", &Shape::Items)
          .Add(next);
    }();
    return info;
  }
  void DefineProperties(TFiler& filer) override {
    filer.DefineBinaryProperty(
        "Data", [this](TStream& s) { raw = s.ReadToEnd(); }, [this](TStream& s) { s.WriteText(raw); },
        !raw.empty());
    filer.DefineProperty(
        "Raw", [this](TReader& r) { raw = r.ReadString(); }, nullptr, false);
  }

 protected:
  void GetChildren(const std::function<void(TComponent*)>& visit) override {
    for (int i = 0; i < ComponentCount(); ++i) visit(Components(i));
  }

 private:
  double size_ = 0;
  std::string title_;
  bool visible_ = true;
  int kind_ = 0, sides_ = 0;
  Pen pen_;
  TCollection items_{[](TCollection* c) { return new Item(c); }, this};
};

std::string Written(Shape& shape) {
  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(shape);
  return std::string(stream.Text());
}

std::unique_ptr<Shape> Sample() {
  auto root = std::make_unique<Shape>();
  root->SetName("Root");
  root->SetSize(0.1);
  root->SetTitle(std::string(300, 't'));
  root->SetVisible(false);
  root->SetKind(1);
  root->SetSides(5);
  root->GetPen().SetWidth(100000);
  root->raw = std::string("\0\1\2", 3);
  static_cast<Item*>(root->Items().Add())->SetText("first");
  static_cast<Item*>(root->Items().Add())->SetText("second");
  auto* child = new Shape(root.get());
  child->SetName("Child");
  child->Tag = -3;
  root->next = child;
  child->next = root.get();
  return root;
}

TEST(ComponentStream, EverythingComesBack) {
  RegisterClass<Shape>();
  const std::unique_ptr<Shape> root = Sample();
  const std::string bytes = Written(*root);
  TMemoryStream stream(bytes + "behind");
  std::unique_ptr<TComponent> read(TReader(stream).ReadRootComponent(nullptr));
  EXPECT_EQ(stream.ReadToEnd(), "behind");
  auto* copy = dynamic_cast<Shape*>(read.get());
  ASSERT_TRUE(copy);
  EXPECT_EQ(Written(*copy), bytes);
  EXPECT_EQ(copy->Size(), 0.1);
  EXPECT_EQ(copy->Items().Count(), 2);
  auto* child = dynamic_cast<Shape*>(copy->FindComponent("Child"));
  ASSERT_TRUE(child);
  EXPECT_EQ(copy->next, child);
  EXPECT_EQ(child->next, copy);
  EXPECT_EQ(child->Tag, -3);
  EXPECT_TRUE(copy->was_loading && !copy->Loading() && child->was_loading && !child->Loading());
}

TEST(ComponentStream, LayoutOfASmallComponent) {
  Shape shape;
  shape.SetName("S");
  shape.SetKind(1);
  shape.Tag = 300;
  EXPECT_EQ(Written(shape), "TPF0\5Shape\1S\3Tag\3\x2C\1\4Kind\7\7skRound\5Items\x0E\0\0\0"s);
}

TEST(ComponentStream, UnknownPartsAreLeftOutWhenTheReaderAgrees) {
  const std::string bytes =
      "TPF0\5Shape\1S\5Other\1\2\1\6\1x\0\5Title\6\2ok\4Size\2\xFF\4Kind\7\3abc\0\4Nope\0\1Q\2\1\0\0\0"s;
  Shape shape;
  TMemoryStream stream(bytes);
  EXPECT_THROW(TReader(stream).ReadRootComponent(&shape), EReadError);
  EXPECT_FALSE(shape.Loading());
  std::vector<std::string> messages;
  stream.SetPosition(0);
  TReader reader(stream);
  reader.OnError = [&](TReader&, const std::string& message) {
    messages.push_back(message);
    return true;
  };
  reader.ReadRootComponent(&shape);
  EXPECT_EQ(messages, (std::vector<std::string>{"Property Other does not exist", "Size below 0: Size",
                                                "Invalid property value: Kind", "Class Nope not found"}));
  EXPECT_EQ(shape.Title(), "ok");
  EXPECT_EQ(stream.GetPosition(), stream.GetSize());
}

TEST(ComponentStream, TheBaseClassIsChecked) {
  RegisterClass<Shape>();
  Shape shape;
  TMemoryStream stream(Written(shape));
  static const ClassInfo other("Other", &TComponent::Info());
  EXPECT_THROW(TReader(stream).ReadRootComponent(nullptr, other), EClassNotFound);
}

// Damaged streams end in an exception of ours, never in a crash or a huge allocation.
TEST(ComponentStream, DamageIsRefused) {
  RegisterClass<Shape>();
  const std::string bytes = Written(*Sample());
  unsigned seed = 1;
  const auto next = [&] { return (seed = seed * 1103515245 + 12345) >> 16; };
  for (int i = 0; i < 20000; ++i) {
    std::string damaged = bytes.substr(0, i % 3 == 0 ? next() % bytes.size() : bytes.size());
    for (unsigned n = next() % 4; n > 0 && !damaged.empty(); --n)
      damaged[next() % damaged.size()] = static_cast<char>(next());
    TMemoryStream stream(damaged);
    TReader reader(stream);
    reader.OnError = [](TReader&, const std::string&) { return true; };
    try {
      std::unique_ptr<TComponent> read(reader.ReadRootComponent(nullptr));
    } catch (const Exception&) {
    }
  }
  std::string deep = "TPF0\5Shape";
  deep.append("\0", 1).append("\1x").append(100000, '\1');
  TMemoryStream stream(deep);
  EXPECT_THROW(TReader(stream).ReadRootComponent(nullptr), EReadError);
}

}  // namespace
}  // namespace quillbox
