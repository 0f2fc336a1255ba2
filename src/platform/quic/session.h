#pragma once

#include "platform/quic/assertions.h"
#include "platform/quic/greeting.h"
#include "platform/quic/keys.h"
#include "platform/quic/memory.h"

#include <utility>

namespace quic {

/// The part of a connection that deals with ngtcp2 and TLS: the handshake, the connection's ids, keys and memory. The derived class decides
/// what the packets contain.
class Session : public Connection {
public:
    /// Begins a client's connection, and accepts only a server whose certificate has this digest.
    Session(const Path& path, std::string digest, std::string_view pass, Time now);
    /// Begins a server's connection, in answer to a client's greeting.
    Session(const Path& path, const Greeting& greeting, const Identity& identity, Time now);
    ~Session() override;

    bool IsOver() const override { return isOver_; }
    const std::string& WhyOver() const override { return whyOver_; }
    const std::vector<std::string>& Ids() const override { return ids_; }
    bool TakeNewIds() override { return std::exchange(hasNewIds_, false); }

protected:
    static constexpr Time LongestIdle = 10 * Second;

    // Called for what a packet contains. These functions must neither call ngtcp2 nor throw.
    virtual void OnStreamOpened(int64_t stream) = 0;
    virtual void OnStreamBytes(uint64_t place, std::string_view bytes) = 0;
    virtual void OnStreamArrived(uint64_t place) = 0;
    virtual void OnDatagram(std::string_view bytes) = 0;

    /// Runs `work`, which calls ngtcp2. Every call that the other side may influence must go through this function. If one fails, the
    /// connection ends, and ngtcp2 never uses it again.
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

    static inline thread_local Keys* usedKeys_ = nullptr; // the keys of the connection for which ngtcp2 is running
    Memory memory_;
    Keys keys_;
    const ngtcp2_mem allocation_ { &memory_, Memory::Allocate, Memory::Free, Memory::AllocateZeros, Memory::Resize };
    gnutls_session_t tls_ = nullptr;
    gnutls_certificate_credentials_t credentials_ = nullptr;
    ngtcp2_crypto_conn_ref reference_ {}; // lets the TLS session find this object
    std::string digest_;
    const Identity* const identity_ = nullptr; // null for a client
    std::vector<std::string> ids_;
    bool hasNewIds_ = true;
    bool isOver_ = false;
    std::string whyOver_;
};

}
