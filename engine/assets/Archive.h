#pragma once

#include "engine/base/Bytes.h"

#include <fstream>
#include <string>
#include <vector>

namespace tess {

// A ZIP file as the content builder writes it: members aren't compressed and no comment follows them.
// The constructor throws for a cut-off or different file.
class Archive {
public:
    struct Member {
        std::string name;
        size_t place;    // offset of the member's own header
        size_t size;
        uint32_t checksum;
    };

    explicit Archive(const std::string& file);    // read() fetches members from the file when they are needed
    explicit Archive(Bytes bytes);

    const std::vector<Member>& members() const { return members_; }
    Bytes read(const Member& member) const;    // throws when the member is damaged
    void check() const;                        // reads all members, and throws when one is damaged

private:
    void readDirectory();
    Bytes bytesAt(size_t place, size_t count) const;

    mutable std::ifstream file_;
    Bytes bytes_;    // the archive's bytes, when it has no file
    size_t size_;
    std::vector<Member> members_;
};

}
