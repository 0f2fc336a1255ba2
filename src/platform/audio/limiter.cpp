#include "platform/audio/limiter.h"

#include <algorithm>
#include <cstdlib>

namespace audio {

void Limiter::Apply(std::span<int16_t> samples)
{
    for (int16_t& sample : samples) {
        Piece& coming = pieces_[2];
        coming.samples[place_] = sample;
        coming.loudest = std::max(coming.loudest, std::abs(int(sample)));
        const float gain = now_ + (next_ - now_) * float(place_) / float(Length);
        sample = int16_t(float(pieces_[0].samples[place_]) * gain);
        if (++place_ == Length)
            Turn();
    }
}

/// Returns the gain for a piece of samples: the wanted one, or less if its loudest sample would clip.
float Limiter::Allowed(const Piece& piece) const
{
    constexpr float most = 32'000;
    return std::min(gain_, most / float(std::max(1, piece.loudest)));
}

/// Begins the next piece of samples. Within a piece the gain changes linearly. At each border it is low enough for both neighbouring
/// pieces, so that neither clips.
void Limiter::Turn()
{
    constexpr float rise = 1.005f; // factor by which the gain may grow in each piece: 30 dB a second
    std::ranges::rotate(pieces_, pieces_.begin() + 1);
    pieces_[2].loudest = 0;
    place_ = 0;
    now_ = next_;
    next_ = std::min({ Allowed(pieces_[0]), Allowed(pieces_[1]), now_ * rise });
}

}
