#pragma once

#include "data/base/cachedtable.h"
#include "data/base/property.h"
#include "data/tables/guild.h"
#include "data/ports/port.h"

struct User;
struct User_sciencePerson;
struct User_sciencePersonData;

/// The player's own research in the guild. The levels come with the player's record.
class Port_SciencePerson : public Port {
public:
    using Levels = std::vector<Ptr<User_sciencePersonData>>;
    enum Part : int32_t { Addition, Share };

    Port_SciencePerson();

    Ptr<User_sciencePerson> UserSciencePerson();
    void OnPlvChange(const Ptr<User>& user, const json::value& loaded);

    /// What applies everywhere: amounts, or shares on top. `isPlayer` keeps the sum until levels change.
    Property GetProperty(const Levels& data, int32_t addOrMul, bool isPlayer);
    /// What applies in one mode of battle alone.
    Property GetFightProperty(const Levels& data, int32_t fightType, int32_t addOrMul);
    /// Returns the level of one piece of research. Without `levels`, the player's own are used.
    Ptr<User_sciencePersonData> GetUserSciencePerson(int32_t id, const Ptr<User_sciencePerson>& levels = nullptr);
    void Destroy() override;

    CachedTable<Base_science_person_lv> BaseSciencePersonLv { "base_science_person_lv" };
    CachedTable<Base_science_person> BaseSciencePerson { "base_science_person" };

private:
    std::string TextOf(const User_sciencePersonData& level, int32_t addOrMul);
    /// Each level counts as often as `times` says of its target.
    Property Sum(const Levels& data, int32_t addOrMul, const std::function<int32_t(std::string_view target)>& times);

    Ptr<User_sciencePerson> userSciencePerson;
    std::array<std::optional<Property>, 2> own_;
};
