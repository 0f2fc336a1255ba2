/*
 * Collects the process's arguments once, copies them into typed fields, and converts names with
 * spaces to and from a form that fits into one argument. The constructor looks up each name in the
 * stored list, where a value is the entry after its name. Lobby and room names also pass through
 * DecryptSpace(), which undoes ReplaceSpace(). ReplaceSpace() in turn calls DecryptSpace() to test
 * each result before returning it, so the two must change together.
 */
#include "battle/net/kelfargs.h"

#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

#include <algorithm>
#include <fstream>
#include <optional>

namespace Keelhall::MasterServer {

namespace {

/// Two of these texts together replace a space in an argument.
constexpr std::string_view rpStr[] = { "", "_", "~", "&", "`", "#", "$", "^", "*", "__", "~~", "&&", "``", "##", "$$", "^^", "**", "_~",
    "~&", "&`", "`#", "#$", "$^", "^*", "*_" };

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to)
{
    // The search goes on behind the inserted text, so a replacement that contains `from` isn't
    // replaced again. `from` must not be empty, as an empty text is found everywhere and the loop
    // wouldn't end.
    for (size_t place = 0; (place = text.find(from, place)) != text.npos; place += to.size())
        text.replace(place, from.size(), to);
    return text;
}

/// Returns the arguments of this process.
std::vector<std::string> OwnArguments()
{
    // Linux separates the arguments in this file by null characters, so spaces within an argument
    // survive.
    std::ifstream from("/proc/self/cmdline");
    std::vector<std::string> arguments;
    for (std::string argument; std::getline(from, argument, '\0');)
        arguments.push_back(argument);
    // passed in the environment, as other users of this machine can see the arguments
    if (const char* code = std::getenv("KELF_SPAWN_CODE"))
        arguments.insert(arguments.end(), { std::string(KelfArgs::KelfArgNames::SpawnCode), code });
    return arguments;
}

}

const KelfArgs& KelfArgs::Of()
{
    // Read at the first call only; later changes to the environment have no effect.
    static const KelfArgs own(OwnArguments());
    return own;
}

KelfArgs::KelfArgs(std::vector<std::string> arguments)
    : arguments_(std::move(arguments))
{
    RoomnetMasterIP = ExtractValue(Names.RoomnetMasterIP);
    RoomnetMasterPort = ExtractValueInt(Names.RoomnetMasterPort, RoomnetMasterPort);
    RoomnetAppId = ExtractValue(Names.RoomnetAppId);
    RoomnetGameVersion = ExtractValue(Names.RoomnetGameVersion);
    RoomnetLobbyName = DecryptSpace(ExtractValue(Names.RoomnetLobbyName));
    RoomnetLobbyTyped = ExtractValueInt(Names.RoomnetLobbyTyped, RoomnetLobbyTyped);
    RoomnetRoomName = DecryptSpace(ExtractValue(Names.RoomnetRoomName));
    ApiIP = ExtractValue(Names.ApiIP);
    ApiPort = ExtractValueInt(Names.ApiPort, ApiPort);
    // Such a flag counts by its presence alone, whatever follows it.
    StartMaster = IsProvided(Names.StartMaster);
    MasterPort = ExtractValueInt(Names.MasterPort, MasterPort);
    MasterIp = ExtractValue(Names.MasterIp);
    MachineIp = ExtractValue(Names.MachineIp);
    DestroyUi = IsProvided(Names.DestroyUi);
    SpawnId = ExtractValueInt(Names.SpawnId, SpawnId);
    AssignedPort = ExtractValueInt(Names.AssignedPort, AssignedPort);
    SpawnCode = ExtractValue(Names.SpawnCode);
    ExecutablePath = ExtractValue(Names.ExecutablePath);
    DontSpawnInBatchmode = IsProvided(Names.DontSpawnInBatchmode);
    MaxProcesses = ExtractValueInt(Names.MaxProcesses, MaxProcesses);
    LoadScene = ExtractValue(Names.LoadScene);
    DbConnectionString = ExtractValue(Names.DbConnectionString);
    LobbyId = ExtractValueInt(Names.LobbyId, LobbyId);
    WebGl = IsProvided(Names.WebGl);
}

bool KelfArgs::IsProvided(std::string_view name) const { return std::ranges::find(arguments_, name) != arguments_.end(); }

std::string KelfArgs::ExtractValue(std::string_view name, std::string_view otherwise) const
{
    const auto found = std::ranges::find(arguments_, name);
    // A name at the very end of the list has no value after it, and counts as missing here.
    return found == arguments_.end() || found + 1 == arguments_.end() ? std::string(otherwise) : *(found + 1);
}

int32_t KelfArgs::ExtractValueInt(std::string_view name, int32_t otherwise) const
{
    return values::FindNumber<int32_t>(ExtractValue(name)).value_or(otherwise);
}

// "Red Dragon" becomes "Red_Dragon[0_1|_]". The numbers are the places in `rpStr` of the two parts of the text that replaces each space.
std::string KelfArgs::ReplaceSpace(const std::string& value)
{
    // A text without spaces must still be encoded if it looks encoded already. "Red_Dragon[0_1|_]"
    // as a real name would otherwise be decoded to "Red Dragon"; it becomes
    // "Red_Dragon[0_1|_][0_2|~]", which decodes to the real name.
    if (value.find(' ') == value.npos && DecryptSpace(value) == value)
        return value;
    for (size_t j = 0; j < std::size(rpStr); ++j) {
        // Starts at 1 because the first text is empty, and two empty parts would make the spaces
        // vanish.
        for (size_t k = 1; k < std::size(rpStr); ++k) {
            const std::string candidate = fmt::format("{}{}", rpStr[j], rpStr[k]);
            const std::string replaced = fmt::format("{}[{}_{}|{}]", ReplaceAll(value, " ", candidate), j, k, candidate);
            // the test is necessary: for example, "__" after a "_" could be decoded in two ways
            if (value.find(candidate) == value.npos && DecryptSpace(replaced) == value)
                return replaced;
        }
    }
    return value;
}

std::string KelfArgs::DecryptSpace(const std::string& value)
{
    // The last bracket starts the mark, so brackets within the name itself do no harm:
    // "[A]_B[0_1|_]" gives "[A] B".
    const size_t mark = value.rfind('[');
    if (!value.ends_with(']') || mark == value.npos)
        return value;
    // Takes the text between the brackets. In "Red_Dragon[0_1|_]", `mark` is 10 and the size 17,
    // so 5 characters from place 11 remain: "0_1|_". They are split into the places 0 and 1 and
    // the replacement "_".
    const auto parts = values::SplitAll(std::string_view(value).substr(mark + 1, value.size() - mark - 2), '|');
    const auto places = parts.size() == 2 ? values::SplitAll(parts[0], '_') : std::vector<std::string>();
    if (places.size() != 2)
        return value;
    const auto j = values::FindNumber<int32_t>(places[0]), k = values::FindNumber<int32_t>(places[1]);
    const auto isKnown = [](const std::optional<int32_t>& place) { return place && *place >= 0 && *place < std::ssize(rpStr); };
    // The replacement must be exactly what the two places yield, so a name that merely ends in a
    // similar way, such as "Raid[0_1|x]", stays unchanged. The places are tested before they are
    // used as indices.
    if (!isKnown(j) || !isKnown(k) || parts[1].empty() || parts[1] != fmt::format("{}{}", rpStr[*j], rpStr[*k]))
        return value;
    return ReplaceAll(value.substr(0, mark), parts[1], " ");
}

}
