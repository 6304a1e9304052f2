#include "controls/entry/hint_chain.h"

namespace quillbox {

THintHandlerChain::THintHandlerChain() {
  if (Application().OnShowHint) AddShowHintHandler(Application().OnShowHint);
}

THintHandlerChain::~THintHandlerChain() {
  if (!handlers_.empty()) Application().OnShowHint = handlers_.front();
}

void THintHandlerChain::AddShowHintHandler(Handler handler) {
  handlers_.push_back(std::move(handler));
  Application().OnShowHint = [this](TObject* sender, THintInfo& info) {
    for (size_t i = handlers_.size(); i > 0; --i) handlers_[i - 1](sender, info);
  };
}

}  // namespace quillbox
