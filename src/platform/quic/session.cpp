#include "platform/quic/session.h"

#include "platform/digest/digest.h"

#include <stdexcept>

namespace quic {

namespace {

constexpr size_t Window = 256 << 10; // bytes that the other side may send before we confirm that they were read
constexpr std::string_view Protocol = "room/1";

/// Throws if a function of GnuTLS has failed.
void Check(int result)
{
    if (result < 0)
        throw std::runtime_error(std::string("TLS: ") + gnutls_strerror(result));
}

/// Throws if a function of ngtcp2 has failed.
void Require(int result)
{
    if (result != 0)
        throw std::runtime_error(ngtcp2_strerror(result));
}

ngtcp2_settings Settings(Time now)
{
    ngtcp2_settings settings;
    ngtcp2_settings_default(&settings);
    settings.cc_algo = Bbr2; // other algorithms take each lost packet for congestion, and then send too little for smooth movement
    settings.initial_ts = now;
    settings.initial_rtt = 100 * Millisecond; // otherwise, a lost first packet would be sent again only after a second
    settings.max_tx_udp_payload_size = PacketSize; // using no_pmtud instead would let clients that change their address end the program
    settings.handshake_timeout = 10 * Second;
    return settings;
}

ngtcp2_transport_params Limits(Time longestIdle)
{
    ngtcp2_transport_params limits;
    ngtcp2_transport_params_default(&limits);
    limits.initial_max_stream_data_bidi_local = limits.initial_max_stream_data_bidi_remote = limits.initial_max_data = Window;
    limits.initial_max_streams_bidi = 1;
    limits.max_idle_timeout = longestIdle;
    limits.active_connection_id_limit = 8;
    limits.max_ack_delay = 45 * Millisecond; // connections let acknowledgements wait for almost as long
    limits.max_datagram_frame_size = PacketSize;
    return limits;
}

}

Session::Session(const Path& path, std::string digest, std::string_view pass, Time now)
    : digest_(std::move(digest))
{
    Try([&] {
        Check(gnutls_certificate_allocate_credentials(&credentials_));
        const ngtcp2_cid there = NewId(), here {}; // a client has no connection id of its own; see ReadGreeting
        const ngtcp2_path place = AsPath(path);
        const ngtcp2_callbacks callbacks = Callbacks();
        ngtcp2_settings settings = Settings(now);
        ShowToken(settings, pass);
        const ngtcp2_transport_params limits = Limits(LongestIdle);
        Require(ngtcp2_conn_client_new(
            &connection_, &there, &here, &place, NGTCP2_PROTO_VER_V1, &callbacks, &settings, &limits, &allocation_, this));
        ngtcp2_conn_set_keep_alive_timeout(connection_, 2 * Second); // otherwise the connection would time out while nothing is sent
        StartTls(GNUTLS_CLIENT | GNUTLS_NO_END_OF_EARLY_DATA, credentials_);
        Check(ngtcp2_crypto_gnutls_configure_client_session(tls_));
        gnutls_session_set_verify_function(tls_, [](gnutls_session_t tls) { return Of(tls).IsExpectedServer() ? 0 : -1; });
    });
}

Session::Session(const Path& path, const Greeting& greeting, const Identity& identity, Time now)
    : identity_(&identity)
{
    Try([&] {
        const ngtcp2_cid here = NewId();
        const ngtcp2_path place = AsPath(path);
        const ngtcp2_callbacks callbacks = Callbacks();
        const ngtcp2_settings settings = Settings(now);
        ngtcp2_transport_params limits = Limits(LongestIdle);
        RepeatId(limits, greeting.dcid);
        limits.stateless_reset_token_present = 1;
        WriteProof(here, identity, limits.stateless_reset_token);
        Require(ngtcp2_conn_server_new(
            &connection_, &greeting.scid, &here, &place, greeting.version, &callbacks, &settings, &limits, &allocation_, this));
        ids_ = { TextOf(greeting.dcid), TextOf(here) };
        StartTls(GNUTLS_SERVER | GNUTLS_NO_AUTO_SEND_TICKET | GNUTLS_NO_END_OF_EARLY_DATA, identity.Credentials());
        Check(ngtcp2_crypto_gnutls_configure_server_session(tls_));
    });
}

Session::~Session()
{
    Try([this] { ngtcp2_conn_del(connection_); });
    gnutls_deinit(tls_);
    if (credentials_)
        gnutls_certificate_free_credentials(credentials_);
}

/// Returns the callbacks for ngtcp2. They must neither call ngtcp2 nor throw, so they only store what has arrived.
ngtcp2_callbacks Session::Callbacks()
{
    ngtcp2_callbacks callbacks {};
    callbacks.client_initial = ngtcp2_crypto_client_initial_cb;
    callbacks.recv_client_initial = ngtcp2_crypto_recv_client_initial_cb;
    callbacks.recv_crypto_data = ngtcp2_crypto_recv_crypto_data_cb;
    callbacks.recv_retry = ngtcp2_crypto_recv_retry_cb;
    callbacks.get_path_challenge_data = ngtcp2_crypto_get_path_challenge_data_cb;
    callbacks.version_negotiation = ngtcp2_crypto_version_negotiation_cb;
    callbacks.rand = [](uint8_t* to, size_t length, const ngtcp2_rand_ctx*) { Randomize(to, length); };
    callbacks.stream_open = [](ngtcp2_conn*, int64_t stream, void* self) { return Of(self).OnStreamOpened(stream), 0; };
    callbacks.recv_stream_data = [](ngtcp2_conn*, uint32_t, int64_t, uint64_t place, const uint8_t* bytes, size_t length, void* self,
                                     void*) { return Of(self).OnStreamBytes(place, { reinterpret_cast<const char*>(bytes), length }), 0; };
    callbacks.acked_stream_data_offset = [](ngtcp2_conn*, int64_t, uint64_t place, uint64_t length, void* self, void*) {
        return Of(self).OnStreamArrived(place + length), 0;
    };
    callbacks.recv_datagram = [](ngtcp2_conn*, uint32_t, const uint8_t* bytes, size_t length, void* self) {
        return Of(self).OnDatagram({ reinterpret_cast<const char*>(bytes), length }), 0;
    };
    AddKeyCallbacks(callbacks);
    AddIdCallbacks(callbacks);
    return callbacks;
}

/// Sets the callbacks for encryption. They add each key to `keys_` when it is first used.
void Session::AddKeyCallbacks(ngtcp2_callbacks& callbacks)
{
    callbacks.encrypt = [](uint8_t* to, const ngtcp2_crypto_aead* kind, const ngtcp2_crypto_aead_ctx* key, auto... rest) {
        usedKeys_->Add(key);
        return ngtcp2_crypto_encrypt_cb(to, kind, key, rest...);
    };
    callbacks.decrypt = [](uint8_t* to, const ngtcp2_crypto_aead* kind, const ngtcp2_crypto_aead_ctx* key, auto... rest) {
        usedKeys_->Add(key);
        return ngtcp2_crypto_decrypt_cb(to, kind, key, rest...);
    };
    callbacks.hp_mask = [](uint8_t* to, const ngtcp2_crypto_cipher* kind, const ngtcp2_crypto_cipher_ctx* key, const uint8_t* sample) {
        usedKeys_->Add(key);
        return ngtcp2_crypto_hp_mask_cb(to, kind, key, sample);
    };
    callbacks.update_key = [](ngtcp2_conn* connection, uint8_t* readSecret, uint8_t* writeSecret, ngtcp2_crypto_aead_ctx* readKey,
                               uint8_t* readStart, ngtcp2_crypto_aead_ctx* writeKey, auto... rest) {
        const int result = ngtcp2_crypto_update_key_cb(connection, readSecret, writeSecret, readKey, readStart, writeKey, rest...);
        if (result == 0) {
            usedKeys_->Add(readKey); // ngtcp2 already stores these keys, although it uses them only later
            usedKeys_->Add(writeKey);
        }
        return result;
    };
    callbacks.delete_crypto_aead_ctx = [](ngtcp2_conn*, ngtcp2_crypto_aead_ctx* key, void* self) { Of(self).keys_.Release(key); };
    callbacks.delete_crypto_cipher_ctx = [](ngtcp2_conn*, ngtcp2_crypto_cipher_ctx* key, void* self) { Of(self).keys_.Release(key); };
}

/// Sets the callbacks that create and remove the connection's ids.
void Session::AddIdCallbacks(ngtcp2_callbacks& callbacks)
{
    callbacks.get_new_connection_id = [](ngtcp2_conn*, ngtcp2_cid* id, uint8_t* token, size_t length, void* self) {
        Randomize(id->data, id->datalen = length);
        Randomize(token, NGTCP2_STATELESS_RESET_TOKENLEN);
        if (Of(self).identity_)
            WriteProof(*id, *Of(self).identity_, token);
        Of(self).ids_.push_back(TextOf(*id));
        Of(self).hasNewIds_ = true;
        return 0;
    };
    callbacks.remove_connection_id = [](ngtcp2_conn*, const ngtcp2_cid* id, void* self) {
        std::erase(Of(self).ids_, TextOf(*id));
        Of(self).hasNewIds_ = true;
        return 0;
    };
}

/// Creates the TLS session, and connects it with ngtcp2.
void Session::StartTls(unsigned flags, gnutls_certificate_credentials_t credentials)
{
    Check(gnutls_init(&tls_, flags));
    // Only the fastest key exchanges are allowed, because a client could choose one that costs the server many times as much.
    Check(gnutls_priority_set_direct(
        tls_, "NORMAL:-VERS-ALL:+VERS-TLS1.3:-GROUP-ALL:+GROUP-X25519:+GROUP-SECP256R1:%DISABLE_TLS13_COMPAT_MODE", nullptr));
    Check(gnutls_credentials_set(tls_, GNUTLS_CRD_CERTIFICATE, credentials));
    const gnutls_datum_t protocol { const_cast<uint8_t*>(BytesOf(Protocol)), Protocol.size() };
    Check(gnutls_alpn_set_protocols(tls_, &protocol, 1, GNUTLS_ALPN_MANDATORY));
    reference_ = { [](ngtcp2_crypto_conn_ref* reference) { return Of(reference->user_data).connection_; }, this };
    gnutls_session_set_ptr(tls_, &reference_);
    ngtcp2_conn_set_tls_native_handle(connection_, tls_);
}

/// Returns whether the server's certificate has the expected digest.
bool Session::IsExpectedServer() const
{
    unsigned count = 0;
    const gnutls_datum_t* certificate = gnutls_certificate_get_peers(tls_, &count);
    return certificate && count > 0 && digest::Sha256({ reinterpret_cast<const char*>(certificate->data), certificate->size }) == digest_;
}

void Session::Finish(std::string why)
{
    isOver_ = true;
    whyOver_ = std::move(why);
}

}
