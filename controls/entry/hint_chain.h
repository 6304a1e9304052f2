#pragma once

#include <vector>

#include "platform/ui/forms.h"

namespace quillbox {

// Lets several parties share the application's OnShowHint. The last one registered
// sees a hint first, and the others see what it has changed. A handler that was there
// before stays in use and comes back when the chain goes.
class THintHandlerChain {
 public:
  using Handler = TEvent<THintInfo&>;
  THintHandlerChain();
  ~THintHandlerChain();
  THintHandlerChain(const THintHandlerChain&) = delete;
  THintHandlerChain& operator=(const THintHandlerChain&) = delete;
  void AddShowHintHandler(Handler handler);

 private:
  std::vector<Handler> handlers_;
};

}  // namespace quillbox
