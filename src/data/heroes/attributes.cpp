#include "core/log.h"
#include "data/activities/gamerecords.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dungeons/masksport.h"
#include "data/equipment/artifactport.h"
#include "data/equipment/masterport.h"
#include "data/equipment/records.h"
#include "data/gems-items/records.h"
#include "data/gems-items/runeport.h"
#include "data/guild/personalrecords.h"
#include "data/guild/researchport.h"
#include "data/heroes/bondsport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/heroes/starpartsport.h"
#include "data/maids/port.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/skills/records.h"
#include "data/social/titleport.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

// How a hero's attributes are computed. They are added in single precision and in a fixed order, so that client, server and battle servers
// get exactly the same fight power.

namespace {

using Attributes = Ptr<const Property>;

/// Puts attributes on the heap, so that they can be cached and shared.
Attributes Made(Property set) { return New<const Property>(std::move(set)); }

/// Makes a set count as percentages or growth, all of which are multiplied (see Property).
Property Rate(Property set)
{
    set.isUpRate = true;
    return set;
}

/// Chooses between the two sets that some features have: the first is for the main role, the other for heroes.
template <class Pair>
Attributes PartOf(const Pair& pair, const User_pet& hero)
{
    return Made(pair[hero.IsRole() ? 0 : 1]);
}

// Sources of attributes that are computed for every hero.

Attributes Base(const User_pet& hero) { return Made(Property(*hero.BasePet(), /*growth=*/false)); }
Attributes Level(const User_pet& hero) { return Made(Rate(Property(*hero.BasePet(), /*growth=*/true)) * static_cast<float>(hero.lv - 1)); }
Attributes Runes(const User_pet& hero) { return Made(DataPort::rune->RuneProperty(hero)); }
Attributes Empty(const User_pet&) { return Made({}); }
Attributes EmptyRate(const User_pet&) { return Made(Rate({})); }

/// Returns the percentages that the hero's skills add.
Attributes SkillPercent(const User_pet& hero)
{
    Property sum;
    for (const auto& known : hero.Skills()) {
        if (known->PercentProperty())
            sum += *known->PercentProperty();
    }
    return Made(Rate(sum));
}

/// Returns what star parts add to a main role; null for other heroes.
Attributes StarParts(const User_pet& hero, StarProperty kind)
{
    if (!hero.IsRole())
        return nullptr;
    return Made(PetStarPort::GetPropertyAll(hero.IsPlayer() ? DataPort::petStar->GetUserAll() : hero.belongings.starParts, kind));
}

/// Returns what masks add to a main role; null for other heroes.
Attributes Masks(const User_pet& hero)
{
    const Ptr<User_flourish_mask> masks = !hero.IsRole() ? nullptr
        : hero.IsPlayer()                                ? DataPort::wulin->MyProperty()
                                                         : hero.belongings.masks;
    return masks ? Made(Port_WuLing::Pro(masks.get())) : nullptr;
}

Attributes Fetters(const User_pet& hero)
{
    const Ptr<User_fetters> fetters = hero.IsPlayer() ? DataPort::fetter->Fetteres() : hero.belongings.fetters;
    return fetters ? Made(DataPort::fetter->GetFetterProperty(hero, fetters.get())) : nullptr;
}

Attributes Maids(const User_pet& hero)
{
    const bool isOwn = hero.IsPlayer();
    return PartOf(DataPort::maid->GetMaidProperty(isOwn ? DataPort::maid->getAllUserMaids() : hero.belongings.maids, isOwn), hero);
}

Attributes Artifacts(const User_pet& hero)
{
    const bool isOwn = hero.IsPlayer();
    return PartOf(
        DataPort::artifact->GetArtifactPropertyAll(isOwn ? DataPort::artifact->queue.All() : hero.belongings.artifacts, isOwn), hero);
}

// Sources of attributes that are computed only for the player's own heroes. Other players' heroes arrive with finished values.

// A main role has its own equipment and costumes. Other heroes gain from those of the player's current main role.

Attributes Equipment(const User_pet& hero)
{
    if (!hero.IsRole())
        return Made(hero.lv == 0 ? Property() : DataPort::pet->EquipProperty());
    Property sum;
    for (const auto& piece : hero.Equips())
        sum += piece->Property();
    return Made(sum);
}

/// Returns the sex of the main role whose costumes count.
int32_t SexOfWearer(const User_pet& hero)
{
    const Ptr<User_pet> played = DataPort::user->Role();
    const Ptr<Base_pet> row = hero.IsRole() ? hero.BasePet() : played ? played->BasePet() : nullptr;
    return row ? row->sex : -1;
}

Attributes Costumes(const User_pet& hero)
{
    return Made(hero.IsRole() ? User_dress::SumOf(DataPort::dress->GetUserDresses(), SexOfWearer(hero)) : User_dress::PerminentProperty());
}

Attributes Titles(const User_pet&) { return Made(DataPort::title->GetOwnUserProperty()); }

/// Returns what the worn mounts add, and what all mounts add by being owned.
Attributes Rides(const User_pet&)
{
    Property sum;
    for (const auto& ride : DataPort::ride->GetUserRides(/*includeSpecial=*/false)) {
        if (ride->equip != 0)
            sum += ride->Property();
    }
    return Made(sum + User_ride::PerminentProperty());
}

/// Returns what the player's fight level adds to the heroes in a line-up.
Attributes FightLevel(const User_pet& hero)
{
    if (hero.IsRole() || !hero.IsFormation())
        return nullptr;
    const int32_t lv = DataPort::user->data->fightlv;
    const Ptr<Base_power_award> row = Rows<Base_power_award>().First([&](const auto& each) { return each.lv == lv; });
    if (!row)
        return nullptr;
    Property award;
    award.InitValueFromJson(row->award);
    return Made(award);
}

/// Returns what the player's own research in the guild adds: amounts or percentages (see Port_SciencePerson::Part).
Attributes Research(int32_t part)
{
    return Made(
        Rate(DataPort::sciencePerson->GetProperty(DataPort::sciencePerson->UserSciencePerson()->ListUserPerson, part, /*isPlayer=*/true)));
}

/// Returns what a full set of equipment adds to a main role; null for other heroes.
Attributes EquipMaster(const User_pet& hero)
{
    return hero.IsRole() ? Made(DataPort::equipMaster->GetProperty(hero.Equips(), hero.lv)) : nullptr;
}

Attributes CostumeShares(const User_pet& hero) { return Made(User_dress::SharesOf(DataPort::dress->GetUserDresses(), SexOfWearer(hero))); }

/// How the attributes from one source are computed, and when their cached value is discarded.
struct Source {
    HeroSource source;
    std::string_view name; // title in the log
    // the keyword for UpdateData that discards the value: "pet" with the hero's id added, or "" if every call does
    std::string_view changes;
    Attributes (*of)(const User_pet& hero);
    bool ofAll = false; // whether it is also computed for other players' heroes
};

constexpr Source sources[] {
    { HeroSource::Base, "基础属性 Baseproperty:", "pet", Base, true },
    { HeroSource::SkillPercent, "技能属性 SkillPercentProperty:", "", SkillPercent, true },
    { HeroSource::Level, "等级提升属性 LvProperty:", "pet", Level, true },
    { HeroSource::Equip, "装备属性 EquipProperty:", "equip", Equipment },
    { HeroSource::Skill, "技能属性 SkillProperty:", "", Empty, true },
    { HeroSource::Dress, "装扮属性 DressProperty:", "", Costumes },
    { HeroSource::Ride, "坐骑属性 RideProperty:", "ride", Rides },
    { HeroSource::Title, "称号属性 TitleProperty:", "title", Titles },
    { HeroSource::Maid, "女仆属性 MaidProperty:", "maid", Maids, true },
    { HeroSource::PetStar, "将星属性 PetStarProperty:", "petStar", [](const User_pet& hero) { return StarParts(hero, StarProperty::Add); },
        true },
    { HeroSource::Rune, "英雄符文 RuneProperty:", "pet", Runes, true },
    { HeroSource::EquipMaster, "装备大师 EquipMasterProperty:", "equip", EquipMaster },
    { HeroSource::SkillPassive, "被动技能提升属性 SkillPassiveProperty:", "", EmptyRate, true },
    { HeroSource::FightLevel, "战力等级提升属性 FightLvProperty:", "", FightLevel },
    { HeroSource::SciencePerson, "个人科技相加属性 SciencePersonProperty:", "sciencePerson",
        [](const User_pet&) { return Research(Port_SciencePerson::Addition); } },
    { HeroSource::SciencePersonMul, "个人科技相乘属性 SciencePersonPropertyMul:", "sciencePerson",
        [](const User_pet&) { return Research(Port_SciencePerson::Share); } },
    { HeroSource::Artifact, "神器属性 ArtifactProperty:", "artifact", Artifacts, true },
    { HeroSource::PetStarPer, "", "petStar", [](const User_pet& hero) { return StarParts(hero, StarProperty::Per); }, true },
    { HeroSource::WuLing, "", "wulinPro", Masks, true },
    { HeroSource::Fetter, "", "", Fetters, true },
    { HeroSource::ArtifactUpgrade, "", "artifact",
        [](const User_pet& hero) {
            return PartOf(DataPort::artifact->GetUserDiskUpgradeProperty(DataPort::artifact->queue.All(), /*isPlayer=*/true), hero);
        } },
    { HeroSource::ArtifactDisk, "", "artifact",
        [](const User_pet& hero) {
            return PartOf(DataPort::artifact->GetUserDiskProperty(DataPort::artifact->queue.All(), /*isPlayer=*/true), hero);
        } },
    { HeroSource::DressPer, "", "", CostumeShares },
};

consteval bool IsComplete()
{
    for (size_t i = 0; i < std::size(sources); ++i)
        if (sources[i].source != HeroSource(i))
            return false;
    return std::size(sources) == size_t(HeroSource::Count);
}
static_assert(IsComplete(), "every source has its line, in the order of their names");

}

Ptr<const Property> User_pet::PropertyOf(HeroSource source) const
{
    const Source& line = sources[size_t(source)];
    const auto given = belongings.properties.find(source);
    if (!IsPlayer() && (given != belongings.properties.end() || !line.ofAll))
        return given == belongings.properties.end() ? nullptr : given->second;
    return derived_.properties[size_t(source)]([&] { return line.of(*this); });
}

void User_pet::UpdateData(const Keywords& changed)
{
    const bool isOwnRow = changed.contains(fmt::format("pet{}", pid)), isEquipped = changed.contains("equip");
    Derived next;
    if (!isEquipped)
        next.equips = std::move(derived_.equips);
    for (const Source& line : sources) {
        const bool isKept = !line.changes.empty() && !(line.changes == "pet" ? isOwnRow : changed.contains(line.changes));
        if (isKept)
            next.properties[size_t(line.source)] = std::move(derived_.properties[size_t(line.source)]);
    }
    derived_ = std::move(next);
    fightProperty_ = nullptr;
}

namespace {

/// Adds up the attributes from several sources, and skips those that a hero lacks.
class Sum {
public:
    Sum(const User_pet& hero, Property start = {})
        : hero_(hero)
        , sum_(std::move(start))
    {
    }

    Sum& Add(std::initializer_list<HeroSource> added)
    {
        for (const HeroSource source : added) {
            if (const Ptr<const Property> set = hero_.PropertyOf(source))
                sum_ += *set;
        }
        return *this;
    }
    /// Raises the sum by percentages.
    Sum& Raise(std::initializer_list<HeroSource> shares)
    {
        sum_ = sum_ * Rate(Sum(hero_).Add(shares).sum_);
        return *this;
    }
    Property Done()
    {
        sum_.SetRobotCoe(hero_.coe);
        return sum_;
    }

private:
    const User_pet& hero_;
    Property sum_;
};

}

// The order matters, because each percentage raises only what was added before it.
Property User_pet::Property() const
{
    using enum HeroSource;
    if (lv == 0)
        return *PropertyOf(Base);
    const Ptr<Base_grow> growth = BGrow();
    ::Property grown = Rate(Rate(*PropertyOf(Base) + *PropertyOf(Level)) * (growth ? growth->growUp : 1));
    grown.mov = PropertyOf(Base)->mov; // stars don't change the speed: battles read it from the hero's row
    return Sum(*this, grown)
        .Add({ Equip, Skill })
        .Raise({ SciencePersonMul, DressPer })
        .Add({ Ride, Title, Rune, IsRole() ? WuLing : FightLevel, Fetter, Dress, PetStar, SciencePerson })
        .Raise({ SkillPassive, PetStarPer })
        .Done();
}

Property User_pet::PropertyNoFightLv() const
{
    using enum HeroSource;
    Sum sum(*this);
    sum.Add({ Base, Level, Skill }).Raise({ SkillPassive, SciencePersonMul });
    if (IsRole())
        sum.Add({ Equip, WuLing });
    return sum.Add({ Fetter, Ride, Title, Rune, Dress, Maid, PetStar, SciencePerson }).Done();
}

// Texts for the log.

namespace {

std::string Head(const User_pet& hero) { return fmt::format("petID:{}\nUid={}\n", hero.pid, hero.uid); } // the first lines of each text

/// Writes a block for each source that the hero has. `show` turns its attributes into text.
template <class Show>
std::string Blocks(const User_pet& hero, bool withSkillPercent, bool isEnglish, Show show)
{
    std::string text;
    for (const Source& line : sources) {
        const Ptr<const Property> set = line.name.empty() ? nullptr : hero.PropertyOf(line.source);
        if (set && (withSkillPercent || line.source != HeroSource::SkillPercent))
            text += fmt::format("{}\n{}\n", isEnglish ? line.name.substr(line.name.find(' ') + 1) : line.name, show(*set));
    }
    return text;
}

}

std::string User_pet::Print(bool printTotalProperty) const
{
    const auto show = [](const ::Property& set) { return set.Print(); };
    std::string text = Head(*this) + Blocks(*this, /*withSkillPercent=*/true, /*isEnglish=*/true, show);
    if (printTotalProperty)
        text += fmt::format("Property:\n{}\n", show(Property()));
    spdlog::debug("{}", text);
    return text;
}

std::string User_pet::PrintData() const
{
    const auto show = [](const ::Property& set) { return set.Print(); };
    return Head(*this) + Blocks(*this, /*withSkillPercent=*/false, /*isEnglish=*/false, show)
        + fmt::format("总属性 totalProperty:\n{}\n", show(Property()));
}

std::string User_pet::PrintFightPower() const
{
    return Head(*this) + Blocks(*this, /*withSkillPercent=*/true, /*isEnglish=*/false, [](const ::Property& set) {
        return values::Shown(set.FightPower());
    }) + fmt::format("总属性 TotalFightPower{}\n", FightPower());
}
