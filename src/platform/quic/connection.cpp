#include "platform/quic/greeting.h"
#include "platform/quic/session.h"
#include "platform/quic/stream.h"

#include <utility>

namespace quic {

namespace {

constexpr size_t Room = 1100; // bytes of a packet that are left for messages
constexpr size_t LongestCopy = 1000; // how many bytes of ordered messages a packet may repeat
constexpr size_t ShortCopy = 150; // the same while packets take longer than they did at best
constexpr Time Quiet = 40 * Millisecond; // how long acknowledgements and copies wait for new messages, whose packet they can share
constexpr char Copy = 'c', Latest = 'l'; // first byte of each datagram, which tells its kind

/// A connection: puts messages into packets, and takes them out of the packets that arrive.
class QuicConnection : public Session {
public:
    using Session::Session;

    void Read(const Path& path, std::string_view packet, Time now) override
    {
        if (IsOver() || packet.empty())
            return; // ngtcp2 reports an empty packet as an error, so anybody could end a connection with one
        if (WasAsleep(now))
            return Finish("the connection was lost");
        Try([&] { TakePacket(path, packet, now); });
    }

    void Turn(Time now, const SendPacket& send) override
    {
        if (!IsOver())
            Try([&] { SendPackets(now, send); });
    }

    /// Returns whether this program was suspended for so long that the other side has given up the connection. Packets from before may
    /// still be in the socket, and must not be taken for new ones.
    bool WasAsleep(Time now) const { return lastTurn_ != 0 && now - lastTurn_ > LongestIdle; }

    // Returns when Turn must be called next, or 0 for at once.
    Time Due() const override
    {
        if (IsOver())
            return Never;
        if (error_ != 0 || (closeBy_ != Never && outbox_.Arrived() == outbox_.End()) || (!isBlocked_ && HasNews()))
            return 0; // there is something to send now
        // During the handshake, and while the congestion window is full, each received packet is answered at once.
        if (!isSettled_ || isBlocked_)
            return hasRead_ ? 0 : std::max(expiry_, lastTurn_ + Millisecond);
        // Acknowledgements can wait for the next message and share its packet.
        return std::min(closeBy_, HasLoneCopy() ? lastTurn_ + Quiet : std::max(expiry_, lastTurn_ + Quiet));
    }

    bool IsUp() const override { return isSettled_ || (connection_ && ngtcp2_conn_get_handshake_completed(connection_)); }

    void Send(std::string message) override
    {
        if (closeBy_ == Never)
            outbox_.Add(message);
    }
    void SendLatest(int32_t key, std::string message) override
    {
        if (message.size() > LongestLatest)
            return Send(std::move(message)); // too long for a datagram, so it is sent in order
        const auto known = std::ranges::find(latest_, key, [](const auto& waiting) { return waiting.first; });
        if (known != latest_.end()) {
            known->second = std::move(message);
            return;
        }
        // otherwise the search above would take longer and longer when the other side acknowledges nothing
        if (latest_.size() >= MostLatest)
            latest_.erase(latest_.begin());
        latest_.emplace_back(key, std::move(message));
    }
    size_t Unsent() const override { return outbox_.End() - outbox_.Arrived(); }
    size_t Unfinished() const override { return inbox_.Unfinished(); }
    std::vector<std::string> TakeReceived() override { return std::exchange(received_, {}); }
    // Closes the connection when all messages have arrived, or after a second.
    void Close(Time now) override { closeBy_ = std::min(closeBy_, now + Second); }

    void End(Time now, const SendPacket& send) override
    {
        if (!IsOver())
            Try([&] { SayGoodbye(now, send); });
    }

    void Move(Time now) override
    {
        if (!IsOver())
            Try([&] { BeginAnew(now); });
    }

private:
    void OnStreamOpened(int64_t stream) override { stream_ = stream; }
    void OnStreamBytes(uint64_t place, std::string_view bytes) override
    {
        inbox_.Merge(place, bytes);
        windowTaken_ += bytes.size();
    }
    void OnStreamArrived(uint64_t place) override { outbox_.Arrive(place); }

    // Passes a packet to ngtcp2, and takes the messages out of it.
    void TakePacket(const Path& path, std::string_view packet, Time now)
    {
        received_.reserve(8); // most packets contain fewer messages, so this saves reallocations
        const Path way = WayOf(path, now);
        const ngtcp2_path place = AsPath(way);
        const int result = ngtcp2_conn_read_pkt(connection_, &place, nullptr, BytesOf(packet), packet.size(), now);
        if (result == NGTCP2_ERR_DRAINING || result == NGTCP2_ERR_DROP_CONN)
            return Finish("the other side closed the connection");
        if (result != 0)
            return Fail(result);
        GiveWindowBack();
        NoteWindow(now);
        if (IsStuck(now) && !ngtcp2_conn_is_server(connection_) && now >= begunAnew_ + MovePause)
            BeginAnew(now);
        expiry_ = ngtcp2_conn_get_expiry(connection_);
        isBlocked_ = false;
        hasRead_ = true;
        if (!inbox_.Split(received_))
            Fail(NGTCP2_ERR_PROTO);
        if (closeBy_ != Never)
            received_.clear(); // the connection is closing, so nobody takes these messages any more
    }

    // Sends everything that is due. If the connection is to be closed, notifies the other side.
    void SendPackets(Time now, const SendPacket& send)
    {
        const bool isDue = expiry_ <= now;
        if (const int result = isDue ? ngtcp2_conn_handle_expiry(connection_, now) : 0)
            return result == NGTCP2_ERR_IDLE_CLOSE ? Finish("the connection was lost") : Fail(result);
        isBlocked_ = false;
        if (error_ == 0 && !MayWrite()) {
            expiry_ = now + Quiet; // wait for the rest of the client's greeting
        } else if (error_ == 0) {
            while (const size_t length = Fill(now)) {
                send({ FromLibrary(to_.path.local), FromLibrary(to_.path.remote) }, { packet_.data(), length });
                if (isSettled_ && !isDue && length < PacketSize / 2 && !HasNews())
                    break; // the packet has room left, so there is nothing else to send
            }
            // `ngtcp2_conn_update_pkt_tx_time` isn't called, so packets leave as soon as the congestion window allows. Its pacing would
            // delay them far too long after a silence, in which ngtcp2 underestimates the bandwidth.
            NoteWindow(now);
            expiry_ = ngtcp2_conn_get_expiry(connection_);
        }
        lastTurn_ = now;
        hasRead_ = false;
        isSettled_ = IsUp();
        if (error_ != 0 || (closeBy_ != Never && (outbox_.Arrived() == outbox_.End() || now >= closeBy_)))
            SayGoodbye(now, send);
    }

    // While the other side is silent, lost packets fill the congestion window. Then ngtcp2 sends nothing new until some of them are
    // acknowledged. It repeats them at growing intervals, and never repeats datagrams, so the connection could stay open without delivering
    // anything. But ngtcp2 forgets the packets in flight when the network path changes. So we pretend such a change as soon as the other
    // side is heard again. That works because ngtcp2 only compares the addresses that it is given (see Another).

    void NoteWindow(Time now) { fullSince_ = ngtcp2_conn_get_cwnd_left(connection_) > 0 ? Never : std::min(fullSince_, now); }
    /// Returns whether the congestion window has been full for longer than an acknowledgement should take.
    bool IsStuck(Time now) const { return isSettled_ && fullSince_ != Never && now > fullSince_ + ngtcp2_conn_get_pto(connection_); }

    /// Returns the path that ngtcp2 is given for a received packet. For a client this is always the current path, because its socket's
    /// address may have changed without a migration by ngtcp2.
    Path WayOf(const Path& path, Time now) const
    {
        if (!ngtcp2_conn_is_server(connection_))
            return CurrentWay();
        return IsStuck(now) ? Another(path) : path;
    }
    Path CurrentWay() const
    {
        const ngtcp2_path& way = *ngtcp2_conn_get_path(connection_);
        return { FromLibrary(way.local), FromLibrary(way.remote) };
    }
    static Path Another(Path way)
    {
        way.local.bytes[2] ^= 1; // changes the port
        return way;
    }
    /// Pretends that the local address has changed (see NoteWindow). Only clients may call this, and not more often than MovePause allows.
    /// If ngtcp2 refuses, the connection continues unchanged.
    void BeginAnew(Time now)
    {
        begunAnew_ = now;
        const Path way = Another(CurrentWay());
        const ngtcp2_path place = AsPath(way);
        ngtcp2_conn_initiate_immediate_migration(connection_, &place, now);
        NoteWindow(now);
        expiry_ = ngtcp2_conn_get_expiry(connection_);
        isBlocked_ = false;
    }

    /// Returns false on a server until the client's greeting is complete. Writing a packet before that would fail an assertion in ngtcp2.
    bool MayWrite() const { return !ngtcp2_conn_is_server(connection_) || ngtcp2_conn_get_negotiated_version(connection_) != 0; }

    // Returns whether there is something new to send.
    bool HasNews() const
    {
        return IsUp() && (sent_ < outbox_.End() || !latest_.empty() || (stream_ < 0 && !ngtcp2_conn_is_server(connection_)));
    }
    /// Returns whether there are unacknowledged messages that shall be sent once more after a quiet moment.
    bool HasLoneCopy() const { return !hasCopied_ && outbox_.Arrived() < sent_; }

    /// Writes the next packet: ordered messages, a copy of the newest of these, and messages of SendLatest. Returns the packet's length, or
    /// 0 if there is nothing to send.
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

    /// Writes ordered messages into the packet. Like ngtcp2, returns NGTCP2_ERR_WRITE_MORE while the packet has room.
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
                break; // the other side takes no more of the stream now, but datagrams may still be added
            if (result != NGTCP2_ERR_WRITE_MORE)
                return result;
        }
        return NGTCP2_ERR_WRITE_MORE;
    }

    /// Returns whether packets take much longer than they did at best. They may wait in the queue of a slow line, which long copies would
    /// fill further, until it drops most packets. Or the line has become longer, or varies, so short copies go on.
    bool MayBeFull() const
    {
        const LineState line = StateOfLine(connection_);
        return line.smoothed_rtt - std::min(line.smoothed_rtt, line.min_rtt) > 100 * Millisecond;
    }

    // Adds datagrams to a packet that contains `used` bytes of ordered messages: a copy of the latest ordered messages, in case their own
    // packet was lost, and the messages of SendLatest.
    ngtcp2_ssize FillDatagrams(size_t used, Time now)
    {
        size_t count = 0;
        const std::string latest = PackLatest(Room - std::min(used, Room), count);
        const bool isLeaving = used > 0 || count > 0; // the packet is sent even without a copy
        const size_t room = Room - std::min(used + latest.size(), Room);
        const size_t longest = MayBeFull() ? used + ShortCopy : LongestCopy;
        const uint64_t length = std::min({ uint64_t(longest), uint64_t(room), sent_ - outbox_.Arrived() });
        // If an earlier packet was lost, the receiver needs its bytes first. So a copy is useful only if it also contains bytes from before
        // this packet.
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

    // Adds a datagram to the packet. `isTaken` receives whether there was room for it.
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

    /// Returns a datagram with as many messages of SendLatest as fit into `room`, the oldest first, each after its length.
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

    // Reads a datagram, which contains a copy of ordered messages, or messages of SendLatest.
    void OnDatagram(std::string_view bytes) override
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

    // Allows the other side to send as many further bytes as it has sent.
    void GiveWindowBack()
    {
        if (const uint64_t taken = std::exchange(windowTaken_, 0)) {
            ngtcp2_conn_extend_max_stream_offset(connection_, stream_, taken);
            ngtcp2_conn_extend_max_offset(connection_, taken);
        }
    }

    // Notes an error, because of which the next call of Turn closes the connection.
    void Fail(int error)
    {
        if (error_ == 0)
            error_ = error;
        if (error == NGTCP2_ERR_HANDSHAKE_TIMEOUT || error == NGTCP2_ERR_RETRY)
            Finish("nobody answered in time");
    }

    // Notifies the other side that the connection is closed, and why.
    void SayGoodbye(Time now, const SendPacket& send)
    {
        const CloseReason reason = ReasonFor(error_, connection_);
        ngtcp2_path_storage_zero(&to_);
        const ngtcp2_ssize length
            = !MayWrite() ? 0 : ngtcp2_conn_write_connection_close(connection_, &to_.path, &info_, Packet(), packet_.size(), &reason, now);
        if (length > 0)
            send({ FromLibrary(to_.path.local), FromLibrary(to_.path.remote) }, { packet_.data(), static_cast<size_t>(length) });
        Finish(error_ != 0 ? ngtcp2_strerror(error_) : "closed");
    }

    uint8_t* Packet() { return reinterpret_cast<uint8_t*>(packet_.data()); }

    // The packet that is being written. All connections of a thread share this memory, so that it stays in the processor's cache.
    static inline thread_local std::array<char, PacketSize> packet_;
    static inline thread_local ngtcp2_path_storage to_ {};
    static inline thread_local ngtcp2_pkt_info info_ {};
    int64_t stream_ = -1; // the stream of ordered messages, or -1 until it is open
    Outbox outbox_;
    uint64_t sent_ = 0; // how many bytes of the outbox have been sent, whether or not they have arrived
    std::vector<std::pair<int32_t, std::string>> latest_; // the waiting messages of SendLatest, with their keys
    Inbox inbox_;
    uint64_t windowTaken_ = 0; // bytes that were received since the last call of GiveWindowBack
    std::vector<std::string> received_;

    Time expiry_ = 0; // when ngtcp2 must be called next
    Time lastTurn_ = 0, closeBy_ = Never;
    Time fullSince_ = Never; // since when the congestion window has been full
    Time begunAnew_ = 0;
    int error_ = 0;
    bool hasRead_ = true; // a packet has been read since the last turn; initially true, so that a greeting is answered at once
    bool isSettled_ = false; // the handshake was complete at the last turn
    bool isBlocked_ = false; // the congestion window allows no more packets for now
    bool hasCopied_ = false; // the latest ordered messages were repeated in a packet of their own
};

}

std::unique_ptr<Connection> ConnectTo(const Path& path, const std::string& certificateDigest, Time now, std::string_view pass)
{
    return std::make_unique<QuicConnection>(path, certificateDigest, pass, now);
}

std::unique_ptr<Connection> Accept(const Path& path, const Greeting& greeting, const Identity& identity, Time now)
{
    return std::make_unique<QuicConnection>(path, greeting, identity, now);
}

}
