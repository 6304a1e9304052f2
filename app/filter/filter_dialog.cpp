#include "app/filter/filter_dialog.h"

#include <algorithm>

#include "engine/text_functions.h"
#include "platform/base/collation.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"
#include "study/data/filter_condition.h"
#include "workbench/form_parts.h"

namespace quillbox {

using namespace workbench;

namespace {

// A filter may ask for a category that the dictionary no longer offers.
void ChooseCode(TComboBox& list, const std::string& code) {
  int index = 0;
  while (index < list.Items().GetCount() && list.Items().Text(index) != code) ++index;
  if (index == list.Items().GetCount()) list.Items().Add(code);
  list.SetItemIndex(index);
}

std::string CodeOf(const TComboBox& list) { return list.GetItemIndex() > 0 ? list.GetText() : std::string(); }

}  // namespace

TOpFilter::TOpFilter(study::DataFile& data, const std::vector<std::string>& categories, CodesMode codes_counted)
    : data_(data) {
  TColumn* column = MakeDialogFrame(*this, "Case Filter");
  BuildCondition(AddGroup(column, "Variables:"), codes_counted);
  BuildCodes(AddGroup(column, "Codes:"), categories);

  const std::pair<TControl*, const char*> names[] = {
      {variable_, "Variable"},     {comparison_, "Comparison"},
      {value_, "Value"},           {joint_, "Joint"},
      {condition1_, "Condition1"}, {code_list1_, "CodeList1"},
      {code_list2_, "CodeList2"},  {code_boolean_, "CodeBoolean"},
      {contains_, "Contains"},     {does_not_contain_, "DoNotContains"}};
  for (const auto& [control, name] : names) control->SetName(name);

  auto* buttons = Make<TButtonRow>(column);
  AddOkButton(buttons, "&Apply", [this] { Apply(); });
  buttons->AddButton("&Ignore", mrIgnore)->SetHint("Analyse all cases");
  buttons->AddButton("Close", mrCancel);
}

void TOpFilter::BuildCondition(TWinControl* parent, CodesMode codes_counted) {
  auto* builder = Make<TTable>(parent, 5);
  builder->StretchColumn = 2;
  auto* variable = Make<TLabel>(builder, "&Variable");
  auto* comparison = Make<TLabel>(builder, "Comparison");
  auto* value = Make<TLabel>(builder, "Va&lue");
  Make<TLabel>(builder, "Joined by");
  Make<TLabel>(builder);
  variable_ = Make<TComboBox>(builder);
  for (const std::string& name : data_.AllFields()) variable_->Items().Add(name);
  variable_->OnChange = [this](TObject*) { VariableChange(); };
  comparison_ = Make<TComboBox>(builder);
  for (const char* sign : {"=", "<>", "<", ">", "<=", ">=", "contains"}) comparison_->Items().Add(sign);
  comparison_->SetItemIndex(0);
  value_ = Make<TComboBox>(builder, csDropDown);
  value_->SetWidthInChars(28);
  value_->OnDropDown = [this](TObject*) { OfferValues(); };
  joint_ = Make<TComboBox>(builder);
  for (const char* joint : {"AND", "OR"}) joint_->Items().Add(joint);
  joint_->SetItemIndex(0);
  AddButton(builder, "A&dd", "", "Add this comparison to the condition", [this] { AddTerm(); });
  variable->FocusControl = variable_;
  comparison->FocusControl = comparison_;
  value->FocusControl = value_;

  condition1_ = MakeLabelled<TEdit>(parent, "&Condition:");
  condition1_->SetPlaceholder("all cases");
  if (codes_counted != CodesMode::AllText)
    Make<TLabel>(parent, "A condition searches the whole texts, also the passages that are left out of the count.");
  const auto& others = data_.OtherVariables();
  variable_->SetItemIndex(std::max(variable_->Items().IndexOf(others.empty() ? "" : others[0]), 0));
  VariableChange();
}

void TOpFilter::BuildCodes(TWinControl* parent, const std::vector<std::string>& categories) {
  auto* way = Make<TRow>(parent);
  Make<TLabel>(way, "Categories of the dictionary. The text of the case:");
  contains_ = Make<TRadioButton>(way, "Contains");
  does_not_contain_ = Make<TRadioButton>(way, "Does not contain");
  contains_->SetChecked(true);

  std::vector<std::string> codes = {""};
  codes.insert(codes.end(), categories.begin(), categories.end());
  auto* lists = Make<TRow>(parent);
  const auto add = [lists](const std::vector<std::string>& items) {
    auto* list = Make<TComboBox>(lists);
    for (const std::string& item : items) list->Items().Add(item);
    list->SetItemIndex(0);
    return list;
  };
  code_list1_ = add(codes);
  code_boolean_ = add({"OR", "AND", "NOT"});
  code_list2_ = add(codes);
  for (TComboBox* list : {code_list1_, code_list2_}) {
    list->SetStretch(1);
    list->SetDropDownCount(20);
    list->OnChange = [this](TObject*) { UpdateCodes(); };
  }
  if (categories.empty())
    Make<TLabel>(parent,
                 data_.RecordCount() == 0
                     ? "No case passes the present filter, so there are no categories. \"Ignore\" ends it."
                     : "There are no categories: open a categorization dictionary, or count the words first.");
}

void TOpFilter::UpdateCodes() {
  const bool first = code_list1_->GetItemIndex() > 0;
  code_boolean_->SetEnabled(first);
  code_list2_->SetEnabled(first);
}

// The labels of a variable are offered in place of its values.
void TOpFilter::VariableChange() {
  value_->Items().Clear();
  for (const auto& [value, label] : data_.Variables().LabelsOf(variable_->GetText())) value_->Items().Add(label);
  value_->SetText("");
}

void TOpFilter::OfferValues() {
  if (value_->Items().GetCount() > 0) return;
  const WaitCursor cursor;
  value_->Items().BeginUpdate();  // there may be thousands
  for (const std::string& value : data_.ValuesOf(variable_->GetText())) value_->Items().Add(value);
  value_->Items().EndUpdate();
}

void TOpFilter::AddTerm() {
  const std::string variable = variable_->GetText();
  const std::string term = study::ConditionTerm(
      variable, data_.Table1().GetFieldType(variable), comparison_->GetText(),
      data_.Variables().GetRawValues(value_->GetText(), variable), data_.Variables().Find(variable));
  const std::string before(TrimBlanks(condition1_->GetText()));
  condition1_->SetText(study::JoinTerm(before, joint_->GetText(), term));
  value_->SetText("");
}

// A comparison that is set and not added is used all the same. No case has two values at once.
void TOpFilter::Apply() {
  if (!value_->GetText().empty()) {
    if (comparison_->GetText() == "=" && joint_->GetText() == "AND" &&
        study::IsOneValue(condition1_->GetText(), variable_->GetText())) {
      condition1_->SetText("");
    } else if (std::ranges::any_of(study::VariablesIn(condition1_->GetText()),
                                   [&](const std::string& name) { return SameText(name, variable_->GetText()); })) {
      const int answer = MessageDlg(
          Format(
              "The condition asks for %s already:\r\n\r\n%s\r\n\r\nDo you want to replace it by %s %s %s? \"No\" "
              "joins both by %s.",
              {variable_->GetText(), condition1_->GetText(), variable_->GetText(), comparison_->GetText(),
               value_->GetText(), joint_->GetText()}),
          mtConfirmation, mbYesNoCancel);
      if (answer == mrCancel) throw EAbort();
      if (answer == mrYes) condition1_->SetText("");
    }
    AddTerm();
  }
  Chosen();
}

CaseFilter TOpFilter::Chosen() const {
  CaseFilter filter;
  filter.FilterExpression = TrimBlanks(condition1_->GetText());
  if (!filter.FilterExpression.empty() &&
      data_.Table1().EvalTestExpr(filter.FilterExpression) != TAdsExprKind::Logical)
    throw Exception("\"" + filter.FilterExpression +
                    "\" is no condition. A condition compares something, for example AGE>30.");
  filter.FilterCategory1 = CodeOf(*code_list1_);
  if (!filter.FilterCategory1.empty()) filter.FilterCategory2 = CodeOf(*code_list2_);
  filter.CodeBoolean = static_cast<CaseFilter::Boolean>(std::max(code_boolean_->GetItemIndex(), 0));
  filter.DoNotContains = does_not_contain_->GetChecked();
  filter.FilterActive = !filter.FilterExpression.empty() || !filter.FilterCategory1.empty();
  return filter;
}

bool TOpFilter::Ask(CaseFilter& filter) {
  condition1_->SetText(filter.FilterExpression);
  ChooseCode(*code_list1_, filter.FilterCategory1);
  ChooseCode(*code_list2_, filter.FilterCategory2);
  code_boolean_->SetItemIndex(filter.CodeBoolean);
  (filter.DoNotContains ? does_not_contain_ : contains_)->SetChecked(true);
  UpdateCodes();
  const int result = ShowModal();
  if (result == mrOk) filter = Chosen();
  if (result == mrIgnore) filter = {};
  return result == mrOk || result == mrIgnore;
}

}  // namespace quillbox
