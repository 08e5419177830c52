#pragma once

#include "engine/wire/messages.h"
#include "engine/wire/values.h"

#include <cstring>
#include <map>

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t most);

namespace tess {

// Well-formed events of a room, for mutations that get further than noise does.
inline const std::vector<Bytes>& sampleEvents(int32_t sender) {
    static std::map<int32_t, std::vector<Bytes>> all;
    auto& samples = all[sender];
    if (!samples.empty()) return samples;
    auto add = [&](const auto& event) {
        ByteWriter packed;
        wire::write(packed, event);
        samples.push_back(packed.take());
    };
    auto pack = [](const std::vector<Value>& values) { return writeValues(values); };
    const Bytes none = pack({{}}), said = pack({"hi", int16_t(7)}), list = pack({std::vector<Value>{1, true}});
    uint16_t own = static_cast<uint16_t>(sender * wire::idsPerSlot + 1);
    for (wire::Target target : {wire::Target::all, wire::Target::allBuffered, wire::Target::master, wire::Target::player})
        add(wire::Call{sender, 0, target, 1, 2001, "_Say", said});
    add(wire::RemoveCalls{sender, 2001});
    add(wire::Create{sender, 0, own, "puppet", {}, noRotation, list});
    add(wire::Create{sender, 0, 3, "puppet", {}, noRotation, none});
    add(wire::Destroy{sender, own});
    add(wire::Transfer{sender, own, 3 - sender});
    add(wire::Write{sender, 0, 1, {{"state", pack({1})}, {"gone", none}}});
    add(wire::Write{sender, sender, 2, {{"@hp", pack({Table{{"a", 2.5f}}})}}});
    add(wire::SetRoom{sender, wire::RoomSetting::maximum, 5});
    add(wire::Stream{sender, 1, {{own, said}, {2001, pack({int16_t(1)})}}});
    return samples;
}

// Puts well-formed parts behind the data now and then.
template<class Pack>
size_t mutate(uint8_t* data, size_t size, size_t most, unsigned int seed, Pack pack) {
    if (seed % 4 > 0) return LLVMFuzzerMutate(data, size, most);
    const auto& samples = sampleEvents(seed / 4 % 2 + 1);
    Bytes part = pack(samples[seed / 8 % samples.size()], seed / 4 % 2);
    if (size + part.size() > most) return LLVMFuzzerMutate(data, size, most);
    std::memcpy(data + size, part.data(), part.size());
    return size + part.size();
}

}
