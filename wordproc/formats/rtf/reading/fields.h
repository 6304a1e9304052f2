#pragma once

#include "wordproc/formats/rtf/reading/field_instruction.h"
#include "wordproc/formats/rtf/reading/paragraphs.h"
#include "wordproc/formats/rtf/reading/pictures.h"

namespace quillbox::wp::rtf {

// Fields and insert points. A field that this program computes becomes an object; of any other
// the text that its writer computed is kept.
class Fields {
 public:
  Fields(Reading& reading, Paragraphs& paragraphs, Pictures& pictures)
      : reading_(reading), paragraphs_(paragraphs), pictures_(pictures) {}

  void Begin(const Command& command);  // a destination
  void InsertFieldObject(const FieldInstruction& instruction, const TWPCharAttrRecord& attr);
  void InsertNumberedPoint(int number);

 private:
  struct Field {
    FieldInstruction instruction;
    TWPCharAttrRecord attr;
    std::string format;
    bool result_kept = false;
    int entries_before = 0;
    const TWPParRecord* begins_in = nullptr;
  };
  void BeginField();
  void EndInstruction(std::u16string_view instruction);
  void BeginResult(bool starred);
  void EndField();
  void ProcessFieldInstruction(const Field& field);
  void InsertPageReference(const Field& field);
  void InsertSymbol(const Field& field);
  int InsertPointNamed(const std::string& name);

  Reading& reading_;
  Paragraphs& paragraphs_;
  Pictures& pictures_;
  std::vector<Field> open_;
};

}  // namespace quillbox::wp::rtf
