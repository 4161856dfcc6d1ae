/*
 * Runs each GET as a Transfer that collects the body, watches size and time, and answers at most
 * once. get() ties the end of the transfer to the connection it returns, then starts the network
 * request or queues a failure for a bad address. Timeout, size, network errors and success all
 * meet in answer(), which ends the transfer before it tells; giving up calls end() alone, so
 * nobody is told.
 */
#include "platform/https.h"

#include <QNetworkProxyFactory>
#include <QNetworkReply>
#include <QPointer>
#include <QTimer>
#include <QUrl>

namespace tavrel {

namespace {

/// One request under way. It ends by answering or by being given up, and then goes by itself.
class Transfer : public QObject {
public:
    Transfer(const HttpRequest& request, HttpClient::Answer answer)
        : request_(request), answer_(std::move(answer)) {
        connect(&limit_, &QTimer::timeout, this, [this] { fail("The server took too long."); });
        limit_.setSingleShot(true);
        // The limit covers the whole transfer and does not start anew when data comes. The clamp
        // keeps it between 1 and 86,400,000 ms, which fits an int.
        limit_.start(static_cast<int>(std::clamp(request.max_seconds, 0.001, 86400.0) * 1000));
    }

    void end() {
        if (!std::exchange(ended_, true)) {
            limit_.stop();
            if (reply_) {
                // abort() emits finished(), which would lead back into finish(), so the signals
                // are cut first.
                reply_->disconnect(this);
                reply_->abort();
            }
            deleteLater();
        }
    }

    void follow(QNetworkReply* reply) {
        reply_ = reply;
        reply->setParent(this);
        reply->setReadBufferSize(1 << 20);
        connect(reply, &QNetworkReply::readyRead, this, [this] { read(); });
        connect(reply, &QNetworkReply::finished, this, [this] { finish(); });
    }

    /// Answers from the event loop, as every end does.
    void fail_later(const std::string& problem) {
        // Queued, so that get() has returned its connection before the answer comes.
        QMetaObject::invokeMethod(
            this, [this, problem] { fail(problem); }, Qt::QueuedConnection);
    }

private:
    void read() {
        const QByteArray part = reply_->readAll();
        // Checked before the bytes are added: with a limit of 1000 and 900 held, 100 more pass and
        // 101 fail.
        if (body_.size() + static_cast<std::size_t>(part.size()) > request_.max_bytes) {
            fail("The answer is too large.");
            return;
        }
        body_.insert(body_.end(), part.begin(), part.end());
    }

    void finish() {
        // The last bytes may still wait in the reply, and they too can break the limit and end the
        // transfer.
        read();
        if (ended_) {
            return;
        }
        const int status = reply_->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
        // A status such as 404 or 500 is an answer too; a body cut short is none.
        const int error = reply_->error();
        // Qt reports a 404 as error 203 and a 500 as 401, so both pass as answers; a connection
        // closed early is error 2 and fails even after a good status.
        const bool refusal = (error > 200 && error < 300) || error > 400;
        if (status == 0 || (error != QNetworkReply::NoError && !refusal)) {
            fail(reply_->errorString().toStdString());
            return;
        }
        answer({.ok = true, .status = status, .body = std::move(body_)});
    }

    void fail(const std::string& problem) { answer({.problem = problem}); }

    void answer(const HttpAnswer& answer) {
        if (ended_) {
            return;
        }
        const HttpClient::Answer tell = std::move(answer_);
        end();
        tell(answer);
    }

    HttpRequest request_;
    HttpClient::Answer answer_;
    QNetworkReply* reply_ = nullptr;
    QTimer limit_;
    Bytes body_;
    bool ended_ = false;
};

} // namespace

Https::Https() {
    // This holds for the whole application, not for network_ alone.
    QNetworkProxyFactory::setUseSystemConfiguration(true);
    network_.setRedirectPolicy(QNetworkRequest::NoLessSafeRedirectPolicy);
}

Connection Https::get(const HttpRequest& request, Answer answer) {
    const QPointer<Transfer> transfer = new Transfer(request, std::move(answer));
    transfer->setParent(&network_);
    // The transfer deletes itself after its end while the connection may live on; the QPointer is
    // null by then.
    Connection connection = connect_work([transfer] {
        if (transfer) {
            transfer->end();
        }
    });

    const QUrl url(QString::fromStdString(request.address)); // a space becomes %20, as in browsers
    if (!url.isValid() || url.scheme() != "https" || url.host().isEmpty()) {
        transfer->fail_later("That address is not an https URL.");
        return connection;
    }
    QNetworkRequest sent(url);
    sent.setHeader(QNetworkRequest::UserAgentHeader, "tavrel");
    sent.setRawHeader("Accept-Language", "*"); // without one Qt sends the system's
    for (const auto attribute : {QNetworkRequest::CookieLoadControlAttribute,
                                 QNetworkRequest::CookieSaveControlAttribute}) {
        sent.setAttribute(attribute, QNetworkRequest::Manual);
    }
    for (const auto& [name, value] : request.headers) {
        // Set last, so a header of the request replaces one of the same name from above.
        sent.setRawHeader(QByteArray::fromStdString(name), QByteArray::fromStdString(value));
    }
    transfer->follow(network_.get(sent));
    return connection;
}

} // namespace tavrel
