#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/core/ports/http_client.h"

namespace tavrel {

/// A network that answers when it is told to.
struct FakeHttp : HttpClient {
    Connection get(const HttpRequest& request, Answer answer) override {
        requests.push_back(request);
        waiting_ = std::move(answer);
        return connect_work([] {});
    }
    void send(const std::string& text) {
        reply({.ok = true, .status = 200, .body = Bytes(text.begin(), text.end())});
    }
    void fail() { reply({.problem = "no network"}); }

    std::vector<HttpRequest> requests;

private:
    /// Whoever hears it may ask for more at once.
    void reply(const HttpAnswer& heard) { std::exchange(waiting_, {})(heard); }

    Answer waiting_;
};

} // namespace tavrel
