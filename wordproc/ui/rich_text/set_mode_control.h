#pragma once

#include <string>

#include "wordproc/ui/base/part.h"

namespace quillbox::wp {

// The attributes at the cursor. Getters read the writing attribute and the paragraph whose format
// the tools show; setters change the selection, or the place of the cursor, in one undo step. They
// neither ask CanEdit nor call Changed: put the editor's ApplyEdit around them.
class TWPSetModeControl : public TPersistent, public RichTextPart {
 public:
  explicit TWPSetModeControl(TWPCustomRichText& editor);
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;  // the attributes of another one

  // Several setters, one change.
  void BeginChange() { ++lock_count_; }
  void EndChange();
  void ApplyChanges();

  // ---- Characters. Colours are indexes of the document's table. ----
  WrtStyle GetStyle() const { return text_.CurrentAttr.Style; }
  void SetStyle(WrtStyle style);
  void IncludeStyle(WrtStyle style);
  int GetColor() const;
  void SetColor(int index);
  int GetBKColor() const;
  void SetBKColor(int index);
  std::string GetFontName() const;
  void SetFontName(const std::string& name);
  int GetFontNr() const { return text_.CurrentAttr.Font; }
  void SetFontNr(int slot);
  int GetSize() const;
  void SetSize(int points);

  // ---- Paragraphs. Measures are twips. ----
  const TWPParRecord& ShownParagraph() const;
  TParAlign GetAlignment() const { return ShownParagraph().Align; }
  void SetAlignment(TParAlign align);
  TParVertAlign GetVertAlignment() const;
  void SetVertAlignment(TParVertAlign align);
  int GetIndentLeft() const { return ShownParagraph().IndentLeft; }
  void SetIndentLeft(int twips);
  int GetIndentRight() const { return ShownParagraph().IndentRight; }
  void SetIndentRight(int twips);
  int GetIndentFirst() const { return ShownParagraph().IndentFirst; }
  void SetIndentFirst(int twips);
  void IncIndent() { Request(ParChange::IncIndent); }
  void DecIndent() { Request(ParChange::DecIndent); }
  int GetSpaceBefore() const { return ShownParagraph().SpaceBefore; }
  void SetSpaceBefore(int twips);
  int GetSpaceAfter() const { return ShownParagraph().SpaceAfter; }
  void SetSpaceAfter(int twips);
  int GetSpaceBetween() const { return ShownParagraph().SpaceBetween; }
  void SetSpaceBetween(int twips);
  bool GetMultSpaceBetween() const { return ShownParagraph().Has(parMultSpacing); }
  void SetMultSpaceBetween(bool on) { RequestFlag(parMultSpacing, on, ParChange::MultSpacing); }
  int GetParColor() const { return ShownParagraph().Color; }
  void SetParColor(int index);
  int GetParShading() const { return ShownParagraph().Shading; }
  void SetParShading(int percent);
  int GetParId() const { return ShownParagraph().ParId; }
  void SetParId(int id);
  std::string GetStyleName() const;
  void SetStyleName(const std::string& name);
  bool GetParProtect() const { return ShownParagraph().Has(parProtected); }
  void SetParProtect(bool on) { RequestFlag(parProtected, on, ParChange::Protected); }
  bool GetParKeep() const { return ShownParagraph().Has(parKeepTogether); }
  void SetParKeep(bool on) { RequestFlag(parKeepTogether, on, ParChange::KeepTogether); }
  bool GetParKeepNext() const { return ShownParagraph().Has(parKeepWithNext); }
  void SetParKeepNext(bool on) { RequestFlag(parKeepWithNext, on, ParChange::KeepWithNext); }
  void SetBorderRecord(const ParBorders& borders);
  const TabSet& GetTabs() const { return ShownParagraph().Tabs; }

  // ---- Lists and outline ----
  int GetNumberStyle() const { return ShownParagraph().Number; }
  void SetNumberStyle(int number);
  int GetOutlineLevel() const { return ShownParagraph().NumLevel; }
  void SetOutlineLevel(int level);
  TWPNumberStyle GetOutlineStyle() const;
  void SetOutlineStyle(TWPNumberStyle kind);  // takes a style of that kind that is there, or adds one
  TWPRTFNumberingStyle* GetExNumberStyle() const;
  void SetExNumberStyle(const TWPRTFNumberingStyle* style);
  int GetNumberStart() const { return text_.Cursor.par->NumberStart; }
  void SetNumberStart(int value);  // of the cursor's paragraph alone
  bool GetOutlineMode() const { return ShownParagraph().Has(parIsOutline); }
  void SetOutlineMode(bool on);
  bool GetOutlineBreak() const { return ShownParagraph().Has(parOutlineBreak); }
  void SetOutlineBreak(bool on) { RequestFlag(parOutlineBreak, on, ParChange::OutlineBreak); }

  // ---- Tables; outside them empty or 0 ----
  std::string GetCellName() const;
  void SetCellName(const std::string& name);
  std::string GetCellCommand() const;
  void SetCellCommand(const std::string& command);
  int GetCellFormat() const;
  void SetCellFormat(int value);
  std::string GetTableName() const;
  void SetTableName(const std::string& name);

 private:
  void Request(ParChange change);
  void Request(AttrChange change);
  void RequestFlag(ParFlag flag, bool on, ParChange change);
  void RequestValue(int ParProperties::*field, int value, ParChange change);
  int NumberingOfKind(TWPNumberStyle kind);
  const TWPCell* CursorCell() const;

  TWPCharAttrRecord new_attr_;
  ParProperties new_par_;
  AttrChanges char_mask_;
  ParChanges par_mask_;
  int lock_count_ = 0;
};

}  // namespace quillbox::wp
