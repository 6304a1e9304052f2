#pragma once

#include <initializer_list>

#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

// Small services that all chart editors share.
namespace quillbox::chart {

// Embeds a form so that it fills `parent`, and shows it. What it edits becomes its TagObject.
void AddFormTo(TForm& form, TWinControl& parent, TObject* tag);

bool PlotYesNo(const std::string& question);
bool PlotYesNoDelete(const std::string& name);

void AddDefaultValueFormats(TStrings& formats);
std::vector<std::string> LocalValueFormats();  // the same, with the user's own separators
void LoadArrowBitmaps(TBitmap& up, TBitmap& down);
enum class Arrow { Up, Down };
TButton* MakeArrowButton(TWinControl* parent, Arrow arrow, std::function<void()> click);
TButton* MakeButton(TWinControl* parent, const std::string& caption, std::function<void()> click);

// Texts and their objects go to the end of the other list.
void MoveSelectedListItems(TListBox& from, TListBox& to);
void MoveAllListItems(TStrings& from, TStrings& to);

void ShowControls(bool visible, std::initializer_list<TControl*> controls);
void EnableControls(bool enabled, std::initializer_list<TControl*> controls);

// A component that is freed at the end of the scope, whatever owner it has.
struct FreeComponent {
  void operator()(TComponent* component) const { component->Free(); }
};
template <class T>
using Scoped = std::unique_ptr<T, FreeComponent>;

}  // namespace quillbox::chart
