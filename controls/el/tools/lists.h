#pragma once

#include <vector>

#include "platform/base/errors.h"
#include "platform/base/object.h"

namespace quillbox::el {

QUILLBOX_ERROR(EElListError, Exception);
QUILLBOX_ERROR(EElStackError, Exception);

// A list that tells of every item that leaves it, and may own them.
class TElList : public TPersistent {
 public:
  ~TElList() override { TElList::Clear(); }
  void Assign(const TPersistent& source) override;

  int Add(TObject* item);
  void Insert(int index, TObject* item);
  virtual TObject* Get(int index) const;
  virtual void Put(int index, TObject* item);
  int IndexOf(const TObject* item) const;
  TObject* Last() const { return items_.empty() ? nullptr : items_.back(); }
  int Remove(TObject* item);  // never frees it; returns where it was, or -1
  virtual void Delete(int index);
  virtual void DeleteRange(int first, int last);
  virtual void Clear();

  int GetCount() const { return static_cast<int>(items_.size()); }
  void SetCount(int count);  // items are dropped without a word
  int GetCapacity() const { return capacity_; }
  void SetCapacity(int capacity);

  bool AutoClearObjects = false;
  TEvent<TObject*> OnDelete;

 protected:
  virtual void Grow();
  virtual void TriggerDeleteEvent(TObject* item);

 private:
  void Drop(int from, int to, bool free_them);
  std::vector<TObject*> items_;
  int capacity_ = 0;
};

class TElStack {
 public:
  void Push(void* item);
  void* Pop();
  void* Items(int index) const { return items_[index]; }
  int GetCount() const { return static_cast<int>(items_.size()); }
  int GetCapacity() const { return capacity_; }
  void SetCapacity(int capacity);

 private:
  std::vector<void*> items_;
  int capacity_ = 0;
};

}  // namespace quillbox::el
