#pragma once

#include "charting/editors/forms/editor_form.h"
#include "charting/engine/registry/registry.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {

// The modal list of the types of tools.
class TPlotToolsGallery : public TForm {
 public:
  explicit TPlotToolsGallery(TComponent* owner);
  TToolClass ChosenClass() const { return ClassOfItem(LBTool->GetItemIndex()); }
  TListBox* LBTool;
  TButton *BOk, *BCan;

 private:
  TToolClass ClassOfItem(int item) const { return item < 0 ? nullptr : types_.at(item).tool_class; }
  std::vector<TPlotToolType> types_;  // as they are listed
};

// The tools of a chart, with the editor of the selected one.
class TFormPlotTools : public TForm {
 public:
  TFormPlotTools(TComponent* owner, TCustomChart& chart);
  void LBToolsClick();  // shows the selected tool anew
  TEditorForm* ToolEditor() const { return editor_; }

  TListBox* LBTools;
  TButton *BAdd, *BDelete;
  TCheckBox* CBActive;
  TButton *BMoveUp, *BMoveDown;
  TPanel* Panel1;

 private:
  TPlotCustomTool* ToolAt(int item) const;
  TPlotCustomTool* SelectedTool() const { return ToolAt(LBTools->GetItemIndex()); }
  void FillTools(int item_to_select);
  void DropEditor();
  void EnableButtons();
  void AddTool();
  void DeleteTool();
  void MoveTool(int step);

  TCustomChart& chart_;
  TEditorForm* editor_ = nullptr;
};

}  // namespace quillbox::chart
