#include "data/chat-mail/noteport.h"

#include "core/stringextensions.h"
#include "data/activities/rows.h"
#include "data/base/loads.h"
#include "data/chat-mail/chatport.h"
#include "game/singleton.h"

#include <fmt/format.h>

static const bool registered = DataPort::note.Register() && Loads("user_note", DataPort::note, &NotePort::Load)
    && OnReplyKey("activeCodeInfo", [](const json::value& texts, auto&) { DataPort::note->AddNote(texts); })
    && OnBroadcast("radioNotable", [](const json::object& push) { DataPort::note->Load(push.at("notes")); });

void NotePort::AddNote(std::string text)
{
    constexpr size_t most = 50;
    if (std::ranges::find(waiting_, text) != waiting_.end())
        return;
    waiting_.push_back(std::move(text));
    if (waiting_.size() > most)
        waiting_.pop_front();
}

void NotePort::AddNote(const json::value& texts)
{
    if (!texts.is_array())
        return AddNote(values::TextForm(texts));
    for (const json::value& text : texts.as_array())
        AddNote(values::TextForm(text));
}

/// Returns whether a notice has to be shown between the times `last` and `now`. It is shown when its daily period begins, and then every
/// `breakTime` seconds.
bool NotePort::IsDue(const Base_note& notice, int32_t last, int32_t now)
{
    const int32_t day = Singleton::Instance()->dayZero;
    const auto times = [&](int32_t at) { return at - day < notice.time_s ? 0 : (at - day - notice.time_s) / notice.breakTime + 1; };
    return notice.isSwitch && notice.breakTime > 0 && now - day < notice.time_e && times(now) != times(last)
        && now >= Base_activity::changeTimer(notice.date_s) && now < Base_activity::changeTimer(notice.date_e);
}

void NotePort::Update()
{
    const int32_t now = Singleton::Instance()->curServerTime(), last = std::exchange(last_, now);
    if (now == last)
        return;
    for (const auto& notice : notices) {
        const bool isSound = Guard(nullptr, "a notice", [&] {
            if (!IsDue(*notice, last, now))
                return;
            const bool isSpaced = !notice->title.ends_with("："); // A full-width colon at the end contains some space already.
            const std::string text = fmt::format("{}{}{}", notice->title, isSpaced ? " " : "", notice->content);
            AddNote(text);
            DataPort::chat->Received("sysChat", { { "msg", StringExtensions::CleanRichText(text) } });
        });
        notice->isSwitch = notice->isSwitch && isSound; // a notice with invalid data isn't tried again
    }
}

std::string NotePort::Next()
{
    if (waiting_.empty())
        return {};
    std::string text = std::move(waiting_.front());
    waiting_.pop_front();
    return text;
}
