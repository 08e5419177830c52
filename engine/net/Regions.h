#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace tess {

// Places of the realtime service in the world. Players choose among the enabled ones; the choice is kept across
// runs. One relay serves them all today.
class Regions {
public:
    static std::span<const char* const> codes();    // in the service's order

    void enable(uint32_t mask) { enabled_ = mask; }    // bit n: the n-th code
    bool isEnabled(const std::string& code) const;

    std::string best() const;    // the remembered one; empty when there is none
    void setBest(const std::string& code);
    void forgetBest() { setBest(""); }
    void chooseBest();    // unless there is one: on every connection

private:
    uint32_t enabled_ = 1;
};

}
