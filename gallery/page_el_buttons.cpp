// The popup button in all its looks, and the owner-drawn menus.
#include "controls/el/buttons/popup_button.h"
#include "controls/el/menus/menus.h"
#include "gallery/pages.h"

namespace quillbox {
namespace {

using namespace el;

TElPopupMenu* MakeMenu(TWinControl* parent, TDrawStyle style) {
  auto* menu = new TElPopupMenu(parent->ParentForm());
  auto* images = new TImageList(menu);
  images->Add(NamedGlyph("open"));
  menu->SetImages(images);
  menu->SetDrawStyle(style);
  menu->SetIsHTML(style == tdsWindowsXP);
  TElMenuItem& items = menu->Items();
  items.Add("&Open")->SetImageIndex(0);
  items.Items(0)->ShortCut = "Ctrl+F12";
  items.Items(0)->SetDefault(true);
  items.Add("&Ticked")->SetChecked(true);
  items.Add("&Chosen")->SetRadioItem(true);
  items.Items(2)->SetChecked(true);
  items.AddLine();
  items.Add("&Disabled")->Enabled = false;
  TElMenuItem* more = items.Add(menu->GetIsHTML() ? "&More <i>of it</i>" : "&More");
  for (const char* caption : {"One", "Two", "Three", "Next column", "Five"}) more->Add(caption);
  more->Items(3)->SetBreak(mbBarBreak);
  menu->MenuAnimation = style == tdsNormal ? TMenuAnimation{maTopToBottom} : 0;
  return menu;
}

// A menu as it looks when it is open; the right button really opens it.
void AddMenuPicture(TWinControl* row, TDrawStyle style) {
  auto* box = Make<TPaintBox>(row);
  TElPopupMenu* menu = MakeMenu(row, style);
  box->SetMinSize(170, 130);
  box->PopupMenu = menu;
  box->OnPaint = [box, menu](TObject*) {
    for (int i = 0, top = 0; i < menu->Items().Count(); ++i) {
      TElMenuItem* item = menu->Items().Items(i);
      const int height = item->Measure(box->Canvas()).cy;
      item->Draw(box->Canvas(), TRect::Sized(0, top, box->GetWidth(), height), {.selected = i == 0});
      top += height;
    }
  };
}

void AddLook(TWinControl* table, const std::string& name, const std::function<void(TElPopupButton&)>& dress) {
  Make<TLabel>(table, name);
  auto* row = Make<TRow>(table);
  const auto add = [&](const std::string& caption, const std::string& glyph) {
    auto* button = Make<TElPopupButton>(row, caption);
    button->SetGlyph(NamedGlyph(glyph));
    button->SetUseXPThemes(false);
    dress(*button);
    return button;
  };
  add("Open", "open");
  add("Disabled", "save")->SetEnabled(false);
  TElPopupButton* down = add("Switch", "filter");
  down->IsSwitch = true;
  down->SetDown(true);
  TElPopupButton* split = add("Menu", "print");
  split->SetUseArrow(true);
  split->SetPullDownMenu(MakeMenu(row, tdsOfficeXP));
  for (const char* caption : {"One", "Two"}) add(caption, "")->SetGroupIndex(1);
}

void AddLooks(TWinControl* table) {
  AddLook(table, "Themed", [](TElPopupButton& b) { b.SetUseXPThemes(true); });
  AddLook(table, "Raised", [](TElPopupButton& b) { b.SetTextDrawType(tdtRaised); });
  AddLook(table, "Old", [](TElPopupButton& b) { b.SetOldStyled(true); });
  AddLook(table, "Thin, coloured", [](TElPopupButton& b) {
    b.SetThinFrame(true);
    b.SetColor(clSkyBlue);
  });
  AddLook(table, "Flat", [](TElPopupButton& b) { b.SetFlat(true); });
  AddLook(table, "One line", [](TElPopupButton& b) {
    b.SetMoneyFlat(true);
    b.SetMoneyFlatInactiveColor(clBtnShadow);
    b.SetMoneyFlatActiveColor(clHighlight);
  });
}

void AddContents(TWinControl* row) {
  Make<TButton>(row, "Standard")->SetGlyph(NamedGlyph("chart"));
  for (const TButtonLayout layout : {blGlyphLeft, blGlyphRight, blGlyphTop, blGlyphBottom}) {
    auto* button = Make<TElPopupButton>(row, layout == blGlyphRight ? "Two\nlines" : "Chart");
    button->SetGlyph(NamedGlyph("chart"));
    button->SetLayout(layout);
  }
  auto* html = Make<TElPopupButton>(row, "<b>H<sub>2</sub>O</b> and a <a href=\"Clicked\">link</a>");
  html->SetIsHTML(true);
  html->OnLinkClick = [html](TObject*, const std::string& reference) { html->SetCaption(reference); };
}

void AddMenuBar(TWinControl* section) {
  Make<TElPopupButton>(Make<TRow>(section), "A window with such a menu bar...")->OnClick = [](TObject*) {
    TForm form;
    auto* bar = new TElMainMenu(&form);
    bar->SetDrawStyle(tdsOfficeXP);
    bar->Items().Add("&File")->Add("&Close", [&form](TObject*) { form.Close(); })->ShortCut = "Ctrl+W";
    bar->Items().Add("&View")->Add("&Right to left",
                                   [bar](TObject*) { bar->SetRightToLeft(!bar->GetRightToLeft()); });
    form.SetMenu(bar);
    form.SetClientSize(320, 160);
    form.ShowModal();
  };
}

}  // namespace

void AddElButtonsPage(Gallery& gallery) {
  TColumn* page = gallery.AddPage("El buttons");
  AddLooks(Make<TTable>(AddSection(page, "Looks")));
  AddContents(Make<TRow>(AddSection(page, "Contents")));
  TColumn* menus = AddSection(page, "Menus");
  auto* row = Make<TRow>(menus);
  for (const TDrawStyle style : {tdsNormal, tdsOfficeXP, tdsWindowsXP}) AddMenuPicture(row, style);
  AddMenuBar(menus);
}

}  // namespace quillbox
