#pragma once

#include "engine/base/Bytes.h"

#include <string>
#include <vector>

namespace tess {

// Percent-encodes a text so that it can stand in an address.
std::string escapeForAddress(std::string_view text);

// The fields of a POST, in order. It can be posted several times. With a file it goes as multipart, else urlencoded.
class Form {
public:
    struct File {
        std::string field;
        std::string name;
        std::string mediaType;    // "image/png"
        Bytes data;
    };

    Form& add(std::string name, std::string value) {
        fields_.push_back({std::move(name), std::move(value)});
        return *this;
    }
    Form& add(File file) {
        files_.push_back(std::move(file));
        return *this;
    }

    const std::vector<std::pair<std::string, std::string>>& fields() const { return fields_; }
    const std::vector<File>& files() const { return files_; }
    std::string encoded() const;    // a=1&b=two+words

private:
    std::vector<std::pair<std::string, std::string>> fields_;
    std::vector<File> files_;
};

}
