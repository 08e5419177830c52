#pragma once

#include "engine/base/Bytes.h"

#include <fstream>
#include <string>
#include <vector>

namespace tess {

// A ZIP file as the content builder packs it: its members lie in it as they are, and no comment follows. What is cut or something else ends
// in an exception.
class Archive {
public:
    struct Member {
        std::string name;
        size_t place;    // where its own header begins
        size_t size;
        uint32_t checksum;
    };

    explicit Archive(const std::string& file);    // members are read from it when somebody asks
    explicit Archive(Bytes bytes);

    const std::vector<Member>& members() const { return members_; }
    Bytes read(const Member& member) const;    // throws when it isn't as it was packed
    void check() const;                        // reads them all

private:
    void readDirectory();
    Bytes bytesAt(size_t place, size_t count) const;

    mutable std::ifstream file_;
    Bytes bytes_;    // instead of a file
    size_t size_;
    std::vector<Member> members_;
};

}
