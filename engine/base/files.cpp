#include "engine/base/files.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

namespace tess {

namespace {

[[noreturn]] void fail(const std::filesystem::path& path) {
    throw std::system_error(errno, std::generic_category(), path.string());
}

class File {
public:
    File(const std::filesystem::path& path, int flags, mode_t mode = 0)
        : path_(path), handle_(open(path.c_str(), flags | O_CLOEXEC, mode)) {
        if (handle_ < 0) fail(path);
    }
    ~File() {
        if (handle_ >= 0) ::close(handle_);
    }
    File(const File&) = delete;

    size_t read(uint8_t* to, size_t count) {
        ssize_t done = ::read(handle_, to, count);
        if (done < 0) fail(path_);
        return static_cast<size_t>(done);
    }
    void write(ByteView data) {
        for (size_t at = 0; at < data.size();) {
            ssize_t done = ::write(handle_, data.data() + at, data.size() - at);
            if (done < 0) fail(path_);
            at += static_cast<size_t>(done);
        }
        if (fsync(handle_) != 0) fail(path_);
    }
    size_t size() const {
        struct stat state{};
        return fstat(handle_, &state) == 0 ? static_cast<size_t>(state.st_size) : 0;
    }

private:
    const std::filesystem::path& path_;
    int handle_;
};

}

Bytes readFile(const std::filesystem::path& path) {
    File file(path, O_RDONLY);
    Bytes data(file.size() + 1);    // one byte more than expected, so the read finds the end without growing the buffer
    size_t count = 0;
    while (size_t more = file.read(data.data() + count, data.size() - count)) {
        count += more;
        if (count == data.size()) data.resize(count * 2);
    }
    data.resize(count);
    return data;
}

void writeFile(const std::filesystem::path& path, ByteView data, Readers readers) {
    std::filesystem::path fresh = path;
    fresh += ".new" + std::to_string(getpid());
    try {
        File(fresh, O_WRONLY | O_CREAT | O_TRUNC, readers == Readers::owner ? 0600 : 0666).write(data);
        std::filesystem::rename(fresh, path);
    } catch (...) {
        std::error_code ignored;
        std::filesystem::remove(fresh, ignored);
        throw;
    }
}

}
