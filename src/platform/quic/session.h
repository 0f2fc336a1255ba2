#pragma once

#include "platform/quic/assertions.h"
#include "platform/quic/greeting.h"
#include "platform/quic/keys.h"
#include "platform/quic/memory.h"

namespace quic {

/// A connection as the QUIC library and TLS know it: who the other side is, the connection's ids, keys and memory. What goes into its
/// packets is up to the derived class.
class Session : public Connection {
public:
    /// Begins the one of a client, which accepts no server but the one whose certificate has this digest.
    Session(const Path& path, std::string digest, std::string_view pass, Time now);
    /// Begins the one of a server.
    Session(const Path& path, const Greeting& greeting, const Identity& identity, Time now);
    ~Session() override;

    bool IsOver() const override { return isOver_; }
    const std::string& WhyOver() const override { return whyOver_; }
    const std::vector<std::string>& Ids() const override { return ids_; }
    bool TakeNewIds() override { return std::exchange(hasNewIds_, false); }

protected:
    static constexpr Time LongestIdle = 10 * Second;

    // What a packet has brought. The library may not be called then, and nothing may be thrown.
    virtual void OnStreamOpened(int64_t stream) = 0;
    virtual void OnStreamBytes(uint64_t place, std::string_view bytes) = 0;
    virtual void OnStreamArrived(uint64_t place) = 0;
    virtual void OnDatagram(std::string_view bytes) = 0;

    /// All calls of the library that a peer may influence go through here. When one fails, the connection ends, and the library never sees
    /// it again.
    template <class Work>
    void Try(Work&& work)
    {
        usedKeys_ = &keys_;
        if (Survives(work))
            return;
        connection_ = nullptr;
        keys_.Release();
        memory_.Release();
        Finish("the library has failed");
    }
    void Finish(std::string why);

    ngtcp2_conn* connection_ = nullptr;

private:
    static Session& Of(void* session) { return *static_cast<Session*>(session); }
    static Session& Of(gnutls_session_t tls) { return Of(static_cast<ngtcp2_crypto_conn_ref*>(gnutls_session_get_ptr(tls))->user_data); }
    static ngtcp2_callbacks Callbacks();
    static void AddKeyCallbacks(ngtcp2_callbacks& callbacks);
    static void AddIdCallbacks(ngtcp2_callbacks& callbacks);
    void StartTls(unsigned flags, gnutls_certificate_credentials_t credentials);
    bool IsExpectedServer() const;

    static inline thread_local Keys* usedKeys_ = nullptr; // those of the connection that is working
    Memory memory_;
    Keys keys_;
    const ngtcp2_mem allocation_ { &memory_, Memory::Allocate, Memory::Free, Memory::AllocateZeros, Memory::Resize };
    gnutls_session_t tls_ = nullptr;
    gnutls_certificate_credentials_t credentials_ = nullptr;
    ngtcp2_crypto_conn_ref reference_ {};
    std::string digest_;
    const Identity* const identity_ = nullptr; // of a server
    std::vector<std::string> ids_;
    bool hasNewIds_ = true;
    bool isOver_ = false;
    std::string whyOver_;
};

}
