#include "platform/audio/mixer.h"

#include "platform/media.h"
#include "platform/workers.h"
#include "platform/world.h"
#include "platform/audio/limiter.h"
#include "platform/audio/sound.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <malloc.h>
#include <spdlog/spdlog.h>

#include <array>
#include <atomic>
#include <mutex>

namespace audio {

namespace {

constexpr int Channels = 48;
constexpr float HeardUpTo = 30; // the distance, in units of the world, from which on a sound can't be heard
constexpr double AtOnce = 0.04; // seconds within which equal sounds are merged, as they would only be louder
constexpr size_t TunesKept = 2; // how many pieces of music stay in memory; each takes some 15 MB
constexpr double Ahead = 20; // seconds before the end of a piece at which the next one is prepared
constexpr double Unheard = 90; // seconds for which a piece of music counts as playing without a sound card, which would tell its length
constexpr float MasterGain = 2.24f; // gain of the whole mix, which makes the game as loud as other programs
constexpr float EffectsGain = 0.75f; // gain of everything but music

/// Returns whether the bytes begin like a .wav, .ogg or .mp3 file. Recordings come from servers, and anything else would reach SDL_mixer's
/// decoders for rare formats.
bool IsRecording(std::string_view file)
{
    return std::ranges::any_of(std::array { "RIFF", "OggS", "ID3", "\xFF\xFB", "\xFF\xFA", "\xFF\xF3", "\xFF\xF2" },
        [&](const char* sign) { return file.starts_with(sign); });
}

/// Guards SDL_mixer's decoders: workers use them, too, and the sound card may be closed or opened meanwhile.
std::mutex decoders;

/// Returns the samples of a recording, or none if it can't be read.
Samples Decode(std::string_view recording)
{
    if (!IsRecording(recording))
        return {};
    const std::lock_guard lock(decoders);
    Mix_Chunk* file = Mix_LoadWAV_RW(SDL_RWFromConstMem(recording.data(), int(recording.size())), 1);
    if (!file)
        return {};
    Samples samples((int16_t*)file->abuf, (int16_t*)(file->abuf + file->alen));
    Mix_FreeChunk(file);
    return samples;
}

}

struct Mixer::Playing {
    // Returns whether this is music, which has a volume and a switch of its own. Lists play on the bus "BG"; cutscenes also play recordings
    // of music on other buses.
    bool IsTune() const { return how.bus == "BG" || how.bus == "Music" || description->IsMusic(); }

    Voice voice = 0;
    std::string sound;
    How how;
    std::string player; // the named player whose list this music belongs to, or empty
    const Sound* description = nullptr;
    size_t take = 0;
    float pitch = 1; // how.pitch, perhaps varied a little
    double from = 0, length = 0; // start and duration in seconds of real time
    int channel = -1;
    double pausedAt = 0; // when it was paused, or 0 while it plays
    bool hasBegun = false;
    bool isFollowing = false;
    bool isOver = false; // the next update removes this voice, while the device still finishes the fade
};

struct Mixer::List {
    std::vector<std::string> pieces;
    size_t next = 0;
    bool loop = true;
    Voice voice = 0;
};

/// The volume of one channel, for the left and the right ear. The sound card's thread changes it gradually with each sample, because sudden
/// changes click, and frames are too long for smooth steps.
struct Fader {
    static constexpr float Smooth = 0.01f; // seconds

    void Begin(const std::array<float, 2>& volume)
    {
        isLeaving = isSilent = false;
        Volume(volume);
        std::ranges::copy(volume, now.begin());
        step = 1 / (Smooth * Rate);
    }
    void Volume(const std::array<float, 2>& volume)
    {
        if (!isLeaving)
            std::ranges::copy(volume, goal.begin());
    }
    // Fades to silence within this time. Until Begin is called, the volume can't be changed any more.
    void Leave(double seconds)
    {
        step = std::max({ 0.01f, now[0].load(), now[1].load() }) / float(std::max<double>(seconds, Smooth) * Rate);
        Volume({ 0, 0 });
        isLeaving = true;
    }
    /// An effect callback of SDL_mixer, which multiplies the samples of one channel with its volume. Left and right are interleaved.
    static void Apply(int, void* stream, int length, void* fader)
    {
        Fader& self = *static_cast<Fader*>(fader);
        const bool isLeaving = self.isLeaving;
        auto* samples = static_cast<int16_t*>(stream);
        for (const int ear : { 0, 1 }) {
            const float goal = self.goal[size_t(ear)], step = self.step; // in this order, because Leave changes the step first
            float now = self.now[size_t(ear)];
            for (int i = ear; i < length / 2; i += 2) {
                now += std::clamp(goal - now, -step, step);
                samples[i] = int16_t(float(samples[i]) * now);
            }
            self.now[size_t(ear)] = now;
        }
        self.isSilent = isLeaving && self.now[0] <= 0 && self.now[1] <= 0;
    }

    std::array<std::atomic<float>, 2> goal {}, now {};
    std::atomic<float> step { 1 };
    std::atomic<bool> isLeaving { false }, isSilent { false };
};

/// The sound card, and the sounds that were rendered or loaded for it.
struct Mixer::Device {
    struct Chunk {
        Samples samples;
        Mix_Chunk* made = nullptr;
    };

    Device()
    {
        SDL_AddEventWatch(Watch, this);
        const auto limit = [](int, void* stream, int length, void* limiter) {
            static_cast<Limiter*>(limiter)->Apply({ static_cast<int16_t*>(stream), size_t(length) / 2 });
        };
        Mix_RegisterEffect(MIX_CHANNEL_POST, limit, nullptr, &limiter);
    }
    ~Device()
    {
        SDL_DelEventWatch(Watch, this);
        Mix_HaltChannel(-1); // all channels
        for (const auto* all : { &chunks, &tunes })
            for (const auto& [name, chunk] : *all)
                Mix_FreeChunk(chunk.made);
        const std::lock_guard lock(decoders);
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    static bool OpenCard()
    {
        const std::lock_guard lock(decoders);
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || Mix_OpenAudio(Rate, AUDIO_S16SYS, /*channels=*/2, /*chunksize=*/1024) != 0) {
            spdlog::info("no sound: {}", SDL_GetError());
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
            return false;
        }
        Mix_AllocateChannels(Channels);
        return true;
    }

    /// SDL may call this on any thread. A sound card disappears when a headset is unplugged or the system's sound service restarts.
    static int SDLCALL Watch(void* device, SDL_Event* event)
    {
        if (event->type == SDL_AUDIODEVICEREMOVED && !event->adevice.iscapture && event->adevice.which != 0)
            static_cast<Device*>(device)->isLost = true;
        return 0;
    }

    static int Hundredths(float pitch) { return int(pitch * 100 + 0.5f); }
    static std::string KeyOf(const std::string& sound, size_t take, float pitch)
    {
        return fmt::format("{}/{}/{}", sound, take, Hundredths(pitch));
    }

    // Returns one take of a sound at this pitch. The first call loads its recording or renders its tones. Returns null while the pack with
    // the recording isn't there yet.
    Mix_Chunk* Find(const std::string& sound, const Sound::Take& take, size_t number, float pitch)
    {
        Chunk& chunk = chunks[KeyOf(sound, number, pitch)];
        if (chunk.made)
            return chunk.made;
        if (Hundredths(pitch) != 100) {
            if (!Find(sound, take, number, 1))
                return nullptr;
            chunk.samples = Faster(chunks[KeyOf(sound, number, 1)].samples, pitch);
        } else {
            const std::string_view recording = media::Find(take.file.empty() ? sound : take.file);
            if (recording.empty() && take.tones.empty())
                return nullptr;
            chunk.samples = Decode(recording);
            if (chunk.samples.empty()) {
                if (!take.file.empty() || !recording.empty())
                    spdlog::warn("sound {} has no recording that can be played", sound);
                chunk.samples = Render(take.tones);
            }
        }
        return chunk.made = Mix_QuickLoad_RAW((Uint8*)chunk.samples.data(), Uint32(chunk.samples.size() * 2));
    }

    // Returns the sound as it is when it plays faster and `pitch` times as high.
    static Samples Faster(const Samples& samples, float pitch)
    {
        Samples made;
        for (double at = 0; size_t(at) * 2 + 3 < samples.size(); at += pitch)
            for (const size_t i : { size_t(at) * 2, size_t(at) * 2 + 1 })
                made.push_back(int16_t(std::lerp(double(samples[i]), double(samples[i + 2]), at - std::floor(at))));
        return made;
    }

    /// Frees music until there is room for another piece. Pieces for which `isUsed` returns true stay.
    template <class IsUsed> void ForgetTunes(IsUsed isUsed)
    {
        for (auto tune = tunes.begin(); tune != tunes.end() && tunes.size() >= TunesKept;) {
            const bool stays = !tune->second.made || isUsed(tune->first) || IsHeard(tune->second.made);
            if (!stays)
                Mix_FreeChunk(tune->second.made);
            tune = stays ? std::next(tune) : tunes.erase(tune);
        }
    }

    /// Returns the channel, or -1 if all are busy.
    int Play(Mix_Chunk* chunk, const std::array<float, 2>& volume, bool isLoop)
    {
        const int channel = Mix_GroupAvailable(-1); // of all groups
        if (channel < 0)
            return -1;
        faders[size_t(channel)].Begin(volume);
        // registered first, because the sound card's thread may play the beginning at any moment
        Mix_RegisterEffect(channel, Fader::Apply, nullptr, &faders[size_t(channel)]);
        Mix_PlayChannel(channel, chunk, /*loops=*/isLoop ? -1 : 0);
        return channel;
    }

    static bool IsHeard(const Mix_Chunk* chunk)
    {
        for (int channel = 0; channel < Channels; ++channel)
            if (Mix_Playing(channel) && Mix_GetChunk(channel) == chunk)
                return true;
        return false;
    }

    /// Sets the volume of a channel, or pauses it. It fades out first, and fades in when it continues, because a sudden pause clicks.
    void Adjust(int channel, const std::array<float, 2>& volume, bool isPaused)
    {
        Fader& fader = faders[size_t(channel)];
        fader.Volume(isPaused ? std::array { 0.f, 0.f } : volume);
        if (isPaused && fader.now[0] <= 0 && fader.now[1] <= 0)
            Mix_Pause(channel);
        else if (!isPaused && Mix_Paused(channel))
            Mix_Resume(channel);
    }

    /// Fades out a channel, which HaltSilent frees afterwards.
    void Leave(int channel, double fade)
    {
        if (Mix_Paused(channel))
            Mix_HaltChannel(channel);
        else
            faders[size_t(channel)].Leave(fade);
    }

    // Frees the channels that have faded out.
    void HaltSilent()
    {
        for (size_t i = 0; i < faders.size(); ++i)
            if (faders[i].isSilent.exchange(false))
                Mix_HaltChannel(int(i));
    }

    Limiter limiter { MasterGain };
    std::atomic<bool> isLost = false;
    std::array<Fader, Channels> faders;
    std::map<std::string, Chunk> chunks;
    std::map<std::string, Chunk> tunes; // music that workers decode; `made` is null until that is done
};

Mixer::Mixer(World& world)
    : world_(world)
{
    world.phases.animation.Add([this] { Update(); });
}

Mixer::~Mixer() = default;

bool Mixer::Open()
{
    if (device_)
        return true;
    if (Device::OpenCard())
        device_ = std::make_unique<Device>();
    return bool(device_);
}

/// If the sound card was lost, tries every few seconds to open another one. Then music and looping sounds start again on it.
void Mixer::Replace(double now)
{
    constexpr double pause = 5; // seconds between two attempts
    if (device_ && device_->isLost) {
        device_ = nullptr;
        hasLostCard_ = true;
        for (const auto& voice : playing_)
            voice->channel = -1;
    }
    if (!hasLostCard_ || now < nextTry_)
        return;
    nextTry_ = now + pause;
    hasLostCard_ = !Open();
    if (hasLostCard_)
        return;
    for (const auto& voice : playing_) {
        const bool lasts = voice->how.loop || voice->IsTune();
        voice->hasBegun &= !lasts;
        voice->from = lasts ? now : voice->from;
        voice->pausedAt = voice->pausedAt > 0 ? now : 0;
    }
}

Voice Mixer::Play(const std::string& sound, How how)
{
    if (sound.empty())
        return 0;
    if (!how.loop && !how.place && !how.follows) {
        const double from = world_.clock.RealNow() + how.delay;
        const auto same = std::ranges::find_if(playing_, [&](const auto& each) {
            return each->sound == sound && each->how.pitch == how.pitch && !each->how.place && !each->isFollowing && !each->how.loop
                && !each->isOver && std::abs(each->from - from) < AtOnce;
        });
        if (same != playing_.end())
            return (*same)->voice;
    }
    return Play(sound, std::move(how), FindSound(sound));
}

Voice Mixer::Play(const std::string& sound, How how, const Sound& description)
{
    if (device_ || how.loop) // a battle server has no device, and what it ends is cut off on the players' machines, too
        MakeRoom(sound, description.voices);
    auto voice = std::make_unique<Playing>();
    voice->voice = ++last_;
    voice->sound = sound;
    voice->how = std::move(how);
    voice->description = &description;
    voice->isFollowing = bool(voice->how.follows);
    static Random anyTake; // separate from the world's random numbers, since no rule of the game depends on it
    const size_t takes = description.takes.size();
    voice->take = voice->how.take >= 0 ? size_t(voice->how.take) % takes : anyTake.Below(takes);
    // no blow sounds exactly like the one before
    const bool varies = description.bus == "FX" && description.takes[voice->take].file.empty() && !voice->how.loop;
    voice->pitch = voice->how.pitch * (varies ? 0.95f + 0.05f * float(anyTake.Below(3)) : 1);
    voice->from = world_.clock.RealNow() + voice->how.delay;
    voice->length = (description.IsMusic() ? Unheard : description.takes[voice->take].Length()) / voice->pitch;
    if (voice->how.bus.empty())
        voice->how.bus = description.bus;
    if (voice->how.delay <= 0) {
        Soften(*voice);
        Start(*voice);
    }
    playing_.push_back(std::move(voice));
    return last_;
}

/// If `voices` of this sound are playing already, ends the softest, or the oldest of equally soft ones.
void Mixer::MakeRoom(const std::string& sound, int32_t voices)
{
    std::vector<Playing*> same;
    for (const auto& each : playing_)
        if (each->sound == sound && !each->isOver)
            same.push_back(each.get());
    if (std::ssize(same) >= voices)
        End(**std::ranges::min_element(same, {}, [this](Playing* each) { return std::ranges::max(Ears(*each)); }), 0);
}

/// Makes a sound softer the louder equal ones are that begin with it, as when a blow hits several enemies. Together they are only a little
/// louder than one.
void Mixer::Soften(Playing& voice) const
{
    float others = 0;
    for (const auto& each : playing_)
        if (each->sound == voice.sound && !each->how.loop && !each->isOver && std::abs(each->from - voice.from) < AtOnce)
            others += std::ranges::max(Ears(*each));
    if (const float own = std::ranges::max(Ears(voice)); own > 0 && !voice.how.loop)
        voice.how.volume *= own / (own + others);
}

/// Begins a voice on the sound device, if there is one. Music begins when a worker has decoded it.
void Mixer::Start(Playing& voice)
{
    voice.hasBegun = true;
    if (!device_)
        return;
    Mix_Chunk* chunk = nullptr;
    if (voice.IsTune()) {
        Prepare(voice.sound);
        const auto tune = device_->tunes.find(voice.sound);
        chunk = tune == device_->tunes.end() ? nullptr : tune->second.made;
        voice.hasBegun = chunk; // if it is null, Update tries again
        voice.from = chunk ? world_.clock.RealNow() : voice.from;
    } else {
        chunk = device_->Find(voice.sound, voice.description->takes[voice.take], voice.take, voice.pitch);
    }
    if (!chunk)
        return;
    voice.length = double(chunk->alen) / (4 * Rate); // 4 bytes hold one sample of both channels
    voice.channel = device_->Play(chunk, Ears(voice), voice.how.loop);
    for (const auto& older : playing_) // an older voice may still claim this channel, if the card finished it before the world's clock did
        if (older.get() != &voice && older->channel == voice.channel)
            older->channel = -1;
}

void Mixer::BusVolume(const std::string& bus, float volume) { buses_[bus] = volume; }

float Mixer::BusVolume(std::string_view bus) const
{
    const auto found = buses_.find(bus);
    return found == buses_.end() ? 1 : found->second;
}

/// Returns the volume at which a voice is heard now, from the player's settings, the sound's description and the caller's wishes.
float Mixer::Loudness(const Playing& voice) const
{
    if (!onlyBus_.empty() && voice.how.bus != onlyBus_)
        return 0;
    const float own = voice.how.volume * voice.description->volume;
    if (!voice.IsTune())
        return areSoundsMuted_ ? 0 : own * BusVolume(voice.how.bus) * EffectsGain;
    const float lowered = voice.player.empty() ? 1 : ducked_; // only lists give way to voices
    return isMusicMuted_ ? 0 : own * music_ * lowered;
}

/// Lowers the music quickly while a sound with `ducking` or a film plays, or the game wants it quieter, and raises it slowly afterwards.
void Mixer::Duck(double seconds)
{
    float goal = onlyBus_.empty() ? listVolume_ : 0;
    for (const auto& voice : playing_) {
        const float ducking = std::max(voice->description->ducking, voice->how.ducking);
        if (ducking > 0 && voice->hasBegun && voice->pausedAt == 0 && !voice->isOver && Loudness(*voice) > 0)
            goal = std::min(goal, listVolume_ * (1 - ducking));
    }
    constexpr double down = 0.1, up = 0.8;
    ducked_ += std::clamp(goal - ducked_, -float(seconds / down), float(seconds / up));
}

/// Returns how loud the left and the right ear hear a voice now. Mix_SetPosition would exchange the recording's sides whenever a sound
/// passes from one side to the other, which clicks with each blow that shakes the camera.
std::array<float, 2> Mixer::Ears(Playing& voice) const
{
    const float loudness = std::clamp(Loudness(voice), 0.f, 1.f);
    if (voice.how.follows)
        voice.how.place = voice.how.follows->transform->WorldPosition();
    if (!voice.how.place || !ear)
        return { loudness, loudness };
    const glm::vec3 way = glm::vec3(glm::inverse(ear->transform->Matrix()) * glm::vec4(*voice.how.place, 1));
    const float angle = glm::degrees(std::atan2(way.x, -way.z)); // 0 is ahead, 90 at the right
    const float near = loudness * std::max(0.f, 1 - glm::length(way) / HeardUpTo), far = near * std::abs(std::abs(angle) / 90 - 1);
    return angle > 0 ? std::array { far, near } : std::array { near, far };
}

/// Ends a voice, which fades out within `fade` seconds.
void Mixer::End(Playing& voice, double fade)
{
    voice.isOver = true;
    if (const int channel = std::exchange(voice.channel, -1); channel >= 0)
        device_->Leave(channel, fade);
}

/// Runs in each frame: updates all voices, starts delayed ones, removes those that have ended, and continues the lists of music.
void Mixer::Update()
{
    const double now = world_.clock.RealNow();
    Duck(now - std::exchange(updated_, now));
    Replace(now);
    if (device_)
        device_->HaltSilent();
    for (const auto& voice : playing_) {
        if (!voice->hasBegun && !voice->isOver && voice->pausedAt == 0 && now >= voice->from)
            Start(*voice);
        if (voice->channel >= 0)
            device_->Adjust(voice->channel, Ears(*voice), voice->pausedAt > 0);
    }
    std::erase_if(playing_, [&](const auto& voice) {
        const bool hasEnded = voice->pausedAt == 0 && !voice->how.loop && now >= voice->from + voice->length;
        const bool isAlone = voice->isFollowing && !voice->how.follows; // the object that it followed was destroyed
        if (hasEnded || isAlone)
            End(*voice, 0);
        return voice->isOver;
    });
    constexpr double longEnough = 10; // seconds after which a piece counts as heard
    for (auto& [player, list] : lists_) {
        if (list.pieces.empty())
            continue;
        const Playing* voice = Find(list.voice);
        if (voice && voice->hasBegun && now > voice->from + longEnough)
            heard_[list.pieces.front()] = list.next;
        if (!voice)
            GoOn(player, list);
        else if (voice->hasBegun && now > voice->from + voice->length - Ahead && (list.next < list.pieces.size() || list.loop))
            Prepare(list.pieces[list.next % list.pieces.size()]);
    }
}

Mixer::Playing* Mixer::Find(Voice voice) const
{
    const auto found = std::ranges::find(playing_, voice, [](const auto& each) { return each->voice; });
    return found == playing_.end() ? nullptr : found->get();
}

bool Mixer::IsPlaying(Voice voice) const
{
    const Playing* found = Find(voice);
    return found && !found->isOver;
}

bool Mixer::IsPlaying(std::string_view sound) const
{
    return std::ranges::any_of(playing_, [&](const auto& each) { return each->sound == sound && !each->isOver; });
}

void Mixer::Stop(Voice voice, double fade)
{
    if (Playing* found = Find(voice))
        End(*found, fade);
}

void Mixer::StopSound(std::string_view sound, double fade)
{
    for (const auto& each : playing_)
        if (each->sound == sound)
            End(*each, fade);
}

void Mixer::StopBus(std::string_view bus, double fade)
{
    for (const auto& each : playing_)
        if (each->how.bus == bus)
            End(*each, fade);
}

void Mixer::Volume(Voice voice, float volume)
{
    if (Playing* found = Find(voice))
        found->how.volume = volume;
}

void Mixer::Pause(Voice voice, bool isPaused)
{
    Playing* found = Find(voice);
    if (!found || isPaused == (found->pausedAt > 0))
        return;
    const double now = world_.clock.RealNow();
    found->from += isPaused ? 0 : now - found->pausedAt;
    found->pausedAt = isPaused ? now : 0;
    if (found->channel >= 0)
        device_->Adjust(found->channel, Ears(*found), isPaused);
}

void Mixer::PauseBus(std::string_view bus, bool isPaused)
{
    for (const auto& each : playing_)
        if (each->how.bus == bus)
            Pause(each->voice, isPaused);
}

// ---- Music ----

void Mixer::PlayList(const std::string& player, std::vector<std::string> pieces, bool loop)
{
    List& list = lists_[player];
    if (list.pieces == pieces && list.loop == loop && IsPlaying(list.voice))
        return; // this list is already playing
    Stop(list.voice, 1);
    const size_t first = loop && !pieces.empty() ? heard_[pieces.front()] % pieces.size() : 0; // who returns often hears all pieces
    list = { std::move(pieces), first, loop, 0 };
    if (!list.pieces.empty())
        GoOn(player, list);
}

// Decoding takes too long for a frame, so a worker thread does it.
void Mixer::Prepare(const std::string& piece)
{
    if (!device_ || piece.empty() || device_->tunes.contains(piece))
        return;
    const Sound::Take& take = FindTune(piece).takes[0];
    const std::string_view recording = media::Find(take.file.empty() ? piece : take.file);
    if (recording.empty() && take.tones.empty())
        return;
    device_->ForgetTunes(
        [this](const std::string& tune) { return std::ranges::any_of(playing_, [&](const auto& each) { return each->sound == tune; }); });
    device_->tunes[piece];
    // The worker gets a copy, because the pack may be unloaded meanwhile.
    world_.Get<Workers>().Run(
        [tones = take.tones, file = std::string(recording)] {
            Samples samples = file.empty() ? Render(tones) : Decode(file);
            malloc_trim(0); // decoding has freed twice as much, which the C library would keep (see Stage::Device::KeepMemory)
            return samples;
        },
        [this, piece](Samples samples) {
            if (samples.empty())
                return spdlog::warn("the music {} can't be played", piece);
            if (!device_ || device_->tunes[piece].made) // meanwhile, the sound card was lost or replaced
                return;
            Device::Chunk& tune = device_->tunes[piece];
            tune.samples = std::move(samples);
            tune.made = Mix_QuickLoad_RAW((Uint8*)tune.samples.data(), Uint32(tune.samples.size() * 2));
        });
}

bool Mixer::Ready(const std::string& sound)
{
    if (!device_ || sound.empty())
        return false;
    const Sound& description = FindSound(sound);
    bool isNew = false;
    for (size_t take = 0; take < description.takes.size(); ++take) {
        isNew |= !device_->chunks[Device::KeyOf(sound, take, 1)].made;
        device_->Find(sound, description.takes[take], take, 1);
    }
    return isNew;
}

/// Plays the next piece of a list.
void Mixer::GoOn(const std::string& player, List& list)
{
    if (list.next == list.pieces.size()) {
        if (!list.loop)
            return list.pieces.clear();
        list.next = 0;
    }
    const std::string& piece = list.pieces[list.next++];
    list.voice = Play(piece, { .bus = "BG", .delay = AtOnce, .loop = list.loop && list.pieces.size() == 1 },
        FindTune(piece)); // the delay keeps Play from starting it
    Playing& voice = *Find(list.voice);
    voice.player = player; // set before Start, because the volume depends on it
    voice.from = world_.clock.RealNow();
    Start(voice);
}

void Mixer::StopList(std::string_view player, double fade)
{
    for (auto& [name, list] : lists_) {
        if (!player.empty() && name != player)
            continue;
        Stop(list.voice, fade);
        list.pieces.clear();
    }
}

std::string Mixer::NowPlaying(std::string_view player) const
{
    const auto list = lists_.find(player);
    const Playing* voice = list == lists_.end() ? nullptr : Find(list->second.voice);
    return voice && !voice->isOver ? voice->sound : "";
}

}
