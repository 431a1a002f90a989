#pragma once

namespace platform {

enum class ClipboardResult { Done, NoMemory, CannotOpen, Refused, NoData };

constexpr int ClipboardText = 1; // UTF-8, without a terminating zero

int RegisterClipboardFormat(const char* name); // 0 when there can be no more
const char* GetClipboardFormatName(int format);

ClipboardResult WriteClipboard(int format, const void* data, int size);  // replaces all that was there
ClipboardResult ReadClipboard(int format, const void*& data, int& size); // valid until the next call

// While there is a display, its programs exchange what they have copied.
class SharedClipboard {
public:
    virtual void Offer(const char* format, const void* data, int size) = 0; // ours has new contents
    virtual bool IsOwn() const = 0;                                         // nobody has copied since
    virtual bool Fetch(const char* format, void*& data, int& size) = 0;     // of another program; to be freed

protected:
    ~SharedClipboard() = default;
};
void ShareClipboard(SharedClipboard* shared); // null ends it

} // namespace platform
