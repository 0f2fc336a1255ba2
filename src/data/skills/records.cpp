/*
 * Turns table rows and a level into the numbers and texts of skills, buffs, hits and tactics. A
 * User_skill finds its row by `skillid`, and on demand creates buffs and hits from the id lists in
 * that row; tactics create skills in the same way. Descriptions are templates whose placeholders
 * between # signs are replaced by computed values, and a tactics text takes in the finished texts
 * of its skills. Results are kept after the first request, so UpdateData has to run when a skill's
 * level changes.
 */
#include "data/skills/records.h"

#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/fights/growth.h"
#include "data/heroes/rows.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"

#include <fmt/format.h>

// `pid`, `equip` and `pos` aren't among these fields, so they don't come from the server's row.
RECORD(User_skill)
{
    REQUIRED(Int, id);
    REQUIRED(ParsedInt, uid);
    REQUIRED(Int, skillid, lv);
}

namespace {

/// Reads a number from a text column. An empty text is 0.
float Decimal(std::string_view column) { return column.empty() ? 0 : values::ParseFloat(column); }

/// Replaces each occurrence of `place` by a value in yellow. PutPlain does the same without a colour.
void Put(std::string& text, std::string_view place, std::string_view value)
{
    const std::string colored = fmt::format("<color=yellow>{}</color>", value);
    // The search continues behind the inserted text. Otherwise a value that contains the
    // placeholder would be replaced again without end.
    for (size_t at = text.find(place); at != text.npos; at = text.find(place, at + colored.size()))
        text.replace(at, place.size(), colored);
}

void PutPlain(std::string& text, std::string_view place, std::string_view value)
{
    for (size_t at = text.find(place); at != text.npos; at = text.find(place, at + value.size()))
        text.replace(at, place.size(), value);
}

}

void User_skill::Update(const json::object& row)
{
    Fill(row);
    // Fill may have changed the level, on which the kept buffs and texts depend.
    UpdateData();
}

void User_skill::UpdateData()
{
    percentProperty = nullptr;
    // A buff copies the level when it is created, so the old ones can't be adjusted by changing
    // `lv` here. Hits carry no level.
    buffs_ = {};
    info_.clear();
    buffInfo_.clear();
}

Ptr<Base_skill> User_skill::BSkill() const { return Rows<Base_skill>().Find(skillid); }

const User_skill::Buffs& User_skill::UserSkillBuffs() const
{
    return buffs_([this] {
        Buffs buffs;
        if (const Ptr<Base_skill> row = BSkill()) {
            // An id that is listed twice gives two buffs, whereas DamageDic holds one entry for
            // each id.
            for (const int32_t id : values::Numbers(row->buffIds))
                buffs.push_back(New<User_skill_buff>(lv, id));
        }
        return buffs;
    });
}

const User_skill::Damages& User_skill::DamageDic() const
{
    return damages_([this] {
        Damages damages;
        if (const Ptr<Base_skill> row = BSkill()) {
            for (const int32_t id : values::Numbers(row->damageIds))
                damages[id] = New<User_skill_damage>(id, row->atk_type);
        }
        return damages;
    });
}

// Values from the skill's table row.

int32_t User_skill::AtkType() const
{
    const auto row = BSkill();
    return row ? row->atk_type : -1;
}
int32_t User_skill::Type() const
{
    const auto row = BSkill();
    return row ? row->type : -1;
}
int32_t User_skill::CD() const
{
    const auto row = BSkill();
    return row ? row->cd : -1;
}
int32_t User_skill::Cost() const
{
    const auto row = BSkill();
    return row ? row->cost_sp : -1;
}
std::string User_skill::State() const
{
    const auto row = BSkill();
    return row ? row->state : "";
}
std::string User_skill::UrlPic() const
{
    const auto row = BSkill();
    return row ? row->urlPic : "";
}

float User_skill::Data() const
{
    const Ptr<Base_skill> row = BSkill();
    // With data "1.5", data_up "0.1" and level 3, this is 1.5 + 0.1 * 2 = 1.7. An empty column
    // counts as 0; only a missing row gives -1.
    return row ? Decimal(row->data) + Decimal(row->data_up) * static_cast<float>(lvUp()) : -1;
}

float User_skill::DataUp() const
{
    const Ptr<Base_skill> row = BSkill();
    return row ? Decimal(row->data_up) * static_cast<float>(lvUp()) : -1;
}

int32_t User_skill::fight() const
{
    const Ptr<Base_skill> row = BSkill();
    return row ? row->fightBase() + row->fightUp() * (lv - 1) : 0;
}

// Texts.

/// Writes a number with at most one decimal: "463.5", but "463" and not "463.0".
static std::string Tenths(float number) { return values::Shown(std::round(number * 10) / 10); }

const std::string& User_skill::Info() const
{
    const Ptr<Base_skill> row = BSkill();
    // An empty `info_` means that the text hasn't been built yet. Without a row or a template the
    // empty member itself is returned, so the reference stays valid as long as the skill.
    if (!info_.empty() || !row || row->info.empty())
        return info_;
    std::string text = row->info;
    // The text names the higher one of the hero's two attack attributes, even if a main role carries a weapon for the other one.
    const Ptr<Base_pet> hero = Rows<Base_pet>().Find(pid);
    // Equal attributes count as physical. If `pid` has no hero row, the skill's own attack type
    // decides.
    const bool isPhysical = hero ? hero->pAtk >= hero->mAtk : row->atk_type == 0;
    PutPlain(text, "#typename#", Property::GetFieldName(isPhysical ? PropertyField::PAtk : PropertyField::MAtk));
    if (row->data_type == 0 || row->data_type == 1) { // 0: a percentage; 1: points
        // If either column is empty, the text shows 0 instead of a partial sum. A value of 1.5
        // becomes "150%" for type 0 and "1.5" for type 1. For other types both placeholders stay
        // in the text.
        const float value = row->data.empty() || row->data_up.empty() ? 0 : Data();
        Put(text, "#s_atk#", row->data_type == 0 ? Tenths(value * 100) + "%" : Tenths(value));
        Put(text, "#s_cd#", values::Shown(static_cast<float>(row->cd)) + M::Language::DebugGet(145)); // the unit, after a no-break space
    }
    return info_ = text;
}

const std::string& User_skill::BuffInfo() const
{
    if (buffInfo_.empty()) {
        for (const auto& buff : UserSkillBuffs())
            buffInfo_ += buff->Info() + "  ";
    }
    return buffInfo_;
}

// Slots.

Ptr<Base_skill_open> User_skill::GetBaseOpen(int32_t slot) const
{
    const Ptr<Base_pet> hero = Rows<Base_pet>().Find(pid);
    // Heroes whose `isShow` isn't 1 have no rule, and the two tip methods turn that null into an
    // empty text.
    if (!hero || hero->isShow != 1)
        return nullptr;
    return Rows<Base_skill_open>().First([&](const auto& rule) { return rule.role == hero->lead && rule.position == slot; });
}

std::string User_skill::GetBaseOpenTip(int32_t slot) const
{
    const Ptr<Base_skill_open> rule = GetBaseOpen(slot);
    return rule ? rule->InfoTip() : "";
}

std::string User_skill::GetBaseOpenSkillIconInfo(int32_t slot) const
{
    const Ptr<Base_skill_open> rule = GetBaseOpen(slot);
    return rule ? rule->InfoSkillIcon() : "";
}

Property User_skill::GetLvProperty(const Property& bProperty, int32_t roleType) const
{
    // The formula works on a copy, so the caller's attributes stay as they are.
    Property grown = bProperty;
    return Formula::Formula_PRO(grown, lv, roleType);
}

// Buffs.

Ptr<Base_skill_buff> User_skill_buff::BaseSkillBuff() const { return own_ ? own_ : Rows<Base_skill_buff>().Find(bid); }

Ptr<Base_skill_bufftype> User_skill_buff::BaseSkillBuffType() const
{
    // Unless a type row was set explicitly, the type follows from BaseSkillBuff(), so a replaced
    // buff row also decides which type row is found.
    return ownType_ ? ownType_ : Rows<Base_skill_bufftype>().Find(Type());
}

int32_t User_skill_buff::Type() const
{
    const auto row = BaseSkillBuff();
    return row ? row->type : -1;
}
int32_t User_skill_buff::Trigger() const
{
    const auto row = BaseSkillBuff();
    return row ? row->trigger : -1;
}

float User_skill_buff::Ratio() const
{
    const Ptr<Base_skill_buff> row = BaseSkillBuff();
    // The ratio is a fraction: 0.2 with 0.05 for each further level is 0.3 at level 3, which Info
    // writes as 30.
    return row ? row->ratio + row->ratio_up * static_cast<float>(lvUp()) : -1;
}

float User_skill_buff::CD() const
{
    const Ptr<Base_skill_buff> row = BaseSkillBuff();
    return row ? row->cd + row->cd_up * static_cast<float>(lvUp()) : -1;
}

float User_skill_buff::Duration() const
{
    const Ptr<Base_skill_buff> row = BaseSkillBuff();
    // An empty column gives -1 and not the 0 of Decimal, so that "no duration" differs from a
    // duration of 0. An empty `duration_up` just adds nothing. Frequence follows the same rule.
    return row && !row->duration.empty() ? Decimal(row->duration) + Decimal(row->duration_up) * static_cast<float>(lvUp()) : -1;
}

float User_skill_buff::Frequence() const
{
    const Ptr<Base_skill_buff> row = BaseSkillBuff();
    return row && !row->freq.empty() ? Decimal(row->freq) + Decimal(row->freq_up) * static_cast<float>(lvUp()) : -1;
}

namespace {

/// Reads the parameters of a buff from a JSON text.
User_skill_buff::Parameters ParametersOf(std::string_view text)
{
    User_skill_buff::Parameters parameters;
    if (!text.empty()) {
        const json::value parsed = json::parse(text);
        // The keys are the names that Info looks for between # signs, so they have to match the
        // placeholders in the template.
        for (const auto& [key, value] : parsed.as_object())
            parameters[std::string(key)] = value;
    }
    return parameters;
}

/// Writes a number with at most two decimals, because sums of floats can have many.
std::string Rounded(double number) { return values::Shown(std::round(number * 100) / 100); }
std::string Rounded(const json::value& parameter)
{
    // Only doubles are rounded; whole numbers and texts are written as they stand.
    return parameter.is_double() ? Rounded(parameter.get_double()) : values::TextForm(parameter);
}

}

const User_skill_buff::Parameters& User_skill_buff::ValuesUp() const
{
    return valuesUp_([this] {
        const Ptr<Base_skill_buff> row = BaseSkillBuff();
        return row ? ParametersOf(row->data_up) : Parameters();
    });
}

const User_skill_buff::Parameters& User_skill_buff::Values() const
{
    // Computed once for the level at that time. A later change of `lv` doesn't reach these values,
    // which is why a skill drops its buffs as a whole.
    return values_([this] {
        const Ptr<Base_skill_buff> row = BaseSkillBuff();
        Parameters parameters = row ? ParametersOf(row->data) : Parameters();
        for (auto& [key, value] : parameters) {
            const json::value* up = ValuesUp().Find(key);
            // Only numbers grow: 10 with 2 for each level is 10 + 2 * 3 = 16 at level 4. Texts
            // keep their value, and a key that occurs only in `data_up` is ignored. The sum is a
            // floating-point number even if both parts were whole, hence the rounding in Info.
            if (up && !up->is_string() && !value.is_string())
                value = values::ParsedFloat(value) + values::ParsedFloat(*up) * static_cast<float>(lvUp());
        }
        return parameters;
    });
}

const std::string& User_skill_buff::Info() const
{
    const Ptr<Base_skill_buff> row = BaseSkillBuff();
    if (!info_.empty() || !row || row->info.empty())
        return info_;
    std::string text = row->info;
    for (const auto& [key, value] : Values()) // if a parameter has the same name as one of the columns below, the parameter wins
        Put(text, "#" + key + "#", Rounded(value));
    // The percent sign isn't added here, so it has to stand in the template if it is wanted.
    Put(text, "#ratio#", Rounded(Ratio() * 100));
    Put(text, "#cd#", Rounded(CD()));
    Put(text, "#w_duration#", Rounded(Duration()));
    Put(text, "#freq#", Rounded(Frequence()));
    return info_ = text;
}

void User_skill_buff::ReSetData(std::string_view data)
{
    // The buff must have a row at this point, because it is dereferenced.
    own_ = New<Base_skill_buff>(*BaseSkillBuff()); // a copy, since other buffs share the table's row
    own_->data = data;
    // Values() must read the new parameters. `valuesUp_` can stay, since the copied row has the
    // same `data_up`.
    values_ = {};
}

// Damage.

Ptr<Base_skill_damage> User_skill_damage::BaseDamage() const { return own_ ? own_ : Rows<Base_skill_damage>().Find(bid); }

const std::vector<int32_t>& User_skill_damage::BuffIds() const
{
    return buffIds_([this] {
        const Ptr<Base_skill_damage> row = BaseDamage();
        return row ? values::Numbers(row->buffIds) : std::vector<int32_t>();
    });
}

DamageType User_skill_damage::damageType() const
{
    const Ptr<Base_skill_damage> row = BaseDamage();
    // The order of the enumerators has to match the numbers in the column: 0 percentage, 1 points,
    // 2 fixed value. A missing row gives Points, not -1.
    return row ? static_cast<DamageType>(row->data_type) : DamageType::Points;
}

float User_skill_damage::Data() const
{
    return data_([this]() -> float {
        const Ptr<Base_skill_damage> row = BaseDamage();
        // The number is the same at every skill level. An empty column gives 0, a missing row -1.
        return row ? Decimal(row->data) : -1;
    });
}

int32_t User_skill_damage::HitRecover() const
{
    const auto row = BaseDamage();
    return row ? row->hitRecover_Hit : -1;
}
float User_skill_damage::Percent() const
{
    const auto row = BaseDamage();
    return row ? row->Percentage : -1;
}

// Burst and tactics.

void User_skill_pointData::SetData(std::string_view data)
{
    id = values::ParseInt(values::Entry(data, 0, ':'));
    num = values::ParseInt(values::Entry(data, 1, ':'));
}

Ptr<Base_skill_point> User_skill_pointData::BaseData() const { return Rows<Base_skill_point>().Find(id); }
Ptr<Base_skill_tactics> User_skill_tactics::BaseTactics() const { return Rows<Base_skill_tactics>().Find(tid); }

const std::vector<Ptr<User_skill>>& User_skill_tactics::Skills() const
{
    return skills_([this] {
        std::vector<Ptr<User_skill>> skills;
        if (const Ptr<Base_skill_tactics> row = BaseTactics()) {
            // Level -1 makes lvUp() 0, so these skills show their base values without growth.
            // `pid` is passed on because Info picks the attack attribute by hero. SetData replaces
            // the whole object, and with it this list.
            for (const int32_t id : values::Numbers(row->skills))
                skills.push_back(New<User_skill>(-1, pid, id, 0));
        }
        return skills;
    });
}

namespace {

constexpr int32_t passive = 5; // the type of awakened skills, which are passive

Ptr<User_skill> FirstSkill(const std::vector<Ptr<User_skill>>& skills, bool isPassive)
{
    // A skill without a row has type -1 and would pass as a main skill, so the row is checked
    // first. The first match in the table's order wins.
    const auto found
        = std::ranges::find_if(skills, [&](const auto& skill) { return skill->BSkill() && (skill->Type() == passive) == isPassive; });
    return found == skills.end() ? nullptr : *found;
}

}

Ptr<User_skill> User_skill_tactics::GetMainSkill() const { return FirstSkill(Skills(), /*isPassive=*/false); }
Ptr<User_skill> User_skill_tactics::GetPassiveSkill() const { return FirstSkill(Skills(), /*isPassive=*/true); }

const std::string& User_skill_tactics::Info() const
{
    const Ptr<Base_skill_tactics> row = BaseTactics();
    if (!info_.empty() || !row)
        return info_;
    info_ = row->info;
    // The placeholder names the skill's id, for example "#s_1203#" for skill 1203. PutPlain is
    // used because the inserted text already has its own coloured numbers, and Put would wrap all
    // of it in yellow.
    for (const auto& skill : Skills())
        PutPlain(info_, fmt::format("#s_{}#", skill->skillid), skill->Info());
    return info_;
}
