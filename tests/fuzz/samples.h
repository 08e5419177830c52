#pragma once

#include "engine/wire/messages.h"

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
    const Bytes none{0}, whole{5, 1, 0, 0, 0}, text{8, 2, 'h', 'i'}, int16{4, 7, 0}, list{17, 2, 0, 0, 1},
        table{18, 1, 0, 1, 'a', 2};
    Bytes said = text;
    said.insert(said.end(), int16.begin(), int16.end());
    uint16_t own = static_cast<uint16_t>(sender * wire::idsPerSlot + 1);
    for (wire::Target target : {wire::Target::all, wire::Target::allBuffered, wire::Target::master, wire::Target::player})
        add(wire::Call{sender, 0, target, 1, 2001, "_Say", said});
    add(wire::RemoveCalls{sender, 2001});
    add(wire::Create{sender, 0, own, "puppet", {}, noRotation, list});
    add(wire::Create{sender, 0, 3, "puppet", {}, noRotation, none});
    add(wire::Destroy{sender, own});
    add(wire::DestroyOwn{sender});
    add(wire::Transfer{sender, own, 3 - sender});
    add(wire::Write{sender, 0, 1, {{"state", whole}, {"gone", none}}});
    add(wire::Write{sender, sender, 2, {{"@hp", table}}});
    add(wire::SetRoom{sender, wire::RoomSetting::maximum, 5});
    add(wire::Stream{sender, 1, {{own, said}, {2001, int16}}});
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
