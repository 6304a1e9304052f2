#pragma once

#include <cstddef>
#include <type_traits>

namespace quillbox {

// Memory that grows in place, page by page, without copying: in RAM, or in a
// private work file that the system pages in and out and that vanishes with it.
class PagedMemory {
 public:
  PagedMemory() = default;
  PagedMemory(const PagedMemory&) = delete;
  PagedMemory& operator=(const PagedMemory&) = delete;
  ~PagedMemory() { Release(); }

  void* Data() const { return data_; }
  std::size_t Bytes() const { return bytes_; }
  void Resize(std::size_t bytes);  // raises EFileError when the disk is full
  void Release();
  void UseDisk(bool on);  // releases what there is

 private:
  void* data_ = nullptr;
  std::size_t bytes_ = 0;
  bool on_disk_ = false;
  int fd_ = -1;
};

// A vector of plain values on such memory.
template <class T>
class PagedArray {
  static_assert(std::is_trivially_copyable_v<T>);

 public:
  std::size_t size() const { return size_; }
  T* data() { return static_cast<T*>(memory_.Data()); }
  const T* data() const { return static_cast<const T*>(memory_.Data()); }
  T& operator[](std::size_t i) { return data()[i]; }
  const T& operator[](std::size_t i) const { return data()[i]; }

  void push_back(const T& value) {
    if (size_ == capacity_) Reserve(size_ * 2 + kFirstSize);
    data()[size_++] = value;
  }
  void resize(std::size_t size) {
    if (size > capacity_) Reserve(size);
    size_ = size;
  }
  void shrink_to_fit() { Reserve(size_); }
  void clear() { size_ = capacity_ = 0, memory_.Release(); }
  void UseDisk(bool on) { size_ = capacity_ = 0, memory_.UseDisk(on); }
  std::size_t Bytes() const { return size_ * sizeof(T); }

 private:
  static constexpr std::size_t kFirstSize = 1 << 20;  // pages that nobody touches cost nothing
  void Reserve(std::size_t count) { memory_.Resize(count * sizeof(T)), capacity_ = count; }
  PagedMemory memory_;
  std::size_t size_ = 0;
  std::size_t capacity_ = 0;
};

}  // namespace quillbox
