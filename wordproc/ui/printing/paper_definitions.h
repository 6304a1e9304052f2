#pragma once

#include <string>
#include <vector>

namespace quillbox::wp {

class TWPPrinterEngine;

struct TWPPaperDefinition {
  std::string Name;
  std::string DisplayName;
  int Width = 0;  // upright, in twips
  int Height = 0;
  int DEFCode = 0;      // as printers know it
  bool Locked = false;  // it stays when the list is loaded again

  // 0 for the same size but for rounding; -1 when this one is narrower or lower, else 1.
  int ComparePaperSize(int width, int height) const;
  std::string GetDisplayName() const;  // all of it, for developers
};

// The sizes of paper that one editor offers.
class TWPPaperDefinitionCollection {
 public:
  explicit TWPPaperDefinitionCollection(const TWPPrinterEngine& owner) : owner_(owner) {}

  int Count() const { return static_cast<int>(items_.size()); }
  const TWPPaperDefinition& Items(int index) const { return items_.at(index); }
  void Add(TWPPaperDefinition paper) { items_.push_back(std::move(paper)); }
  void Assign(const TWPPaperDefinitionCollection& source) { items_ = source.items_; }

  // Of the last one that fits; -1 for none.
  int IndexOfCode(int code) const;
  int IndexOfSize(int width, int height) const;
  // The locked ones and the printer's; the built-in sizes when that leaves none.
  void LoadPaperList(bool from_printer);

 private:
  void AddPrinterPapers();

  const TWPPrinterEngine& owner_;
  std::vector<TWPPaperDefinition> items_;
};

}  // namespace quillbox::wp
