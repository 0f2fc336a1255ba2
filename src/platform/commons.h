#pragma once

#include <map>
#include <string>
#include <string_view>

/// Returns for how many seconds this thread has worked. What others do on the machine meanwhile is nobody's fault.
double ThreadTime();

/// Something that all players share and that can run short, such as the line of the host's machine. What somebody takes of it is given as
/// the seconds in which as much comes anew. As long as there is enough, everybody takes as much as they like. A hundredth is for each
/// account by itself, as a world has about a hundred of them: whoever takes more waits until there is enough again. Time is in seconds,
/// too, and may begin anywhere.
class Commons {
public:
    /// So many seconds of it can be taken ahead.
    explicit Commons(double ahead)
        : ahead_(ahead)
    {
    }

    void Take(std::string_view who, double now, double seconds);
    /// Returns for how many seconds somebody has to do without: 0 for whoever has taken less than a hundredth of the last minute.
    double Wait(std::string_view who, double now) const;
    /// Returns when somebody took something for the last time, as far as that is known.
    double Last(std::string_view who) const;

private:
    /// What somebody has taken. More and more of it is forgotten: what was taken a minute ago counts a third.
    struct Taken {
        double At(double now) const;

        double seconds = 0, last = 0;
    };
    void Forget(double now);

    double ahead_;
    double due_ = 0; // when everything that was taken will be there again
    std::map<std::string, Taken, std::less<>> taken_;
    double forgotten_ = 0; // when those were who had taken next to nothing
};
