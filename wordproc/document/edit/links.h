#pragma once

#include "wordproc/document/text/chain.h"

// A link is a run of characters with afsHyperLink; the hidden text directly behind it is its target.
namespace quillbox::wp {

bool IsLinkText(TextPos place);
bool IsLinkTarget(TextPos place);  // hidden text; whether a link stands before it is for the caller to know

// Where a text can be cut: not between a link and its target.
int BehindLinkTarget(TextPos place);
// The target that a link needs in its first half too when it is cut at `place`.
StyledText TargetOfCutLink(TextPos place);

}  // namespace quillbox::wp
