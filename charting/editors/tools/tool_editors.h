#pragma once

#include "charting/editors/forms/editor_form.h"

namespace quillbox::chart {

// The editor that a tool names; null when there is none. The tool becomes its subject.
TEditorForm* CreateToolEditor(const std::string& class_name, TComponent* owner);

}  // namespace quillbox::chart
