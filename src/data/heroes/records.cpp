#include "data/heroes/records.h"

#include "core/log.h"
#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/dress/dresstable.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/equipment/masterport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/rows.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/player/constantsport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

/// Checks the text of a hero's skills, such as "1:3,1,0#1,2,0|2:1,0,0#1,0,0". It is parsed only when needed, so wrong numbers must throw
/// here.
static std::string Learnt(const json::value& from)
{
    std::string text = values::Text(from), numbers = text;
    std::ranges::replace_if(numbers, [](char sign) { return sign == '|' || sign == ':' || sign == '#'; }, ',');
    for (const std::string& number : values::Split(numbers))
        values::ParseInt(number);
    return text;
}

RECORD(User_pet)
{
    REQUIRED(Int, id, uid, pid, lv);
    KEYS(Int, grow);
    REQUIRED(Int, upgrade);
    REQUIRED(ParsedFloat, blood);
    REQUIRED([](const json::value& from) { return Split(Text(from)); }, rune);
    REQUIRED(Int, card);
    KEYS(ParsedInt, wh, resetwhnum);
    KEYS(Text, skill);
    REQUIRED(Int, position);
    KEYS(Int, position2, positionTower, positionPig, positionMaid, positionLadder, addBloodNum);
    REQUIRED(Int, revival, exp);
    REQUIRED(Text, property);
    KEYS(Text, tactics);
    KEYS(Int, equiplv);
    KEYS(ParsedInt, aoyistatus);
    KEY("skillnormal", Learnt, skillNormal);
    KEY("skillaoyi", Learnt, skillAoyi);
    KEYS(Learnt, skillawake, aoyiall);
    KEYS(Text, dressid);
    KEYS(TextForm, userName);
}

namespace {

Ptr<User> Player() { return DataPort::user ? DataPort::user->GetUser() : nullptr; }

template <class T>
std::vector<Ptr<T>> RecordsOf(const json::value& rows)
{
    std::vector<Ptr<T>> list;
    for (const json::value& row : rows.as_array())
        list.push_back(NewRecord<T>(row));
    return list;
}

}

// Updates.

void User_pet::Update(const json::object& row)
{
    const std::string oldSkill = skill;
    Fill(row);
    const Ptr<User> player = Player();
    const bool isOwn = IsPlayer();
    if (isOwn && skill != oldSkill)
        DataPort::pet->AddKeyWord(fmt::format("skill{}", pid));
    if (isOwn && !row.contains("userName"))
        userName = player->name;
    if (!isOwn) { // skills and equipment of the player's own heroes are stored in the ports
        if (const json::value* skills = row.if_contains("skills"))
            belongings.skills = RecordsOf<User_skill>(*skills);
        if (const json::value* equips = row.if_contains("equips"))
            belongings.equips = RecordsOf<User_equip>(*equips);
        if (const json::value* ride = row.if_contains("rides"))
            belongings.ride = NewRecord<User_ride>(*ride);
        if (const json::value* dresses = row.if_contains("dresses"))
            belongings.dresses = RecordsOf<User_dress>(*dresses);
    }
}

void User_pet::UpdateData()
{
    if (!IsPlayer())
        return;
    derived_ = {};
    fightProperty_ = nullptr;
}

std::string User_pet::BaseSkill2User(std::string_view baseSkillStr, int32_t level)
{
    std::vector<std::string> careers;
    for (const std::string& group : values::Split(baseSkillStr, '|')) {
        const size_t count = values::Split(values::Entry(group, 1, ':')).size();
        const std::vector<std::string> levels(count, std::to_string(level)), putOns(count, "0");
        careers.push_back(fmt::format("{}:{}#{}", values::Entry(group, 0, ':'), values::Join(levels), values::Join(putOns)));
    }
    return values::Join(careers, "|");
}

void User_pet::SetEmptyData(int32_t _pid)
{
    lv = 0;
    pid = _pid;
    grow = 6; // one star of the second colour, see base_grow
    upgrade = 0;
    rune.assign(6, "0");
    const Ptr<Base_pet> hero = BasePet();
    skillNormal = BaseSkill2User(hero->skillProperty, /*lv=*/1);
    skillAoyi = BaseSkill2User(hero->skillAoyiProperty, 0);
    skillawake = BaseSkill2User(hero->skillAwakeProperty, 0);
}

Ptr<User_pet> User_pet::Copy() const
{
    const Ptr<User_pet> copy = New<User_pet>(*this);
    copy->derived_ = {};
    copy->belongings = {};
    copy->fightProperty_ = nullptr;
    copy->derived_.skills([this] { return Skills(); });
    copy->cid = copy->resetwhnum = copy->position2 = copy->aoyistatus = copy->fightRobot = 0;
    copy->isRobot = false;
    for (std::string* text : { &copy->aoyiall, &copy->skillNormal, &copy->skillAoyi, &copy->skillawake, &copy->userName })
        text->clear();
    return copy;
}

// Who the hero is, and how it looks.

bool User_pet::IsPlayer() const
{
    const Ptr<User> player = Player();
    return player && player->uid == uid;
}

Ptr<Base_pet> User_pet::BasePet() const
{
    if (const Ptr<Base_pet> row = Rows<Base_pet>().Find(pid); row && row->isShow == 1)
        return row;
    spdlog::warn("hero {} has no row that is shown", pid);
    return nullptr;
}

bool User_pet::IsRole() const { return BasePet()->IsRole(); }

Ptr<Base_grow> User_pet::BGrow() const
{
    return Rows<Base_grow>().First([this](const auto& row) { return row.grow == grow; });
}

int32_t User_pet::curCareer() const
{
    const Ptr<User_equip> worn = GetWeapon();
    return worn ? worn->BaseEquip()->career : BasePet()->career;
}

std::vector<int32_t> User_pet::CurDress() const
{
    if (!IsPlayer() || !IsRole())
        return values::Numbers(dressid);
    std::vector<int32_t> worn(4);
    for (const auto& dress : UserDresses()) {
        const Ptr<Base_dress> row = dress->BaseDress();
        if (row && row->part >= 1 && row->part <= std::ssize(worn))
            worn[size_t(row->part) - 1] = row->id;
    }
    return worn;
}

bool User_pet::IsFormation() const
{
    return position > 0 || positionLadder > 0 || positionMaid > 0 || positionPig > 0 || positionTower > 0;
}

int32_t User_pet::curPhase() const { return PetPort::GetCurrentPhase(*this); }
int32_t User_pet::LvExp() const { return exp; }
int32_t User_pet::LvExpMax() const { return PetPort::GetFormatPetExp(*this).max; }

std::string User_pet::CurDressIcon() const
{
    const std::vector<int32_t> dresses = CurDress();
    return PetPort::GetDressIconByDressID(BasePet(), dresses.size() > 1 ? dresses[1] : 0); // the costume for the body
}

// Equipment, costumes and mount. Reading the main role's costumes also updates its look in the player's record.

const std::vector<Ptr<User_equip>>& User_pet::Equips() const
{
    if (!IsPlayer())
        return belongings.equips;
    return derived_.equips([this] {
        const std::vector<Ptr<User_equip>> worn = DataPort::equip->GetUserEquipList(pid);
        const auto held = std::ranges::find_if(worn, [](const auto& piece) { return piece->BaseEquip()->IsWeapon(); });
        if (IsRole() && held != worn.end())
            Player()->equip = std::to_string((*held)->eid);
        return worn;
    });
}

Ptr<User_equip> User_pet::GetWeapon() const
{
    if (!IsRole())
        return nullptr;
    const auto held = std::ranges::find_if(Equips(), [](const auto& piece) { return piece->BaseEquip()->IsWeapon(); });
    return held == Equips().end() ? nullptr : *held;
}

/// Returns the worn costumes. For the player's main role, this also updates the look in the player's record.
std::vector<Ptr<User_dress>> User_pet::WornDresses() const
{
    std::vector<Ptr<User_dress>> worn;
    if (!IsPlayer()) {
        if (belongings.dresses)
            return *belongings.dresses;
        if (const std::vector<int32_t> ids = CurDress(); ids.size() > 1 && ids[1] != 0) { // 1: the coat
            worn.push_back(New<User_dress>());
            worn.back()->did = ids[1];
        }
        return worn;
    }
    if (!IsRole())
        return worn;
    std::array<std::string, 5> look; // names of the models: hat, coat and wings, the held weapon, and the costume that it wears
    for (const auto& dress : DataPort::dress->GetUserDresses()) {
        const Ptr<Base_dress> row = dress->BaseDress();
        if (!dress->isequip || (row && row->sex != 0 && row->sex != BasePet()->sex)) // the player's other main role wears it
            continue;
        worn.push_back(dress);
        if (row && row->part >= DressTable::Head && row->part <= DressTable::Weapon)
            look[row->part == DressTable::Weapon ? 4 : row->part - 1] = row->urlswf;
    }
    if (const Ptr<User_equip> held = GetWeapon())
        look[3] = std::to_string(held->BaseEquip()->urlswf);
    if (const Ptr<User> player = Player(); pid == player->roleId)
        player->dress = values::Join(look);
    return worn;
}

const std::vector<Ptr<User_dress>>& User_pet::UserDresses() const
{
    return derived_.dresses([this] { return WornDresses(); });
}

Ptr<User_ride> User_pet::UserRide() const
{
    if (!IsPlayer() || !IsRole())
        return belongings.ride;
    const Ptr<User_ride> mount
        = First(DataPort::ride->GetUserRides(/*includeSpecial=*/false), [](const User_ride& ride) { return ride.equip > 0; });
    Player()->ride = mount ? std::to_string(mount->rid) : "";
    return mount;
}

/// Collects how the hero looks in a fight: career, weapon, costume and portrait.
FightPlayerInfo User_pet::Look() const
{
    ::FightPlayerInfo look;
    look.career = curCareer();
    const auto held = std::ranges::find_if(Equips(), [](const auto& piece) { return piece->BaseEquip()->IsWeapon(); });
    if (held != Equips().end()) {
        look.eid = (*held)->BaseEquip();
        look.dressURL[3] = std::to_string(look.eid->urlswf); // 3: the held weapon
        if (const std::vector<int32_t> skills = values::Numbers(look.eid->skillid); !skills.empty())
            look.equipSkill = New<User_skill>((*held)->skillLv, 0, skills[0], 0);
    }
    look.dressHead = BasePet()->urlPic;
    if (!IsRole())
        return look;
    for (const auto& dress : UserDresses()) {
        if (const Ptr<Base_dress> row = dress->BaseDress(); row && row->IsForBody() && (row->sex == 0 || row->sex == BasePet()->sex)) {
            look.dressURL[1] = row->urlswf; // 1: the coat
            look.dressHead = row->head;
            break;
        }
    }
    return look;
}

const FightPlayerInfo& User_pet::FightPlayerInfo() const
{
    return derived_.look([this] { return Look(); });
}

std::string User_pet::currentDressStr() const { return values::Join(FightPlayerInfo().dressURL); }

// Fight power.

/// Returns the fight power: a share for each skill level, and that of the attributes.
int32_t User_pet::Power() const
{
    const float perLevel = DataPort::gameConfig->GetFloatValue("propertyCoefficient3", /*index=*/9);
    float sum = 0;
    for (const auto& known : Skills()) {
        if (const int32_t type = known->Type();
            type == SkillType::Normal || type == SkillType::Weapon || type == SkillType::Ultimate || type == SkillType::Awake)
            sum += perLevel * static_cast<float>(known->lv);
    }
    const auto held = std::ranges::find_if(Equips(), [](const auto& piece) { return piece->BaseEquip()->IsWeapon(); });
    if (IsRole() && held != Equips().end()) // only a main role can use the skill of its weapon
        sum += (*held)->SkillPower();
    return values::ToWhole(sum + Property().FightPower());
}

int32_t User_pet::FightPower() const
{
    return isRobot && fightRobot > 0 ? fightRobot : derived_.power([this] { return Power(); });
}

int32_t User_pet::FightPowerNow() const
{
    derived_.power.Forget();
    return FightPower();
}

int32_t User_pet::FightPowerAtFightLv() const
{
    return derived_.powerAtFightLv([this] {
        // multiplying by 0 clears only life, attack and defence, as this is no rate record
        const ::Property atStart = ::Property(*BasePet(), /*growth=*/false) * 0;
        return values::ToWhole(PropertyNoFightLv().FightPower()) - values::ToWhole(atStart.FightPower());
    });
}

// The fight power of each line-up, cached until UpdateUserFightPower is called.

namespace {

struct LineupPower {
    FormationType type;
    std::optional<int32_t> power;

    int32_t Get()
    {
        if (!power) {
            power = 0; // FightPower below may call this function again, which then must return 0
            int32_t sum = 0;
            for (const auto& hero : DataPort::pet->GetUserPetsInPosition(type)) {
                // heroes in later places don't fight in the boar hunt, and those without life don't in the tower
                const bool fights = type == FormationType::PIG ? hero->positionPig < 4 : type != FormationType::TOWER || hero->blood > 0;
                sum += fights ? hero->FightPower() : 0;
            }
            power = sum;
        }
        return *power;
    }
};

LineupPower normalPower { FormationType::NORMAL }, ladderPower { FormationType::LADDER }, boarPower { FormationType::PIG },
    towerPower { FormationType::TOWER };
const bool registered = DataPort::OfAccount([] {
    for (LineupPower* lineup : { &normalPower, &ladderPower, &boarPower, &towerPower })
        lineup->power.reset();
});

}

int32_t User_pet::UserFightPower() { return normalPower.Get(); }
int32_t User_pet::UserLadderPower() { return ladderPower.Get(); }
int32_t User_pet::UserFightPowerBoar() { return boarPower.Get(); }
int32_t User_pet::UserFightPowerTower() { return towerPower.Get(); }
void User_pet::UpdateUserFightPower() { normalPower.power.reset(); }
void User_pet::UpdateLadderFightPower() { ladderPower.power.reset(); }
void User_pet::UpdateTowerFightPower() { towerPower.power.reset(); }
