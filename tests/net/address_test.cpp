#include "engine/net/address.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Address, OnlyThisMachineGoesWithoutEncryption) {
    const std::pair<const char*, bool> cases[] = {{"http://127.0.0.1:4774", true},
                                                  {"ws://localhost/realtime", true},
                                                  {"http://[::1]:80/", true},
                                                  {"http://127.0.0.1.example.org/", false},
                                                  {"http://127.0.0.1@example.org/", false},
                                                  {"http://192.168.1.5", false},
                                                  {"nothing", false},
                                                  {"", false}};
    for (const auto& [address, isHere] : cases) EXPECT_EQ(isThisMachine(hostOf(address)), isHere) << address;
}
