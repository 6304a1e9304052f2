#include "platform/base/files.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/dialogs/dialog_place.h"

namespace quillbox {
namespace {

struct FilterEntry {
  QString label;     // "Dictionaries (*.cat)"
  QString patterns;  // "*.cat *.dic"
};

// "Dictionaries (*.cat)|*.cat;*.dic|All files|*"
std::vector<FilterEntry> ParseFilter(const std::string& filter) {
  std::vector<FilterEntry> entries;
  const QStringList parts = ToQString(filter).split('|', Qt::SkipEmptyParts);
  for (qsizetype i = 0; i + 1 < parts.size(); i += 2) {
    QString patterns = parts[i + 1];
    patterns.replace(';', ' ').replace("*.*", "*");
    entries.push_back({parts[i], patterns.simplified()});
  }
  return entries;
}

// The dialog finds files by letter case; users do not.
QString AnyCase(const QString& patterns) {
  QString result;
  for (const QChar c : patterns) {
    if (c.isLetter())
      result += '[' + c.toLower() + c.toUpper() + ']';
    else
      result += c;
  }
  return result;
}

// Size, type and date are shown whole; the name takes the rest.
void FitColumns(QFileDialog& window) {
  const auto* files = window.findChild<QTreeView*>();
  if (!files) return;
  files->header()->setStretchLastSection(false);
  files->header()->setResizeContentsPrecision(0);  // by the rows in sight: a folder may be huge
  files->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
  files->header()->setSectionResizeMode(0, QHeaderView::Stretch);
}

int ChosenType(const QFileDialog& window) {
  const auto* types = window.findChild<QComboBox*>("fileTypeCombo");
  return types ? types->currentIndex() : -1;
}

// A file is saved under the ending of the type that the user chooses.
void FollowType(QFileDialog& window, const std::vector<FilterEntry>& filters) {
  const int index = ChosenType(window);
  if (index < 0 || index >= static_cast<int>(filters.size())) return;
  const QString pattern = filters[static_cast<size_t>(index)].patterns.section(' ', 0, 0);
  if (!pattern.startsWith("*.") || pattern.endsWith('*')) return;
  const QString ending = pattern.mid(1);
  window.setDefaultSuffix(ending.mid(1));
  // The toolkit puts the pattern itself behind a name that has an ending already.
  if (auto* edit = window.findChild<QLineEdit*>("fileNameEdit"))
    edit->setText(edit->text().replace(AnyCase(ending), ending));
}

bool Run(TFileDialog& dialog, bool saving, bool overwrite_prompt) {
  const std::vector<FilterEntry> filters = ParseFilter(dialog.Filter);
  QFileDialog window(DialogOwner());
  window.setOption(QFileDialog::DontUseNativeDialog);
  FitColumns(window);
  window.setAcceptMode(saving ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
  window.setFileMode(saving ? QFileDialog::AnyFile : QFileDialog::ExistingFile);
  window.setOption(QFileDialog::DontConfirmOverwrite, !overwrite_prompt);
  window.setWindowTitle(ToQString(dialog.Title.empty() ? (saving ? "Save as" : "Open") : dialog.Title));
  QStringList names;
  for (const FilterEntry& entry : filters) {
    const QString label = entry.label.section(" (", 0, 0);
    names << label + " (" + AnyCase(entry.patterns) + ")";
  }
  if (!names.isEmpty()) {
    window.setNameFilters(names);
    window.selectNameFilter(names.value(dialog.FilterIndex - 1, names.front()));
    window.setOption(QFileDialog::HideNameFilterDetails);
  }
  if (!dialog.DefaultExt.empty()) window.setDefaultSuffix(ToQString(dialog.DefaultExt));
  if (saving) {
    QObject::connect(&window, &QFileDialog::filterSelected, &window, [&] { FollowType(window, filters); });
  }
  const std::string folder = dialog.InitialDir.empty() ? ExtractFileDir(dialog.FileName) : dialog.InitialDir;
  window.setDirectory(QString::fromStdString(NameToSystem(folder.empty() ? DocumentsFolder() : folder)));
  if (!dialog.FileName.empty())
    window.selectFile(QString::fromStdString(NameToSystem(ExtractFileName(dialog.FileName))));
  window.resize(780, 500);
  if (auto* files = window.findChild<QTreeView*>()) {
    files->header()->resizeSection(0, 290);
    files->header()->resizeSection(3, 160);
  }
  if (RunOverOwner(window) != QDialog::Accepted || window.selectedFiles().isEmpty()) return false;
  dialog.FileName = NameFromSystem(window.selectedFiles().front().toStdString());
  dialog.FilterIndex = ChosenType(window) + 1;
  return true;
}

// The window asks about the very name only, but saving finds a file in any letter case.
bool MayReplace(const std::string& name) {
  if (!FileExists(name)) return true;
  const std::string found = ExtractFileName(NameFromSystem(NameToSystem(name)));
  return found == ExtractFileName(name) ||
         ConfirmYesNo("The file \"" + found + "\" exists already. Do you want to replace it?");
}

bool Choose(TFileDialog& dialog, bool saving, bool overwrite_prompt) {
  if (!TFileDialog::Answer) return Run(dialog, saving, overwrite_prompt);
  const std::string name = TFileDialog::Answer(dialog);
  if (name.empty()) return false;
  dialog.FileName = name;
  if (!dialog.DefaultExt.empty() && ExtractFileExt(name).empty()) dialog.FileName += "." + dialog.DefaultExt;
  return true;
}

}  // namespace

std::function<std::string(TFileDialog&)> TFileDialog::Answer;

bool TOpenDialog::Execute() { return Choose(*this, false, false); }
bool TSaveDialog::Execute() {
  return Choose(*this, true, OverwritePrompt) && (!OverwritePrompt || MayReplace(FileName));
}

}  // namespace quillbox
