// A converter for the tests, built as a library of its own. The file's name says what happens.
#include <cstring>
#include <initializer_list>

extern "C" const char FileDescription[] = "Sample of a Word Converter";

extern "C" short IsFormatCorrect32(const char* file, const char* description) {
  return !std::strstr(file, "foreign") && std::strcmp(description, "Word Converter") == 0 ? 1 : 0;
}

extern "C" short ForeignToRtf32(const char* file, void*, char* buffer, const char*, const char*,
                                long (*output)(long, long)) {
  for (const char* piece : {"{\\rtf1 conv", "erted}"}) {
    std::memcpy(buffer, piece, std::strlen(piece));
    output(static_cast<long>(std::strlen(piece)), 0);
    if (std::strstr(file, "cancelled")) return -13;
  }
  return 0;
}
