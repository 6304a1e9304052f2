#pragma once

#include <utility>

#include "wordproc/engine/editing/input.h"

namespace quillbox::wp {

// What the parts of an editor have in common: the editor, its engine and its document.
template <class Editor>
class PartOf {
 public:
  explicit PartOf(Editor& editor) : editor_(editor), engine_(editor.Engine()), text_(engine_.Text) {}
  PartOf(const PartOf&) = delete;
  PartOf& operator=(const PartOf&) = delete;

 protected:
  ~PartOf() = default;

  template <class Event, class... Args>
  void Fire(const Event& event, Args&&... args) const {
    if (event) event(&editor_, std::forward<Args>(args)...);
  }

  Editor& editor_;
  TWPRTFTextInput& engine_;
  TWPRTFText& text_;
};

class TWPCustomRtfEdit;
class TWPCustomRichText;

inline constexpr UpdateFlags kAllUpdates =
    kAttributeUpdates | UpdateFlags{UpdateFlag::Selection, UpdateFlag::Ruler};

using EditorPart = PartOf<TWPCustomRtfEdit>;
using RichTextPart = PartOf<TWPCustomRichText>;

}  // namespace quillbox::wp
