#pragma once

#include "data/base/record.h"

struct Base_science_person;
struct User_dress;
struct User_pet;

/// A guild member who can be worshipped, or the player's own record of worship.
struct User_guild_manito : Record<User_guild_manito> {
    void Update(const json::object& row);
    /// Returns the costumes that the figure of that hero wears. Until the next update, all calls return the result of the first one,
    /// whatever `pid` is.
    const std::vector<Ptr<User_dress>>& user_dress(int32_t pid);

    int32_t gid = 0, uid = 0;
    std::string name;
    int32_t fight = 0, fight_show = 0, num = 0, extraNum = 0;
    std::vector<std::string> manitoRole; // only in the player's own record: one mark for each figure
    int64_t datetime = 0;
    Ptr<User_pet> user_pet;
    std::vector<Ptr<User_dress>> dress;

private:
    std::optional<std::vector<Ptr<User_dress>>> worn_;
};

/// The guild's dice game.
struct User_gameGuess : Record<User_gameGuess> {
    /// Returns how many guesses the player has left today.
    int32_t GetLeastCount() const;
    /// Returns how many more guesses the player's VIP level allows buying.
    int32_t GetVipLeastCount() const;

    int32_t num = 0, win = 0, serialWin = 0;
    std::string award; // prizes won so far, such as "gold:100,consCoin:5"
    int32_t awardMax = 0, extraNum = 0, awardToday = 0;
    std::string name;
};

/// The level of one piece of the player's own research.
struct User_sciencePersonData {
    Ptr<Base_science_person> BaseData() const;

    int32_t sort = 0, lv = 0;
};

/// The levels of one player's own research.
struct User_sciencePerson {
    /// Reads levels from a text such as "3,0,7", in the order of the research.
    void SetData(std::string_view levels);
    void SetData(const std::string& levels) { SetData(std::string_view(levels)); }
    void SetData(const char* levels) { SetData(std::string_view(levels)); }
    /// Reads the levels from an update of the player's record, which must contain "plv".
    void SetData(const json::value& row);

    std::string data;
    std::vector<Ptr<User_sciencePersonData>> ListUserPerson;
};
