#pragma once

#include <string>

struct gnutls_certificate_credentials_st;

namespace quic {

/// The key and the certificate of a server, new at each start. Clients know it by the digest of its certificate, which they
/// got from elsewhere.
class Identity {
public:
    Identity();
    ~Identity();
    Identity(const Identity&) = delete;
    Identity& operator=(const Identity&) = delete;

    /// SHA-256, in lower-case hexadecimal digits.
    const std::string& Digest() const { return digest_; }
    gnutls_certificate_credentials_st* Credentials() const { return credentials_; }

private:
    gnutls_certificate_credentials_st* credentials_ = nullptr;
    std::string digest_;
};

}
