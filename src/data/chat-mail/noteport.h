#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/social/rows.h"

#include <deque>

/// The texts for the strip that runs across the town: news, and notices that the server repeats at certain times of the day.
class NotePort : public Port {
public:
    void Load(const json::value& value) { notices.Load(value); }
    /// Adds a text to the queue of the news strip, unless it waits there already. If there are too many, the oldest is dropped.
    void AddNote(std::string text);
    /// Adds one text, or all texts of an array.
    void AddNote(const json::value& texts);
    void Destroy() override { notices.Clear(); }

    /// Adds the notices that are due now, also to the system's chat. Called once a second in town.
    void Update();
    /// Removes the next text from the queue and returns it; empty if there is none.
    std::string Next();

    RecordList<Base_note> notices;

private:
    static bool IsDue(const Base_note& notice, int32_t last, int32_t now);

    std::deque<std::string> waiting_;
    int32_t last_ = 0; // when Update was called last, in seconds of the server's clock
};
