#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"
#include "data/tables/social.h"

#include <deque>

/// The texts that run across the town: notices that the server shows again and again in their hours, and news.
class NotePort : public Port {
public:
    void Load(const json::value& value) { notices.Load(value); }
    void AddNote(std::string text);
    /// One text, or an array of them.
    void AddNote(const json::value& texts);
    void Destroy() override { notices.Clear(); }

    /// Adds what is due now, to the system's chat, too. The town asks once a second.
    void Update();
    /// Takes the text that runs next; empty when there is none.
    std::string Next();

    RecordList<Base_note> notices;

private:
    static bool IsDue(const Base_note& notice, int32_t last, int32_t now);

    std::deque<std::string> waiting_;
    int32_t last_ = 0; // the second of the last update
};
