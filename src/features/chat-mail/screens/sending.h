#pragma once

#include "platform/ui/widgets.h"

/// The state of an input whose line is being sent to the server. Until the server has confirmed the line, no other one can be sent, and the
/// text stays in the input, where the player can go on typing.
class Sending {
public:
    /// Stores that this line is being sent. Returns false if an earlier line hasn't been confirmed yet.
    bool Begin(const std::string& line)
    {
        if (isUnderWay_)
            return false;
        line_ = line;
        isUnderWay_ = true;
        return true;
    }
    /// Removes the confirmed line from the input.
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
