#pragma once

#include <string>

#include "wordproc/ui/base/actions.h"
#include "wordproc/ui/base/part.h"

namespace quillbox::wp {

enum class SpellCheckMode { Check, Thesaurus, AsYouGoOn, AsYouGoOff };
enum class ListKind { Plain, None, Bullets, Arabic, UpperLetters, LowerLetters, UpperRoman, LowerRoman };

struct StyleButton {
  TWPAction action;
  TOneWrtStyle style;
};
inline constexpr StyleButton kStyleButtons[] = {{wpaBold, afsBold},
                                                {wpaItalic, afsItalic},
                                                {wpaUnderline, afsUnderline},
                                                {wpaHyperlinkStyle, afsHyperLink},
                                                {wpaStrikeout, afsStrikeOut},
                                                {wpaSuperscript, afsSuper},
                                                {wpaSubscript, afsSub},
                                                {wpaHidden, afsHidden},
                                                {wpaRTFCode, afsIsRTFCode},
                                                {wpaProtected, afsProtected},
                                                {wpaUppercase, afsUppercaseStyle}};

// What the buttons and lists of a toolbar do.
class EditorCommands : public RichTextPart {
 public:
  using PartOf::PartOf;

  // As a click on its button would: for menus and short cuts.
  void Execute(TWPAction action, const std::string& text = {});
  // Whether that used the click up.
  bool Click(TObject* sender, TWPAction action, bool down, const std::string& text);
  bool Choose(TWpSelNr kind, const std::string& text, int number);  // false: refused

  void SetParagraphShading(int percent, int color);
  void SetNumbering(ListKind kind, int level);
  bool PrintDialog();
  bool PrinterSetupDialog();
  void StartSpellCheck(SpellCheckMode mode);

  TEvent<SpellCheckMode> OnStartSpellCheck;  // the editor checks nothing itself

 private:
  bool Perform(TObject* sender, TWPAction action, bool down, const std::string& text);
  void ApplyChoice(TWpSelNr kind, const std::string& text, int number);
  void ChangeNumbering(ListKind kind, int level);
  void ChangeShading(int percent, int color);
  void Style(TWPAction action, bool down);
  void Align(TWPAction action);
  bool Edit(TWPAction action, bool down);
  bool File(TWPAction action);
  bool View(TWPAction action, bool down);
  void Table(TObject* sender, TWPAction action, bool down);
  void Outline(TWPAction action, bool down);
  void ToggleNumbers();
  void Insert(TWPAction action, const std::string& name);
  void ReadPaperFromPrinter();
};

int ZoomedIn(int percent);  // the next step
int ZoomedOut(int percent);

}  // namespace quillbox::wp
