#include "wordproc/formats/rtf/rtf_writer.h"

#include "wordproc/formats/rtf/writing/prologue.h"

// The document, its headers and its paragraphs. Runs and objects are in writing/runs.cpp.
namespace quillbox::wp {

IoResult TWPRTFWriter::SetStream(TStream& stream) {
  Stream = &stream;
  paragraphs_.emplace(rtf_.emplace(*Text, out_), !NoBorders);
  WritePrologue(*rtf_);
  return Flush();
}

IoResult TWPRTFWriter::Write(TStream& stream) {
  if (!Start || !rtf_) return IoResult::Incomplete;
  const bool whole_body = !End && Start == TextPos{Text->Body().First(), 0};
  if (whole_body && !Stores(soNoHeaderText)) WriteHeadersAndFooters();
  return TWPTextWriter::Write(stream);
}

IoResult TWPRTFWriter::WriteEnd(TStream&) {
  if (paragraphs_) paragraphs_->CloseGroup();
  out_ += "\r\n}";
  return Flush();
}

void TWPRTFWriter::WriteHeadersAndFooters() {
  const auto exists = [this](TWPPagePropertyRange range) {
    return Text->HeaderFooters.FindHeaderFooter(range, wpIsHeader) ||
           Text->HeaderFooters.FindHeaderFooter(range, wpIsFooter);
  };
  const bool special = exists(wpraOnLastPage) || exists(wpraNotOnFirstAndLastPages);
  const bool facing = special || exists(wpraOnOddPages) || exists(wpraOnEvenPages);
  const bool title_page = exists(wpraOnFirstPage);
  rtf_->Put("\\endnhere\\sectdefaultcl");
  rtf_->PutIf(special, "\\wpspecialhf");
  rtf_->PutIf(title_page, "\\titlepg");
  rtf_->PutIf(facing, "\\facingp");
  rtf_->PutIf(Text->Header.Page.MarginMirror, "\\margmirror");
  for (const TWPPagePropertyKind kind : {wpIsHeader, wpIsFooter}) {
    if (kind == wpIsFooter && Stores(soNoFooterText)) continue;
    const std::string word = kind == wpIsHeader ? "{\\header" : "{\\footer";
    if (title_page) WriteHeaderFooter(word + "f ", kind, wpraOnFirstPage);
    if (facing) {
      WriteHeaderFooter(word + "r ", kind, special ? wpraOnLastPage : wpraOnOddPages);
      WriteHeaderFooter(word + "l ", kind, special ? wpraNotOnFirstAndLastPages : wpraOnEvenPages);
    } else {
      WriteHeaderFooter(word + " ", kind, wpraOnAllPages);
    }
  }
}

void TWPRTFWriter::WriteHeaderFooter(std::string_view word, TWPPagePropertyKind kind, TWPPagePropertyRange range) {
  const TWPSpecialTextProperty* item = Text->HeaderFooters.FindHeaderFooter(range, kind);
  if (!item) item = Text->HeaderFooters.FindHeaderFooter(wpraOnAllPages, kind);
  if (!item || (item->IsEmpty() && item->Range == wpraOnAllPages)) return;
  out_ += word;
  Walk({item->Chain().First(), 0}, {});
  rtf_->PutIf(!item->Chain().Last()->IsCell(), "\\par");
  paragraphs_->CloseGroup();
  out_ += "}\r\n";
}

void TWPRTFWriter::WriteParagraphStart() {
  if (!InTable()) return paragraphs_->BeginParagraph(*paragraph_);
  if (!std::exchange(row_open_, true)) {
    std::vector<const TWPParRecord*> cells{paragraph_};
    while (RowGoesOn(*cells.back())) cells.push_back(cells.back()->Next());
    paragraphs_->BeginRow(cells);
  }
  paragraphs_->BeginCell(*paragraph_);
}

void TWPRTFWriter::WriteParagraphEnd() {
  CloseRawCode();
  CloseAutoText();
  CloseLink();
  // Other programs would hide the paragraph's end with its last characters.
  rtf_->PutIf(attr_.Style.Has(afsHidden) && !paragraph_->Empty(), "\\plain");
  skipping_target_ = false;
  if (InTable()) {
    row_open_ = RowGoesOn(*paragraph_);
    paragraphs_->EndCell(*paragraph_, !row_open_);
  } else if (more_paragraphs_) {
    out_ += "\\par\r\n";
  }
}

bool TWPRTFWriter::NeedsLines() const {
  return Stores(soWordwrapInformation) || Stores(soPagebreakInformation) || Stores(soHardLineBreaks);
}

void TWPRTFWriter::WriteLineEnd(const LineSpan& line) {
  const bool is_last = line.end >= paragraph_->Length();
  const bool has_own_break = paragraph_->CharAt(line.end - 1) == kLineBreak;
  CloseRawCode();
  if (Stores(soWordwrapInformation)) {
    rtf_->Put("\\wplin", is_last ? -line.height_twips : line.height_twips);
    rtf_->Put(" ");
  }
  rtf_->PutIf(line.starts_page && Stores(soPagebreakInformation), "\\wpnpage ");
  rtf_->PutIf(!is_last && !has_own_break && Stores(soHardLineBreaks), "\\par ");
}

}  // namespace quillbox::wp
