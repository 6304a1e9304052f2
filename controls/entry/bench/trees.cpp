#include <memory>

#include "benchmark/bench.h"
#include "controls/entry/outline.h"
#include "platform/base/files.h"
#include "platform/ui/forms.h"
#include "platform/ui/testing.h"

// One change must not cost more in a large dictionary than in a small one, with all
// that the user sees of it.
namespace {

using namespace quillbox;
using namespace quillbox::outline;

std::string Dictionary(int entries) {
  std::string text;
  for (int i = 0; i < entries; ++i) {
    if (i % 100 == 0)
      text += "CATEGORY " + std::to_string(i / 100) + "\r\n";
    else
      text += "\tWORD" + std::to_string(i) + " (1)\r\n";
  }
  return text;
}

struct Window {
  explicit Window(int entries) {
    form.SetClientSize(400, 600);
    tree = Make<TOutlineCPlus>(&form);
    tree->SetAlign(alClient);
    tree->SetShowCheckBox(true);
    tree->SetCheckChildren(true);
    TMemoryStream stream(Dictionary(entries));
    tree->LoadFromStream(stream);
    tree->FullExpand();
    form.Show();
    testing::ProcessEvents();
  }
  // All over the tree, each change in sight and painted.
  template <class Change>
  void Times(int count, Change change) {
    const int entries = tree->GetItemCount();
    for (int i = 0; i < count; ++i) {
      const int entry = 1 + static_cast<int>(static_cast<long long>(i) * 7919 % entries);
      tree->SetSelectedItem(entry);
      change(*tree, entry);
      tree->Update();
    }
  }
  TForm form;
  TOutlineCPlus* tree;
};

}  // namespace

int main(int argc, char** argv) {
  TApplication app(argc, argv);
  bench::Group group("trees");
  Window small(5000), large(50000);

  const auto compare = [&](const char* what, const std::function<void(TOutlineCPlus&, int)>& change) {
    group.Ratio(
        what, 2, [&] { small.Times(500, change); }, [&] { large.Times(500, change); });
  };
  compare("add and delete, 50,000 / 5,000 entries",
          [](TOutlineCPlus& t, int i) { t.Delete(t.Add(i, "NEW WORD (1)")); });
  compare("check, 50,000 / 5,000 entries", [](TOutlineCPlus& t, int i) {
    TOutlineNodePlus* node = t.GetItem(i);
    node->SetChecked(!node->GetChecked());
  });
  compare("collapse and expand, 50,000 / 5,000 entries", [](TOutlineCPlus& t, int i) {
    TOutlineNodePlus* node = t.GetItem((i - 1) / 100 * 100 + 1);
    node->SetExpanded(false);
    node->Expand();
  });
  compare("change a text, 50,000 / 5,000 entries",
          [](TOutlineCPlus& t, int i) { t.GetItem(i)->SetText("TEXT (1)"); });

  const auto add_many = [](Window& window) {
    std::vector<TOutlineNodePlus*> added;
    for (int i = 0; i < 2000; ++i) {
      added.push_back(window.tree->GetItem(window.tree->Insert(1 + i * 7919 % 5000, "NEW WORD (1)")));
    }
    for (TOutlineNodePlus* node : added) window.tree->Delete(node->Index());
    window.tree->Update();
  };
  group.Ratio(
      "add and delete 2,000 in a row, 50,000 / 5,000 entries", 2, [&] { add_many(small); },
      [&] { add_many(large); });

  const std::string name = TempFileName("bench", ".CAT");
  SaveFile(name, Dictionary(50000));
  group.Value("load and show 50,000 entries, seconds", bench::Seconds([&] {
                large.tree->LoadFromFile(name);
                large.tree->Update();
              }),
              0.2);
  group.Value("expand all of them, seconds", bench::Seconds([&] {
                large.tree->FullExpand();
                large.tree->Update();
              }),
              0.2);
  group.Value("save them, seconds", bench::Seconds([&] { large.tree->SaveToFile(name); }), 0.5);
  return group.Finish();
}
