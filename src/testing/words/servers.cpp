#include "data/base/record.h"
#include "net/replyloader.h"
#include "net/socketcontroller.h"
#include "platform/values/numbers.h"
#include "testing/faults.h"
#include "testing/garbled.h"
#include "testing/players.h"
#include "testing/run.h"
#include "ui/common/notices/tipport.h"

#include <random>
#include <thread>

// Words for the communication between the client and its servers.

namespace tour {

namespace {

/// Returns the requests that were sent since this was last called. Calls in consecutive steps get the same ones.
const std::vector<Run::Request>& SinceLastAsked(Run& run)
{
    if (!run.settings.servers.empty())
        throw std::runtime_error("only the tour's own servers tell what was sent; with --folder this word doesn't work");
    run.TheClient().Settle();
    if (run.steps != run.asked.step + 1)
        run.asked.requests = std::exchange(run.requests, {});
    run.asked.step = run.steps;
    return run.asked.requests;
}

/// Returns a value as text: JSON, but a string without its quotes.
std::string Written(const json::value& value) { return value.is_string() ? std::string(value.as_string()) : json::serialize(value); }

/// Returns whether a request has this name and these parameters, such as "id=7".
bool Fits(const Run::Request& request, const Args& args)
{
    return request.name == args[0] && std::all_of(args.begin() + 1, args.end(), [&](const std::string& pair) {
        const size_t equals = pair.find('=');
        if (equals == pair.npos)
            throw std::runtime_error("parameters are written name=value, not " + pair);
        const json::value* value = request.parameters.if_contains(pair.substr(0, equals));
        return value && Written(*value) == pair.substr(equals + 1);
    });
}

/// Returns a request's own parameters, without those that every request has, such as the session key.
std::string Own(json::object parameters)
{
    for (const char* key : { "lang", "uid", "openid", "channelid", "sessionkey", "zoneid", "dsessionkey", "RSize", "acid", "clientVersion",
             "currency", "sig" })
        parameters.erase(key);
    return json::serialize(parameters);
}

/// Fails unless the client has sent a request with this name and these parameters.
void Sent(Run& run, const Args& args)
{
    const auto& requests = SinceLastAsked(run);
    std::vector<std::string> names;
    for (const Run::Request& request : requests) {
        if (Fits(request, args))
            return;
        names.push_back(request.name == args[0] ? fmt::format("{} {}", request.name, Own(request.parameters)) : request.name);
    }
    throw std::runtime_error(names.empty() ? "nothing was sent" : fmt::format("sent were {}", fmt::join(names, ", ")));
}

/// Fails if the client has sent a request with this name and these parameters.
void Unsent(Run& run, const Args& args)
{
    if (std::ranges::any_of(SinceLastAsked(run), [&](const Run::Request& request) { return Fits(request, args); }))
        throw std::runtime_error("it was sent");
}

/// Makes the game server refuse the next request of this name, with a text.
void Refuse(Run& run, const Args& args) { run.refusals[args[0]] = args.Text(1, "Not now."); }

/// Gives the player things by a request that only tours use. It is registered when a tour first uses this word, because the same program
/// also serves real players, who mustn't be able to send it.
void Give(Run& run, const Args& args)
{
    static const server::Answers gifts { { "Testing.give", "awards text 1000",
        [](server::Player& player, const json::object& params) -> json::object {
            return { { "addWards", player.Give(json::value_to<std::string>(params.at("awards"))) } };
        } } };
    SocketController::api("Testing.give", { { "awards", args[0] } }, [awards = args[0]](auto&) { TipPort::ViewAwardList(awards); });
    run.TheClient().Settle();
}

/// Checks how much of a thing the player has: "100" means exactly that many, "100+" at least.
void Has(Run& run, const Args& args)
{
    run.TheClient().Settle();
    const bool isLeast = args[1].ends_with('+');
    const int64_t wanted = values::ParseLong(isLeast ? args[1].substr(0, args[1].size() - 1) : args[1]);
    const int64_t held = run.TheClient().game.Find(run.Account()).Has(args[0]);
    if (isLeast ? held < wanted : held != wanted)
        throw std::runtime_error(fmt::format("the player has {}", held));
}

/// Reads the value of a parameter. In "fid=me num=3 msg=Hello", "me" is the uid of the tour's player; "@Wren" is that of another player.
json::value Parameter(Run& run, const std::string& text)
{
    if (text.starts_with('@'))
        return run.TheClient().game.Named(text.substr(1)).Uid();
    if (text == "me")
        return run.TheClient().game.Find(run.Account()).Uid();
    const bool isNumber = !text.empty() && text.find_first_not_of("0123456789") == text.npos;
    return isNumber ? json::value(values::ParseLong(text)) : json::value(text);
}

/// Sends a request in the name of another player.
void As(Run& run, const Args& args)
{
    json::object params;
    for (auto pair = args.begin() + 2; pair != args.end(); ++pair) {
        const size_t equals = std::min(pair->find('='), pair->size() - 1);
        params[pair->substr(0, equals)] = Parameter(run, pair->substr(equals + 1));
    }
    Client& client = run.TheClient();
    const json::object reply = client.servers.Act(client.game.Named(args[0]), args[1], params);
    for (const char* refusal : { "err", "err1", "syserr" })
        if (reply.contains(refusal))
            throw std::runtime_error(Written(reply.at(refusal)));
    // The game's clock runs ahead of real time, in which the client's network thread receives what it is told of this.
    client.servers.Poll();
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    run.Settle();
}

/// Returns a plausible value for a reply key: the player's own data, or a row with all members that the record of this name reads.
json::value SampleOf(const server::Player& player, std::string_view key)
{
    if (const json::value* own = player.All().if_contains(key); own && *own != json::value(json::array()))
        return *own;
    const auto isNamedSo = [key](const RecordClass* known) {
        return std::ranges::equal(known->name, key, [](char a, char b) { return std::tolower(a) == std::tolower(b); });
    };
    json::object row;
    if (const auto known = std::ranges::find_if(RecordClass::All(), isNamedSo); known != RecordClass::All().end())
        for (const RecordKey& member : (*known)->keys)
            row[member.name] = 1;
    return json::array { row };
}

/// Gives the client garbled replies for all keys. Screens may show nonsense afterwards, but mustn't continue to fail in every frame.
void Garble(Run& run, const Args& args)
{
    std::mt19937 dice(uint32_t(args.Number(0, 1)));
    std::vector<std::string_view> keys = ReplyKeys();
    std::ranges::shuffle(keys, dice);
    Client& client = run.TheClient();
    const server::Player& player = client.game.Find(run.Account());
    for (const std::string_view key : keys) {
        json::object reply { { key, Garbled(SampleOf(player, key), dice) } };
        Guard(nullptr, "garbled reply", [&] { SocketController::before(reply); });
        client.Pass(0.04);
    }
    client.Pass(2);
    run.ForgiveFailures();
    client.Pass(1);
    FindFaults(run.TheUi()); // drawing it must be possible, too
    run.CheckFailures();
    run.Start();
    OpenStartScene(run.TheClient());
}

/// Simulates a fault of the connection to a server: "silent", "broken", "slow", "away" or "garbled". Any other word ends it.
void SetLink(server::Link& link, const std::string& state)
{
    link.changes = nullptr;
    if (state == "garbled")
        link.changes = [dice = std::mt19937()](const json::object& content) mutable {
            const json::value garbled = Garbled(content, dice);
            return garbled.is_object() ? garbled.get_object() : json::object();
        };
    if (std::exchange(link.isSilent, state == "silent") || state == "broken")
        link.Break(); // makes the client repeat the requests that had no answer
    if (state == "slow")
        link.holdsBack = true;
    else
        link.SendHeldBack();
    if (state == "away")
        link.Shut();
    else if (!link.IsOpen())
        link.Open();
}

/// Simulates a fault of a server, or ends it; the description of the word below lists them.
void Server(Run& run, const Args& args)
{
    if (args[0] == "version") {
        run.hasOtherVersion = args[1] == "other"; // clients check it only at their start
        return;
    }
    server::Local& servers = run.TheClient().servers;
    if (args[0] == "game" || args[0] == "world")
        return SetLink(args[0] == "game" ? servers.game : servers.world, args[1]);
    const std::map<std::string, http::Fault> faults { { "silent", http::Fault::Silent }, { "broken", http::Fault::Broken },
        { "failing", http::Fault::Failing }, { "well", http::Fault::None } };
    servers.web.faults["/" + args[0]] = faults.at(args[1]);
}

const Words words {
    { "sent REQUEST ...", "it left since the last line that asked, with these parameters: `sent Mail.GetPrize id=7`", Sent },
    { "unsent REQUEST ...", "it did not leave since the last line that asked, or not with these parameters", Unsent },
    { "refuse REQUEST [TEXT]", "the game server refuses the next one", Refuse },
    { "given AWARDS", "the server gives the player these: gold:100,i_1012:3", Give },
    { "as NAME REQUEST ...", "another player sends a request: `as Wren Chat.privateChat fid=me msg=Hello`", As },
    { "has HEAD COUNT", "the player has that many: `has gold 100`, or `has i_1012 3+` for three or more", Has },
    { "garble [NUMBER]",
        "the game server tells everything once more, with wrong types, sizes and gaps, other ones for each number; then the program starts again",
        Garble },
    { "server NAME STATE",
        "game and world may be silent, broken, slow, away, garbled or well; accounts and content silent, broken, failing or well; `version other` belongs to another version of the game",
        Server },
};

}

}
