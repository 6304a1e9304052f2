#pragma once

#include <functional>
#include <string>

#include "platform/base/object.h"
#include "wordproc/document/lists/references.h"
#include "wordproc/document/text/header_footer.h"

namespace quillbox::wp {

class Picture;
class TWPObjectField;
class TWPUndoStack;

enum class StatusKind {
  Progress = 0,
  InsertMode = 5,
  CaretX = 8,
  CaretY = 9,
  Date = 10,
  Time = 11,
  Page = 12,
  Paragraph = 13,
  FontName = 15,
  FileName = 20,
  Folder = 21,
};

using TWPUndoKindChange = TEvent<TWPUndoStack&>;
using TWPSetGaugeValueEvent = TEvent<int /*0..100*/>;
using TWPSetStatusStringEvent = TEvent<StatusKind, const std::string& /*text*/, const std::string& /*value*/>;
using TProtectedChangeEvent = TEvent<const std::u16string& /*text*/, int /*tag*/>;
using TWPOnTextCodeGetTextEvent =
    TEvent<std::string& /*display text*/, TTextObj&, bool /*is opening*/, bool /*is closing*/, TextPos>;
using TWPOnReferenceGetText = TEvent<TTextObj&, std::string& /*display text*/, bool& /*done*/>;
using TWPOnGetSpecialTextEvent =
    TEvent<const PageQuery&, int /*page number*/, bool& /*use this*/, TWPSpecialTextProperty*& /*text*/>;
using TBeforePasteEvent = TEvent<bool& /*do it*/, ParChain& /*what was read; may be changed*/>;
using TWPGetFieldTextEvent = TEvent<TWPObjectField&, std::string& /*text*/, bool& /*done*/>;
using TWPGetFieldBoundsEvent = TEvent<TWPObjectField&, int& /*width*/, int& /*height*/, int& /*base*/>;
using THTMLBitmapRequestEvent = TEvent<const std::string& /*src*/, Picture&>;
using THTMLCreateImageEvent =
    TEvent<TWPObject&, const std::string& /*path*/, std::string& /*file*/, const Picture&>;

// The events that an editor publishes and the document or its formats fire, with the
// host's editor as the sender.
struct DocumentEvents {
  TWPUndoKindChange OnUndoChange;
  TNotifyEvent OnChangeSelection;  // fired by the editor when SelectionChanged is set
  TNotifyEvent SaveForUNDO;
  TNotifyEvent OnAfterLoad;  // of a file, also a failed one
  TBeforePasteEvent OnBeforePaste;
  TWPSetGaugeValueEvent OnSetGaugeValue;
  TWPSetStatusStringEvent OnSetStatusString;
  TProtectedChangeEvent OnProtectedChange;
  TWPOnTextCodeGetTextEvent OnCodeGetText;
  TWPOnReferenceGetText OnReferenceGetText;
  TWPOnGetSpecialTextEvent OnGetSpecialText;
  TWPGetFieldTextEvent OnTextFieldGetText;
  TWPGetFieldBoundsEvent OnTextFieldGetBounds;
  THTMLBitmapRequestEvent OnHTMLBitmapRequest;
  THTMLCreateImageEvent OnHTMLCreateImage;
  TEvent<ObjectPtr& /*may be replaced or dropped*/, bool& /*call again*/> OnTextObjectCheck;
  TEvent<TWPObject&> OnTextObjectDestroying;
  TNotifyEvent OnTabTableFull;

  // These take the place of the document's own rule.
  std::function<bool(TextPos)> OnTestProtection;
  TNotifyEvent OnRenumber;
};

}  // namespace quillbox::wp
