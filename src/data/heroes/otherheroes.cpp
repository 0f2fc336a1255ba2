/*
 * Turns the server's data about another player into heroes with complete attributes. A Household
 * first sums up what the player's belongings give to all heroes, and then hands these sums and the
 * personal items to one hero after another. FightPlayerVO adds the player's name, level and power.
 * The requests at the end go through Ask(), which builds such a player from the reply and reports
 * a broken or empty one as a failure; only GetRobotsNum() passes on the reply as it came.
 */
#include "data/heroes/otherheroes.h"

#include "core/log.h"
#include "data/activities/gamerecords.h"
#include "data/base/dataport.h"
#include "data/base/loads.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/equipment/records.h"
#include "data/gems-items/records.h"
#include "data/guild/personalrecords.h"
#include "data/guild/researchport.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/mounts/records.h"
#include "data/social/titleport.h"
#include "net/socketcontroller.h"

namespace {

using Attributes = Ptr<const Property>;

// A missing field gives an empty list, so players without mounts or costumes need no special case.
template <class T>
std::vector<Ptr<T>> ListOf(const json::object& player, std::string_view key)
{
    const json::value* rows = player.if_contains(key);
    return rows ? NewList<T>(*rows) : std::vector<Ptr<T>>();
}

// A field that isn't an object, such as an empty array, counts as missing and gives null.
template <class T>
Ptr<T> RecordOf(const json::object& player, std::string_view key)
{
    const json::value* row = player.if_contains(key);
    return row && row->is_object() ? NewRecord<T>(*row) : nullptr;
}

// An explicit null in the reply is treated like a missing field, so `otherwise` covers both.
std::string TextOf(const json::object& player, std::string_view key, std::string_view otherwise = "")
{
    const json::value* text = player.if_contains(key);
    return text && !text->is_null() ? values::TextForm(*text) : std::string(otherwise);
}

int32_t NumberOf(const json::object& player, std::string_view key)
{
    const std::string text = TextOf(player, key);
    return text.empty() ? 0 : values::ParseInt(text);
}

/// Everything a player owns that changes the attributes of all of his heroes.
class Household {
public:
    // The initializers read the lists first, because the sums in the body are calculated from
    // them. Each sum is made once here and not again for each hero.
    explicit Household(const json::object& player)
        : equips_(ListOf<User_equip>(player, "equips"))
        , dresses_(ListOf<User_dress>(player, "dresses"))
        , rides_(ListOf<User_ride>(player, "rides"))
        , starParts_(ListOf<User_pet_star_item>(player, "petStar"))
        , fetters_(RecordOf<User_fetters>(player, "userFetter"))
        , masks_(RecordOf<User_flourish_mask>(player, "mwulin"))
        , coe_(TextOf(player, "coe", "1,1,1,1,1"))
    {
        const int32_t sex = SexOf(dresses_);
        Put(HeroSource::Equip, Equipment());
        Put(HeroSource::Dress, User_dress::SumOf(dresses_, sex));
        Put(HeroSource::DressPer, User_dress::SharesOf(dresses_, sex));
        Put(HeroSource::Ride, Rides());
        // Without this field the map has no entry for titles, whereas the other sources always get
        // one, even if it is empty.
        if (const json::value* titles = player.if_contains("titles"))
            Put(HeroSource::Title, DataPort::title->GetPropertyTitleFromJsonData(*titles));
        Put(HeroSource::SciencePerson, Research(TextOf(player, "plv"), Port_SciencePerson::Addition));
        Put(HeroSource::SciencePersonMul, Research(TextOf(player, "plv"), Port_SciencePerson::Share));
        Put(HeroSource::FightLevel, FightLevel(NumberOf(player, "fightlv")));
    }

    // Gives a hero the attributes that result from its owner's belongings.
    void Equip(User_pet& hero) const
    {
        User_pet::Belongings& own = hero.belongings;
        // A piece of equipment names its wearer in `position`, by the hero's id.
        own.equips = Where(equips_, [&](const User_equip& piece) { return piece.position == hero.pid; });
        // Each hero gets its own map, so the erase() below doesn't take the fight level's bonus
        // from the others.
        own.properties = given_;
        own.fetters = fetters_;
        hero.coe = coe_;
        if (!hero.IsRole())
            return;
        own.properties.erase(HeroSource::FightLevel); // the bonus for the fight level is only for heroes, not for the main role
        own.masks = masks_;
        own.starParts = starParts_;
        // Only worn costumes with a row in the table count, and they must suit the role: sex 0
        // fits both, other values must equal the role's own.
        own.dresses = Where(dresses_, [&](const User_dress& dress) {
            const auto row = dress.BaseDress();
            return dress.isequip && row && (row->sex == 0 || row->sex == hero.BasePet()->sex);
        });
        own.ride = First(rides_, [](const User_ride& ride) { return ride.equip > 0; });
    }

private:
    // The sets are const, since the maps of several heroes lead to the same ones.
    void Put(HeroSource source, Property set) { given_[source] = New<const Property>(std::move(set)); }

    // Adds up all pieces regardless of their wearers, because this sum goes to each hero.
    Property Equipment() const
    {
        Property sum;
        for (const auto& piece : equips_)
            sum += piece->Property();
        return sum;
    }

    /// Returns the sex of the main role, which is that of the costumes. Heroes get the costumes' attributes even if the main role doesn't
    /// fight itself.
    static int32_t SexOf(const std::vector<Ptr<User_dress>>& dresses)
    {
        // The first costume that has a row in the table decides. Without one the result is -1.
        const auto known = First(dresses, [](const User_dress& dress) { return bool(dress.BaseDress()); });
        return known ? known->BaseDress()->sex : -1;
    }

    // Each mount adds its collection bonus once it has hatched. The ridden mount adds its own
    // attributes on top, but only from level 1.
    Property Rides() const
    {
        Property sum;
        for (const auto& ride : rides_) {
            if (!ride->IsHatching())
                sum += ride->PropertyCollect();
        }
        const auto ridden = First(rides_, [](const User_ride& ride) { return ride.equip > 0 && ride.lv > 0; });
        return ridden ? sum + ridden->Property() : sum;
    }

    // Returns the attributes that the owner's research gives the heroes. `part` selects fixed amounts or percentages.
    static Property Research(const std::string& levels, int32_t part)
    {
        Property sum;
        if (!levels.empty()) {
            User_sciencePerson research;
            research.SetData(levels);
            sum = DataPort::sciencePerson->GetProperty(research.ListUserPerson, part, /*isPlayer=*/false);
        }
        sum.isUpRate = true;
        return sum;
    }

    static Property FightLevel(int32_t lv)
    {
        Property award;
        // The level must match a row exactly; without such a row, as for a player whose data has
        // no fight level, the award is empty.
        if (const auto row = Rows<Base_power_award>().First([&](const Base_power_award& each) { return each.lv == lv; }))
            award.InitValueFromJson(row->award);
        return award;
    }

    std::vector<Ptr<User_equip>> equips_;
    std::vector<Ptr<User_dress>> dresses_;
    std::vector<Ptr<User_ride>> rides_;
    std::vector<Ptr<User_pet_star_item>> starParts_;
    Ptr<User_fetters> fetters_;
    Ptr<User_flourish_mask> masks_;
    std::string coe_;
    std::map<HeroSource, Attributes> given_;
};

}

PetPort::Heroes OtherHeroes::GetUserPetsFromJson(const json::object& player)
{
    const Household household(player);
    PetPort::Heroes heroes;
    ForEachRow(player.at("pets"), [&](const json::object& row) {
        // Heroes without a row in the table are left out. Equip() reads the row of a main role
        // without checking it, so this test must come first.
        if (!DataPort::pet->SelectFirstBase(values::ParsedInt(row.at("pid"))))
            return;
        heroes.push_back(NewRecord<User_pet>(row));
        household.Equip(*heroes.back());
        // Only fills a gap: a name in the hero's own row is kept here. FightPlayerVO::SetData()
        // later gives all heroes the player's name.
        if (heroes.back()->UserName().empty())
            heroes.back()->setUserName(TextOf(player, "name"));
        // The attributes are calculated only for this message, so the level is checked before that
        // work is done.
        if (spdlog::should_log(spdlog::level::debug)) {
            const User_pet& hero = *heroes.back();
            const Property all = hero.Property();
            spdlog::debug("petID:{}      血量:{}      攻击:{}      物防:{}      法攻:{}      系数：{}", hero.pid, all.hp, all.pAtk,
                all.pDef, all.mAtk, hero.coe);
        }
    });
    return heroes;
}

void FightPlayerVO::SetData(const json::object& player)
{
    uid = NumberOf(player, "pid"); // here, "pid" is the player's id and not a hero's
    // Checked before the heroes are read, so that the caller gets a clear message. `uid` has
    // already been set by then.
    if (!player.contains("pets"))
        throw std::invalid_argument("不存在的敌人"); // "The enemy doesn't exist"
    fightLv = NumberOf(player, "fightlv");
    coe = TextOf(player, "coe", coe);
    listUserPets = OtherHeroes::GetUserPetsFromJson(player);
    if (player.contains("fight")) {
        fight = fightRobot = NumberOf(player, "fight");
    } else {
        // The sum is added to `fight`, which must therefore be 0, as in a new object or after
        // Clear(). Heroes with 300 and 450 give 750. `fightRobot` keeps its value on this path.
        for (const auto& hero : listUserPets)
            fight += hero->FightPower();
    }
    // If the reply has no name, the previous one stays, and the heroes below get that one.
    name = TextOf(player, "name", name);
    for (const auto& hero : listUserPets)
        hero->setUserName(name);
}

// Resets only the heroes and the power. The id, the name, the levels and the factors stay until
// SetData() replaces them.
void FightPlayerVO::Clear()
{
    listUserPets.clear();
    fight = 0;
}

// ---- Requests ----

namespace {

/// Returns the player in a reply. The field "player" is an object, or an array whose first entry is used.
Ptr<FightPlayerVO> PlayerOf(const json::object& reply)
{
    const json::value* player = reply.if_contains("player");
    if (player && player->is_array())
        player = player->get_array().empty() ? nullptr : &player->get_array().front();
    // An empty player has no heroes, so Ask() reports it as a failure. as_object() throws if the
    // entry has another type, and Ask() catches that too.
    return player ? New<FightPlayerVO>(player->as_object()) : New<FightPlayerVO>();
}

/// Sends a request for a player, and always calls either `found` or `failed`. A player without heroes counts as a failure.
void Ask(std::string_view request, json::object wish, std::function<void(Ptr<FightPlayerVO>)> found, OtherHeroes::Failed failed)
{
    // The name is copied into a string because the reply may come after the text behind the
    // string_view is gone.
    const auto fail = [request = std::string(request), failed](const std::string& error) {
        spdlog::warn("{}: {}", request, error);
        if (failed)
            failed(error);
    };
    SocketController::api(
        request, std::move(wish),
        [found, fail](const json::object& reply) {
            Ptr<FightPlayerVO> player;
            // Only the reading of the reply is guarded. An exception from `found` isn't caught
            // here, so it can't be mistaken for a bad reply and lead to a second callback.
            try {
                player = PlayerOf(reply);
            } catch (const std::exception& error) {
                return fail(error.what());
            }
            if (player->listUserPets.empty())
                fail("the player has no heroes");
            else if (found)
                found(player);
        },
        [fail](const json::object&, const std::string& error) { fail(error); });
}

/// Requests a player's data, and passes only the first hero to the callback.
void AskForHero(std::string_view request, json::object wish, OtherHeroes::Found found, OtherHeroes::Failed failed)
{
    Ask(
        request, std::move(wish),
        [found](const Ptr<FightPlayerVO>& player) {
            // front() needs a hero in the list, and Ask() has already turned away players without
            // one.
            if (found)
                found(player->listUserPets.front());
        },
        std::move(failed));
}

}

void OtherHeroes::GetFighertUserPets(int32_t fid, int32_t pid, Found OnComplete, Failed exception, int32_t type)
{
    AskForHero("PK.getPlayersData", { { "fid", fid }, { "pid", pid }, { "random", type } }, std::move(OnComplete), std::move(exception));
}

void OtherHeroes::GetFighertUserPets2(int32_t fid, int32_t pid, Found OnComplete, Failed exception)
{
    AskForHero("PK.getPvPPlayersData", { { "fid", fid }, { "pid", pid } }, std::move(OnComplete), std::move(exception));
}

// The reply isn't turned into players and isn't checked for heroes; that is left to `CallBack`.
void OtherHeroes::GetRobotsNum(int32_t num, std::function<void(const json::object& reply)> CallBack, Failed exception)
{
    SocketController::api("PK.getRobotData", { { "type", 0 }, { "num", num } }, std::move(CallBack),
        [exception](const json::object&, const std::string& error) {
            if (exception)
                exception(error);
        });
}

void OtherHeroes::GetRobotPlayer(std::function<void(Ptr<FightPlayerVO> robot)> OnComplete, Failed exception)
{
    Ask("PK.getRobotData", { { "type", 0 } }, std::move(OnComplete), std::move(exception));
}
