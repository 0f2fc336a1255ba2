#pragma once

#include "platform/ui/widgets.h"

/// A line that is on its way to the server. No other one is sent meanwhile, and what the player goes on typing stays in the input.
class Sending {
public:
    /// Returns false while an earlier line is on its way.
    bool Begin(const std::string& line)
    {
        if (isUnderWay_)
            return false;
        line_ = line;
        isUnderWay_ = true;
        return true;
    }
    /// Takes the line out of the input.
    void Arrived(Input& input)
    {
        if (std::exchange(isUnderWay_, false) && input.text.starts_with(line_))
            input.text.erase(0, line_.size());
    }
    void Refused() { isUnderWay_ = false; }

private:
    std::string line_;
    bool isUnderWay_ = false;
};
