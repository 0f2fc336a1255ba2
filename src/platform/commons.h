#pragma once

#include <map>
#include <string>
#include <string_view>

/// Returns how many seconds of processor time this thread has used. Other programs on the machine don't change it.
double ThreadTime();

/// A resource that all players share and that can run short, such as the bandwidth of the host's machine. An amount is given as the number
/// of seconds in which the resource renews it. While there is enough, everybody takes as much as they like. When it runs short, only those
/// wait who have taken more than a hundredth of it lately, as a world has about a hundred accounts. Times are in seconds on any clock.
class Commons {
public:
    /// `ahead` is how many seconds' worth of the resource can be used before anybody has to wait.
    explicit Commons(double ahead)
        : ahead_(ahead)
    {
    }

    /// Notes that this user has taken an amount.
    void Take(std::string_view who, double now, double seconds);
    /// Returns for how many seconds this user has to wait: 0 for those who have taken less than a hundredth of the last minute.
    double Wait(std::string_view who, double now) const;
    /// Returns when this user last took something, or minus infinity if that was long ago or never.
    double Last(std::string_view who) const;

private:
    /// How much one user has taken. The amount fades with time: after a minute, a third of it still counts.
    struct Taken {
        double At(double now) const;

        double seconds = 0, last = 0;
    };
    void Forget(double now);

    double ahead_;
    double due_ = 0; // when all that was taken will have been renewed
    std::map<std::string, Taken, std::less<>> taken_;
    double forgotten_ = 0; // when entries of users who had taken next to nothing were last removed
};
