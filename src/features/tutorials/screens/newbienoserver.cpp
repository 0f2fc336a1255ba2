#include "features/tutorials/model/newbienoserver.h"

#include "core/log.h"
#include "core/prefs.h"
#include "core/scenes.h"
#include "core/uservo.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/equipment/port.h"
#include "data/gems-items/port.h"
#include "data/heroes/port.h"
#include "data/missions/dailyport.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "net/socketcontroller.h"
#include "platform/values/convert.h"
#include "platform/values/members.h"

#include <fmt/format.h>

#include <span>

namespace {

/// Whether requests are answered by the script. That is decided with the first reply after the login.
enum class Mode : uint8_t { Undecided, Off, Script };

struct State {
    Mode mode = Mode::Undecided;
    std::string uid, name; // the user id of the login, and the main hero's name
    int64_t roleId = 0;
    bool isReplaying = false; // true while a recorded reply is being loaded
};
State state;

constexpr int32_t lastStage = 15; // the last value of "teachID" with which the script can continue

std::string PrefKey(std::string_view what) { return fmt::format("{}_{}", what, state.uid); }

/// Replaces placeholders such as "#name#" in a reply. That is done after parsing, so that a name can't break the JSON.
void Fill(json::value& value)
{
    if (json::object* object = value.if_object()) {
        for (auto& [key, inner] : *object)
            Fill(inner);
    } else if (json::array* array = value.if_array()) {
        for (json::value& inner : *array)
            Fill(inner);
    } else if (value == "#uid#") {
        value = UserVO::uid;
    } else if (value == "#roleid#") {
        value = state.roleId;
    } else if (value.is_string()) {
        const int32_t career = Prefs().Get(PrefKey("newbieCareer"), 1);
        // The ids of the two pieces of equipment with which the chosen career begins depend on its number.
        const int32_t first = career >= 2 && career <= 4 ? career * 10'000 + 100'101 : 110'101;
        const std::pair<std::string_view, std::string> places[] { { "#uid#", state.uid }, { "#equip1#", std::to_string(first) },
            { "#equip2#", std::to_string(first + 800) }, { "#name#", state.name }, { "#roleid#", std::to_string(state.roleId) } };
        std::string text(value.as_string());
        for (const auto& [place, with] : places) {
            for (size_t at = 0; (at = text.find(place, at)) != text.npos; at += with.size())
                text.replace(at, place.size(), with);
        }
        value = text;
    }
}

/// Loads the reply of a row as if it came from the server.
json::object Play(const Base_newbie& row)
{
    json::value reply = json::parse(row.reJson);
    Fill(reply);
    json::object given = reply.is_object() ? reply.as_object() : json::object();
    json::object loaded = given;
    state.isReplaying = true;
    SocketController::before(loaded);
    state.isReplaying = false;
    return given;
}

/// Ends the script: deletes the records that it has created, and sends the chosen career to the server.
void End()
{
    state.mode = Mode::Off;
    DataPort::item->CleanQueue();
    DataPort::equip->CleanQueue();
    DataPort::equip->CleanBookQueue();
    DataPort::missionDaily->CleanMissionQueue();
    DataPort::pet->CleanQueue();
    SocketController::api("Teach.End", { { "career", Prefs().Get(PrefKey("newbieCareer"), 1) } });
}

/// Returns the recorded replies of the server, in their order.
const std::vector<Ptr<Base_newbie>>& Script() { return Rows<Base_newbie, "id">().All(); }

/// Returns the row that answers a request, or null. First choice is the current row or a later one with the same parameters, then the next
/// row with that request's name, then the latest reply to a question that the client may ask at any time.
Ptr<Base_newbie> RowFor(std::string_view api, const json::object& parms)
{
    const int32_t from = NewBieNoServer::newbieID();
    const std::string wish = json::serialize(parms);
    Ptr<Base_newbie> next, question;
    for (const Ptr<Base_newbie>& row : Script()) {
        if (row->api != api)
            continue;
        if (row->step >= from && row->parms == wish)
            return row;
        if (row->step > from && !next)
            next = row;
        if (row->step == NewBieNoServer::anytime && (!question || row->stepForLogin <= from))
            question = row;
    }
    return next ? next : question;
}

/// Loads a recorded reply and returns it. If the row comes later in the script, all rows before it are loaded, too.
json::object AnswerWith(const Base_newbie& found)
{
    const int32_t from = NewBieNoServer::newbieID();
    if (found.step <= from)
        return Play(found);
    json::object reply;
    for (const Ptr<Base_newbie>& row : Script()) {
        if (row->step > from && row->step <= found.step)
            reply = Play(*row);
    }
    Prefs().Set(PrefKey("newbieID"), found.step);
    return reply;
}

/// Answers a request of a new player from the script of the tutorial instead of the server. Returns false if no script is running.
bool Answer(std::string_view api, const json::object& parms, const SocketController::Answered& callback)
{
    if (state.mode != Mode::Script)
        return false;
    if (NewBieNoServer::IsIgnored(api))
        return true;
    if (api == "Copy.getaward")
        Prefs().Set(PrefKey("newbieCareer"), int32_t(parms.at("id").to_number<int64_t>()));
    spdlog::debug("api: {}  newbieID: {}", api, NewBieNoServer::newbieID());
    const Ptr<Base_newbie> row = api == "Teach.skip" ? *std::ranges::max_element(Script(), {}, &Base_newbie::step) : RowFor(api, parms);
    const json::object reply = row ? AnswerWith(*row) : json::object();
    if (callback)
        callback(reply);
    if (DataPort::user->data && DataPort::user->data->teachID > 16) // the last stage of the tutorial is over
        End();
    return true;
}

/// Checks the first reply after the login. It decides whether the script is enabled, and whether this player needs it.
void Decide(json::object& reply)
{
    const json::value* settings = reply.if_contains("baseInit");
    if (state.isReplaying || state.mode != Mode::Undecided || !settings || !settings->is_object() || SocketController::isServerMode)
        return;
    const json::value* unused = settings->as_object().if_contains("newBieUnused");
    state.mode = Mode::Off;
    const json::value* user = reply.if_contains("user");
    if (!unused || values::ParsedInt(*unused) == 1 || !user || !user->is_object())
        return;
    const json::object& player = user->as_object();
    const json::value* stage = player.if_contains("teachID");
    if (!stage || values::ParsedInt(*stage) > lastStage)
        return;
    constexpr int64_t recorded = 1001; // the main hero for whom the replies were recorded
    const int64_t role = player.contains("roleId") ? values::ParsedLong(player.at("roleId")) : recorded;
    if (role != recorded)
        return;
    state.mode = Mode::Script;
    state.uid = std::to_string(UserVO::uid);
    state.name = values::TextIn(player, "name");
    state.roleId = role;
    reply.clear();
    // Goes back to the row from which the current step can be played again.
    const auto at = std::ranges::find(Script(), NewBieNoServer::newbieID(), &Base_newbie::step);
    if (at != Script().end())
        Prefs().Set(PrefKey("newbieID"), (*at)->stepForLogin);
    const int32_t until = NewBieNoServer::newbieID();
    for (const Ptr<Base_newbie>& row : Script()) {
        if (row->step == NewBieNoServer::anytime ? row->stepForLogin < until : row->step <= until)
            Play(*row);
    }
    // The client was closed before it could notify the server of the script's end.
    if (DataPort::user->data && DataPort::user->data->teachID > 16) // the last stage of the tutorial is over
        End();
}

// The state is reset for each account.
const bool registered = DataPort::OfAccount([] { state = {}; }) && BeforeFirstScene([] {
    SocketController::answersOffline = Answer;
    SocketController::changesReply = Decide;
});

}

bool NewBieNoServer::IsOn() { return state.mode == Mode::Script; }
int32_t NewBieNoServer::newbieID() { return Prefs().Get(PrefKey("newbieID"), 0); }

bool NewBieNoServer::IsIgnored(std::string_view api)
{
    constexpr std::array<std::string_view, 5> ignored { "Action.Renew", "ActionGet.getActionData", "Main.socket_hold_link",
        "Fight.UpdateFight", "Main.GotoTown" };
    return std::ranges::find(ignored, api) != ignored.end();
}
