#include "platform/data/engine/index/order.h"

#include <algorithm>

#include "platform/data/engine/engine_error.h"
#include "platform/data/engine/engine_progress.h"
#include "platform/data/engine/index/index_file.h"
#include "platform/data/engine/table.h"

namespace quillbox {

Order::Order(Table& table, IndexFile& file, OrderDefinition definition) : table_(table), file_(file) {
  definition_ = std::move(definition);
  try {
    keys_ = std::make_unique<KeyMaker>(definition_.key, table.Layout(), definition_.key_length);
    if (!definition_.condition.empty())
      condition_ = std::make_unique<Expression>(definition_.condition, table.Layout());
  } catch (const EngineError&) {
    keys_.reset();  // still good for reading in its sequence
  }
}

std::vector<int> Order::PlainFields() const { return keys_ ? keys_->Source().PlainFields() : std::vector<int>(); }

void Order::Ready() {
  if (file_.Changing()) file_.Rebuild();
  if (!checked_) Sequence();
}

KeyMaker& Order::Keys() {
  Ready();
  if (!keys_ || foreign_keys_)
    throw EngineError(kAdsUnsupported,
                      "The index \"" + definition_.tag + "\" of \"" + file_.Name() +
                          "\" was made by rules that are not known here: the table can be read, but not "
                          "changed or searched by it. Remove the index to change the table.");
  return *keys_;
}

void Order::Attach(PageStore& pages, OrderDefinition definition) {
  if (definition.key != definition_.key || definition.condition != definition_.condition ||
      definition.key_length != definition_.key_length) {
    Order fresh(table_, file_, definition);
    keys_ = std::move(fresh.keys_);
    condition_ = std::move(fresh.condition_);
  }
  definition_ = std::move(definition);
  tree_.emplace(pages, definition_.root, KeyFormat{definition_.key_length, keys_ ? keys_->Format().fill : '\0'});
  tree_->OnRoot = [this](std::uint32_t root) { file_.StoreRoot(*this, root); };
}

RecordSequence& Order::Sequence() {
  asked_ = true;
  if (file_.Changing()) file_.Rebuild();
  for (bool rebuilt = false; !sequence_; rebuilt = true) {
    std::vector<std::uint32_t> records = tree_->Records();
    RecordSequence sequence;
    if (FitsTable(records) && sequence.Assign(std::move(records), table_.Count())) {
      sequence_ = std::move(sequence);
      checked_ = true;
    } else if (CanRebuild() && !rebuilt) {
      file_.Refit();  // the table was changed without this index
    } else {
      throw EngineError(kAdsFileDamaged,
                        "The index \"" + definition_.tag + "\" of \"" + file_.Name() +
                            "\" does not belong to the table as it is now. Create the index again.");
    }
  }
  return *sequence_;
}

bool Order::CanRebuild() {
  if (!keys_ || definition_.custom) return false;
  if (checked_ || !MayHaveForeignKeys()) return !foreign_keys_;
  try {
    FitsTable(tree_->Records());
  } catch (const EngineError&) {
    return true;  // nothing in it that could be kept
  }
  return !foreign_keys_;
}

// In extended tables texts may be in the order of a language, and some kinds of
// values have keys of their own.
bool Order::MayHaveForeignKeys() const {
  if (!table_.Layout().Extended()) return false;
  const TAdsFieldType kind = keys_->Source().Kind();
  return (kind != kAdsNumeric && kind != kAdsDate && kind != kAdsLogical) || keys_->OfCurrency();
}

// Whether the keys are those that the table would give now. A program may have
// changed the table while this index was closed.
bool Order::FitsTable(const std::vector<std::uint32_t>& records) {
  const std::uint32_t count = table_.Count();
  const bool complete = !definition_.unique && !definition_.custom;
  if (complete && definition_.condition.empty() && records.size() != count) return false;
  if (!keys_ || definition_.custom || checked_) return true;

  // The pass over the table goes in its own sequence, so the keys wait as numbers.
  constexpr std::size_t kNone = 0;
  const auto number_of = [](std::string_view key) { return std::hash<std::string_view>()(key) | 1; };
  std::vector<std::size_t> keys(std::size_t{count} + 1, kNone);
  bool inside = true;
  tree_->Visit([&](std::string_view key, std::uint32_t record) {
    inside = record <= count;
    if (inside) keys[record] = number_of(key);
    return inside;
  });
  if (!inside) return false;
  std::uint32_t alike = 0, different = 0;
  for (std::uint32_t record = 1; record <= count; ++record) {
    TellOfRecord(record, count);
    const bool belongs = Admits(table_.Look(record));
    if (keys[record] == kNone)
      different += belongs && complete;
    else if (belongs && number_of(keys_->Full(table_.Look(record))) == keys[record])
      ++alike;
    else
      ++different;
  }
  foreign_keys_ = alike == 0 && different > 0 && MayHaveForeignKeys();
  return different == 0 || foreign_keys_;
}

std::uint32_t Order::Before(std::string_view key, std::uint32_t record) {
  RecordSequence& sequence = Sequence();
  const std::uint32_t next = tree_->Find(key, record).record;
  return next ? sequence.PlaceOf(next) - 1 : sequence.Count();
}

std::uint32_t Order::CountBefore(std::string_view key, bool behind) {
  if (definition_.descending) return Count() - Before(key, behind ? 0 : KeyTree::kBehindEqual);
  return Before(key, behind ? KeyTree::kBehindEqual : 0);
}

std::uint32_t Order::CountBeforeRecord(EvalContext& record) {
  Ready();
  if (!keys_ || foreign_keys_) return 0;  // nobody knows: the reader starts at the first record
  const std::uint32_t number = record.number;
  const std::string key(Keys().Full(record));
  const std::uint32_t before = Before(key, number);
  return definition_.descending ? Count() - before : before;
}

bool Order::HasOtherWithKey(std::string_view key, std::uint32_t number) {
  KeyTree::Entry entry = tree_->Find(key, 0);
  if (entry.record == number) entry = tree_->Find(key, number + 1);
  return entry.record != 0 && entry.key == key;
}

// True for a change of memos that neither key nor condition names, whatever else they say.
bool Order::IgnoresChange(const char* old_record, const char* new_record) const {
  const RecordFields& fields = table_.Fields();
  if (!fields.DifferInMemosOnly(old_record, new_record)) return false;
  std::string words = " " + UpperCase(definition_.key + " " + definition_.condition) + " ";
  std::replace_if(
      words.begin(), words.end(), [](char c) { return !IsCharAlpha(c) && !IsDigit(c) && c != '_'; }, ' ');
  const auto changed_and_named = [&](const FieldInfo& field) {
    constexpr std::size_t kLongestName = 10;  // an expression may spell out what the header cut
    return field.IsMemo() && fields.MemoBlock(field, old_record) != fields.MemoBlock(field, new_record) &&
           words.find(" " + UpperCase(field.name) + (field.name.size() < kLongestName ? " " : "")) !=
               std::string::npos;
  };
  return std::none_of(table_.Layout().fields.begin(), table_.Layout().fields.end(), changed_and_named);
}

void Order::Plan(std::uint32_t number, const char* old_record, const char* new_record,
                 std::vector<KeyChange>& changes) {
  if (old_record && new_record && IgnoresChange(old_record, new_record)) return;
  KeyChange change;
  change.order = this;
  if (definition_.custom) {
    // Keys of a custom order only go with their record.
    if (new_record || Sequence().PlaceOf(number) == 0) return;
    change.leaves = true;
    change.old_key = Keys().Full(table_.Look(number, old_record));
    changes.push_back(std::move(change));
    return;
  }
  KeyMaker& keys = Keys();
  if (old_record && Admits(table_.Look(number, old_record))) {
    change.old_key = keys.Full(table_.Look(number, old_record));
    change.leaves = !definition_.unique || tree_->Find(change.old_key, number).record == number;
  }
  if (new_record && Admits(table_.Look(number, new_record))) {
    change.new_key = keys.Full(table_.Look(number, new_record));
    change.enters = true;
  }
  if (change.leaves == change.enters && change.old_key == change.new_key) return;
  if (change.enters && (definition_.unique || definition_.no_duplicates) &&
      HasOtherWithKey(change.new_key, number)) {
    if (definition_.no_duplicates)
      throw EngineError(kAdsDuplicateKey, "The record cannot be written: the index \"" + definition_.tag +
                                              "\" allows no second record with the same " + definition_.key + ".");
    change.enters = false;
  }
  if (change.leaves || change.enters) changes.push_back(std::move(change));
}

void Order::Apply(const KeyChange& change, std::uint32_t number) {
  // Nobody wanted to know a place since the last change: more changes will follow.
  if (!asked_) sequence_.reset();
  asked_ = false;
  if (change.leaves) {
    tree_->Remove(change.old_key, number);
    if (sequence_) sequence_->Remove(number);
  }
  std::uint32_t before = 0;
  if (change.enters && tree_->Insert(change.new_key, number, before) && sequence_)
    sequence_->InsertAfter(before, number);
}

void Order::AddKey(std::uint32_t number) {
  if (!definition_.custom)
    throw EngineError(kAdsBadArgument,
                      "The index \"" + definition_.tag + "\" takes its keys from the table alone.");
  KeyChange change;
  change.order = this;
  change.enters = true;
  change.new_key = Keys().Full(table_.Look(number));
  file_.RequireChangeable();
  file_.SetChanging(true);
  table_.Touch();
  Apply(change, number);
  file_.SetChanging(false);
}

}  // namespace quillbox
