#pragma once

#include "wordproc/formats/rtf/picture_data.h"
#include "wordproc/formats/text/text_reader.h"

namespace quillbox::wp {

// Reads RTF. Malformed input does not raise: what can be read is kept. The work is done in reading/.
class TWPRtfReader : public TWPTextReader {
 public:
  // The input ended inside a group or at a broken \'hh, or goes on behind its last brace: text may be missing.
  // In the first two cases the load itself answers Incomplete.
  bool BrokeOff() const { return broke_off_; }

  rtf::PictureState PictureState;  // for the object that is reading its data

 protected:
  size_t ReadDocument(std::string_view input) override;

 private:
  bool broke_off_ = false;
};

}  // namespace quillbox::wp
