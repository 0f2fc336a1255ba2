#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/fights/property.h"
#include "data/guild/rows.h"

struct User;
struct User_sciencePerson;
struct User_sciencePersonData;

/// The player's own research in the guild. Its levels arrive with the player's record.
class Port_SciencePerson : public Port {
public:
    using Levels = std::vector<Ptr<User_sciencePersonData>>;
    enum Part : int32_t { Addition, Share };

    Port_SciencePerson();

    Ptr<User_sciencePerson> UserSciencePerson();
    /// Reads the levels again when the player's record has changed.
    void OnPlvChange(const Ptr<User>& user, const json::value& loaded);

    /// Returns the attributes that research adds in all fights: absolute amounts or percentages, depending on `addOrMul` (see Part). With
    /// `isPlayer`, the result is cached until the player's levels change.
    Property GetProperty(const Levels& data, int32_t addOrMul, bool isPlayer);
    /// Returns the attributes that research adds only in fights of this mode.
    Property GetFightProperty(const Levels& data, int32_t fightType, int32_t addOrMul);
    /// Returns the level of one piece of research. Without `levels`, the player's own are used.
    Ptr<User_sciencePersonData> GetUserSciencePerson(int32_t id, const Ptr<User_sciencePerson>& levels = nullptr);
    void Destroy() override;

    CachedTable<Base_science_person_lv> BaseSciencePersonLv { "base_science_person_lv" };
    CachedTable<Base_science_person> BaseSciencePerson { "base_science_person" };

private:
    std::string TextOf(const User_sciencePersonData& level, int32_t addOrMul);
    /// Sums up the attributes of all levels. `times` returns how often a level counts, given the fights for which it applies.
    Property Sum(const Levels& data, int32_t addOrMul, const std::function<int32_t(std::string_view target)>& times);

    Ptr<User_sciencePerson> userSciencePerson;
    std::array<std::optional<Property>, 2> own_;
};
