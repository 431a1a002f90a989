#pragma once

#include <cstddef>
#include <cstdint>

class OxByteBufferRef;
class OxStringList;
namespace OxCharFilter {
class Interface;
}

// Text of UTF-16 code units. A value refers either to an 8-bit literal (Latin-1, never copied until it is
// changed) or to a reference-counted buffer that copies share until one of them changes.
class OxString {
public:
    static constexpr int Max = 0x7FFFFFFF; // "to the end" for counts and indices

    OxString() = default;
    OxString(const char* literal); // refers to the text, which must outlive every copy
    OxString(char* text) = delete; // see FromChars
    OxString(const char16_t* text);
    OxString(const OxString& other);
    OxString(OxString&& other) noexcept;
    ~OxString() { Release(); }
    OxString& operator=(const OxString& other);
    OxString& operator=(OxString&& other) noexcept;

    static OxString FromChars(const char* text, int length = -1); // copies, bytes widened as Latin-1
    static OxString FromWide(const char16_t* text, int length);
    static OxString FromUTF8(const char* text, int length = -1);
    static OxString FromCodeUnit(char16_t unit);

    int GetLength() const { return length; }
    bool IsEmpty() const { return length == 0; }
    char16_t GetChar(int index) const // 0 at the end; no check
    {
        return literal ? (unsigned char)narrow[index] : wide[index];
    }
    char16_t operator[](int index) const { return GetChar(index); }
    bool IsLiteral() const { return literal; }
    const void* GetData() const { return literal ? (const void*)narrow : wide; }

    // Makes the storage private, 16-bit and large enough for n code units, terminator included.
    void Reserve(int n);
    void SetEmpty();
    void AssignFromChars(const char* text);
    void AssignWide(const char16_t* text);
    void AssignLiteral(const char* text);

    int Find(char16_t ch, int from = 0) const;
    int Find(const OxString& text, int from = 0) const;
    int FindNoCase(const OxString& text, int from = 0) const; // folds ASCII letters only
    int ReverseFind(char16_t ch, int from = Max) const;
    bool IsDigits() const;
    bool StartsWith(const OxString& prefix) const; // exact

    OxString& Append(const char* text);
    OxString& Append(const OxString& text);
    void Append(const OxString& text, int from, int count); // a part that exists
    OxString& operator+=(const OxString& text) { return Append(text); }
    void AppendNewLine();
    void AppendChars(char16_t ch, int count);
    void AppendCodeUnits(const char16_t* units, int count);
    void InsertChar(int index, char16_t ch);
    void Insert(int index, const OxString& text);
    void Delete(int index, int count);
    void SetChar(int index, char16_t ch);
    OxString Mid(int index, int count = Max) const;
    int ReplaceChar(char16_t ch, const OxString& by);
    int ReplaceNoCase(const OxString& what, const OxString& by);
    void Split(char16_t separator, OxStringList& pieces) const;
    void Split(const OxString& separator, OxStringList& pieces) const;
    void TrimLeft();
    void TrimRight();
    void Trim();
    OxString GetTrimmed() const;
    void TrimNumberLeft();
    void TrimNumberRight();
    void RemoveControlCharacters();
    OxString BlankControlChars() const; // one line, with a blank for each of them
    void RemoveWhitespace();
    void Filter(const OxCharFilter::Interface& filter);
    OxString ToUpper() const;
    OxString ToLower() const;
    OxString GetBeforeLastDot() const;
    OxString GetAfterLastDot() const;

    // Comparisons of names ignore accents, and ASCII case where the name says so. 0 is equal.
    int CompareNoCase(int from, const OxString& other, int otherFrom, int count) const;
    int CompareNoAccent(int from, const OxString& other, int otherFrom, int count) const;
    int CompareNoCase(const OxString& other) const { return CompareNoCase(0, other, 0, Max); }
    int CompareNoAccent(const OxString& other) const { return CompareNoAccent(0, other, 0, Max); }
    bool EqualsNoCase(const OxString& other) const { return CompareNoCase(other) == 0; }
    bool operator==(const OxString& other) const; // exact, unit by unit
    int GetHash() const;
    int GetWordMatchScore(const OxString& other) const; // larger is closer
    uint32_t ToFourCC() const;

    OxByteBufferRef ToNarrow(bool terminator = true) const;
    OxByteBufferRef ToWide(bool terminator = true) const;
    OxByteBufferRef ToUTF8(bool terminator = true) const;
    static OxString FromBytes(const OxByteBufferRef& bytes);
    static OxString FromWideBytes(const OxByteBufferRef& bytes);

    // Numbers, always with '.', whatever the locale.
    static OxString FromInt64(int64_t value, int radix = 10, int width = 0, char16_t fill = ' ');
    static OxString FromUInt64(uint64_t value, int radix = 10, int width = 0, char16_t fill = ' ');
    static OxString FromInt32(int32_t value, int radix = 10, int width = 0, char16_t fill = ' ');
    static OxString FromCodeUnitValue(uint16_t value);
    static OxString FromNumber(double value); // with as many digits as lead back to it
    static OxString FromNumber(float value);
    static OxString FromDouble(double value, int precision); // below 10: decimals; else significant digits
    [[gnu::format(printf, 1, 2)]] static OxString PrintF(const char* pattern, ...); // 8191 characters at most
    int64_t ToInt64(int radix = 10, int* used = nullptr) const;
    int ToInt32() const { return (int)ToInt64(); }
    double ToDouble(int* used = nullptr) const; // 0, of which nothing is used, when it is no number

private:
    struct Header {
        int size; // bytes of the whole block
        int references;
    };

    static char16_t* NewUnits(int n);
    void Release();
    void SetLiteral(const char* text);
    template <class Finder>
    int ReplaceAll(int matchLength, const OxString& by, Finder find);
    template <class Keep>
    void KeepOnly(Keep keep);
    template <class Map>
    OxString Mapped(Map map) const;
    Header* GetHeader() const { return (Header*)wide - 1; }

    union {
        const char* narrow = "";
        char16_t* wide;
    };
    int length = 0;
    bool literal = true;
};

OxString operator+(const OxString& a, const OxString& b);
OxString operator+(const char* a, const OxString& b);

char16_t OxGetBaseLetter(char16_t unit); // 'é' gives 'e'
OxString FormatHexAddress(const void* address);
