#pragma once

#include "platform/audio/mixer.h"
#include "platform/film/movie.h"
#include "platform/ui/widgets.h"

/// Plays a film file inside a screen: `<VideoPlayer id="videoPlayer" w="400" h="225"/>`. After Open, the film shows its first picture and
/// waits for Play. Until that picture is decoded, the last picture of the previous film stays visible.
class VideoPlayer : public Widget {
public:
    void Open(const std::filesystem::path& file);
    void Play();
    void Pause();
    bool IsPlaying() const { return isPlaying_; }
    bool HasEnded() const { return length > 0 && time >= length; }
    void Volume(float volume);

    Signal<> prepared; // sent when the first picture has been decoded
    Signal<std::string> failed; // sent with the reason when the file can't be played

    double time = 0, length = 0; // in seconds

protected:
    void Paint(theme::Painter& painter) override;

private:
    void OnFrame() override;
    void OnDisable() override { Pause(); }
    void OnDestroy() override;
    void Prepare();
    void Fail();

    std::unique_ptr<Movie> movie_;
    Movie::Picture picture_;
    std::string sound_; // the name of the film's sound in the mixer
    audio::Voice voice_ = 0;
    float volume_ = 1;
    bool isPlaying_ = false, isPrepared_ = false;
};
