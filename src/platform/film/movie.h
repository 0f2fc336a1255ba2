#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

/// A film file. A thread of its own decodes it: first the whole sound, then the pictures, a few in advance of the time at which they are
/// shown.
class Movie {
public:
    struct Picture {
        double time = 0; // when the picture is first shown, in seconds since the film's beginning
        int width = 0, height = 0;
        std::vector<uint8_t> points; // red, green, blue and alpha, row by row
    };
    enum class State : uint8_t { Opening, Ready, Failed };

    explicit Movie(std::filesystem::path file);
    ~Movie();
    Movie(const Movie&) = delete;
    Movie& operator=(const Movie&) = delete;

    State Now() const;
    /// Returns why the film has failed.
    std::string Error() const;

    // The following functions may be called once the state is Ready.

    /// The length in seconds.
    double Length() const { return length_; }
    /// The sound as a WAV file, or null if the film has none.
    const std::shared_ptr<const std::string>& Sound() const { return sound_; }
    /// Returns the picture for that time. If it isn't decoded yet, returns the one before, or null if there is none. If `seconds` is less
    /// than in the last call, the film begins again.
    const Picture* At(double seconds);

private:
    class Reader;

    void Run();
    bool Show(Reader& reader);
    bool Wait();

    std::filesystem::path file_;
    double length_ = 0;
    std::shared_ptr<const std::string> sound_;
    Picture shown_;
    double asked_ = 0; // the time of the last call of At

    mutable std::mutex mutex_; // guards everything below
    std::condition_variable changed_;
    std::deque<Picture> next_;
    State state_ = State::Opening;
    std::string error_;
    bool isEnding_ = false, beginsAnew_ = false;

    std::thread thread_;
};
