#pragma once

#include <string>

#include "wordproc/document/lists/published_items.h"

namespace quillbox::wp {

class TWPPrinterEngine;

struct PaperValues {
  std::string Name;
  std::string DisplayName;
  int Width = 0;  // upright, in twips
  int Height = 0;
  int DEFCode = 0;      // as printers know it
  bool Locked = false;  // it stays when the list is loaded again
};

class TWPPaperDefinition : public ValueItem<PaperValues> {
 public:
  using ValueItem::ValueItem;
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();

  // 0 for the same size but for rounding; -1 when this one is narrower or lower, else 1.
  int ComparePaperSize(int width, int height) const;
  std::string GetDisplayName() const override;  // all of it, for developers
};

// The sizes of paper that one editor offers.
class TWPPaperDefinitionCollection : public ItemCollection<TWPPaperDefinition> {
 public:
  explicit TWPPaperDefinitionCollection(const TWPPrinterEngine& owner) : owner_(owner) {}

  const TWPPaperDefinition& Items(int index) const { return GetItem(index); }
  using ItemCollection::Add;
  void Add(const PaperValues& paper) { static_cast<PaperValues&>(AddItem()) = paper; }

  // Of the last one that fits; -1 for none.
  int IndexOfCode(int code) const;
  int IndexOfSize(int width, int height) const;
  // The locked ones and the printer's; the built-in sizes when that leaves none.
  void LoadPaperList(bool from_printer);

 private:
  void AddPrinterPapers();

  const TWPPrinterEngine& owner_;
};

}  // namespace quillbox::wp
