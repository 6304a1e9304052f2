#pragma once

#include <exception>

#include "platform/base/errors.h"
#include "platform/data/engine/api/handles.h"
#include "platform/data/engine/cursor.h"
#include "platform/data/engine/engine_api.h"
#include "platform/data/engine/engine_error.h"

namespace quillbox {

// Runs the body of a call of the interface. What it raises becomes the last error.
template <class Work>
std::uint32_t Call(Work&& work) {
  try {
    work();
    return kAdsOk;
  } catch (const EngineError& e) {
    return AdsSetLastError(e.Code(), e.what());
  } catch (const EAbort& e) {
    return AdsSetLastError(kAdsStopped, e.what());
  } catch (const std::exception& e) {
    return AdsSetLastError(kAdsFileError, e.what());
  }
}

// A table handle stands for its natural order.
struct OrderTarget {
  Cursor& cursor;
  OrderView* view;
};
OrderTarget ResolveOrder(TAdsHandle handle);
const FieldInfo& ResolveField(Cursor& cursor, const TAdsField& field);  // raises kAdsNoSuchField

}  // namespace quillbox
