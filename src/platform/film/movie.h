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

/// A film file, which a thread of its own decodes: first the whole sound, then picture after picture, a few ahead of the time at which
/// they are shown.
class Movie {
public:
    struct Picture {
        double time = 0; // when it begins, in seconds
        int width = 0, height = 0;
        std::vector<uint8_t> points; // red, green, blue and alpha, row by row
    };
    enum class State : uint8_t { Opening, Ready, Failed };

    explicit Movie(std::filesystem::path file);
    ~Movie();
    Movie(const Movie&) = delete;
    Movie& operator=(const Movie&) = delete;

    State Now() const;
    /// Why it failed.
    std::string Error() const;

    // Valid once it is ready.

    /// The length in seconds.
    double Length() const { return length_; }
    /// The sound as a WAV file, or null if the film has none.
    const std::shared_ptr<const std::string>& Sound() const { return sound_; }
    /// Returns the picture of that time, or the one before if the next isn't decoded yet; null before the first. An earlier time than that
    /// of the last call begins the film anew.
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
