#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/signal.h"

namespace tavrel {

struct HttpRequest {
    std::string address; ///< https only
    std::vector<std::pair<std::string, std::string>> headers;
    std::size_t max_bytes = std::size_t{1} << 20; ///< a larger body ends the transfer
    double max_seconds = 30;                      ///< for the whole of it
};

struct HttpAnswer {
    bool ok = false;     ///< an answer arrived whole, whatever its status says
    int status = 0;      ///< 200, 404, ...; 0 when no answer arrived
    std::string problem; ///< why not, for the log and the user
    Bytes body;
};

/// Fetches things over HTTPS while the program goes on.
class HttpClient {
public:
    using Answer = std::function<void(const HttpAnswer&)>;

    virtual ~HttpClient() = default;

    /// Starts a transfer. It answers once, on the main thread and never before get() has returned;
    /// ending the connection gives the transfer up without an answer.
    [[nodiscard]] virtual Connection get(const HttpRequest& request, Answer answer) = 0;
};

} // namespace tavrel
