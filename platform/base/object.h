#pragma once

#include <functional>
#include <string>

namespace quillbox {

class ClassInfo;
class TFiler;

// Anything that can stand in an object slot and be asked what it is.
class TObject {
 public:
  TObject() = default;
  TObject(const TObject&) = delete;
  TObject& operator=(const TObject&) = delete;
  virtual ~TObject() = default;

  // The class's table of published properties (properties.h). Classes without
  // one answer with their nearest ancestor's.
  virtual const ClassInfo& Class() const;
  std::string ClassName() const;
};

// Events: callables with the sender first, tested before they are called:
//   TNotifyEvent OnChange;  ...  if (OnChange) OnChange(this);
template <class... Args>
using TEvent = std::function<void(TObject* sender, Args...)>;
using TNotifyEvent = TEvent<>;

// An object whose state can be copied from another and written to a stream.
class TPersistent : public TObject {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  // Copies what it understands of `source`; what it does not goes to
  // source.AssignTo(*this), which raises "Cannot assign a X to a Y".
  virtual void Assign(const TPersistent& source);
  virtual void AssignTo(TPersistent& target) const;

  // Names the parts that are no plain properties (see filer.h).
  virtual void DefineProperties(TFiler& filer);
};

}  // namespace quillbox
