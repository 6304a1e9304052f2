#pragma once

#include <string>

#include "platform/base/component.h"
#include "platform/base/lists.h"
#include "platform/base/streams.h"

namespace quillbox::wp {

class TWPCustomRtfEdit;

enum class ConverterDirection { Import, Export };

// Reads foreign formats through the converters that the registry names.
class TWPWordConverter : public TComponent {
 public:
  using TComponent::TComponent;
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();

  TWPCustomRtfEdit* GetSource() const;
  void SetSource(TWPCustomRtfEdit* editor);  // receives the document
  int Format = -1;                           // of Converters(); -1: by the file's extension
  bool InsertLoad = false;                   // else it replaces the text
  bool SelectionSave = false;
  std::string GetAsString();
  void SetAsString(const std::string& text);

  static std::string RegistryKey(ConverterDirection direction);
  const TStringList& Converters() const { return converters_; }  // " DOC DOT=library"
  // `filters` gets a line "library=Name|*.doc;*.dot" for each.
  void ListConverters(TStrings* filters, ConverterDirection direction);
  static std::string BuildFilter(const TStrings& filters);

  // 0, or the number of what went wrong. The failure of a converter that `index` names raises.
  int Convert(const std::string& file_name, TMemoryStream& rtf, int index);
  bool ImportFile(const std::string& file_name);  // the text stays unless the new one can be read

 protected:
  virtual void WriteToStream(TStream& stream) {}
  virtual void ReadFromStream(TStream& stream) {}

 private:
  TRef<TComponent> source_;
  TStringList converters_;
};

}  // namespace quillbox::wp
