#include "platform/film/videoplayer.h"

#include "platform/media.h"
#include "platform/ui/painter.h"
#include "platform/world.h"

#include <SDL.h>

DESCRIBE(VideoPlayer, prepared, failed)

void VideoPlayer::Open(const std::filesystem::path& file)
{
    Pause();
    world.Get<audio::Mixer>().Stop(std::exchange(voice_, 0));
    movie_ = std::make_unique<Movie>(file);
    sound_ = "film/" + file.stem().string();
    isPrepared_ = false;
    time = length = 0;
}

void VideoPlayer::Play()
{
    if (!isPrepared_ || isPlaying_)
        return;
    isPlaying_ = true;
    audio::Mixer& mixer = world.Get<audio::Mixer>();
    if (HasEnded() || time == 0) {
        time = 0;
        mixer.Stop(voice_);
        voice_ = movie_->Sound() ? mixer.Play(sound_, { .bus = "UI", .volume = volume_ }) : 0;
    }
    mixer.Pause(voice_, /*isPaused=*/false);
}

void VideoPlayer::Pause()
{
    isPlaying_ = false;
    world.Get<audio::Mixer>().Pause(voice_, /*isPaused=*/true);
}

void VideoPlayer::Volume(float volume)
{
    volume_ = volume;
    world.Get<audio::Mixer>().Volume(voice_, volume);
}

void VideoPlayer::OnDestroy() { world.Get<audio::Mixer>().Stop(voice_); }

void VideoPlayer::OnFrame()
{
    if (!movie_)
        return;
    if (movie_->Now() == Movie::State::Failed) // can happen at any time, if the file is damaged in the middle
        return Fail();
    if (!isPrepared_)
        return Prepare();
    if (isPlaying_)
        time = std::min(length, time + world.clock.RealDelta());
    if (const Movie::Picture* now = movie_->At(time); now && (now->time != picture_.time || picture_.points.empty()))
        picture_ = *now;
    if (isPlaying_ && HasEnded())
        isPlaying_ = false;
}

/// Closes the film and reports why it can't be played.
void VideoPlayer::Fail()
{
    Pause();
    world.Get<audio::Mixer>().Stop(std::exchange(voice_, 0));
    isPrepared_ = false;
    const std::string error = movie_->Error();
    movie_ = nullptr;
    failed(error);
}

/// Shows the first picture, and makes the sound known to the mixer, as soon as the film has been opened.
void VideoPlayer::Prepare()
{
    if (movie_->Now() == Movie::State::Opening)
        return;
    isPrepared_ = true;
    length = movie_->Length();
    picture_ = *movie_->At(0);
    if (const auto& sound = movie_->Sound())
        media::Offer(sound_, *sound, sound);
    prepared();
}

void VideoPlayer::Paint(theme::Painter& painter)
{
    if (picture_.points.empty())
        return;
    painter.DrawLive(Place(), [this](SDL_Texture* texture, bool) {
        int width = 0, height = 0;
        SDL_QueryTexture(texture, nullptr, nullptr, &width, &height);
        SDL_Surface* from = SDL_CreateRGBSurfaceWithFormatFrom(
            picture_.points.data(), picture_.width, picture_.height, 32, picture_.width * 4, SDL_PIXELFORMAT_ABGR8888);
        SDL_Surface* to = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ABGR8888);
        if (from && to && SDL_SoftStretchLinear(from, nullptr, to, nullptr) == 0)
            SDL_UpdateTexture(texture, nullptr, to->pixels, to->pitch);
        SDL_FreeSurface(from);
        SDL_FreeSurface(to);
    });
}
