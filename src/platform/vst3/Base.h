#pragma once

#include <cstdint>
#include <utility>

// Objects of VST3: tables of virtual functions whose order is the interface. No interface has a virtual
// destructor, since that would take places in the table; the implementing class has it.
namespace Vst3 {

using Result = int32_t;
constexpr Result NoInterface = -1;
constexpr Result Ok = 0;
constexpr Result False = 1;
constexpr Result InvalidArgument = 2;
constexpr Result NotImplemented = 3;
constexpr Result InternalError = 4;
constexpr Result NotInitialized = 5;
constexpr Result OutOfMemory = 6;

using Bool = uint8_t;
using Text128 = char16_t[128];

struct Id {
    uint8_t bytes[16] = {};

    constexpr Id() = default;
    constexpr Id(uint32_t a, uint32_t b, uint32_t c, uint32_t d)
    {
        const uint32_t words[4] = {a, b, c, d};
        for (int i = 0; i < 16; i++)
            bytes[i] = uint8_t(words[i / 4] >> (24 - 8 * (i % 4)));
    }
    constexpr bool operator==(const Id&) const = default;
};
static_assert(sizeof(Id) == 16);

class FUnknown {
public:
    static constexpr Id IID{0x00000000, 0x00000000, 0xC0000000, 0x00000046};

    virtual Result queryInterface(const Id& id, void** object) = 0;
    virtual uint32_t addRef() = 0;
    virtual uint32_t release() = 0;

protected:
    ~FUnknown() = default;
};

class IPluginBase : public FUnknown {
public:
    static constexpr Id IID{0x22888DDB, 0x156E45AE, 0x8358B348, 0x08190625};

    virtual Result initialize(FUnknown* context) = 0;
    virtual Result terminate() = 0;

protected:
    ~IPluginBase() = default;
};

enum SeekOrigin : int32_t { SeekStart = 0, SeekCurrent = 1, SeekEnd = 2 };

// May read or write less than asked. The last pointers may be null.
class IBStream : public FUnknown {
public:
    static constexpr Id IID{0xC3BF6EA2, 0x30994752, 0x9B6BF990, 0x1EE33E9B};

    virtual Result read(void* data, int32_t size, int32_t* done) = 0;
    virtual Result write(void* data, int32_t size, int32_t* done) = 0;
    virtual Result seek(int64_t position, int32_t origin, int64_t* result) = 0;
    virtual Result tell(int64_t* position) = 0;

protected:
    ~IBStream() = default;
};

// Holds one reference to an object of the other side.
template <class T>
class Reference {
public:
    Reference() = default;
    explicit Reference(T* borrowed) { Set(borrowed); }
    Reference(Reference&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    Reference& operator=(Reference&& other) noexcept
    {
        std::swap(object, other.object);
        return *this;
    }
    ~Reference() { Set(nullptr); }

    void Set(T* borrowed)
    {
        if (borrowed)
            borrowed->addRef();
        Take(borrowed);
    }
    void Take(T* owned) // the caller's reference
    {
        if (T* previous = std::exchange(object, owned))
            previous->release();
    }
    bool Query(FUnknown* other) // false when `other` does not offer this interface
    {
        void* found = nullptr;
        if (other && other->queryInterface(T::IID, &found) != Ok)
            found = nullptr;
        Take((T*)found);
        return found;
    }

    T* Get() const { return object; }
    T* operator->() const { return object; }
    explicit operator bool() const { return object; }

private:
    T* object = nullptr;
};

} // namespace Vst3
