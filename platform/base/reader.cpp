// The single values of a component stream.
#include "platform/base/ansi.h"
#include "platform/base/reader_state.h"

namespace quillbox {

TReader::TReader(TStream& stream) : state_(std::make_unique<State>(stream)) {}
TReader::~TReader() { state_->Synchronize(); }

void TReader::ReadSignature() {
  char signature[4];
  state_->Get(signature, 4);
  if (std::memcmp(signature, "TPF0", 4) != 0) StreamFormatError();
}

ValueType TReader::NextValue() { return static_cast<ValueType>(state_->Peek()); }
bool TReader::EndOfList() { return NextValue() == ValueType::Null; }

void TReader::ReadListBegin() {
  if (state_->Type() != ValueType::List) PropertyValueError();
}

void TReader::ReadListEnd() {
  if (state_->Type() != ValueType::Null) PropertyValueError();
}

std::int64_t TReader::ReadInteger() {
  switch (state_->Type()) {
    case ValueType::Int8: return state_->Number<std::int8_t>();
    case ValueType::Int16: return state_->Number<std::int16_t>();
    case ValueType::Int32: return state_->Number<std::int32_t>();
    case ValueType::Int64: return state_->Number<std::int64_t>();
    default: PropertyValueError();
  }
}

double TReader::ReadFloat() {
  switch (NextValue()) {
    case ValueType::Extended: {
      state_->Type();
      long double value = 0;
      state_->Get(&value, 10);
      return static_cast<double>(value);
    }
    case ValueType::Double:
    case ValueType::Date: state_->Type(); return state_->Number<double>();
    case ValueType::Single: state_->Type(); return state_->Number<float>();
    case ValueType::Currency: state_->Type(); return static_cast<double>(state_->Number<std::int64_t>()) / 10000;
    default: return static_cast<double>(ReadInteger());
  }
}

bool TReader::ReadBoolean() {
  const ValueType type = state_->Type();
  if (type != ValueType::True && type != ValueType::False) PropertyValueError();
  return type == ValueType::True;
}

std::string TReader::ReadString() {
  switch (state_->Type()) {
    case ValueType::String: return state_->ShortText();
    case ValueType::LString: return state_->Bytes(state_->Number<std::int32_t>());
    case ValueType::UTF8String: return Utf8ToAnsi(state_->Bytes(state_->Number<std::int32_t>()));
    case ValueType::WString: {
      const std::string bytes = state_->Bytes(std::int64_t{2} * state_->Number<std::int32_t>());
      std::u16string text(bytes.size() / 2, u'\0');
      std::memcpy(text.data(), bytes.data(), bytes.size());
      return Utf16ToAnsi(text);
    }
    default: PropertyValueError();
  }
}

std::string TReader::ReadIdent() {
  switch (state_->Type()) {
    case ValueType::Ident: return state_->ShortText();
    case ValueType::False: return "False";
    case ValueType::True: return "True";
    case ValueType::Nil: return "nil";
    case ValueType::Null: return "Null";
    default: PropertyValueError();
  }
}

void TReader::SkipValue() {
  const State::Deeper deeper(*state_);
  const auto skip = [this](std::int64_t size) { state_->Bytes(size); };
  switch (state_->Type()) {
    case ValueType::Null:
    case ValueType::False:
    case ValueType::True:
    case ValueType::Nil: break;
    case ValueType::List:
      while (!EndOfList()) SkipValue();
      ReadListEnd();
      break;
    case ValueType::Int8: skip(1); break;
    case ValueType::Int16: skip(2); break;
    case ValueType::Int32:
    case ValueType::Single: skip(4); break;
    case ValueType::Currency:
    case ValueType::Date:
    case ValueType::Double:
    case ValueType::Int64: skip(8); break;
    case ValueType::Extended: skip(10); break;
    case ValueType::String:
    case ValueType::Ident: state_->ShortText(); break;
    case ValueType::LString:
    case ValueType::UTF8String:
    case ValueType::Binary: skip(state_->Number<std::int32_t>()); break;
    case ValueType::WString: skip(std::int64_t{2} * state_->Number<std::int32_t>()); break;
    case ValueType::Set:
      while (!state_->ShortText().empty()) {
      }
      break;
    case ValueType::Collection:
      while (!EndOfList()) {
        if (NextValue() != ValueType::List) ReadInteger();  // an item's own number may stand first
        ReadListBegin();
        SkipProperties();
      }
      ReadListEnd();
      break;
    default: StreamFormatError();
  }
}

void TReader::SkipProperties() {
  while (!EndOfList()) {
    state_->ShortText();
    SkipValue();
  }
  ReadListEnd();
}

}  // namespace quillbox
