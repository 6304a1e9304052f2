#pragma once

#include "gallery/gallery.h"

namespace quillbox {

// A page is made by one function in gallery/page_NAME.cpp. Declare it here and add
// it to the list.
void AddStandardPage(Gallery& gallery);
void AddListsPage(Gallery& gallery);
void AddDrawingPage(Gallery& gallery);
void AddFineDrawingPage(Gallery& gallery);
void AddHandlingPage(Gallery& gallery);
void AddTextPage(Gallery& gallery);
void AddPicturesPage(Gallery& gallery);
void AddGridPage(Gallery& gallery);
void AddResultGridsPage(Gallery& gallery);
void AddCellEditorsPage(Gallery& gallery);
void AddTreesPage(Gallery& gallery);
void AddMemoPage(Gallery& gallery);
void AddSpellingPage(Gallery& gallery);
void AddWordProcessorPage(Gallery& gallery);
void AddNotebookPage(Gallery& gallery);
void AddEntryFieldsPage(Gallery& gallery);
void AddElButtonsPage(Gallery& gallery);
void AddElBoxesPage(Gallery& gallery);
void AddChartsPages(Gallery& gallery);
void AddDialogsPage(Gallery& gallery);

inline void AddAllPages(Gallery& gallery) {
  AddStandardPage(gallery);
  AddListsPage(gallery);
  AddGridPage(gallery);
  AddResultGridsPage(gallery);
  AddCellEditorsPage(gallery);
  AddTreesPage(gallery);
  AddMemoPage(gallery);
  AddSpellingPage(gallery);
  AddWordProcessorPage(gallery);
  AddNotebookPage(gallery);
  AddEntryFieldsPage(gallery);
  AddElButtonsPage(gallery);
  AddElBoxesPage(gallery);
  AddDrawingPage(gallery);
  AddFineDrawingPage(gallery);
  AddHandlingPage(gallery);
  AddTextPage(gallery);
  AddPicturesPage(gallery);
  AddChartsPages(gallery);
  AddDialogsPage(gallery);
}

}  // namespace quillbox
