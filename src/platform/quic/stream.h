#pragma once

#include "platform/quic/library.h"

#include <algorithm>
#include <cstring>

namespace quic {

/// Puts the bytes of a number behind a text.
template <class T>
void Append(std::string& to, T number)
{
    to.append(reinterpret_cast<const char*>(&number), sizeof(number));
}

/// Takes a number from the beginning of a text. Returns false when there are too few bytes.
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
    size_t Unfinished() const { return partial_.size(); }

private:
    uint64_t arrived_ = 0;
    std::string partial_;
};

}
