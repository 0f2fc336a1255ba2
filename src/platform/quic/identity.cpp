#include "platform/quic/identity.h"

#include "platform/digest/digest.h"

#include <gnutls/x509.h>

#include <ctime>
#include <memory>
#include <stdexcept>

namespace quic {

namespace {

void Check(int result)
{
    if (result < 0)
        throw std::runtime_error(std::string("TLS: ") + gnutls_strerror(result));
}

using Key = std::unique_ptr<std::remove_pointer_t<gnutls_x509_privkey_t>, decltype(&gnutls_x509_privkey_deinit)>;
using Certificate = std::unique_ptr<std::remove_pointer_t<gnutls_x509_crt_t>, decltype(&gnutls_x509_crt_deinit)>;

Key EmptyKey()
{
    gnutls_x509_privkey_t key;
    Check(gnutls_x509_privkey_init(&key));
    return { key, gnutls_x509_privkey_deinit };
}

Certificate EmptyCertificate()
{
    gnutls_x509_crt_t certificate;
    Check(gnutls_x509_crt_init(&certificate));
    return { certificate, gnutls_x509_crt_deinit };
}

/// Copies bytes that GnuTLS has allocated, and frees them.
std::string Taken(gnutls_datum_t& bytes)
{
    const std::string taken(reinterpret_cast<const char*>(bytes.data), bytes.size);
    gnutls_free(bytes.data);
    return taken;
}

/// Reads key and certificate from a text in PEM form. Returns false if one of them is missing.
bool Read(std::string_view text, gnutls_x509_privkey_t key, gnutls_x509_crt_t certificate)
{
    std::string copy(text);
    const gnutls_datum_t bytes { reinterpret_cast<unsigned char*>(copy.data()), static_cast<unsigned>(copy.size()) };
    return !text.empty() && gnutls_x509_privkey_import2(key, &bytes, GNUTLS_X509_FMT_PEM, nullptr, 0) >= 0
        && gnutls_x509_crt_import(certificate, &bytes, GNUTLS_X509_FMT_PEM) >= 0;
}

Key MakeKey()
{
    Key key = EmptyKey();
    Check(gnutls_x509_privkey_generate(key.get(), GNUTLS_PK_EDDSA_ED25519, 0, 0));
    return key;
}

/// Makes a self-signed certificate. Clients only compare its digest, so its other content doesn't matter.
Certificate MakeCertificate(gnutls_x509_privkey_t key)
{
    Certificate owned = EmptyCertificate();
    const gnutls_x509_crt_t certificate = owned.get();
    constexpr time_t Day = 24 * 60 * 60;
    Check(gnutls_x509_crt_set_version(certificate, 3));
    Check(gnutls_x509_crt_set_serial(certificate, "\1", 1));
    Check(gnutls_x509_crt_set_dn(certificate, "CN=room server", nullptr));
    Check(gnutls_x509_crt_set_activation_time(certificate, std::time(nullptr) - Day));
    Check(gnutls_x509_crt_set_expiration_time(certificate, std::time(nullptr) + 3650 * Day));
    Check(gnutls_x509_crt_set_key(certificate, key));
    Check(gnutls_x509_crt_sign2(certificate, certificate, key, GNUTLS_DIG_SHA512, 0));
    return owned;
}

}

Identity::Identity(std::string_view kept)
{
    Key key = EmptyKey();
    Certificate certificate = EmptyCertificate();
    if (!Read(kept, key.get(), certificate.get())) {
        key = MakeKey();
        certificate = MakeCertificate(key.get());
    }
    gnutls_datum_t bytes;
    Check(gnutls_x509_crt_export2(certificate.get(), GNUTLS_X509_FMT_DER, &bytes));
    digest_ = digest::Sha256(Taken(bytes));
    Check(gnutls_x509_privkey_export2_pkcs8(key.get(), GNUTLS_X509_FMT_PEM, nullptr, GNUTLS_PKCS_PLAIN, &bytes));
    text_ = Taken(bytes);
    Check(gnutls_x509_crt_export2(certificate.get(), GNUTLS_X509_FMT_PEM, &bytes));
    text_ += Taken(bytes);
    Check(gnutls_certificate_allocate_credentials(&credentials_));
    gnutls_x509_crt_t list[] = { certificate.get() };
    Check(gnutls_certificate_set_x509_key(credentials_, list, 1, key.get()));
}

Identity::~Identity() { gnutls_certificate_free_credentials(credentials_); }

}
