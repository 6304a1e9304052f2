#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/base/component.h"
#include "platform/base/properties.h"
#include "platform/base/streams.h"

namespace quillbox {

// The binary component stream, signature "TPF0": class name, component name,
// properties (name and typed value), an end mark, the children, an end mark.
// Values carry a type byte, so a reader can skip what it does not know.
enum class ValueType : unsigned char {
  Null = 0,
  List = 1,
  Int8 = 2,
  Int16 = 3,
  Int32 = 4,
  Extended = 5,
  String = 6,
  Ident = 7,
  False = 8,
  True = 9,
  Binary = 10,
  Set = 11,
  LString = 12,
  Nil = 13,
  Collection = 14,
  Single = 15,
  Currency = 16,
  Date = 17,
  WString = 18,
  Int64 = 19,
  UTF8String = 20,
  Double = 21,
};

class TCollection;
class TReader;
class TWriter;

// What DefineProperties sees: it names a part and gives a way to read and one to
// write it. `has_data` false leaves the part out when writing.
class TFiler {
 public:
  virtual ~TFiler() = default;
  virtual void DefineProperty(const std::string& name, const std::function<void(TReader&)>& read,
                              const std::function<void(TWriter&)>& write, bool has_data) = 0;
  virtual void DefineBinaryProperty(const std::string& name, const std::function<void(TStream&)>& read,
                                    const std::function<void(TStream&)>& write, bool has_data) = 0;
};

class TWriter : public TFiler {
 public:
  explicit TWriter(TStream& stream);
  ~TWriter() override;  // flushes

  void WriteRootComponent(TComponent& root);        // with the signature
  void WriteProperties(const TPersistent& object);  // properties and defined parts, without the end mark
  void WriteSignature();
  void WriteInteger(std::int64_t value);
  void WriteFloat(double value);
  void WriteBoolean(bool value);
  void WriteString(const std::string& value);
  void WriteIdent(const std::string& value);
  void WriteListBegin();
  void WriteListEnd();
  void FlushBuffer();

  // Texts beyond ASCII go as UTF-8, so that a reader of another code page has the same letters.
  bool ForAnyCodePage = false;

  void DefineProperty(const std::string& name, const std::function<void(TReader&)>& read,
                      const std::function<void(TWriter&)>& write, bool has_data) override;
  void DefineBinaryProperty(const std::string& name, const std::function<void(TStream&)>& read,
                            const std::function<void(TStream&)>& write, bool has_data) override;

 private:
  void WriteComponent(TComponent& component);
  struct State;
  std::unique_ptr<State> state_;
};

// A stream is outside input: every length is checked against what is left, and
// nesting is bounded. After reading, the stream stands right behind what was read.
class TReader : public TFiler {
 public:
  explicit TReader(TStream& stream);
  ~TReader() override;

  // Reads into `root`, or makes the component that the stream names; the class
  // must descend from `base`. Raises EReadError ("Invalid stream format", ...).
  TComponent* ReadRootComponent(TComponent* root, const ClassInfo& base = TComponent::Info(),
                                TComponent* owner = nullptr);
  void ReadProperties(TPersistent& object);  // up to the end mark
  void ReadSignature();
  std::int64_t ReadInteger();
  double ReadFloat();
  bool ReadBoolean();
  std::string ReadString();
  std::string ReadIdent();
  void ReadListBegin();
  void ReadListEnd();
  bool EndOfList();
  ValueType NextValue();
  void SkipValue();

  // Called with a message for an unknown property or class; true goes on without it.
  std::function<bool(TReader&, const std::string& message)> OnError;

  void DefineProperty(const std::string& name, const std::function<void(TReader&)>& read,
                      const std::function<void(TWriter&)>& write, bool has_data) override;
  void DefineBinaryProperty(const std::string& name, const std::function<void(TStream&)>& read,
                            const std::function<void(TStream&)>& write, bool has_data) override;

 private:
  PropertyValue ReadValue(const PropertyInfo& property);
  void ReadProperty(TPersistent& object);
  void ReadCollection(TCollection& collection);
  void ReadBody(TComponent& component);
  void ReadPrefix();
  void SkipProperties();
  void SkipComponent();
  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace quillbox
