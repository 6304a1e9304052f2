#pragma once

#include <string>
#include <vector>

#include "controls/memo/keyword_memo.h"
#include "platform/ui/printers.h"

namespace quillbox::memo {

// Cuts display lines into pages. A form feed starts a new page, even at the top of one.
class PagePlan {
 public:
  PagePlan(int line_count, int lines_per_page, const std::vector<int>& form_feed_lines);
  int PageCount() const { return static_cast<int>(pages_.size()); }
  struct Lines {
    int first, count;
    friend bool operator==(const Lines&, const Lines&) = default;
  };
  Lines Page(int page) const { return pages_.at(page); }

 private:
  std::vector<Lines> pages_;
};

// Prints the text of a memo with its highlighting. Distances are in inches.
class TKeywordMemoPrinter : public TComponent {
 public:
  using TComponent::TComponent;
  static const ClassInfo& Info();
  const ClassInfo& Class() const override { return Info(); }

  TKeywordMemo* GetMemoToPrint() const { return memo_.Get(); }
  void SetMemoToPrint(TKeywordMemo* memo) { memo_ = memo; }

  float MarginLeft = 0.75F, MarginRight = 0.5F, MarginTop = 0.75F, MarginBottom = 0.75F;
  float LineSpacing = -1.5F;  // negative: in heights of the font
  float HeaderYPos = 0.4F, FooterYPos = 0.4F;
  std::string Header, Footer;  // the first "{p}" becomes the page number
  TAlignment HeaderAlign = taLeftJustify, FooterAlign = taLeftJustify;
  TFont HeaderFont, FooterFont;
  bool LineNumbers = false;
  bool PlainText = false;
  bool WordWrap = true;
  std::string PreviewTitle;  // the name of the print job

  TNotifyEvent OnFormatPrint;  // the sender is the copy that is laid out for the page
  TNotifyEvent OnProgress;     // before each page and after the last
  TNotifyEvent OnPreview;
  bool Aborted = false;  // OnProgress may set it; the job is taken back then

  // The pages of the range, on Printer().
  void Print(const PrintRange& range = {});
  int PageCount() const { return page_count_; }
  int CurrentPage() const { return current_page_; }  // from 0; -1 after printing

 private:
  class Job;
  TRef<TKeywordMemo> memo_;
  int page_count_ = 0;
  int current_page_ = 0;
};

}  // namespace quillbox::memo
