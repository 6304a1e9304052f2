#pragma once

namespace quillbox::chart {

// Lets a component stream make the controls of charts by their class names. Who reads a form calls it.
void RegisterChartEditorClasses();

}  // namespace quillbox::chart
