#pragma once

#include <string>
#include <string_view>

struct gnutls_certificate_credentials_st;

namespace quic {

/// The key and the certificate of a server. Clients recognize the server by the digest of its certificate, which they get over another
/// connection.
class Identity {
public:
    /// Restores an identity from its Text, so that it stays the same when the server restarts. An empty or invalid text creates a new one.
    explicit Identity(std::string_view kept = {});
    ~Identity();
    Identity(const Identity&) = delete;
    Identity& operator=(const Identity&) = delete;

    /// The SHA-256 digest of the certificate, in lower-case hexadecimal digits.
    const std::string& Digest() const { return digest_; }
    /// The key and the certificate in PEM form. This text is secret: anybody who has it can impersonate the server.
    const std::string& Text() const { return text_; }
    gnutls_certificate_credentials_st* Credentials() const { return credentials_; }

private:
    gnutls_certificate_credentials_st* credentials_ = nullptr;
    std::string digest_, text_;
};

}
