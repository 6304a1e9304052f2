#pragma once

#include <array>
#include <vector>

#include "platform/ui/buttons.h"
#include "wordproc/ui/toolbar/flow.h"
#include "wordproc/ui/toolbar/icons.h"
#include "wordproc/ui/toolbar/list_boxes.h"
#include "wordproc/ui/toolbar/tool_panel.h"

namespace quillbox::wp {

struct IconSlot {
  std::string name;  // of its picture
  int id = 0;        // 0 for those of the table
  int group = 0;
  int number = 0;
  friend bool operator==(const IconSlot&, const IconSlot&) = default;
};

class TWPSpeedButton : public TSpeedButton {
 public:
  TWPSpeedButton(TComponent* owner, IconSlot icon);
  TSize PreferredSize() override { return {Side, Side}; }

  const IconSlot Icon;
  int Side = 0;
};

// Who sets the kind to None keeps it from the editor.
using TWPSelectEvent = TEvent<TWpSelNr&, const std::string& /*text*/, int /*number*/>;
using TWPIconSelectEvent =
    TEvent<TWpSelNr&, const std::string& /*picture*/, int /*group*/, int /*number*/, int /*id*/>;

// Lists and icons for one editor at a time, in rows that wrap.
//   auto* bar = Make<TWPToolBar>(column);
//   bar->SetIcons({.Action = {SelOpen, SelSave}});
//   editor->Tools.SetWPToolBar(bar);
class TWPToolBar : public TWPCustomToolPanel {
 public:
  explicit TWPToolBar(TComponent* owner);
  ~TWPToolBar() override;
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();
  void GetChildren(const std::function<void(TComponent*)>& visit) override;  // those that others have put on it

  // ---- What it shows. What stays through a change keeps its state. ----
  TwpTbListboxen GetListBoxes() const { return list_choice_; }
  void SetListBoxes(TwpTbListboxen lists);
  const ListOptions& GetListOptions() const { return list_options_; }
  void SetListOptions(const ListOptions& options);
  const IconChoice& GetIcons() const { return icon_choice_; }
  void SetIcons(const IconChoice& icons);
  void AddIcon(const std::string& name, int id, int group, int number);  // behind those of the table
  void UsePreviewIcons() override;

  struct Look {
    bool FlatButtons = true;
    int ButtonHeight = 0;  // 0: as the font needs
    int WidthBetweenGroups = 4;
    bool KeepGroupsTogether = true;
  };
  const Look& GetLook() const { return look_; }
  void SetLook(const Look& look);

  // By id, or when that is 0 by group and number; number 0 is the first of the group. Null for none.
  TWPSpeedButton* FindIcon(int id, int group, int number) const;
  TWPSpeedButton* FindIcon(TWPAction action) const { return FindIcon(0, GroupOf(action), NumberOf(action)); }
  TWPTBCombo* ListBox(TwpTbListbox kind) const { return lists_[kind]; }

  TWPSelectEvent OnSelection;
  TWPIconSelectEvent OnIconSelection;
  // Of a list. It closed on the entry that it had: not that the keyboard went elsewhere.
  TNotifyEvent OnChange, OnExit;

  // A memo, edit, label or panel that takes on what is chosen. The name is looked up among
  // the components of the parent and its owner.
  TRef<TComponent> UpdateObject;
  std::string UpdateObjectName;

  // ---- From the editor. A negative number enables all of the group but that one. ----
  bool SetIconDown(int id, int group, int number) override;
  bool SetIconUp(int id, int group, int number) override;
  bool EnableIcon(int id, int group, int number, bool enabled) override;
  void UpdateSelection(TWpSelNr kind, const std::string& text, int number) override;
  void UpdateEnabledState() override;
  void UpdateHints();

  TSize PreferredSize() override;
  TSize MinimumSize() override;
  int HeightFor(int width) override { return Arrange(width).size.cy; }
  void CMFontChanged() override;

 protected:
  virtual void TranslateIcon(int& group, int& number) {}  // on its way to the editor
  void AlignControls(TRect& rect) override;
  void CreateWnd() override;

 private:
  void RebuildLists();
  void RebuildIcons();
  void DressButtons();
  std::vector<TControl*> FlowingControls() const;
  Flow Arrange(int width) const;

  void IconClicked(TWPSpeedButton& button);
  void ListChosen(TWPTBCombo& list, bool another);
  TWPCustomRtfEditClass* FocusEditor();
  void ApplyToNamedObject(TWpSelNr kind, const std::string& text, int number);
  void ApplyToUpdateObject(TComponent* component, TWpSelNr kind, const std::string& text, int number);

  TwpTbListboxen list_choice_{SelFontName, SelFontSize, SelFontColor, SelParColor};
  ListOptions list_options_;
  IconChoice icon_choice_;
  std::vector<IconSlot> added_icons_;
  Look look_;
  std::array<TWPTBCombo*, SelParColor + 1> lists_{};
  std::vector<TWPSpeedButton*> buttons_;
};

}  // namespace quillbox::wp
