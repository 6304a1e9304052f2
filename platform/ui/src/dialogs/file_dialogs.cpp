#include "platform/base/files.h"
#include "platform/base/links.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/dialogs/dialog_place.h"
#include "platform/ui/src/dialogs/file_types.h"

namespace quillbox {
namespace {

// The dialog finds files by letter case; users do not.
QString AnyCase(const std::string& pattern) {
  QString result;
  for (const QChar c : ToQString(pattern)) {
    if (c.isLetter())
      result += '[' + c.toLower() + c.toUpper() + ']';
    else
      result += c;
  }
  return result;
}

// Begins with a pattern that no name fits: by the first one the toolkit would change the ending
// of the typed name, and take the ".2" of "wave 1.2" for one.
QString NameFilter(const FilterEntry& type) {
  QString patterns = "/";
  for (const std::string& pattern : type.patterns) patterns += ' ' + AnyCase(pattern);
  return ToQString(type.label) + " (" + patterns + ')';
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

// An existing file, in whatever letters its name is typed. A link is replaced itself, not what it leads to.
bool MayReplace(const std::string& name) {
  if (!FileExists(name)) return true;
  const std::string found = ExtractFileName(NameToSystem(name));
  JudgeFile(name, JoinPath(RealPath(ExtractFileDir(name)), found));
  return ConfirmLoss("The file \"" + NameFromSystem(found) + "\" exists already. Do you want to replace it?");
}

// "Figure.tif" is no name for a PNG file. Endings that no program knows are parts of the name.
bool WantsAnotherType(const std::string& typed, const std::string& name, const std::vector<FilterEntry>& types) {
  if (name == typed) return false;
  const QString ending = QMimeDatabase().suffixForFileName(ToQString(ExtractFileName(typed)));
  if (ending.isEmpty()) return false;
  std::string known;
  for (const FilterEntry& type : types)
    if (!type.endings.empty()) known += "\r\n" + type.label + " (" + type.endings.front() + ")";
  ShowMessage("This cannot be saved as a file of the type \"." + FromQString(ending) +
              "\". Choose one of these:" + known);
  return true;
}

// Gives the dialog the file that is meant by what was typed. False: she chooses again.
bool TakeName(TFileDialog& dialog, const std::vector<FilterEntry>& types, const std::string& typed) {
  const std::string ending = dialog.DefaultExt.empty() ? std::string() : '.' + dialog.DefaultExt;
  const TypedFile file = FileToSave(typed, types, static_cast<size_t>(dialog.FilterIndex - 1), ending);
  if (dynamic_cast<TSaveDialog*>(&dialog)) {
    if (WantsAnotherType(typed, file.name, types) || !MayReplace(file.name)) return false;
    dialog.FilterIndex = static_cast<int>(file.type) + 1;
    dialog.FileName = file.name;
  } else {
    dialog.FileName = FileExists(file.name) && !FileExists(typed) ? file.name : typed;
  }
  return true;
}

// The toolkit remembers them for all its programs, also when one of them has left none.
QList<QUrl> UsualPlaces(const QFileDialog& window) {
  const QList<QUrl> remembered = window.sidebarUrls();
  return remembered.isEmpty() ? QList<QUrl>{QUrl("file:"), QUrl::fromLocalFile(QDir::homePath())} : remembered;
}

class FileWindow : public QFileDialog {
 public:
  FileWindow(TFileDialog& dialog, const std::vector<FilterEntry>& types)
      : QFileDialog(DialogOwner()), dialog_(dialog), types_(types) {
    const bool saving = dynamic_cast<TSaveDialog*>(&dialog) != nullptr;
    setOption(HideNameFilterDetails);  // before a filter is chosen: it chooses the first one again
    setOption(DontConfirmOverwrite);   // our own question knows the whole name
    setAcceptMode(saving ? AcceptSave : AcceptOpen);
    setFileMode(saving ? AnyFile : ExistingFile);
    setWindowTitle(ToQString(dialog.Title.empty() ? (saving ? "Save as" : "Open") : dialog.Title));
    name_ = findChild<QLineEdit*>("fileNameEdit");
    type_ = findChild<QComboBox*>("fileTypeCombo");
    ShowTypes();
    ShowPlace();
    if (!saving) setDefaultSuffix(ToQString(dialog.DefaultExt));
    if (saving) connect(this, &QFileDialog::filterSelected, this, [this] { Guarded([this] { TypeChosen(); }); });
  }

  ~FileWindow() override { setSidebarUrls(usual_places_); }

  void accept() override {
    const QString file = ChosenFile();
    if (file.isEmpty() || QFileInfo(file).isDir()) return QFileDialog::accept();  // goes there
    Guarded([&] {
      dialog_.FilterIndex = type_->currentIndex() + 1;
      if (!TakeName(dialog_, types_, NameFromSystem(file.toStdString()))) return;
      if (acceptMode() == AcceptSave || FileExists(dialog_.FileName)) return QDialog::accept();
      QFileDialog::accept();  // says when there is no such file
    });
  }

 private:
  // For a typed name the toolkit sometimes gives the folder that is shown, as its list has it selected.
  QString ChosenFile() const {
    const QString chosen = selectedFiles().value(0);
    const bool is_shown_folder = chosen == directory().absolutePath() && !name_->text().isEmpty();
    return is_shown_folder ? directory().absoluteFilePath(name_->text()) : chosen;
  }

  void ShowTypes() {
    QStringList names;
    for (const FilterEntry& type : types_) names << NameFilter(type);
    if (names.isEmpty()) return;
    setNameFilters(names);
    selectNameFilter(names.value(dialog_.FilterIndex - 1, names.front()));
  }

  void ShowPlace() {
    const std::string folder = dialog_.InitialDir.empty() ? ExtractFileDir(dialog_.FileName) : dialog_.InitialDir;
    setDirectory(QString::fromStdString(NameToSystem(folder.empty() ? DocumentsFolder() : folder)));
    QList<QUrl> places = usual_places_;
    for (const std::string& place : dialog_.Places)
      places << QUrl::fromLocalFile(QString::fromStdString(NameToSystem(place)));
    setSidebarUrls(places);
    if (!dialog_.FileName.empty())
      selectFile(QString::fromStdString(NameToSystem(ExtractFileName(dialog_.FileName))));
  }

  void TypeChosen() {
    const std::string typed = NameFromSystem(name_->text().toStdString());
    const std::string renamed = FollowType(typed, types_, static_cast<size_t>(type_->currentIndex()));
    if (renamed != typed) name_->setText(QString::fromStdString(NameToSystem(renamed)));
  }

  TFileDialog& dialog_;
  const std::vector<FilterEntry>& types_;
  const QList<QUrl> usual_places_ = UsualPlaces(*this);
  QLineEdit* name_;
  QComboBox* type_;
};

bool Choose(TFileDialog& dialog) {
  const std::vector<FilterEntry> types = FilterEntries(dialog.Filter);
  if (TFileDialog::Answer) {
    const std::string typed = TFileDialog::Answer(dialog);
    return !typed.empty() && TakeName(dialog, types, typed);
  }
  FileWindow window(dialog, types);
  window.resize(780, 500);
  FitColumns(window);
  return RunOverOwner(window) == QDialog::Accepted;
}

}  // namespace

std::function<std::string(TFileDialog&)> TFileDialog::Answer;

bool TOpenDialog::Execute() { return Choose(*this); }
bool TSaveDialog::Execute() { return Choose(*this); }

}  // namespace quillbox
