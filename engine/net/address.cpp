#include "engine/net/address.h"

#include <arpa/inet.h>
#include <curl/curl.h>

namespace tess {

std::string hostOf(const std::string& address) {
    CURLU* parts = curl_url();
    char* host = nullptr;
    if (curl_url_set(parts, CURLUPART_URL, address.c_str(), CURLU_NON_SUPPORT_SCHEME) == CURLUE_OK)
        curl_url_get(parts, CURLUPART_HOST, &host, 0);
    std::string result = host ? host : "";
    curl_free(host);
    curl_url_cleanup(parts);
    return result;
}

bool isThisMachine(const std::string& host) {
    in_addr number{};
    bool isNumber = inet_pton(AF_INET, host.c_str(), &number) == 1;
    return host == "localhost" || host == "::1" || host == "[::1]" || (isNumber && ntohl(number.s_addr) >> 24 == 127);
}

}
