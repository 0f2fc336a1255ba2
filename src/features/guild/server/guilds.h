#pragma once

#include "servers/game.h"

/// What the server's answers about guilds share. All members of a guild read one record of it, "user_guild", which belongs to the
/// world. Each member's own row, with the duty, devotion and sign-ins, belongs to that player as the only row of "user_guild_member".
///
///     json::object Embrave(Player& player, const json::object&)
///     {
///         guilds::Guild guild = guilds::Guild::Of(player);
///         player.Take("spar:10");
///         guild.Record()["embrave"] = ...;
///         guild.Tell();
///         return {};
///     }
namespace guilds {

using server::Player;

enum Duty : int64_t { Ordinary, Elder, Leader };
/// The counters of a member's "active", in their order.
enum class Activity : uint8_t { Sign, Science, Guess, Worship, Boss };
/// The colour of a line in the guild's log: earth for those who go, green for gains.
enum class Line : int32_t { Gone = 0, Plain = 1, Joined = 2, Promoted = 3, Grown = 4 };

/// Whether experience counts only as far as the guild's limit of the day allows.
enum class Limit : uint8_t { OfDay, None };
/// Whoever pays with pearls gets what the page has promised, however busy the guild is.
inline Limit LimitFor(std::string_view cost) { return cost.starts_with("spar:") ? Limit::None : Limit::OfDay; }

class Guild {
public:
    /// The player's own guild. Refuses when there is none.
    static Guild Of(Player& player);
    /// Refuses when there is no such guild.
    static Guild ById(Player& anybody, int64_t id);
    static std::vector<Guild> All(Player& anybody);
    /// Founds a guild, whose leader the player becomes.
    static Guild Found(Player& leader, json::object record);

    int64_t Id() const { return id_; }
    /// What clients read as "user_guild". After a change, call Tell. The reference holds until the next call of any function.
    json::object& Record() { return Part("record"); }
    /// The same, read-only and faster, because nothing has to be copied.
    const json::object& Record() const { return PartNow("record"); }
    /// The record for a reply. What residents have written in it speaks the reader's language.
    json::object Shown(const Player& reader) const;
    int64_t Number(std::string_view field) const;
    std::string Text(std::string_view field) const;
    /// What the server keeps of this guild for a feature, and never sends by itself.
    json::object& Notes(std::string_view feature);
    /// The same, read-only and faster. Returns null when there is nothing yet.
    const json::value* Noted(std::string_view feature) const;
    /// Keeps how something stood at the end of a day, such as the sign-ins, for members who come days later.
    void Keep(std::string_view what, int64_t day, const json::value& end);
    /// Returns null for days that are long gone.
    const json::value* Kept(std::string_view what, int64_t day);
    /// Sends the record to all members with their next replies.
    void Tell();

    server::Players Members();
    std::vector<int32_t> MemberIds() const;
    /// Gives a member the letters that earlier versions have kept for whoever was away for long.
    void Deliver(Player& member);
    /// The rows of all members, for replies with "user_guild_member": that key replaces the player's own row in a reply, so an
    /// answer that names it returns all.
    json::array Rows();
    /// Returns the row for clients of one member.
    static json::object RowOf(Player& member);

    void Join(Player& player, Duty duty = Ordinary);
    /// Ends a membership. A leader is succeeded by the highest of the others; the last one to leave dissolves the guild. When a resident
    /// leaves a guild, nobody leads it any more: most of its members may belong to one person, who would send the others away.
    void Leave(Player& player);
    /// Ends the membership of somebody who has to go, and comes back only if the leader or an elder wants it, also into a guild that takes
    /// everybody.
    void SendAway(Player& member);
    bool HasSentAway(const Player& player) const;
    /// The leader or an elder wants this player, who may join without being asked about any more.
    void Call(const Player& player);
    bool HasCalled(const Player& player) const;
    /// Forgets whom the officers have called, because one who loses the office may have called hundreds.
    void ForgetCalled();
    /// Makes a member the leader. The leader before becomes an ordinary member.
    void Lead(Player& heir);

    /// Counts towards the guild's level. Returns what has counted.
    int64_t GainExperience(int64_t exp, Limit limit = Limit::OfDay);
    /// Adds a line to the guild's log: the words with the name of whom they are about, and a level if they tell one.
    void Write(const server::Words& words, std::string_view name, Line kind = Line::Plain, int64_t level = 0);
    void WriteScience(int32_t science, int64_t level);
    /// Returns the log in the language of whoever asks.
    json::array Log();
    /// Returns when the guild was founded, or 0 for those that were there from the beginning.
    int64_t Founded() const;

private:
    Guild(Player& world, int64_t id);
    json::object& Part(std::string_view name);
    const json::object& PartNow(std::string_view name) const;
    json::array& Uids();
    json::array& Lines();
    bool IsOn(std::string_view list, const Player& player) const;
    void PutOn(std::string_view list, const Player& player);
    void TakeOff(std::string_view list, const Player& player);
    void BeginDay();
    void ForgetLost();

    Player* world_;
    int64_t id_;
};

/// The player's own row: "duty", "devote", "signTime" and so on. It goes to the player with the next reply.
json::object& OwnRow(Player& member);
int64_t DutyOf(const Player& member);
/// Lets somebody go whose guild was lost, as when the host could rescue only a part of a damaged file.
void ForgetLostGuild(Player& player);

/// Gives awards as Player::Give does, and returns what has arrived. "devote" is counted for the member, "gexp" for the guild.
std::string Give(Player& member, std::string_view awards, Limit limit = Limit::OfDay);
void Count(Player& member, Activity activity);

/// Whether somebody is paid for what the guild has reached on that day. Whoever stays away gets the prizes of two weeks.
bool IsPaidFor(const Player& member, int64_t dayZero);

/// What a guild gets back each day, such as a boss's life. Runs before the first request of any member on a new day.
struct EachDay {
    explicit EachDay(std::function<void(Guild&)> reset);
};

}
