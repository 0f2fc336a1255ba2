#pragma once

#include <array>
#include <cstdint>
#include <span>

namespace audio {

/// Amplifies sound, and lowers the gain for a moment where the result would clip. It delays the sound by 3 ms, because it must know what
/// comes next.
class Limiter {
public:
    explicit Limiter(float gain)
        : gain_(gain)
        , now_(gain)
        , next_(gain)
    {
    }

    /// Changes samples in place: 16 bits, left and right channel interleaved.
    void Apply(std::span<int16_t> samples);

private:
    static constexpr size_t Length = 128; // samples of a piece: 64 of each channel

    struct Piece {
        std::array<int16_t, Length> samples {};
        int loudest = 0;
    };

    float Allowed(const Piece& piece) const;
    void Turn();

    const float gain_;
    float now_, next_; // the gain at the beginning and at the end of the piece that is being put out
    std::array<Piece, 3> pieces_; // the piece that is being put out, the next one, and the one that is being filled
    size_t place_ = 0; // index of the next sample within each of these pieces
};

}
