/*
 * Runs an HTTPS server inside the test process and checks what platform.http() makes of good,
 * refused, broken, slow and redirected answers. The server shows a certificate made on the spot,
 * which the test adds to Qt's default authorities before the first request. Both ends live in one
 * process, and the server answers only while wait_until() runs the event loop. At the end a
 * request is given up, to see that its callback stays silent.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <QSslCertificate>
#include <QSslConfiguration>
#include <QSslKey>
#include <QSslServer>
#include <QSslSocket>

#include "test_platform.h"

namespace tavrel {
namespace {

using testing::HasSubstr;
using testing::Not;

struct Identity {
    QSslKey key;
    QSslCertificate certificate;
};

// Takes ownership of `memory`. The bytes are copied into the array before BIO_free() takes away
// the buffer that `data` points into.
QByteArray taken_from(BIO* memory) {
    char* data = nullptr;
    const long size = BIO_get_mem_data(memory, &data);
    QByteArray text(data, size);
    BIO_free(memory);
    return text;
}

/// A fresh key and a certificate for this machine that vouches for itself.
Identity make_identity() {
    EVP_PKEY* const key = EVP_EC_gen("P-256");
    X509* const certificate = X509_new();
    // The field counts from zero, so 2 means version 3, the one that allows extensions such as the
    // alternative name below.
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    // Valid from an hour ago until an hour from now, so a small step of the clock does no harm.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* const name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC,
                               reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
    // Issuer and subject are the same name and the key signs itself, so the certificate can stand
    // as its own authority.
    X509_set_issuer_name(certificate, name);
    X509_EXTENSION* const names =
        X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
    X509_add_ext(certificate, names, -1);
    // X509_add_ext() stored a copy, so this one is still ours to free.
    X509_EXTENSION_free(names);
    X509_sign(certificate, key, EVP_sha256());

    BIO* const key_text = BIO_new(BIO_s_mem());
    PEM_write_bio_PrivateKey(key_text, key, nullptr, nullptr, 0, nullptr, nullptr);
    BIO* const certificate_text = BIO_new(BIO_s_mem());
    PEM_write_bio_X509(certificate_text, certificate);
    Identity identity{QSslKey(taken_from(key_text), QSsl::Ec),
                      QSslCertificate(taken_from(certificate_text))};
    X509_free(certificate);
    EVP_PKEY_free(key);
    return identity;
}

/// Answers each path with what was laid down for it; a path without an answer is never answered.
class Server {
public:
    explicit Server(const Identity& identity) {
        QSslConfiguration configuration;
        configuration.setLocalCertificate(identity.certificate);
        configuration.setPrivateKey(identity.key);
        server_.setSslConfiguration(configuration);
        QObject::connect(&server_, &QTcpServer::pendingConnectionAvailable, &server_, [this] {
            QTcpSocket* const socket = server_.nextPendingConnection();
            // The client may hold more than one connection, so each collects its own request.
            const auto received = std::make_shared<QByteArray>();
            // The lambda holds a share of `received`, which keeps the buffer alive for as long as
            // the socket can still send the signal.
            QObject::connect(socket, &QTcpSocket::readyRead, &server_, [this, socket, received] {
                *received += socket->readAll();
                // The path is the second word: "GET /good HTTP/1.1" gives "/good". With no second
                // word yet, value(1) is empty instead of out of range.
                const std::string path = received->split(' ').value(1).toStdString();
                // A request may arrive in pieces; the empty line ends its headers, and nothing is
                // answered before it.
                if (received->endsWith("\r\n\r\n") && answers.contains(path)) {
                    request = *received;
                    socket->write(QByteArray::fromStdString("HTTP/1.1 " + answers[path]));
                    // Closes only after the written bytes have gone out. For an answer without
                    // Content-Length the close is also what ends the body.
                    socket->disconnectFromHost();
                }
            });
        });
        server_.listen(QHostAddress::LocalHost);
    }

    std::string address(const std::string& path) const {
        return "https://127.0.0.1:" + std::to_string(server_.serverPort()) + path;
    }

    // Keyed by the path as it travels, so a space is written %20. Each value begins with the
    // status code, since the server itself puts "HTTP/1.1 " before it.
    std::map<std::string, std::string> answers;
    QByteArray request; ///< the last one

private:
    QSslServer server_;
};

TEST(Https, AnswersOnceWithinItsLimits) {
    Platform& platform = test_platform();
    const Identity identity = make_identity();
    // The default configuration holds for the whole process, so it has to be set before the first
    // request is made.
    QSslConfiguration trusting = QSslConfiguration::defaultConfiguration();
    trusting.addCaCertificate(identity.certificate);
    QSslConfiguration::setDefaultConfiguration(trusting);

    Server server(identity);
    // "/cut" promises 50 bytes and sends 5. "/large" sends 200 without telling a length, so the
    // limit of 100 can only be noticed while reading.
    server.answers = {
        {"/good", "200 OK\r\nSet-Cookie: who=7\r\nContent-Length: 5\r\n\r\nhello"},
        {"/two%20words", "200 OK\r\nContent-Length: 3\r\n\r\ntwo"},
        {"/none", "404 Not Found\r\nContent-Length: 2\r\n\r\nno"},
        {"/cut", "200 OK\r\nContent-Length: 50\r\n\r\nhello"},
        {"/large", "200 OK\r\n\r\n" + std::string(200, 'x')},
        {"/moved",
         "302 Found\r\nLocation: /good\r\nSet-Cookie: who=8\r\nContent-Length: 0\r\n\r\n"},
        {"/unsafe", "302 Found\r\nLocation: http://127.0.0.1/\r\nContent-Length: 0\r\n\r\n"},
    };
    struct Case {
        const char* what;
        std::string address;
        int status; // 0: no answer
        std::string body;
    };
    const Case cases[] = {
        {"a page", server.address("/good"), 200, "hello"},
        {"a name with a space", server.address("/two words"), 200, "two"},
        {"a refusal is an answer too", server.address("/none"), 404, "no"},
        {"a body cut short", server.address("/cut"), 0, ""},
        {"a body over the limit", server.address("/large"), 0, ""},
        {"a server that keeps silent", server.address("/silence"), 0, ""},
        {"a page that has moved", server.address("/moved"), 200, "hello"},
        {"one that has moved out of https", server.address("/unsafe"), 0, ""},
        {"plain http", "http://127.0.0.1/", 0, ""},
        {"no address at all", "shelf", 0, ""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        std::vector<HttpAnswer> answers;
        // The connection has to outlive the wait: letting go of it gives the request up, as the
        // end of this test shows.
        const Connection connection =
            platform.http().get({.address = c.address,
                                 .headers = {{"X-Shelf", "7"}},
                                 .max_bytes = 100,
                                 .max_seconds = c.address.ends_with("/silence") ? 0.5 : 30},
                                [&](const HttpAnswer& answer) { answers.push_back(answer); });
        EXPECT_TRUE(answers.empty()) << "never before the call has returned";
        ASSERT_TRUE(wait_until([&] { return !answers.empty(); }));
        // `ok` means that a whole answer came, whatever its status: 404 is ok, while a cut body is
        // not and has status 0 and a problem text.
        EXPECT_EQ(answers[0].ok, c.status != 0) << answers[0].problem;
        EXPECT_EQ(answers[0].status, c.status);
        EXPECT_EQ(answers[0].problem.empty(), c.status != 0);
        EXPECT_EQ(text_of_bytes(answers[0].body), c.body);
        if (c.address.ends_with("/good")) {
            EXPECT_THAT(server.request.toStdString(), HasSubstr("X-Shelf: 7"));
        }
        // For "/moved" the last request is the one for "/good" that followed it. Both answers set
        // a cookie, and no request may carry one back.
        if (c.status == 200) {
            EXPECT_THAT(server.request.toStdString(), HasSubstr("Accept-Language: *\r\n"));
            EXPECT_THAT(server.request.toStdString(), Not(HasSubstr("Cookie")));
        }
    }

    bool answered = false;
    {
        // The connection ends with this block, before the event loop has run again.
        const Connection given_up = platform.http().get({.address = server.address("/good")},
                                                        [&](const auto&) { answered = true; });
    }
    bool later = false;
    // A second request to the same server gives a stray answer to the first one time to show
    // itself.
    const Connection next = platform.http().get({.address = server.address("/good")},
                                                [&](const auto&) { later = true; });
    ASSERT_TRUE(wait_until([&] { return later; }));
    EXPECT_FALSE(answered);
}

} // namespace
} // namespace tavrel
