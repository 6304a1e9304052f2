#pragma once

#include <memory>
#include <string>

#include "platform/ui/printers.h"
#include "platform/ui/src/qt_all.h"

namespace quillbox {

struct TPrinter::Impl {
  QPrinter& Device();  // made when first asked for: looking for printers takes time
  void Renew();
  void Close();
  void SendPaperSource();

  std::unique_ptr<QPrinter> device;
  std::unique_ptr<QPainter> painter;
  std::unique_ptr<TCanvas> canvas;
  std::string output;     // the PDF file wanted; empty: a real printer
  std::string temporary;  // where it is being printed
  TPaperSource source = TPaperSource::Default;
  int page = 0;
  bool aborted = false;
};

}  // namespace quillbox
