#pragma once

#include "servers/game.h"

/// Functions for all requests that concern guilds. A guild has one record, "user_guild", of which all members get a copy. Each member's
/// own data, such as the duty, donations and sign-ins, is the only row of the player's "user_guild_member".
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
/// The indices of the counters in a member's "active".
enum class Activity : uint8_t { Sign, Science, Guess, Worship, Boss };
/// The kinds of lines in the guild's log, which have different colours.
enum class Line : int32_t { Gone = 0, Plain = 1, Joined = 2, Promoted = 3, Grown = 4 };

/// Whether experience is limited by the amount that the guild can gain each day.
enum class Limit : uint8_t { OfDay, None };
/// Returns the limit for the experience that a payment brings. For pearls there is none, since players must get what they paid for.
inline Limit LimitFor(std::string_view cost) { return cost.starts_with("spar:") ? Limit::None : Limit::OfDay; }

class Guild {
public:
    /// Returns the player's guild. Throws a Refusal if the player has none.
    static Guild Of(Player& player);
    /// Throws a Refusal if there is no such guild.
    static Guild ById(Player& anybody, int64_t id);
    static std::vector<Guild> All(Player& anybody);
    /// Founds a guild. The player becomes its leader.
    static Guild Found(Player& leader, json::object record);

    int64_t Id() const { return id_; }
    /// Returns the guild's record for changes; clients receive it as "user_guild". Call Tell() after a change. The reference is valid until
    /// the next call of any function.
    json::object& Record() { return Part("record"); }
    /// Returns the record for reading only. This is faster, because nothing has to be copied.
    const json::object& Record() const { return PartNow("record"); }
    /// Returns the record as it is sent to a player. Texts of residents are in his language.
    json::object Shown(const Player& reader) const;
    int64_t Number(std::string_view field) const;
    std::string Text(std::string_view field) const;
    /// Returns data that a feature stores for this guild. It is never sent to clients.
    json::object& Notes(std::string_view feature);
    /// Returns the data of Notes() for reading only, which is faster, or null if there is none.
    const json::value* Noted(std::string_view feature) const;
    /// Stores a value at the end of a day, such as the number of sign-ins, so that members who come some days later still get their prizes.
    /// `what` is its key.
    void Keep(std::string_view what, int64_t day, const json::value& end);
    /// Returns the value stored for a day, or null. Values are deleted after two weeks.
    const json::value* Kept(std::string_view what, int64_t day);
    /// Copies the record to all members, who receive it with their next replies.
    void Tell();

    server::Players Members();
    std::vector<int32_t> MemberIds() const;
    /// Sends a member the letters that versions before 2026-12-30 stored for absent members.
    void Deliver(Player& member);
    /// Returns the rows of all members. Every reply with "user_guild_member" must contain all of them, because this key replaces the
    /// player's own row.
    json::array Rows();
    /// Returns a member's row as it is sent to clients.
    static json::object RowOf(Player& member);

    /// Makes the player a member. What he has done for earlier guilds no longer counts.
    void Join(Player& player, Duty duty = Ordinary);
    /// Ends a membership. If the leader leaves, another member becomes the leader; if the last member leaves, the guild is dissolved. When
    /// a resident leaves a guild that residents have founded, it gets no new leader: most of its members may be accounts of one person, who
    /// would remove the others.
    void Leave(Player& player);
    /// Removes a member. The player can only come back if the leader or an elder agrees, even if the guild accepts all applicants
    /// automatically.
    void SendAway(Player& member);
    bool HasSentAway(const Player& player) const;
    /// Stores that the leader or an elder has invited this player, who can then join without an application.
    void Call(const Player& player);
    bool HasCalled(const Player& player) const;
    /// Deletes all invitations that Call() has stored. This is necessary when an elder loses the office, as he may have invited many
    /// players.
    void ForgetCalled();
    /// Makes a member the leader. The former leader becomes an ordinary member.
    void Lead(Player& heir);
    /// Gives a guild that players have founded a leader if it has none, and replaces a leader who is a resident by a player who was
    /// online in the last two weeks. A guild that residents have founded goes on without a leader. Called each day and after members
    /// have joined or left.
    void SettleLeader();

    /// Adds experience, which raises the guild's level. Returns how much was added.
    int64_t GainExperience(int64_t exp, Limit limit = Limit::OfDay);
    /// Adds a line to the guild's log. In `words`, {} or {0} is replaced by `name`, and {1} by `level`.
    void Write(const server::Words& words, std::string_view name, Line kind = Line::Plain, int64_t level = 0);
    /// Writes into the log that a field of research ("science") has reached a new level.
    void WriteScience(int32_t science, int64_t level);
    /// Returns the log in the language of the current player.
    json::array Log();
    /// Returns the time when the guild was founded, or 0 for the residents' guilds that exist from the beginning.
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

/// Returns the member's own row, with "duty", "devote", "signTime" and others. It is sent to the member with the next reply.
json::object& OwnRow(Player& member);
int64_t DutyOf(const Player& member);
/// Ends the membership of a player whose guild no longer exists or doesn't list the player, such as after the host could recover only a
/// part of a damaged file.
void ForgetLostGuild(Player& player);

/// Gives awards to a member like Player::Give, and returns what was given. "devote" counts for the member, "gexp" for the guild.
std::string Give(Player& member, std::string_view awards, Limit limit = Limit::OfDay);
/// Adds 1 to the member's counter for an activity.
void Count(Player& member, Activity activity);

/// Returns whether a member gets the prizes for what the guild has reached on the day that began at `dayZero`. Days more than two weeks
/// after the member's last visit bring none. Residents, who are played by the server, never get any.
bool IsPaidFor(const Player& member, int64_t dayZero);

/// Registers a function that resets something for each guild at the beginning of a day. It is called before the first request of any
/// member.
struct EachDay {
    explicit EachDay(std::function<void(Guild&)> reset);
};

}
