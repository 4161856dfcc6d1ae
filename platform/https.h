#pragma once

#include <QNetworkAccessManager>

#include "game/core/ports/http_client.h"

namespace tavrel {

/// HTTPS by the system's certificates and proxy settings. Redirects are followed, but never to an
/// address that is not https. Nobody is told more than what is asked for: no cookies, no language.
class Https : public HttpClient {
public:
    Https();
    Connection get(const HttpRequest& request, Answer answer) override;

private:
    QNetworkAccessManager network_;
};

} // namespace tavrel
