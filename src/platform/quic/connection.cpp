#include "platform/quic/connection.h"

#include "platform/digest/digest.h"
#include "platform/quic/assertions.h"
#include "platform/quic/memory.h"

// The only file that knows the QUIC library: its next version renames things.
#include <gnutls/crypto.h>
#include <ngtcp2/ngtcp2.h>
#include <ngtcp2/ngtcp2_crypto.h>
#include <ngtcp2/ngtcp2_crypto_gnutls.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <unordered_map>

namespace quic {

namespace {

constexpr size_t PacketSize = 1200, Window = 256 << 10, IdLength = 15; // strings hold ids so short without allocating
constexpr size_t Room = 1100; // for what we put into a packet, beside what the library adds
constexpr size_t LongestCopy = 1000;
constexpr Time Quiet = 40 * Millisecond, LongestIdle = 10 * Second, LongestProof = 10 * Second;
constexpr std::string_view Protocol = "room/1";
constexpr char Copy = 'c', Latest = 'l'; // the kinds of datagrams

void Check(int result)
{
    if (result < 0)
        throw std::runtime_error(std::string("TLS: ") + gnutls_strerror(result));
}

void Randomize(uint8_t* to, size_t length) { gnutls_rnd(GNUTLS_RND_RANDOM, to, length); }

ngtcp2_cid NewId()
{
    uint8_t bytes[IdLength];
    Randomize(bytes, IdLength);
    ngtcp2_cid id;
    ngtcp2_cid_init(&id, bytes, IdLength);
    return id;
}

/// Writes what shows a client that its server doesn't know this id any more. A server that has started anew finds it again.
void WriteProof(const ngtcp2_cid& id, const Identity& identity, uint8_t* to)
{
    const std::string& secret = identity.Text();
    if (ngtcp2_crypto_generate_stateless_reset_token(to, reinterpret_cast<const uint8_t*>(secret.data()), secret.size(), &id) != 0)
        Randomize(to, NGTCP2_STATELESS_RESET_TOKENLEN);
}

std::string TextOf(const ngtcp2_cid& id) { return { reinterpret_cast<const char*>(id.data), id.datalen }; }
const uint8_t* BytesOf(std::string_view text) { return reinterpret_cast<const uint8_t*>(text.data()); }

ngtcp2_path AsPath(const Path& path)
{
    const auto address = [](const Address& from) {
        return ngtcp2_addr { reinterpret_cast<ngtcp2_sockaddr*>(const_cast<char*>(from.bytes.data())), from.size };
    };
    return { address(path.local), address(path.remote), nullptr };
}

Address FromLibrary(const ngtcp2_addr& address)
{
    Address copy;
    copy.size = address.addrlen;
    std::memcpy(copy.bytes.data(), address.addr, std::min<size_t>(address.addrlen, copy.bytes.size()));
    return copy;
}

template <class T>
void Append(std::string& to, T number)
{
    to.append(reinterpret_cast<const char*>(&number), sizeof(number));
}

/// False when there are too few bytes.
template <class T>
bool Take(std::string_view& from, T& number)
{
    if (from.size() < sizeof(number))
        return false;
    std::memcpy(&number, from.data(), sizeof(number));
    from.remove_prefix(sizeof(number));
    return true;
}

/// The ordered messages on their way out, each after its length. The library points into them until they have arrived, so
/// they never move.
class Outbox {
public:
    void Add(std::string_view message)
    {
        std::string& part = parts_.emplace_back(end_).bytes;
        part.reserve(sizeof(uint32_t) + message.size());
        Append(part, static_cast<uint32_t>(message.size()));
        part += message;
        end_ += part.size();
    }
    uint64_t End() const { return end_; }
    uint64_t Arrived() const { return arrived_; }
    /// Everything before this place has arrived.
    void Arrive(uint64_t place)
    {
        arrived_ = std::max(arrived_, place);
        while (!parts_.empty() && parts_.front().End() <= arrived_)
            parts_.pop_front();
    }
    /// The bytes from one place to another, without copying; not always all of them. A client may leave the first message unconfirmed, and
    /// have a hundred thousand others wait behind it: nobody looks through these for each packet.
    std::vector<ngtcp2_vec> Parts(uint64_t from, uint64_t to) const
    {
        std::vector<ngtcp2_vec> found;
        const auto isBefore = [from](const Part& part) { return part.End() <= from; };
        for (auto part = std::ranges::partition_point(parts_, isBefore); part != parts_.end() && part->begin < to && found.size() < 16;
            ++part) {
            const uint64_t first = std::max(from, part->begin), last = std::min(to, part->End());
            found.push_back({ const_cast<uint8_t*>(BytesOf(part->bytes)) + (first - part->begin), static_cast<size_t>(last - first) });
        }
        return found;
    }
    std::string Text(uint64_t from, uint64_t to) const
    {
        std::string text;
        while (from < to) {
            for (const ngtcp2_vec& part : Parts(from, to)) {
                text.append(reinterpret_cast<const char*>(part.base), part.len);
                from += part.len;
            }
        }
        return text;
    }

private:
    struct Part {
        explicit Part(uint64_t begin)
            : begin(begin)
        {
        }
        uint64_t End() const { return begin + bytes.size(); }

        uint64_t begin; // its place among all bytes
        std::string bytes {};
    };
    std::deque<Part> parts_;
    uint64_t end_ = 0, arrived_ = 0;
};

/// Puts ordered messages together again. Bytes come twice, from the stream and from copies; whichever comes first counts.
class Inbox {
public:
    void Merge(uint64_t place, std::string_view bytes)
    {
        if (place > arrived_ || place + bytes.size() <= arrived_)
            return; // the stream brings what is missing between, or everything came already
        bytes.remove_prefix(arrived_ - place);
        arrived_ += bytes.size();
        partial_ += bytes;
    }
    /// False when a message is too long.
    bool Split(std::vector<std::string>& to)
    {
        std::string_view left = partial_;
        uint32_t length = 0;
        for (std::string_view next = left; Take(next, length); next = left) {
            if (length > Connection::LongestMessage)
                return false;
            if (length > next.size())
                break;
            to.emplace_back(next.substr(0, length));
            left = next.substr(length);
        }
        partial_.erase(0, partial_.size() - left.size());
        return true;
    }

private:
    uint64_t arrived_ = 0;
    std::string partial_;
};

/// The keys that TLS has made for the library, as far as it has used them. Like `Memory`, they can be released without its help.
class Keys {
public:
    ~Keys() { Release(); }

    void Add(const ngtcp2_crypto_aead_ctx* key) { AddTo(ofPackets_, key->native_handle); }
    void Add(const ngtcp2_crypto_cipher_ctx* key) { AddTo(ofHeads_, key->native_handle); }
    void Release(ngtcp2_crypto_aead_ctx* key)
    {
        std::erase(ofPackets_, key->native_handle);
        ngtcp2_crypto_delete_crypto_aead_ctx_cb(nullptr, key, nullptr);
    }
    void Release(ngtcp2_crypto_cipher_ctx* key)
    {
        std::erase(ofHeads_, key->native_handle);
        ngtcp2_crypto_delete_crypto_cipher_ctx_cb(nullptr, key, nullptr);
    }
    void Release()
    {
        while (!ofPackets_.empty()) {
            ngtcp2_crypto_aead_ctx key { ofPackets_.back() };
            Release(&key);
        }
        while (!ofHeads_.empty()) {
            ngtcp2_crypto_cipher_ctx key { ofHeads_.back() };
            Release(&key);
        }
    }

private:
    static void AddTo(std::vector<void*>& keys, void* key)
    {
        if (std::ranges::find(keys, key) == keys.end())
            keys.push_back(key);
    }

    std::vector<void*> ofPackets_, ofHeads_;
};

class QuicConnection : public Connection {
public:
    /// A client's.
    QuicConnection(const Path& path, std::string digest, Time now)
        : digest_(std::move(digest))
    {
        Try([&] {
            Check(gnutls_certificate_allocate_credentials(&credentials_));
            const ngtcp2_cid there = NewId(), here {}; // see IsFromClient
            const ngtcp2_path place = AsPath(path);
            const ngtcp2_callbacks callbacks = Callbacks();
            const ngtcp2_settings settings = Settings(now);
            const ngtcp2_transport_params limits = Limits();
            Require(ngtcp2_conn_client_new(
                &connection_, &there, &here, &place, NGTCP2_PROTO_VER_V1, &callbacks, &settings, &limits, &allocation_, this));
            ngtcp2_conn_set_keep_alive_timeout(connection_, 2 * Second); // who only waits for a call stays connected
            StartTls(GNUTLS_CLIENT | GNUTLS_NO_END_OF_EARLY_DATA, credentials_);
            Check(ngtcp2_crypto_gnutls_configure_client_session(tls_));
            gnutls_session_set_verify_function(tls_, [](gnutls_session_t tls) { return Of(tls).IsExpectedServer() ? 0 : -1; });
        });
    }

    /// A server's. `original` is the id that the client chose at first, if it had to come a second time.
    QuicConnection(const Path& path, const ngtcp2_pkt_hd& first, const ngtcp2_cid* original, const Identity& identity, Time now)
        : identity_(&identity)
    {
        Try([&] {
            const ngtcp2_cid here = NewId();
            const ngtcp2_path place = AsPath(path);
            const ngtcp2_callbacks callbacks = Callbacks();
            ngtcp2_settings settings = Settings(now);
            settings.token = first.token;
            ngtcp2_transport_params limits = Limits();
            limits.original_dcid = original ? *original : first.dcid;
            limits.retry_scid_present = original != nullptr;
            limits.retry_scid = first.dcid;
            limits.stateless_reset_token_present = 1;
            WriteProof(here, identity, limits.stateless_reset_token);
            Require(ngtcp2_conn_server_new(
                &connection_, &first.scid, &here, &place, first.version, &callbacks, &settings, &limits, &allocation_, this));
            ids_ = { TextOf(first.dcid), TextOf(here) };
            StartTls(GNUTLS_SERVER | GNUTLS_NO_AUTO_SEND_TICKET | GNUTLS_NO_END_OF_EARLY_DATA, identity.Credentials());
            Check(ngtcp2_crypto_gnutls_configure_server_session(tls_));
        });
    }

    ~QuicConnection() override
    {
        Try([this] { ngtcp2_conn_del(connection_); });
        gnutls_deinit(tls_);
        if (credentials_)
            gnutls_certificate_free_credentials(credentials_);
    }

    void Read(const Path& path, std::string_view packet, Time now) override
    {
        if (isOver_ || packet.empty())
            return; // the library takes an empty packet for an error, so anybody could end a connection
        if (WasAsleep(now))
            return Finish("the connection was lost");
        Try([&] { TakePacket(path, packet, now); });
    }

    void Turn(Time now, const SendPacket& send) override
    {
        if (!isOver_)
            Try([&] { SendPackets(now, send); });
    }

    /// The other side has given up a program that was stopped for so long. What it sent before still waits here, and would look like news.
    bool WasAsleep(Time now) const { return lastTurn_ != 0 && now - lastTurn_ > LongestIdle; }

    Time Due() const override
    {
        if (isOver_)
            return Never;
        if (error_ != 0 || (closeBy_ != Never && outbox_.Arrived() == outbox_.End()) || (!isBlocked_ && HasNews()))
            return 0;
        if (!isSettled_ || isBlocked_)
            return hasRead_ ? 0 : std::max(expiry_, lastTurn_ + Millisecond);
        // Confirmations can wait for the next message, which takes them along.
        return std::min(closeBy_, HasLoneCopy() ? lastTurn_ + Quiet : std::max(expiry_, lastTurn_ + Quiet));
    }

    bool IsUp() const override { return isSettled_ || (connection_ && ngtcp2_conn_get_handshake_completed(connection_)); }
    bool IsOver() const override { return isOver_; }
    const std::string& WhyOver() const override { return whyOver_; }

    void Send(std::string message) override
    {
        if (closeBy_ == Never)
            outbox_.Add(message);
    }
    void SendLatest(int32_t key, std::string message) override
    {
        if (message.size() > LongestLatest)
            return Send(std::move(message)); // no datagram can hold it
        const auto known = std::ranges::find(latest_, key, [](const auto& waiting) { return waiting.first; });
        if (known != latest_.end()) {
            known->second = std::move(message);
            return;
        }
        if (latest_.size() >= MostLatest) // whoever takes nothing would make us look through more and more of them
            latest_.erase(latest_.begin());
        latest_.emplace_back(key, std::move(message));
    }
    size_t Unsent() const override { return outbox_.End() - outbox_.Arrived(); }
    std::vector<std::string> TakeReceived() override { return std::exchange(received_, {}); }
    void Close(Time now) override { closeBy_ = std::min(closeBy_, now + Second); }

    void End(Time now, const SendPacket& send) override
    {
        if (!isOver_)
            Try([&] { SayGoodbye(now, send); });
    }

    bool Move(const Path& path, Time now) override
    {
        bool hasMoved = false;
        if (!isOver_) {
            Try([&] {
                const ngtcp2_path place = AsPath(path);
                hasMoved = ngtcp2_conn_initiate_immediate_migration(connection_, &place, now) == 0;
                if (hasMoved)
                    expiry_ = ngtcp2_conn_get_expiry(connection_);
            });
        }
        return hasMoved;
    }

    const std::vector<std::string>& Ids() const override { return ids_; }
    bool TakeNewIds() override { return std::exchange(hasNewIds_, false); }

private:
    static QuicConnection& Of(void* connection) { return *static_cast<QuicConnection*>(connection); }
    static QuicConnection& Of(gnutls_session_t tls)
    {
        return Of(static_cast<ngtcp2_crypto_conn_ref*>(gnutls_session_get_ptr(tls))->user_data);
    }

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

    static void Require(int result)
    {
        if (result != 0)
            throw std::runtime_error(ngtcp2_strerror(result));
    }

    void TakePacket(const Path& path, std::string_view packet, Time now)
    {
        received_.reserve(8); // most packets bring fewer messages
        const ngtcp2_path place = AsPath(path);
        const int result = ngtcp2_conn_read_pkt(connection_, &place, nullptr, BytesOf(packet), packet.size(), now);
        if (result == NGTCP2_ERR_DRAINING || result == NGTCP2_ERR_DROP_CONN)
            return Finish("the other side closed the connection");
        if (result != 0)
            return Fail(result);
        GiveWindowBack();
        expiry_ = ngtcp2_conn_get_expiry(connection_);
        isBlocked_ = false;
        hasRead_ = true;
        if (!inbox_.Split(received_))
            Fail(NGTCP2_ERR_PROTO);
        if (closeBy_ != Never)
            received_.clear(); // nobody takes it any more, however much still comes
    }

    void SendPackets(Time now, const SendPacket& send)
    {
        const bool isDue = expiry_ <= now;
        if (const int result = isDue ? ngtcp2_conn_handle_expiry(connection_, now) : 0)
            return result == NGTCP2_ERR_IDLE_CLOSE ? Finish("the connection was lost") : Fail(result);
        isBlocked_ = false;
        if (error_ == 0 && !MayWrite()) {
            expiry_ = now + Quiet; // more of the greeting may come
        } else if (error_ == 0) {
            while (const size_t length = Fill(now)) {
                send({ FromLibrary(to_.path.local), FromLibrary(to_.path.remote) }, { packet_.data(), length });
                if (isSettled_ && !isDue && length < PacketSize / 2 && !HasNews())
                    break; // the library would have put more into it
            }
            ngtcp2_conn_update_pkt_tx_time(connection_, now);
            expiry_ = ngtcp2_conn_get_expiry(connection_);
        }
        lastTurn_ = now;
        hasRead_ = false;
        isSettled_ = IsUp();
        if (error_ != 0 || (closeBy_ != Never && (outbox_.Arrived() == outbox_.End() || now >= closeBy_)))
            SayGoodbye(now, send);
    }

    static ngtcp2_settings Settings(Time now)
    {
        ngtcp2_settings settings;
        ngtcp2_settings_default(&settings);
        settings.cc_algo = NGTCP2_CC_ALGO_BBR2; // others take every loss for a full line, and starve motion
        settings.initial_ts = now;
        settings.initial_rtt = 100 * Millisecond; // else a lost first packet costs a second
        settings.max_tx_udp_payload_size = PacketSize; // with no_pmtud instead, clients that change their address could end the program
        settings.handshake_timeout = 10 * Second;
        return settings;
    }

    static ngtcp2_transport_params Limits()
    {
        ngtcp2_transport_params limits;
        ngtcp2_transport_params_default(&limits);
        limits.initial_max_stream_data_bidi_local = limits.initial_max_stream_data_bidi_remote = limits.initial_max_data = Window;
        limits.initial_max_streams_bidi = 1;
        limits.max_idle_timeout = LongestIdle;
        limits.active_connection_id_limit = 8;
        limits.max_ack_delay = 45 * Millisecond;
        limits.max_datagram_frame_size = PacketSize;
        return limits;
    }

    /// Inside them the library may not be called, and nothing may be thrown: they only note what came.
    static ngtcp2_callbacks Callbacks()
    {
        ngtcp2_callbacks callbacks {};
        callbacks.client_initial = ngtcp2_crypto_client_initial_cb;
        callbacks.recv_client_initial = ngtcp2_crypto_recv_client_initial_cb;
        callbacks.recv_crypto_data = ngtcp2_crypto_recv_crypto_data_cb;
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
        callbacks.recv_retry = ngtcp2_crypto_recv_retry_cb;
        callbacks.update_key = [](ngtcp2_conn* connection, uint8_t* readSecret, uint8_t* writeSecret, ngtcp2_crypto_aead_ctx* readKey,
                                   uint8_t* readStart, ngtcp2_crypto_aead_ctx* writeKey, auto... rest) {
            const int result = ngtcp2_crypto_update_key_cb(connection, readSecret, writeSecret, readKey, readStart, writeKey, rest...);
            if (result == 0) {
                usedKeys_->Add(readKey); // before it is used
                usedKeys_->Add(writeKey);
            }
            return result;
        };
        callbacks.delete_crypto_aead_ctx = [](ngtcp2_conn*, ngtcp2_crypto_aead_ctx* key, void* self) { Of(self).keys_.Release(key); };
        callbacks.delete_crypto_cipher_ctx = [](ngtcp2_conn*, ngtcp2_crypto_cipher_ctx* key, void* self) { Of(self).keys_.Release(key); };
        callbacks.get_path_challenge_data = ngtcp2_crypto_get_path_challenge_data_cb;
        callbacks.version_negotiation = ngtcp2_crypto_version_negotiation_cb;
        callbacks.rand = [](uint8_t* to, size_t length, const ngtcp2_rand_ctx*) { Randomize(to, length); };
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
        callbacks.stream_open = [](ngtcp2_conn*, int64_t stream, void* self) { return Of(self).stream_ = stream, 0; };
        callbacks.recv_stream_data
            = [](ngtcp2_conn*, uint32_t, int64_t, uint64_t place, const uint8_t* bytes, size_t length, void* self, void*) {
                  Of(self).inbox_.Merge(place, { reinterpret_cast<const char*>(bytes), length });
                  Of(self).windowTaken_ += length;
                  return 0;
              };
        callbacks.acked_stream_data_offset = [](ngtcp2_conn*, int64_t, uint64_t place, uint64_t length, void* self, void*) {
            return Of(self).outbox_.Arrive(place + length), 0;
        };
        callbacks.recv_datagram = [](ngtcp2_conn*, uint32_t, const uint8_t* bytes, size_t length, void* self) {
            return Of(self).TakeDatagram({ reinterpret_cast<const char*>(bytes), length }), 0;
        };
        return callbacks;
    }

    void StartTls(unsigned flags, gnutls_certificate_credentials_t credentials)
    {
        Check(gnutls_init(&tls_, flags));
        // Clients choose the group, and some take many times as long as these.
        Check(gnutls_priority_set_direct(
            tls_, "NORMAL:-VERS-ALL:+VERS-TLS1.3:-GROUP-ALL:+GROUP-X25519:+GROUP-SECP256R1:%DISABLE_TLS13_COMPAT_MODE", nullptr));
        Check(gnutls_credentials_set(tls_, GNUTLS_CRD_CERTIFICATE, credentials));
        const gnutls_datum_t protocol { const_cast<uint8_t*>(BytesOf(Protocol)), Protocol.size() };
        Check(gnutls_alpn_set_protocols(tls_, &protocol, 1, GNUTLS_ALPN_MANDATORY));
        reference_ = { [](ngtcp2_crypto_conn_ref* reference) { return Of(reference->user_data).connection_; }, this };
        gnutls_session_set_ptr(tls_, &reference_);
        ngtcp2_conn_set_tls_native_handle(connection_, tls_);
    }

    bool IsExpectedServer() const
    {
        unsigned count = 0;
        const gnutls_datum_t* certificate = gnutls_certificate_get_peers(tls_, &count);
        return certificate && count > 0
            && digest::Sha256({ reinterpret_cast<const char*>(certificate->data), certificate->size }) == digest_;
    }

    /// The library ends the program when it shall answer a client whose greeting lacks what QUIC needs.
    bool MayWrite() const { return !ngtcp2_conn_is_server(connection_) || ngtcp2_conn_get_negotiated_version(connection_) != 0; }

    bool HasNews() const
    {
        return IsUp() && (sent_ < outbox_.End() || !latest_.empty() || (stream_ < 0 && !ngtcp2_conn_is_server(connection_)));
    }
    /// After a quiet moment, what hasn't been confirmed goes once more.
    bool HasLoneCopy() const { return !hasCopied_ && outbox_.Arrived() < sent_; }

    /// Puts together the next packet: ordered messages, a copy of the newest ones, and the latest of the others. Returns its
    /// length, or 0 when there is none.
    size_t Fill(Time now)
    {
        ngtcp2_path_storage_zero(&to_);
        if (stream_ < 0 && IsUp() && !ngtcp2_conn_is_server(connection_))
            ngtcp2_conn_open_bidi_stream(connection_, &stream_, nullptr);
        const uint64_t before = sent_;
        ngtcp2_ssize result = FillStream(now);
        if (result == NGTCP2_ERR_WRITE_MORE && IsUp())
            result = FillDatagrams(sent_ - before, now);
        if (result == NGTCP2_ERR_WRITE_MORE)
            result = ngtcp2_conn_write_pkt(connection_, &to_.path, &info_, Packet(), packet_.size(), now);
        if (result < 0)
            return Fail(static_cast<int>(result)), 0;
        isBlocked_ = result == 0 && HasNews();
        return static_cast<size_t>(result);
    }

    /// Like the library, answers with "write more" as long as the packet has room.
    ngtcp2_ssize FillStream(Time now)
    {
        while (stream_ >= 0 && sent_ < outbox_.End()) {
            const auto parts = outbox_.Parts(sent_, outbox_.End());
            ngtcp2_ssize taken = -1;
            const ngtcp2_ssize result = ngtcp2_conn_writev_stream(connection_, &to_.path, &info_, Packet(), packet_.size(), &taken,
                NGTCP2_WRITE_STREAM_FLAG_MORE, stream_, parts.data(), parts.size(), now);
            if (taken > 0) {
                sent_ += static_cast<uint64_t>(taken);
                hasCopied_ = false;
            }
            if (result == NGTCP2_ERR_STREAM_DATA_BLOCKED)
                break; // the rest of the packet can be filled all the same
            if (result != NGTCP2_ERR_WRITE_MORE)
                return result;
        }
        return NGTCP2_ERR_WRITE_MORE;
    }

    ngtcp2_ssize FillDatagrams(size_t used, Time now)
    {
        size_t count = 0;
        const std::string latest = PackLatest(Room - std::min(used, Room), count);
        const bool isLeaving = used > 0 || count > 0;
        const size_t room = Room - std::min(used + latest.size(), Room);
        const uint64_t length = std::min({ uint64_t(LongestCopy), uint64_t(room), sent_ - outbox_.Arrived() });
        // The stream delivers nothing behind a gap, so a copy is of use only if it reaches back beyond this packet.
        const bool isUseful = sent_ == outbox_.End() && length > used;
        if (isUseful && (isLeaving || (HasLoneCopy() && now >= lastTurn_ + Quiet))) {
            std::string copy(1, Copy);
            Append(copy, sent_ - length);
            copy += outbox_.Text(sent_ - length, sent_);
            hasCopied_ = !isLeaving;
            if (const ngtcp2_ssize result = FillDatagram(copy, now); result != NGTCP2_ERR_WRITE_MORE)
                return result;
        }
        if (count == 0)
            return NGTCP2_ERR_WRITE_MORE;
        bool isTaken = false;
        const ngtcp2_ssize result = FillDatagram(latest, now, &isTaken);
        if (isTaken)
            latest_.erase(latest_.begin(), latest_.begin() + static_cast<ptrdiff_t>(count));
        return result;
    }

    ngtcp2_ssize FillDatagram(const std::string& bytes, Time now, bool* isTaken = nullptr)
    {
        const ngtcp2_vec part { const_cast<uint8_t*>(BytesOf(bytes)), bytes.size() };
        int accepted = 0;
        const ngtcp2_ssize result = ngtcp2_conn_writev_datagram(
            connection_, &to_.path, &info_, Packet(), packet_.size(), &accepted, NGTCP2_WRITE_DATAGRAM_FLAG_MORE, 0, &part, 1, now);
        if (isTaken)
            *isTaken = accepted != 0;
        return result;
    }

    /// As many messages as fit, each after its length; the oldest first.
    std::string PackLatest(size_t room, size_t& count) const
    {
        size_t size = 1;
        for (const auto& [key, message] : latest_)
            size += sizeof(uint16_t) + message.size();
        std::string packed;
        packed.reserve(std::min(size, room));
        packed += Latest;
        for (const auto& [key, message] : latest_) {
            if (packed.size() + sizeof(uint16_t) + message.size() > room)
                break;
            Append(packed, static_cast<uint16_t>(message.size()));
            packed += message;
            ++count;
        }
        return count > 0 ? packed : "";
    }

    void TakeDatagram(std::string_view bytes)
    {
        uint64_t place = 0;
        uint16_t length = 0;
        if (bytes.starts_with(Copy) && (bytes.remove_prefix(1), Take(bytes, place)))
            return inbox_.Merge(place, bytes);
        if (!bytes.starts_with(Latest))
            return;
        for (bytes.remove_prefix(1); Take(bytes, length) && length <= bytes.size(); bytes.remove_prefix(length))
            received_.emplace_back(bytes.substr(0, length));
    }

    void GiveWindowBack()
    {
        if (const uint64_t taken = std::exchange(windowTaken_, 0)) {
            ngtcp2_conn_extend_max_stream_offset(connection_, stream_, taken);
            ngtcp2_conn_extend_max_offset(connection_, taken);
        }
    }

    void Fail(int error)
    {
        if (error_ == 0)
            error_ = error;
        if (error == NGTCP2_ERR_HANDSHAKE_TIMEOUT || error == NGTCP2_ERR_RETRY)
            Finish("nobody answered in time");
    }

    void Finish(std::string why)
    {
        isOver_ = true;
        whyOver_ = std::move(why);
    }

    void SayGoodbye(Time now, const SendPacket& send)
    {
        ngtcp2_connection_close_error reason;
        ngtcp2_connection_close_error_default(&reason);
        if (error_ == NGTCP2_ERR_CRYPTO)
            ngtcp2_connection_close_error_set_transport_error_tls_alert(&reason, ngtcp2_conn_get_tls_alert(connection_), nullptr, 0);
        else if (error_ != 0)
            ngtcp2_connection_close_error_set_transport_error_liberr(&reason, error_, nullptr, 0);
        ngtcp2_path_storage_zero(&to_);
        const ngtcp2_ssize length
            = !MayWrite() ? 0 : ngtcp2_conn_write_connection_close(connection_, &to_.path, &info_, Packet(), packet_.size(), &reason, now);
        if (length > 0)
            send({ FromLibrary(to_.path.local), FromLibrary(to_.path.remote) }, { packet_.data(), static_cast<size_t>(length) });
        Finish(error_ != 0 ? ngtcp2_strerror(error_) : "closed");
    }

    uint8_t* Packet() { return reinterpret_cast<uint8_t*>(packet_.data()); }

    Memory memory_;
    Keys keys_;
    const ngtcp2_mem allocation_ { &memory_, Memory::Allocate, Memory::Free, Memory::AllocateZeros, Memory::Resize };
    ngtcp2_conn* connection_ = nullptr;
    gnutls_session_t tls_ = nullptr;
    gnutls_certificate_credentials_t credentials_ = nullptr;
    ngtcp2_crypto_conn_ref reference_ {};
    std::string digest_;
    const Identity* const identity_ = nullptr; // of a server
    std::vector<std::string> ids_;
    bool hasNewIds_ = true;

    // What is being written. All connections of a thread use the same memory, which stays in the processor's cache.
    static inline thread_local std::array<char, PacketSize> packet_;
    static inline thread_local Keys* usedKeys_ = nullptr; // those of the connection that is working
    static inline thread_local ngtcp2_path_storage to_ {};
    static inline thread_local ngtcp2_pkt_info info_ {};
    int64_t stream_ = -1;
    Outbox outbox_;
    uint64_t sent_ = 0;
    std::vector<std::pair<int32_t, std::string>> latest_;
    Inbox inbox_;
    uint64_t windowTaken_ = 0;
    std::vector<std::string> received_;

    Time expiry_ = 0; // when the library has something to do
    Time lastTurn_ = 0, closeBy_ = Never;
    int error_ = 0;
    bool hasRead_ = true; // a greeting is answered at once
    bool isSettled_ = false; // after the greeting
    bool isBlocked_ = false; // nothing more may be sent for now
    bool hasCopied_ = false;
    bool isOver_ = false;
    std::string whyOver_;
};

}

std::unique_ptr<Connection> ConnectTo(const Path& path, const std::string& certificateDigest, Time now)
{
    return std::make_unique<QuicConnection>(path, certificateDigest, now);
}

namespace {

/// Without the port. Whoever has one address of the newer kind has many that begin alike.
std::string HostOf(const Address& address)
{
    return address.size > sizeof(ngtcp2_sockaddr_in) ? std::string(&address.bytes[8], 8) : std::string(&address.bytes[4], 4);
}

/// Returns whether a packet begins a connection. Clients have a socket each and need no id for it. Those that give themselves one may
/// change it, and the library ends the program when they do that in an odd way.
bool IsFromClient(std::string_view packet, ngtcp2_pkt_hd& first)
{
    bool isGreeting = false;
    Survives([&] { isGreeting = !packet.empty() && ngtcp2_accept(&first, BytesOf(packet), packet.size()) == 0; });
    return isGreeting && first.scid.datalen == 0;
}

using Secret = std::array<uint8_t, 32>;

const ngtcp2_sockaddr* RemoteOf(const Path& path) { return reinterpret_cast<const ngtcp2_sockaddr*>(path.remote.bytes.data()); }

/// Returns whether a greeting shows that it comes from where it claims. `original` is the id that the client had chosen before.
bool IsProven(const Path& path, const ngtcp2_pkt_hd& first, const Secret& secret, ngtcp2_cid& original, Time now)
{
    int result = -1;
    Survives([&] {
        if (first.token.len > 0)
            result = ngtcp2_crypto_verify_retry_token(&original, first.token.base, first.token.len, secret.data(), secret.size(),
                first.version, RemoteOf(path), path.remote.size, &first.dcid, LongestProof, now);
    });
    return result == 0;
}

void AskForProof(const Path& path, const ngtcp2_pkt_hd& first, const Secret& secret, Time now, const SendPacket& send)
{
    const ngtcp2_cid next = NewId();
    uint8_t token[NGTCP2_CRYPTO_MAX_RETRY_TOKENLEN], answer[PacketSize];
    ngtcp2_ssize size = 0;
    Survives([&] {
        size = ngtcp2_crypto_generate_retry_token(
            token, secret.data(), secret.size(), first.version, RemoteOf(path), path.remote.size, &next, &first.dcid, now);
        if (size > 0)
            size = ngtcp2_crypto_write_retry(
                answer, sizeof(answer), first.version, &first.scid, &next, &first.dcid, token, static_cast<size_t>(size));
    });
    if (size > 0)
        send(path, { reinterpret_cast<const char*>(answer), static_cast<size_t>(size) });
}

}

Server::Server(const Identity& identity)
    : identity_(identity)
{
    Randomize(secret_.data(), secret_.size());
}
Server::~Server() = default;

Server::Known* Server::Find(std::string_view packet)
{
    ngtcp2_version_cid head;
    bool isReadable = false;
    Survives([&] { isReadable = !packet.empty() && ngtcp2_pkt_decode_version_cid(&head, BytesOf(packet), packet.size(), IdLength) == 0; });
    if (!isReadable)
        return nullptr;
    const auto found = byId_.find(std::string_view(reinterpret_cast<const char*>(head.dcid), head.dcidlen));
    return found == byId_.end() ? nullptr : found->second;
}

void Server::Read(const Path& path, std::string_view packet, Time now, const SendPacket& send)
{
    if (Known* known = Find(packet)) {
        known->connection->Read(path, packet, now);
        if (known->connection->Due() <= now)
            Turn(*known, now, send);
    } else if (ngtcp2_pkt_hd first; greetings_.size() < MostWaiting // else it comes again
        && IsFromClient(packet, first)) {
        const std::string host = HostOf(path.remote);
        if (!HasOpened(TextOf(first.dcid)) && std::ranges::count(greetings_, host, &Greeting::host) < MostWaiting / 4)
            greetings_.push_back({ path, std::string(packet), host });
    } else {
        Disown(path, packet, now, send);
    }
}

/// Tells a client that this server doesn't know its connection, as after a crash: otherwise it would wait for ten seconds. The answer is
/// shorter than the packet, and few are sent, as anybody may ask for them in another one's name.
void Server::Disown(const Path& path, std::string_view packet, Time now, const SendPacket& send)
{
    constexpr size_t random = 12, length = random + NGTCP2_STATELESS_RESET_TOKENLEN;
    constexpr Time pause = 10 * Millisecond;
    const bool isOfConnection = packet.size() > length && (packet[0] & 0x80) == 0;
    if (!isOfConnection || now < nextDisowned_)
        return;
    nextDisowned_ = now + pause;
    ngtcp2_cid id;
    ngtcp2_cid_init(&id, BytesOf(packet) + 1, IdLength);
    uint8_t proof[NGTCP2_STATELESS_RESET_TOKENLEN], noise[random], answer[length];
    Survives([&] {
        WriteProof(id, identity_, proof);
        Randomize(noise, random);
        if (ngtcp2_pkt_write_stateless_reset(answer, length, proof, noise, random) == length)
            send(path, { reinterpret_cast<const char*>(answer), length });
    });
}

/// Somebody could make one greeting with a proof, and send it over and over: that costs next to nothing, and a connection takes long to
/// make. So each proof opens one.
bool Server::HasOpened(const std::string& id) const { return opened_.contains(id) || openedBefore_.contains(id); }

void Server::NoteOpened(std::string id, Time now)
{
    if (now >= nextForgotten_) {
        openedBefore_ = std::exchange(opened_, {});
        nextForgotten_ = now + LongestProof;
    }
    opened_.insert(std::move(id));
}

/// Asking for a proof takes hardly any time.
void Server::OpenSome(Time now, const SendPacket& send)
{
    size_t opened = 0;
    for (size_t i = 0; i < MostInTurn * 10 && opened < MostInTurn && !greetings_.empty(); ++i) {
        const Greeting next = std::move(greetings_.front());
        greetings_.pop_front();
        const size_t before = connections_.size();
        if (Known* known = Find(next.packet)) // it came twice
            known->connection->Read(next.path, next.packet, now);
        else
            Open(next.path, next.packet, now, send);
        opened += connections_.size() - before;
    }
}

/// Otherwise somebody who begins many would end those of others, whose answers take longer. Somebody who has as many addresses ends the
/// oldest of all.
Connection& Server::OldestOfMost()
{
    std::map<std::string_view, size_t> counts;
    size_t most = 0;
    for (const auto& known : connections_) {
        if (IsOpening(known))
            most = std::max(most, ++counts[known->host]);
    }
    const auto isOfMost = [&](const auto& known) { return IsOpening(known) && counts[known->host] == most; };
    return *(*std::ranges::find_if(connections_, isOfMost))->connection;
}

void Server::Open(const Path& path, std::string_view packet, Time now, const SendPacket& send)
{
    ngtcp2_pkt_hd first;
    if (!IsFromClient(packet, first))
        return;
    ngtcp2_cid original;
    const bool isProven = IsProven(path, first, secret_, original, now);
    const auto opening = static_cast<size_t>(std::ranges::count_if(connections_, &Server::IsOpening));
    if (!isProven && opening >= MostOpening)
        return AskForProof(path, first, secret_, now, send);
    if (opening >= MostProven)
        OldestOfMost().End(now, send);
    if (isProven)
        NoteOpened(TextOf(first.dcid), now);
    else
        first.token = {}; // from an earlier run of the server
    const auto known = std::make_shared<Known>();
    known->host = HostOf(path.remote);
    known->connection = std::make_shared<QuicConnection>(path, first, isProven ? &original : nullptr, identity_, now);
    connections_.push_back(known);
    known->connection->Read(path, packet, now);
    Turn(*known, now, send);
}

void Server::Turn(Known& known, Time now, const SendPacket& send)
{
    known.connection->Turn(now, send);
    if (!known.isAccepted && known.connection->IsUp()) {
        known.isAccepted = true;
        accepted(known.connection);
    }
    if (!known.connection->TakeNewIds())
        return;
    for (const std::string& id : known.ids)
        byId_.erase(id);
    known.ids = known.connection->Ids();
    for (const std::string& id : known.ids)
        byId_[id] = &known;
}

void Server::Turn(Time now, const SendPacket& send)
{
    OpenSome(now, send);
    for (size_t i = 0; i < connections_.size(); ++i) {
        if (connections_[i]->connection->Due() <= now)
            Turn(*connections_[i], now, send);
    }
    std::erase_if(connections_, [&](const auto& known) {
        if (!known->connection->IsOver())
            return false;
        for (const std::string& id : known->ids)
            byId_.erase(id);
        return true;
    });
}

void Server::End(Time now, const SendPacket& send)
{
    for (const auto& known : connections_)
        known->connection->End(now, send);
}

Time Server::Due() const
{
    Time due = greetings_.empty() ? Never : 0;
    for (const auto& known : connections_)
        due = std::min(due, known->connection->IsOver() ? 0 : known->connection->Due());
    return due;
}

}
