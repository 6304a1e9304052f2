#pragma once

#include "wordproc/engine/layout/chain_layout.h"
#include "wordproc/engine/layout/measuring.h"
#include "wordproc/engine/layout/text_layout.h"

namespace quillbox::wp {

// One pass over the changed paragraphs of a chain, and over those that their change reaches.
class ChainFormatter {
 public:
  ChainFormatter(TextLayout& layout, ParChain& chain);

  void WrapChanged();
  // From the top, as far as it takes to fill that height. The first that is left; null for none.
  const TWPParRecord* WrapDownTo(int height);
  void WrapRun(TWPParRecord* first, int count);
  void RewrapPageFields(bool exact);  // exact: for the present page, in the lines that they have
  void PlaceObjects();                // gives the entries their rectangles

  ChainLayout& State() const { return state_; }
  LayoutChange Change() const { return change_; }
  void AddDamage(int top, int bottom, bool paginated = false);
  const std::optional<Damage>& Damaged() const { return damage_; }

 private:
  void Renumber();
  void Wrap(TWPParRecord& par, bool exact_fields);
  std::unique_ptr<ParLayout> NewLayout(TWPParRecord& par, bool exact_fields);
  std::vector<StoredLine> KeptEnds(const TWPParRecord& par, bool keep_anyway) const;
  void TakeOver(TWPParRecord& par, ParLayout& fresh, bool keep_places);
  bool IsStale(const TWPParRecord& par) const;
  void PlaceObjectsOf(TWPParRecord& par);

  TextLayout& layout_;
  ParChain& chain_;
  ChainLayout& state_;
  MeasuredPar measured_;
  std::vector<TWPParRecord*> rewrapped_with_objects_;
  LayoutChange change_ = LayoutChange::None;
  std::optional<Damage> damage_;
};

// Whether the numbers of lists may change when this paragraph changes, comes or goes.
bool TouchesNumbering(const TWPParRecord& par);

}  // namespace quillbox::wp
