#include "tools/music/orchestra.h"

#include "tools/music/vorbis.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numeric>
#include <random>
#include <stdexcept>

namespace music {

namespace {

constexpr int rate = 44'100;
constexpr size_t ringing = 5 * rate / 2; // samples for which the hall answers the last note

/// Makes times and strengths a little uneven, as people play.
void Humanise(std::vector<Stroke>& strokes)
{
    std::minstd_rand chance;
    const auto some = [&](double most) { return double(chance() / 7 % 1000) / 1000 * most; };
    for (Stroke& stroke : strokes) {
        stroke.at += some(stroke.does == 'd' ? 0.003 : 0.009);
        stroke.strength *= float(0.95 + some(0.1));
    }
}

/// Returns how loud a player is that does this. tunes.abc lists the signs.
float LevelOf(char does, bool isFight)
{
    switch (does) {
    case 'm': return isFight ? 0.17f : 0.12f;
    case 'c': return isFight ? 0.11f : 0.085f;
    case 'o':
    case 's': return 0.06f;
    case 'd': return 0.085f;
    case 'b': return isFight ? 0.075f : 0.06f;
    case 'f': return 0.05f;
    case 'p': return 0.025f;
    default: return 0.04f;
    }
}

/// Returns where a player sits, from 0, left, to 127. Singers are near the middle, what is low or beats in it, and others around them.
int PlaceOf(const Stroke& stroke)
{
    if (stroke.does == 'b' || stroke.does == 'd')
        return 64;
    if (stroke.does == 'm')
        return stroke.player % 2 == 0 ? 54 : 74;
    return std::array { 24, 104, 40, 92 }[stroke.player % 4];
}

/// What happens to an instrument at one sample.
struct Event {
    size_t at;
    int key, strength; // 0 releases the key
};
constexpr int breath = -1; // instead of a key: how loud a note is while it lasts

/// Returns what one player does within `length` samples. Long notes of a melody grow at first and then fade a little.
std::vector<Event> EventsOf(const std::vector<Stroke>& strokes, const Instrument& instrument, size_t length)
{
    const bool swells = instrument.swells && std::string_view("mcohs").find(strokes[0].does) != std::string_view::npos;
    std::vector<Event> events;
    for (const Stroke& stroke : strokes) {
        const auto at = size_t(stroke.at * rate);
        auto end = size_t((stroke.at + stroke.length * 0.97) * rate);
        for (const Stroke& next : strokes) // releasing a key would silence its next note, too, if that has begun; what is plucked rings on
            if (instrument.swells && next.key == stroke.key && next.at > stroke.at)
                end = std::min(end, size_t(next.at * rate));
        events.push_back({ at, stroke.key, std::clamp(int(110 * std::sqrt(stroke.strength)), 20, 120) });
        events.push_back({ std::min(length, end), stroke.key, 0 });
        if (swells && stroke.length <= 0.5) // too short to grow
            events.push_back({ at, breath, 116 });
        else if (swells)
            for (size_t i = 0; i < 20; ++i)
                events.push_back({ at + (end - at) * i / 20, breath, int(88 + 36 * std::sin(0.4 + double(i) / 20 * 2.3)) });
    }
    std::ranges::stable_sort(events, {}, [](const Event& event) { return std::pair(event.at, event.strength); });
    return events;
}

/// Makes a recording a little brighter: adds its high tones once more.
void Brighten(std::vector<float>& samples)
{
    std::array low { samples.end()[-2], samples.end()[-1] }; // follows what is below 3 kHz in both ears; the beginning follows the end
    for (size_t i = 0; i < samples.size(); ++i) {
        low[i % 2] += (samples[i] - low[i % 2]) * 0.35f;
        samples[i] += (samples[i] - low[i % 2]) * 0.8f;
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
    fluid_settings_setnum(settings_.get(), "synth.reverb.width", 1);
    synth_ = { new_fluid_synth(settings_.get()), delete_fluid_synth };
    if (fluid_synth_sfload(synth_.get(), bank.c_str(), 1) == FLUID_FAILED)
        throw std::runtime_error("can't read the instruments in " + bank);
}

/// Returns how many seconds pass until a note can be heard, which begins softly with bows and breaths.
double Orchestra::DelayOf(int key, const Instrument& instrument)
{
    constexpr size_t step = rate / 100; // in which a note grows little
    fluid_synth_t* synth = synth_.get();
    fluid_synth_system_reset(synth);
    fluid_synth_program_change(synth, 0, instrument.program);
    fluid_synth_noteon(synth, 0, key, 100);
    std::vector<float> samples(30 * step * 2), rest(rate * 2);
    fluid_synth_write_float(synth, 30 * step, samples.data(), 0, 2, samples.data(), 1, 2);
    fluid_synth_system_reset(synth);
    fluid_synth_write_float(synth, rate, rest.data(), 0, 2, rest.data(), 1, 2); // the note ends, so that the next one begins in silence
    std::vector<double> powers;
    for (size_t at = 0; at < samples.size(); at += step * 2)
        powers.push_back(std::inner_product(&samples[at], &samples[at] + step * 2, &samples[at], 0.));
    const double loudest = *std::ranges::max_element(powers);
    return 0.01 * double(std::ranges::find_if(powers, [&](double power) { return power > loudest / 10; }) - powers.begin());
}

/// Returns what one player plays in a hall, `length` samples and then what still rings.
std::vector<float> Orchestra::PlayAlone(std::vector<Stroke> strokes, const Instrument& instrument, size_t length)
{
    const int channel = strokes[0].does == 'd' || strokes[0].does == 'p' ? 9 : 0; // the tenth is that of drums
    fluid_synth_t* synth = synth_.get();
    fluid_synth_reverb_on(synth, /*fx_group=*/-1, false); // the recording shouldn't begin with the hall's answer to this
    std::map<int, double> delays; // by key; what is plucked or struck is heard at once
    for (Stroke& stroke : strokes) {
        if (instrument.swells && !delays.contains(stroke.key))
            delays[stroke.key] = DelayOf(stroke.key, instrument);
        stroke.at = std::max(0., stroke.at - delays[stroke.key]); // so that all are heard together
    }
    fluid_synth_reverb_on(synth, /*fx_group=*/-1, true);
    fluid_synth_system_reset(synth);
    fluid_synth_program_change(synth, channel, instrument.program);
    constexpr int pan = 10, expression = 11, reverb = 91; // MIDI controllers
    fluid_synth_cc(synth, channel, pan, PlaceOf(strokes[0]));
    fluid_synth_cc(synth, channel, reverb, 60);
    std::vector<float> samples((length + ringing) * 2);
    size_t now = 0;
    const auto play = [&](size_t until) {
        fluid_synth_write_float(synth, int(until - now), samples.data(), int(now * 2), 2, samples.data(), int(now * 2 + 1), 2);
        now = until;
    };
    for (const Event& event : EventsOf(strokes, instrument, length)) {
        play(event.at);
        if (event.key == breath)
            fluid_synth_cc(synth, channel, expression, event.strength);
        else if (event.strength > 0)
            fluid_synth_noteon(synth, channel, event.key, event.strength);
        else
            fluid_synth_noteoff(synth, channel, event.key);
    }
    play(length + ringing);
    return samples;
}

std::string Orchestra::Play(const Tune& tune)
{
    Arrangement arrangement = Arrange(tune);
    Humanise(arrangement.strokes);
    std::map<std::pair<size_t, char>, std::vector<Stroke>> tasks;
    for (const Stroke& stroke : arrangement.strokes)
        tasks[{ stroke.player, stroke.does }].push_back(stroke);

    const auto length = size_t(arrangement.length * rate);
    std::vector<float> samples((length + ringing) * 2);
    for (const auto& [task, strokes] : tasks) {
        const std::vector<float> alone = PlayAlone(strokes, InstrumentOf(tune.players[task.first].instrument), length);
        // Recorded instruments differ by 10 dB and more, so each is brought to the loudness of what it does.
        double strength = 0;
        for (const Stroke& stroke : strokes)
            strength += double(stroke.strength) / double(strokes.size());
        const float gain = LevelOf(task.second, tune.IsFight()) * float(strength) / LoudnessOf(alone);
        for (size_t at = 0; at < samples.size(); ++at)
            samples[at] += alone[at] * gain;
    }
    if (tune.ends) {
        for (size_t i = 0; i < ringing * 2; ++i)
            samples[length * 2 + i] *= 1 - float(i) / float(ringing * 2); // the hall falls silent
    } else {
        for (size_t i = 0; i < ringing * 2; ++i)
            samples[i] += samples[length * 2 + i]; // the piece is repeated, so it begins with what still rings at its end
        samples.resize(length * 2);
    }
    if (!tune.IsFight())
        Brighten(samples);
    const float gain = (tune.isSignal ? 0.1f : tune.IsFight() ? 0.068f : 0.041f) / LoudnessOf(samples); // as loud as other sounds expect
    for (float& sample : samples)
        sample = std::tanh(sample * gain);
    return Compress(samples, rate);
}

}
