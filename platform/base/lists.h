#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/component.h"
#include "platform/base/streams.h"

namespace quillbox {

// A list of texts, each with an object slot (the objects are borrowed). The
// virtual operations are those that descendants replace; everything else is
// built on them. Wrong indexes raise "List index out of bounds (%d)".
class TStrings : public TPersistent {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  virtual int GetCount() const = 0;
  virtual std::string Get(int index) const = 0;
  virtual void Put(int index, const std::string& text);
  virtual TObject* GetObject(int index) const { return nullptr; }
  virtual void PutObject(int index, TObject* object) {}
  virtual int Add(const std::string& text);
  virtual int AddObject(const std::string& text, TObject* object);
  virtual void Insert(int index, const std::string& text) = 0;
  virtual void InsertObject(int index, const std::string& text, TObject* object);
  virtual void Delete(int index) = 0;
  virtual void Clear() = 0;
  virtual void Exchange(int a, int b);
  virtual void Move(int from, int to);
  virtual int IndexOf(const std::string& text) const;  // ignores case
  virtual std::string GetTextStr() const;              // every line with CR LF
  virtual void SetTextStr(std::string_view text);      // takes CR LF, CR and LF
  virtual void LoadFromStream(TStream& stream);
  virtual void SaveToStream(TStream& stream) const;
  void LoadFromFile(const std::string& name);
  void SaveToFile(const std::string& name) const;  // written beside the old file and swapped in

  bool Empty() const { return GetCount() == 0; }
  std::string operator[](int index) const { return Get(index); }
  int IndexOfObject(const TObject* object) const;
  int IndexOfName(const std::string& name) const;  // lines "name=value"
  std::string GetValue(const std::string& name) const;
  void AddStrings(const TStrings& other);
  std::string GetCommaText() const;
  void SetCommaText(std::string_view text);

  // Nothing is reported between the two; one change afterwards.
  void BeginUpdate();
  void EndUpdate();
  bool Updating() const { return update_count_ > 0; }

  void Assign(const TPersistent& source) override;
  void DefineProperties(TFiler& filer) override;  // "Strings"

 protected:
  virtual void SetUpdateState(bool updating) {}
  [[noreturn]] static void IndexError(int index);

 private:
  int update_count_ = 0;
};

enum class TDuplicates { Ignore, Accept, Error };

class TStringList : public TStrings {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  int GetCount() const override { return static_cast<int>(items_.size() + recent_.size()); }
  std::string Get(int index) const override;
  const std::string& Text(int index) const;               // the same without a copy
  void Put(int index, const std::string& text) override;  // refused in a sorted list
  TObject* GetObject(int index) const override;
  void PutObject(int index, TObject* object) override;
  int Add(const std::string& text) override;  // in its place when sorted
  int AddObject(const std::string& text, TObject* object) override;
  void Insert(int index, const std::string& text) override;  // refused in a sorted list
  void Delete(int index) override;
  void Clear() override;
  void Exchange(int a, int b) override;
  int IndexOf(const std::string& text) const override;

  // The place of `text` in a sorted list, or where it belongs.
  virtual bool Find(const std::string& text, int& index) const;
  virtual void Sort();
  void CustomSort(const std::function<bool(const std::string&, const std::string&)>& less);  // stable

  bool GetSorted() const { return sorted_; }
  void SetSorted(bool sorted);
  void SetCaseSensitive(bool on) { case_sensitive_ = on; }
  TDuplicates Duplicates = TDuplicates::Ignore;

  TNotifyEvent OnChange;

 protected:
  virtual int CompareStrings(const std::string& a, const std::string& b) const;  // collation
  virtual void Changed();
  void SetUpdateState(bool updating) override;

 private:
  struct Item {
    std::string text;
    TObject* object = nullptr;
  };
  size_t Place(const std::vector<Item>& items, const std::string& text) const;
  std::vector<Item>& Items() const;  // with all of them in place
  Item& At(int index) const;

  // Additions to a sorted list gather in a short list of their own, sorted too, and
  // move into the long one together: many of them would be slow one by one.
  mutable std::vector<Item> items_;
  mutable std::vector<Item> recent_;
  bool sorted_ = false;
  bool case_sensitive_ = false;
};

// Ordered items that belong to one owner. An item takes itself out when it dies.
class TCollection;
class TCollectionItem : public TPersistent {
 public:
  explicit TCollectionItem(TCollection* collection);
  ~TCollectionItem() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  TCollection* Collection() const { return collection_; }
  int GetIndex() const;
  virtual std::string GetDisplayName() const { return ClassName(); }

 private:
  friend class TCollection;
  TCollection* collection_ = nullptr;
};

class TCollection : public TPersistent {
 public:
  using Factory = std::function<TCollectionItem*(TCollection*)>;
  explicit TCollection(Factory factory, TPersistent* owner = nullptr);
  ~TCollection() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  int Count() const { return static_cast<int>(items_.size()); }
  TCollectionItem* Items(int index) const;
  TCollectionItem* const* begin() const { return items_.data(); }
  TCollectionItem* const* end() const { return items_.data() + items_.size(); }
  TCollectionItem* Add();
  void Delete(int index);
  void Clear();
  TPersistent* GetOwner() const { return owner_; }
  void Assign(const TPersistent& source) override;  // item by item

 private:
  friend class TCollectionItem;
  Factory factory_;
  TPersistent* owner_;
  std::vector<TCollectionItem*> items_;
};

}  // namespace quillbox
