#include "engine/net/TransferState.h"

#include <algorithm>
#include <stdexcept>

namespace tess {

Transfer::State& Transfer::state() const {
    if (!state_) throw std::logic_error("no transfer was started");
    return *state_;
}

bool Transfer::finished() const { return state().finished; }
Transfer::Failure Transfer::failure() const { return state().failure; }
const std::string& Transfer::error() const { return state().error; }
int Transfer::status() const { return state().status; }
const std::string& Transfer::address() const { return state().address; }
const Bytes& Transfer::data() const { return state().data; }
size_t Transfer::received() const { return state().data.size(); }

float Transfer::progress() const {
    if (finished()) return ok() ? 1 : 0;
    curl_off_t size = 0;
    curl_easy_getinfo(state().handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
    return size > 0 ? std::min(static_cast<float>(received()) / static_cast<float>(size), 1.f) : 0;
}

void Transfer::release() {
    if (!state_) return;
    if (!finished()) state().finish(Failure::noAnswer, "released");
    state().data = {};
}

}
