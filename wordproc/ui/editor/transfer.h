#pragma once

#include <string>
#include <vector>

#include "wordproc/ui/base/part.h"

namespace quillbox::wp {

// clang-format off
enum TWPClipboardOption : std::uint8_t {
  wpcoDontPasteRTF, wpcoDontPasteANSI, wpcoPasteHTMLWhenAvailable, wpcoDontPasteGraphics, wpcoDontCopyRTF,
  wpcoDontCopyANSI, wpcoPreserveBorders, wpcoPreserveShading, wpcoPreserveIndents, wpcoDontAutoAppendSpace,
};
// clang-format on
using TWPClipboardOptions = EnumSet<TWPClipboardOption>;

enum TDragState { dsDragEnter, dsDragLeave, dsDragMove };

// Text on its way out of the editor and into it: clipboard, drag and drop, files from the desktop.
class EditorTransfer : public EditorPart {
 public:
  using PartOf::PartOf;

  // ---- The clipboard ----
  bool CopyTextToClipboard(bool whole_text);  // whether anything was put there
  void Cut();
  void Paste();
  void ReportEditState();

  // ---- Dragging. Points are pixels of the client area. ----
  void HandleDragOver(TObject* source, TPoint at, bool& accept);
  void HandleDragDrop(TObject* source, TPoint at);
  TDragState DragState() const { return drag_state_; }  // for OnDragOver; a cancelled drag leaves without a source
  void FollowDrag();  // from a timer: scrolls near the edges, and notices that the drag has left
  static constexpr int kDragTimer = 2;
  void DropFiles(const std::vector<std::string>& names, TPoint at);

  TWPClipboardOptions ClipboardOptions;
  std::string NameOnClipboard;  // a format that tells others where the copied text is from
  bool DragAndDropSupport = true;
  TEvent<bool& /*do it*/> OnBeforeCopyEvent;
  TEvent<bool& /*do it*/> OnBeforeCutEvent;  // without it a cut asks the former
  TBeforePasteEvent OnBeforePasteEvent;
  TEvent<bool /*something is selected*/, bool /*something can be pasted*/> EditStateEvent;
  TEvent<const std::string& /*name*/, bool& /*proceed*/> OnDropFile;

 private:
  struct Piece {
    std::string reader;  // the name of its class
    std::string bytes;
  };

  bool Permits(const TEvent<bool&>& question) const;
  bool Copy(bool whole_text);
  std::string Written(const std::string& writer_class, bool whole_text);
  Piece TextOnClipboard() const;
  bool FitsIntoTable(const Piece& piece) const;
  void DropEmptyLinesBeforeCursor();
  bool Insert(const Piece& piece, UndoAction action, bool part_words);
  TSize FittedIntoPage(TSize size) const;
  void InsertPicture();
  bool InsertCopiedObject();
  void EndDragOver();
  TextPos DropPlace(TPoint at) const;
  void DropOwnSelection(TextPos place);
  void DropSelectionOf(TWPCustomRtfEdit& source, TextPos place);
  void InsertFile(const std::string& name);
  void PlaceCursor(TextPos place);
  void TellDragOver(TObject* source, TPoint at, bool& accept);

  // Of two half paragraphs that a cut has joined, the second: pasted paragraphs part them again.
  struct JoinedHalf {
    unsigned par = 0;  // by its Id
    int length = 0;
    ParProperties layout;
  };
  JoinedHalf joined_;
  TDragState drag_state_ = dsDragLeave;
};

// The page, or the marked part of it, in what the clipboard holds as HTML.
std::string HtmlOfClipboardData(std::string_view data);

}  // namespace quillbox::wp
