#pragma once

#include <array>
#include <optional>

#include "platform/ui/std_controls.h"
#include "wordproc/document/edit/queries.h"
#include "wordproc/ui/base/panels.h"
#include "wordproc/ui/base/part.h"
#include "wordproc/ui/base/tool_ctrl.h"

namespace quillbox::wp {

class TWPSetModeControl;

// The editor's side of toolbar, rulers, gutter and scroll bars outside the control. All are
// borrowed, and may die first. Several editors can share them: they show the one that had the focus last.
class EditorTools : public RichTextPart {
 public:
  using PartOf::PartOf;

  TWPCustomToolCtrl* GetWPToolBar() const { return tool_bar_.Get(); }
  void SetWPToolBar(TWPCustomToolCtrl* tool_bar);
  TWPBasicRulerType* GetWPRuler() const { return ruler_.Get(); }
  void SetWPRuler(TWPBasicRulerType* ruler);
  TWPBasicRulerType* GetWPVertRuler() const { return vert_ruler_.Get(); }
  void SetWPVertRuler(TWPBasicRulerType* ruler);
  TWPCustomGutter* GetWPGutter() const { return gutter_.Get(); }
  void SetWPGutter(TWPCustomGutter* gutter);
  TScrollBar* GetExternVerScrollBar() const { return vert_bar_.Get(); }
  TScrollBar* GetExternHorScrollBar() const { return horz_bar_.Get(); }
  void SetExternVerScrollBar(TScrollBar* bar) { BindScrollBar(vert_bar_, bar, true); }
  void SetExternHorScrollBar(TScrollBar* bar) { BindScrollBar(horz_bar_, bar, false); }

  void ConnectTools();  // this editor becomes the active one
  void Reconnect();     // after a load or a zoom: the same, but it takes nothing from another editor
  void DisconnectTools();

  // ---- Buttons. Number 0 is the whole group. ----
  void SetButtonEnabled(int group, int number, bool enabled);
  void SetButtonEnabled(TWPAction action, bool enabled);
  void SetButtonDown(TWPAction action, bool down);
  bool IsButtonEnabled(TWPAction action) const;  // as last set, for menus
  bool IsButtonDown(TWPAction action) const;
  void NoteClick(TWPAction action, bool down);  // the toolbar has moved the button itself

  // ---- Showing the state. The first two tell the tools only what is new. ----
  void RefreshParagraphState();
  void RefreshCharState();
  void ForgetShownState();
  void UpdateToolbarState(UpdateFlags flags);
  void ShowEditState(bool selection_marked, bool clipboard_not_empty);
  void ShowUndoState();
  void UpdateRuler();
  void UpdateRulerPositions();
  void UpdateVertRuler();
  void UpdateExternScrollBar(bool vertical);

  TEvent<TWPSetModeControl&> OnParagraphAttrChange, OnCharacterAttrChange;

 private:
  struct ShownPar {
    ParProperties format;
    std::optional<TWPCell> cell;
    bool cells_selected = false;
    friend bool operator==(const ShownPar&, const ShownPar&) = default;
  };
  struct ShownChars {
    TWPCharAttrRecord attr;
    EnumSet<Differs> mixed;
    bool selected = false;
    bool in_table = false;
    bool in_outline = false;
    friend bool operator==(const ShownChars&, const ShownChars&) = default;
  };
  static constexpr int kGroups = 16;

  // Null also while another editor has it.
  TWPCustomToolCtrl* OwnToolBar() const;
  TWPBasicRulerType* Own(const TRef<TWPBasicRulerType>& ruler) const;
  void TakeToolBar();
  void ReleaseToolBar();
  void LinkRuler(TRef<TWPBasicRulerType>& link, TWPBasicRulerType* ruler);
  void ShowEverything();
  void ShowInList(TWpSelNr kind, const std::string& text, int number);
  void ShowParagraphButtons(const ParProperties& par);
  void ShowStyleButtons(const ShownChars& chars);
  void ShowCharLists(const ShownChars& chars);
  void BindScrollBar(TRef<TScrollBar>& link, TScrollBar* bar, bool vertical);

  TRef<TWPCustomToolCtrl> tool_bar_;
  TRef<TWPBasicRulerType> ruler_, vert_ruler_;
  TRef<TWPCustomGutter> gutter_;
  TRef<TScrollBar> vert_bar_, horz_bar_;
  std::array<std::uint32_t, kGroups> disabled_{}, down_{};
  std::optional<ShownPar> shown_par_;
  std::optional<ShownChars> shown_chars_;
  bool setting_scroll_bar_ = false;
};

}  // namespace quillbox::wp
