/*
 * Implements the host's side of the VST3 interfaces in memory. HostObject supplies identity and
 * counting, and the classes built on it carry state as bytes, parameter changes as queues of
 * points, and events. Clear on the changes and events resets a count and keeps the storage, so
 * filling them again for the next block allocates nothing. The functions at the end convert
 * between the UTF-16 of VST3 and UTF-8.
 */
#pragma once

#include "platform/vst3/Host.h"

#include <algorithm>
#include <atomic>
#include <string>
#include <vector>

// The host's objects that a VST3 plug-in gets to see. Their owner is the host, whatever the plug-in counts;
// the count tells whether it gave everything back.
template <class Interface>
class HostObject : public Interface {
public:
    Vst3::Result queryInterface(const Vst3::Id& id, void** object) override
    {
        bool known = id == Interface::IID || id == Vst3::FUnknown::IID;
        *object = known ? this : nullptr;
        // A successful query hands out a reference that the caller must release, hence the added
        // 1; a failed one adds 0.
        references += known;
        return known ? Vst3::Ok : Vst3::NoInterface;
    }
    uint32_t addRef() override { return ++references; }
    uint32_t release() override { return --references; }

    // The first reference is the owner's. Back at 1, the plug-in has returned all it took; at 3,
    // two are still out. Reaching 0 deletes nothing.
    std::atomic<uint32_t> references = 1;
};

class HostApplication : public HostObject<Vst3::IHostApplication> {
public:
    Vst3::Result getName(char16_t* name) override
    {
        std::u16string_view text = u"host";
        // The copy returns the number of characters, 4 here, which is where the terminator
        // belongs. The caller's array needs room for 5.
        name[text.copy(name, text.size())] = 0;
        return Vst3::Ok;
    }
    Vst3::Result createInstance(const Vst3::Id&, const Vst3::Id&, void** object) override
    {
        *object = nullptr;
        return Vst3::NotImplemented;
    }
};

class ByteStream : public HostObject<Vst3::IBStream> {
public:
    ByteStream() = default;
    explicit ByteStream(std::vector<uint8_t> bytes) : bytes(std::move(bytes)) {}

    Vst3::Result read(void* data, int32_t size, int32_t* done) override
    {
        if (failing)
            return Vst3::InternalError; // without a count, as some streams do
        // Reads may come up short and still succeed: with 10 bytes and position 8, a request for 4
        // gives 2, and at the end the count is 0. The subtraction relies on a position within the
        // bytes, which seek and write maintain.
        size_t n = std::clamp<size_t>(size, 0, std::min(bytes.size() - position, mostAtOnce));
        std::copy_n(bytes.begin() + position, n, (uint8_t*)data);
        position += n;
        if (done)
            *done = (int32_t)n;
        return Vst3::Ok;
    }
    Vst3::Result write(void* data, int32_t size, int32_t* done) override
    {
        if (failing)
            return Vst3::InternalError;
        size_t n = std::min<size_t>(size, mostAtOnce);
        // Overwrites what is there and grows as needed, without shrinking: 5 bytes written at
        // position 2 of a stream of 4 make it 7 long.
        bytes.resize(std::max(bytes.size(), position + n));
        std::copy_n((const uint8_t*)data, n, bytes.begin() + position);
        position += n;
        if (done)
            *done = (int32_t)n;
        return Vst3::Ok;
    }
    Vst3::Result seek(int64_t target, int32_t origin, int64_t* result) override
    {
        // Offsets from the end are negative to go back: -4 in a stream of 10 bytes leads to 6.
        if (origin != Vst3::SeekStart)
            target += origin == Vst3::SeekEnd ? bytes.size() : position;
        // The end itself is a valid target, beyond it isn't. A refused seek leaves the position
        // where it was.
        if (target < 0 || target > (int64_t)bytes.size())
            return Vst3::InvalidArgument;
        position = target;
        if (result)
            *result = target;
        return Vst3::Ok;
    }
    Vst3::Result tell(int64_t* result) override
    {
        *result = position;
        return Vst3::Ok;
    }

    std::vector<uint8_t> bytes;
    size_t position = 0;
    // Lowering this makes single reads and writes stop early, which shows whether a plug-in
    // carries on until it has everything.
    size_t mostAtOnce = SIZE_MAX;
    bool failing = false;
};

class ValueQueue final : public HostObject<Vst3::IParamValueQueue> {
public:
    uint32_t getParameterId() override { return id; }
    int32_t getPointCount() override { return count; }
    Vst3::Result getPoint(int32_t index, int32_t& sampleOffset, double& value) override
    {
        if (index < 0 || index >= count)
            return Vst3::InvalidArgument;
        sampleOffset = points[index].offset;
        value = points[index].value;
        return Vst3::Ok;
    }
    Vst3::Result addPoint(int32_t sampleOffset, double value, int32_t& index) override
    {
        // The ninth point replaces the eighth, while the first seven stay. Points keep the order
        // in which they come; nothing sorts them by offset.
        count = std::min(count + 1, (int32_t)std::size(points)); // a full queue keeps the newest
        index = count - 1;
        points[index] = {sampleOffset, value};
        return Vst3::Ok;
    }

    uint32_t id = 0;
    int32_t count = 0;
    struct {
        int32_t offset;
        double value;
    } points[8];
};

class ParameterChanges : public HostObject<Vst3::IParameterChanges> {
public:
    // The queues are all made here and the vector doesn't grow later, so pointers to them stay
    // valid as more parameters are added.
    explicit ParameterChanges(size_t most = 64) : queues(most) {}

    int32_t getParameterCount() override { return count; }
    Vst3::IParamValueQueue* getParameterData(int32_t index) override
    {
        return index >= 0 && index < count ? &queues[index] : nullptr;
    }
    Vst3::IParamValueQueue* addParameterData(const uint32_t& id, int32_t& index) override
    {
        // A parameter has one queue, so further changes of it gather there. If the search finds
        // none, index has reached count, which is just the place of the new queue.
        for (index = 0; index < count; index++)
            if (queues[index].id == id)
                return &queues[index];
        if (count == (int32_t)queues.size())
            return nullptr;
        queues[count].id = id;
        // Clear leaves old points in the queues, so a queue is emptied when it is taken into use
        // again.
        queues[count].count = 0;
        return &queues[count++];
    }

    void Add(uint32_t id, double value, int offset = 0)
    {
        int32_t index;
        // When all queues are taken, the change is dropped without notice. The same variable then
        // receives the point's index, which isn't needed.
        if (Vst3::IParamValueQueue* queue = addParameterData(id, index))
            queue->addPoint(offset, value, index);
    }
    void Clear() { count = 0; }

private:
    std::vector<ValueQueue> queues;
    int32_t count = 0;
};

class EventList : public HostObject<Vst3::IEventList> {
public:
    int32_t getEventCount() override { return count; }
    Vst3::Result getEvent(int32_t index, Vst3::Event& event) override
    {
        if (index < 0 || index >= count)
            return Vst3::InvalidArgument;
        event = events[index];
        return Vst3::Ok;
    }
    Vst3::Result addEvent(Vst3::Event& event) override
    {
        // The 257th event is refused and the stored ones stay as they are. Events keep their order
        // of arrival.
        if (count == (int32_t)std::size(events))
            return Vst3::OutOfMemory;
        events[count++] = event;
        return Vst3::Ok;
    }
    void Clear() { count = 0; }

private:
    Vst3::Event events[256];
    int32_t count = 0;
};

inline std::string ToUTF8(const char16_t* text)
{
    std::string result;
    for (uint32_t c; (c = *text++);) {
        // A surrogate pair makes one character: D83D DE00 gives 0x10000 + 0xF400 + 0x200 =
        // 0x1F600. A lone half is encoded by itself in three bytes.
        if ((c & 0xFC00) == 0xD800 && (*text & 0xFC00) == 0xDC00)
            c = 0x10000 + ((c & 0x3FF) << 10) + (*text++ & 0x3FF);
        if (c < 0x80) {
            result += char(c);
            continue;
        }
        // The number of bytes after the first, which also sets the mark in the first one. For 0xE9
        // it is 1: the lead is 0xC0 | 3 = 0xC3, and 0xA9 follows.
        int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        result += char((0xFF00 >> (more + 1) & 0xFF) | c >> 6 * more);
        for (int i = more - 1; i >= 0; i--)
            result += char(0x80 | (c >> 6 * i & 0x3F));
    }
    return result;
}

inline std::u16string FromUTF8(const std::string& text) // of whole characters
{
    std::u16string result;
    for (size_t i = 0; i < text.size();) {
        uint8_t lead = text[i++];
        int more = lead < 0xC0 ? 0 : lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
        // Strips the length mark from the lead byte: 0xE2 has two bytes to follow, so the mask is
        // 0x0F and 2 remains.
        uint32_t c = more ? lead & (0x3F >> more) : lead;
        // Text that ends within a character ends the loop early instead of being read past its
        // end.
        for (int k = 0; k < more && i < text.size(); k++)
            c = c << 6 | (text[i++] & 0x3F);
        // Characters beyond 16 bits become a pair: 0x1F600 gives D83D and DE00. The low half needs
        // no subtraction, as the ten lowest bits of 0x10000 are zero.
        if (c >= 0x10000) {
            result += char16_t(0xD800 + ((c - 0x10000) >> 10));
            c = 0xDC00 + (c & 0x3FF);
        }
        result += char16_t(c);
    }
    return result;
}
