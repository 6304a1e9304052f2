#include "wordproc/ui/rich_text/files.h"

#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/links.h"
#include "platform/base/numbers.h"
#include "platform/base/shared_save.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/forms.h"
#include "wordproc/document/defs/messages.h"
#include "wordproc/document/io/format_choice.h"
#include "wordproc/formats/formats.h"
#include "wordproc/formats/lost_format.h"
#include "wordproc/ui/base/context.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

// In the dialogs' list.
constexpr int kRtfFilter = 1;
constexpr int kHtmlFilter = 2;
constexpr int kTextFilter = 3;

int FilterOfFormat(const std::string& format) {
  return SameText(format, "HTML") ? kHtmlFilter : SameText(format, "ANSI") ? kTextFilter : kRtfFilter;
}

// Whether the name tells the format, and the setting is no writer of the program's own.
bool NameDecidesFormat(const std::string& name, const std::string& format) {
  const auto is_among = [](const std::string& text, std::initializer_list<const char*> choices) {
    return std::any_of(choices.begin(), choices.end(), [&](const char* choice) { return SameText(text, choice); });
  };
  return is_among(ExtractFileExt(name), {".RTF", ".HTM", ".HTML", ".TXT"}) &&
         is_among(format, {"RTF", "HTML", "ANSI"});
}

TextFormat FormatOfFile(const std::string& name, const std::string& format) {
  const std::string writer = ChooseWriter(NameDecidesFormat(name, format) ? "AUTO" : format,
                                          UpperCase(ExtractFileExt(name)), TextFormat::Rtf);
  const TDefaultReaderWriter& classes = WPDefaultReaderWriter();
  return writer == classes.HTMLWriter   ? TextFormat::Html
         : writer == classes.TextWriter ? TextFormat::Plain
                                        : TextFormat::Rtf;
}

}  // namespace

void EditorFiles::SetLastFileName(const std::string& name) {
  text_.Io.LastFileName = name;
  last_state_ = StateOfFile(name);
  text_.DoSetStatusString(StatusKind::FileName);
  text_.DoSetStatusString(StatusKind::Folder);
  Fire(OnChangeLastFilename);
}

// ---- Loading ----

bool EditorFiles::ReplaceText(const std::function<IoResult(TWPRTFText&)>& load) {
  TWPRTFTextIo& io = text_.Io;
  io.LastIOResult = IoResult::Failed;
  if (!text_.Body().IsEmpty() || text_.HeaderFooters.HasHeaderFooter()) {  // there is something to lose
    TWPRTFText trial(text_.GetMemoryFormat());
    trial.Io.TextLoadFormat = io.TextLoadFormat;
    trial.Header.LoadOptions = text_.Header.LoadOptions;
    io.LastIOResult = load(trial);
    io.LastErrorMessage = trial.Io.LastErrorMessage;
    if (io.LastIOResult != IoResult::Ok) return false;
  }
  {
    const BulkUpdate bulk(editor_);
    editor_.Clear();
    const IoResult result = load(text_);
    if (result != IoResult::Ok) editor_.Clear();
    io.LastIOResult = result;
    if (result != IoResult::Ok) return false;
    text_.SetCursorPos(0);
    editor_.Display.ApplyBackground();
  }
  editor_.SetCursorPosition(0);
  editor_.Tools.Reconnect();
  editor_.Changed();
  return true;
}

void EditorFiles::LoadFromFile(const std::string& name) {
  if (ReplaceText([&](TWPRTFText& text) { return OpenDocumentFile(text, name); })) SetLastFileName(name);
}

bool EditorFiles::OpenDialog() {
  editor_.SetWorkOnText(TextLayer::Body);
  if (open_dialog_busy_) return false;
  const ScopedValue busy(open_dialog_busy_, true);
  // Changes that she gives up for another text are still unsaved if none comes.
  if (!editor_.GetReadOnly() && !OfferToSave()) return false;
  text_.Io.LastIOResult = IoResult::Refused;
  if (!editor_.CanEdit()) return false;
  try {
    const auto& procedure = WPContext().OpenProcedure;
    if (!(procedure ? procedure(editor_, false, true, InitialDir) : AskAndLoad())) return false;
  } catch (const Exception& error) {
    text_.Io.LastIOResult = IoResult::Failed;
    ShowErrorBox(error.Message());
    return false;
  }
  editor_.SetModified(false);
  return true;
}

bool EditorFiles::AskAndLoad() {
  TOpenDialog dialog(nullptr);
  dialog.InitialDir = InitialDir;
  dialog.Filter = WPLoadMessage(meFilter);
  dialog.FilterIndex = FilterOfFormat(text_.Io.TextLoadFormat);
  text_.Io.LastIOResult = IoResult::Cancelled;
  if (!dialog.Execute()) return false;
  const WaitCursor waiting;
  LoadFromFile(dialog.FileName);
  if (editor_.IOResult() != IoResult::Ok)
    throw EReadError(Format(WPLoadMessage(meErrorReadingFile), {dialog.FileName}));
  return true;
}

// ---- Saving ----

void EditorFiles::SaveToFile(const std::string& name) {
  text_.Io.SaveToFile(name);
  SetLastFileName(name);
}

// A file that is there already is kept under `kept_name`, if that is given.
bool EditorFiles::SaveTelling(const std::string& name, const std::string& kept_name) {
  std::string& format = text_.Io.TextSaveFormat;
  const ScopedValue by_name(format, NameDecidesFormat(name, format) ? "AUTO" : format);
  try {
    if (CheckName) CheckName(name);
    if (!kept_name.empty()) SaveFile(kept_name, ReadFile(name));
    SaveToFile(name);
  } catch (const EAbort&) {
    text_.Io.LastIOResult = IoResult::Cancelled;
    return false;
  } catch (const Exception& error) {
    text_.Io.LastIOResult = IoResult::Failed;
    ShowErrorBox(error.Message());
    return false;
  }
  editor_.SetModified(false);
  return true;
}

std::string EditorFiles::SaveAsDialog() {
  editor_.SetWorkOnText(TextLayer::Body);
  TSaveDialog dialog(nullptr);
  dialog.InitialDir = InitialDir;
  dialog.Filter = WPLoadMessage(meFilter);
  dialog.FilterIndex = FilterOfFormat(text_.Io.TextSaveFormat);
  dialog.DefaultExt = "RTF";
  dialog.FileName = InitialDir.empty() ? GetLastFileName() : ExtractFileName(GetLastFileName());
  text_.Io.LastIOResult = IoResult::Cancelled;
  if (!dialog.Execute()) return {};
  return AgreesToLosses(dialog.FileName) && SaveTelling(dialog.FileName) ? dialog.FileName : std::string();
}

bool EditorFiles::Save() {
  editor_.SetWorkOnText(TextLayer::Body);
  const std::string name = GetLastFileName();
  if (name.empty()) return !SaveAsDialog().empty();
  std::string kept_name;
  return AgreesToReplaceChanges(name, kept_name) && AgreesToLosses(name) && SaveTelling(name, kept_name);
}

bool EditorFiles::AgreesToReplaceChanges(const std::string& name, std::string& kept_name) {
  if (!FileExists(name) || StateOfFile(name) == last_state_) return true;
  const std::string real = NameBehindLinks(name);
  kept_name = UnusedName(ChangeFileExt(real, " kept" + ExtractFileExt(real)));
  text_.Io.LastIOResult = IoResult::Cancelled;
  return ConfirmYesNo(
      Format("\"%s\" has been changed by another program, and here as well.\r\n\r\nDo you want to replace it with "
             "your version? The other one is kept as \"%s\". If not, \"Save As\" saves yours under another name.",
             {ExtractFileName(name), ExtractFileName(kept_name)}));
}

// Of what the format cannot hold, and of what another program has put into the file.
bool EditorFiles::AgreesToLosses(const std::string& name) {
  const std::string replaced = name == GetLastFileName() && FileExists(name) ? ReadFile(name) : "";
  const std::vector<std::string> lost = PartsLostIn(text_, FormatOfFile(name, text_.Io.TextSaveFormat), replaced);
  if (lost.empty()) return true;
  std::string list;
  for (const std::string& part : lost) list += "\r\n    its " + part;
  text_.Io.LastIOResult = IoResult::Cancelled;
  return ConfirmLoss(
      Format("\"%s\" would lose:\r\n%s\r\n\r\nSave it all the same?", {ExtractFileName(name), list}));
}

bool EditorFiles::AskSaveChanges() {
  if (!OfferToSave()) return false;
  editor_.SetModified(false);
  return true;
}

bool EditorFiles::OfferToSave() {
  text_.Io.LastIOResult = IoResult::Ok;
  if (!editor_.GetModified()) return true;
  editor_.SetWorkOnText(TextLayer::Body);
  switch (MessageDlg(WPLoadMessage(meSaveChangedText), mtConfirmation, mbYesNoCancel)) {
    case mrYes: return Save();
    case mrNo: return true;
    default: text_.Io.LastIOResult = IoResult::Cancelled; return false;
  }
}

}  // namespace quillbox::wp
