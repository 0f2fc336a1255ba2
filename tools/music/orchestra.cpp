#include "tools/music/orchestra.h"

#include "tools/music/instruments.h"
#include "tools/music/vorbis.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <random>
#include <stdexcept>

namespace music {

namespace {

constexpr int rate = 44'100;
constexpr int drumKit = 48; // an orchestra's

/// Makes times and strengths a little uneven, as people play.
void Humanise(std::vector<Stroke>& strokes)
{
    std::minstd_rand chance;
    const auto some = [&](double most) { return double(chance() / 7 % 1000) / 1000 * most; };
    for (Stroke& stroke : strokes) {
        stroke.at += some(stroke.role == Role::Drums ? 0.003 : 0.009);
        stroke.strength *= float(0.95 + some(0.1));
    }
}

/// Returns the mean loudness of the passages in which something plays.
float LoudnessOf(const std::vector<float>& samples)
{
    constexpr size_t step = rate / 2;
    std::vector<double> powers;
    for (size_t at = 0; at + step <= samples.size(); at += step)
        powers.push_back(std::transform_reduce(samples.begin() + long(at), samples.begin() + long(at + step), 0., std::plus(),
            [](float sample) { return double(sample) * sample / step; }));
    const double loudest = *std::ranges::max_element(powers);
    std::erase_if(powers, [&](double power) { return power < loudest / 20; });
    return float(std::sqrt(std::reduce(powers.begin(), powers.end()) / double(powers.size())));
}

}

Orchestra::Orchestra(const std::string& bank)
    : settings_(new_fluid_settings(), delete_fluid_settings)
{
    fluid_settings_setint(settings_.get(), "synth.dynamic-sample-loading", 1); // only the instruments that play
    fluid_settings_setnum(settings_.get(), "synth.sample-rate", rate);
    fluid_settings_setint(settings_.get(), "synth.chorus.active", 0);
    fluid_settings_setnum(settings_.get(), "synth.reverb.room-size", 0.7);
    fluid_settings_setnum(settings_.get(), "synth.reverb.level", 0.7);
    synth_ = { new_fluid_synth(settings_.get()), delete_fluid_synth };
    if (fluid_synth_sfload(synth_.get(), bank.c_str(), 1) == FLUID_FAILED)
        throw std::runtime_error("can't read the instruments in " + bank);
}

/// Returns what one player plays in a hall. The piece is repeated, so it begins with what still rings at its end.
std::vector<float> Orchestra::PlayAlone(const std::vector<Stroke>& strokes, Role role, int program, size_t length)
{
    struct Event {
        size_t at;
        int key, strength; // 0 releases the key
    };
    std::vector<Event> events;
    for (const Stroke& stroke : strokes)
        if (stroke.role == role) {
            const auto at = size_t(stroke.at * rate), end = size_t((stroke.at + stroke.length * 0.97) * rate);
            events.push_back({ at, stroke.key, std::clamp(int(110 * std::sqrt(stroke.strength)), 20, 120) });
            events.push_back({ std::min(length, end), stroke.key, 0 });
        }
    std::ranges::stable_sort(events, {}, [](const Event& event) { return std::pair(event.at, event.strength); });

    static constexpr std::array places { 60, 46, 86, 64, 72, 64 }; // of each player, from 0, left, to 127
    const int channel = role == Role::Drums ? 9 : int(role);
    fluid_synth_t* synth = synth_.get();
    fluid_synth_system_reset(synth);
    fluid_synth_program_change(synth, channel, program);
    fluid_synth_cc(synth, channel, 10, places[size_t(role)]);
    fluid_synth_cc(synth, channel, 91, 60); // how much of it the hall answers
    constexpr size_t ringing = 4 * rate;
    std::vector<float> samples((length + ringing) * 2);
    size_t now = 0;
    const auto play = [&](size_t until) {
        if (until > now)
            fluid_synth_write_float(synth, int(until - now), samples.data(), int(now * 2), 2, samples.data(), int(now * 2 + 1), 2);
        now = std::max(now, until);
    };
    for (const Event& event : events) {
        play(event.at);
        event.strength > 0 ? fluid_synth_noteon(synth, channel, event.key, event.strength) : fluid_synth_noteoff(synth, channel, event.key);
    }
    play(length + ringing);
    for (size_t i = 0; i < ringing * 2; ++i)
        samples[i] += samples[length * 2 + i];
    samples.resize(length * 2);
    return samples;
}

std::string Orchestra::Play(const Tune& tune)
{
    Arrangement arrangement = Arrange(tune);
    std::vector<Stroke>& strokes = arrangement.strokes;
    Humanise(strokes);
    const bool isFight = !tune.drums.empty();
    // Recorded instruments differ by 10 dB and more, so each is brought to the loudness of its role.
    static constexpr std::array<float, 6> calm { 0.12f, 0.08f, 0.045f, 0.035f, 0.055f, 0 },
        fight { 0.14f, 0.1f, 0.04f, 0.045f, 0.07f, 0.08f };
    const auto length = size_t(arrangement.length * rate);
    std::vector<float> samples(length * 2);
    for (size_t i = 0; i < (isFight ? 6 : 5); ++i) {
        const std::vector<float> alone = PlayAlone(strokes, Role(i), i == 5 ? drumKit : InstrumentOf(tune.players.at(i)).program, length);
        const float gain = (isFight ? fight : calm)[i] / LoudnessOf(alone);
        for (size_t at = 0; at < samples.size(); ++at)
            samples[at] += alone[at] * gain;
    }
    const float gain = (isFight ? 0.068f : 0.041f) / LoudnessOf(samples); // as loud as other sounds expect
    for (float& sample : samples)
        sample = std::tanh(sample * gain);
    return Compress(samples, rate);
}

}
