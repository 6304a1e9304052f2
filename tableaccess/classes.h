#pragma once

namespace quillbox {

// Lets a component stream make tables, queries, connections and data sources by their class names. Only for
// forms of one's own: a stranger's stream could then open whatever it names. The program never calls it.
void RegisterTableClasses();

}  // namespace quillbox
