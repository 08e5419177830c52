#include "engine/base/compress.h"

#include <zlib.h>

#include <stdexcept>

namespace tess {

namespace {

constexpr int largestWindow = 15, gzipForm = 16, eitherForm = 32;

Bytes pack(ByteView data, int form) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, largestWindow + form, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    Bytes packed(deflateBound(&stream, data.size()));
    stream.next_in = const_cast<uint8_t*>(data.data());
    stream.avail_in = static_cast<uInt>(data.size());
    stream.next_out = packed.data();
    stream.avail_out = static_cast<uInt>(packed.size());
    ::deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

}

Bytes gzip(ByteView data) { return pack(data, gzipForm); }
Bytes deflate(ByteView data) { return pack(data, 0); }

Bytes inflate(ByteView packed, size_t most) {
    z_stream stream{};
    if (inflateInit2(&stream, largestWindow + eitherForm) != Z_OK) throw std::bad_alloc();
    stream.next_in = const_cast<uint8_t*>(packed.data());
    stream.avail_in = static_cast<uInt>(packed.size());
    Bytes data;
    int state = Z_OK;
    while (state == Z_OK && data.size() <= most) {
        size_t known = data.size();
        data.resize(std::min(std::max(known * 2, packed.size() * 4 + 64), most + 1));
        stream.next_out = data.data() + known;
        stream.avail_out = static_cast<uInt>(data.size() - known);
        state = ::inflate(&stream, Z_NO_FLUSH);
        data.resize(data.size() - stream.avail_out);
    }
    std::string why = stream.msg ? stream.msg : "cut off";
    inflateEnd(&stream);
    if (data.size() > most) throw std::runtime_error("unpacks to more than " + std::to_string(most) + " bytes");
    if (state != Z_STREAM_END) throw std::runtime_error("damaged compressed data: " + why);
    return data;
}

}
