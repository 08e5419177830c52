#pragma once

#include "engine/net/Connection.h"

#include <filesystem>
#include <vector>

namespace tess::bench {

// The relay's messages to one member of a room, with their times. A bench plays them again in place of the
// network, so copies of other players get the streams and calls that real games have sent.
struct Recording {
    struct Message {
        float at;    // seconds
        Bytes bytes;
    };
    double relayTime = 0;    // at the beginning
    std::vector<Message> messages;

    static Recording read(const std::filesystem::path& file);
    void write(const std::filesystem::path& file) const;
};

std::unique_ptr<Connection> record(std::unique_ptr<Connection> connection, Recording& recording);
// A connection that repeats the recording. Its time passes with `clock`, from the moment the game enters a room.
std::unique_ptr<Connection> play(const Recording& recording, std::function<float()> clock);

}
