#pragma once

#include <memory>

#include "wordproc/document/undo/kinds.h"

// What undo steps keep. Used by history.cpp alone.
namespace quillbox::wp {

class TWPParRecord;
class TWPRTFText;
struct TTextObj;

class Snapshot {
 public:
  virtual ~Snapshot() = default;
  // Puts back what it keeps, into the edited text, and returns the snapshot that would take
  // that back again. Null when what it concerns is no longer there.
  virtual std::unique_ptr<Snapshot> Restore() = 0;
  // Whether its paragraph was in a list, or ended one: only then is the text numbered anew.
  virtual bool ConcernsNumbering() const { return false; }
};

// Of any kind that concerns a paragraph, the whole text, the page or the writing attribute.
std::unique_ptr<Snapshot> TakeSnapshot(TWPRTFText& text, TWPParRecord& par, SnapshotKind kind);
std::unique_ptr<Snapshot> TakeWholeTextSnapshot(TWPRTFText& text);
std::unique_ptr<Snapshot> TakeObjectSnapshot(TWPRTFText& text, const TTextObj& entry, SnapshotKind kind);
std::unique_ptr<Snapshot> TakeStyleCollectionSnapshot(TWPRTFText& text);  // null without a collection

}  // namespace quillbox::wp
