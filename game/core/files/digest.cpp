/*
 * Turns bytes into SHA-1 and SHA-256 digests with OpenSSL and spells them in hexadecimal. The free
 * functions hash one block in a single call, while Sha1 keeps a context between calls, so content
 * can arrive in pieces.
 */
#include "game/core/files/digest.h"

#include <openssl/evp.h>

namespace tavrel {

namespace {

std::string hexadecimal(ByteView bytes) {
    constexpr char DIGITS[] = "0123456789abcdef";
    std::string text;
    for (const std::uint8_t byte : bytes) {
        // High half first, so 0xAF becomes "af" and a byte below 16 keeps its leading zero.
        text += DIGITS[byte >> 4];
        text += DIGITS[byte & 15];
    }
    return text;
}

std::string digest_of(ByteView bytes, const EVP_MD* kind) {
    std::uint8_t digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &length, kind, nullptr);
    return hexadecimal({digest, length});
}

} // namespace

std::string sha1_of(ByteView bytes) {
    return digest_of(bytes, EVP_sha1());
}
std::string sha256_of(ByteView bytes) {
    return digest_of(bytes, EVP_sha256());
}

struct Sha1::State {
    std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> context{EVP_MD_CTX_new(), EVP_MD_CTX_free};
};

Sha1::Sha1() : state_(std::make_unique<State>()) {
    EVP_DigestInit_ex(state_->context.get(), EVP_sha1(), nullptr);
}
Sha1::~Sha1() = default;

void Sha1::add(ByteView bytes) {
    EVP_DigestUpdate(state_->context.get(), bytes.data(), bytes.size());
}

// Ends the context, which nothing here starts again: call it once, after the last add().
std::string Sha1::finish() {
    std::uint8_t digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_DigestFinal_ex(state_->context.get(), digest, &length);
    return hexadecimal({digest, length});
}

} // namespace tavrel
