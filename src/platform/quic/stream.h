#pragma once

#include "platform/quic/library.h"

#include <algorithm>
#include <cstring>
#include <deque>

namespace quic {

/// Appends the bytes of a number.
template <class T>
void Append(std::string& to, T number)
{
    to.append(reinterpret_cast<const char*>(&number), sizeof(number));
}

/// Reads a number from the beginning of `from` and removes it there. Returns false if there are too few bytes.
template <class T>
bool Take(std::string_view& from, T& number)
{
    if (from.size() < sizeof(number))
        return false;
    std::memcpy(&number, from.data(), sizeof(number));
    from.remove_prefix(sizeof(number));
    return true;
}

/// The ordered messages that haven't been acknowledged, each after its length. ngtcp2 keeps pointers to them until then, so they must never
/// move in memory.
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
    /// How many bytes were added so far, and how many of them have arrived.
    uint64_t End() const { return end_; }
    uint64_t Arrived() const { return arrived_; }
    /// Removes the messages before `place`, because they have arrived.
    void Arrive(uint64_t place)
    {
        arrived_ = std::max(arrived_, place);
        while (!parts_.empty() && parts_.front().End() <= arrived_)
            parts_.pop_front();
    }
    /// Returns the bytes from one place to another as pointers, without copying. It returns at most 16 parts, and so maybe not all bytes: a
    /// malicious client may leave the first message unacknowledged and let a hundred thousand others wait, and going through all of them
    /// for each packet would take too long.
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
    /// Returns a copy of the bytes from one place to another.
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

        uint64_t begin; // position in the stream of all bytes
        std::string bytes {};
    };
    std::deque<Part> parts_;
    uint64_t end_ = 0, arrived_ = 0;
};

/// Reassembles the ordered messages. Their bytes arrive twice, in the stream and in copies, and whatever comes first is used.
class Inbox {
public:
    /// Adds bytes that begin at this place of the stream, as far as they are new.
    void Merge(uint64_t place, std::string_view bytes)
    {
        if (place > arrived_ || place + bytes.size() <= arrived_)
            return; // nothing new, or bytes are missing before these, which the stream will bring
        bytes.remove_prefix(arrived_ - place);
        arrived_ += bytes.size();
        partial_ += bytes;
    }
    /// Moves all complete messages to `to`. Returns false if one is longer than allowed.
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
