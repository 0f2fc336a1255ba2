/*
 * Fills a catalogue of weapons and heroes, and the page behind each entry. Choosing a tab or a
 * career rebuilds the list from the base tables, and each cell then checks the player's own
 * records to decide whether it is grey. Picking a row hides the list and hands the same entry to
 * one of two pages; the pointer that is set in the entry decides which. Going back only switches
 * the two containers again.
 */
#include "features/skills/screens/book/handbook.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dots/redmessage.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/records.h"
#include "data/heroes/herostarinfo.h"
#include "data/heroes/port.h"
#include "data/heroes/rows.h"
#include "data/heroes/starpartsport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "data/texts/number2string.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/format.h"
#include "platform/values/lists.h"
#include "ui/common/equipment/equipstar.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/things/showmodel.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(HandBookCell, cell, rnode)
DESCRIBE(HandBookEquip, tra_head, star, tra_3DEquip, txt_name, txt_type, txt_property, txt_propertyUp, txt_equipskill, txt_lv, txt_maxexp,
    obj_equipskill, rimg_skill)
DESCRIBE(HandBookStar, commonCells, raw_Skill, txt_name, txt_character, txt_profession, txt_effects, txt_allproperty, txt_getway,
    txt_skillinfo, txt_weapon, weapons, _HeroModel, OnClickBtn_SkillInfo, OnClickHero)
DESCRIBE(HandBook, tab, list, obj_main, obj_show, _HandBookEquip, _HandBookStar, OnClickBtn, OnClickCareer, OnPick, ReturnMain)

using M::Language;

namespace {

// The parent mark of the weapons' red dots. NewsOf builds the names below it and OnPick refreshes
// it, so both depend on the same path.
constexpr const char* weaponsMark = "root/book/bookEquip";

/// Returns the player's entry for a weapon, or null if he hasn't had it yet.
Ptr<User_equip_book> EntryOf(const Base_equip& row)
{
    // Entries are matched by `same_eid`, not by the row's own id, so rows that share it count as
    // one weapon.
    for (const auto& entry : DataPort::equip->user_Equip_Books.All())
        if (entry->eid == row.same_eid)
            return entry;
    return nullptr;
}

/// Returns the name of the red dot for a new weapon.
std::string NewsOf(const Base_equip& row) { return fmt::format("{}/bookNew_eid_{}", weaponsMark, row.same_eid); }

// One part is enough, whatever its slot. Parts without a base row are skipped.
bool HasPartOf(const Base_pet& hero)
{
    return std::ranges::any_of(DataPort::petStar->GetUserAll(), [&](const auto& part) {
        const auto row = part->BaseData();
        return row && row->pid == hero.id;
    });
}

}

// ---- The list ----

void HandBookCell::UpdateUI()
{
    // One of the two pointers is set, so without a weapon `basePet` can be dereferenced below.
    const bool isWeapon = bool(data->baseEquip);
    cell->Data(isWeapon ? New<CommonCellData>(data->baseEquip) : New<CommonCellData>(data->basePet));
    cell->setGrey(isWeapon ? !EntryOf(*data->baseEquip) : !HasPartOf(*data->basePet), /*isBorderGrey=*/true, /*direct=*/true);
    // Heroes set an empty name, so that a cell that showed a weapon before doesn't keep its dot.
    rnode->SetNodeName(isWeapon ? NewsOf(*data->baseEquip) : "");
}

void HandBook::OnCreate()
{
    UIViewController::OnCreate();
    list->pick.Add(*this, &HandBook::OnPick);
}

// Starts with the weapons each time. `career_` isn't reset, so a filter chosen earlier still
// applies.
void HandBook::OnBeforeShow()
{
    tab->Chosen(Equipment);
    OnClickBtn(Equipment);
}

/// Lists the weapons or the heroes of the selected career.
void HandBook::OnClickBtn(int32_t type)
{
    // Closes an open page first, as the new list would otherwise stay hidden behind it.
    ReturnMain();
    // Kept so that OnClickCareer can rebuild the same tab.
    HandBookCellType = type;
    std::vector<Ptr<HandBookCellVo>> entries;
    const auto add = [&](HandBookCellVo vo) { entries.push_back(New<HandBookCellVo>(std::move(vo))); };
    // Generic, because it tests both weapon rows and hero rows. With `career_` 2 only rows of
    // career 2 pass; with 0 every row does.
    const auto isOfCareer = [this](const auto& row) { return career_ == 0 || row.career == career_; };
    if (type == Equipment) {
        for (const auto& row : DataPort::equip->ListBaseEquip.All())
            if (row->isshow == 1 && row->IsWeapon() && isOfCareer(*row))
                add({ row, nullptr });
    } else {
        for (const auto& row : DataPort::pet->ListBase.All())
            if (row->issuit == 1 && row->isShow == 1 && isOfCareer(*row))
                add({ nullptr, row });
    }
    list->Rows(entries);
    // Returns to the top, because the old offset belongs to a list that may have been longer.
    list->Offset(0);
}

// Stays on the current tab and rebuilds its list. The career must be stored first, since
// OnClickBtn filters by it.
void HandBook::OnClickCareer(int32_t career)
{
    career_ = career;
    OnClickBtn(HandBookCellType);
}

/// Opens an entry. For a new weapon, notifies the server that the player has seen it.
void HandBook::OnPick(int32_t row)
{
    const auto entry = list->Rows().at(size_t(row)).Record<HandBookCellVo>();
    const bool isWeapon = bool(entry->baseEquip);
    _HandBookEquip->Shown(isWeapon);
    _HandBookStar->Shown(!isWeapon);
    obj_main->Shown(false);
    obj_show->Shown(true);
    // Heroes must leave here, because the code below dereferences `baseEquip`, which is null for
    // them.
    if (!isWeapon)
        return _HandBookStar->Data(entry);
    _HandBookEquip->Data(entry);
    // The request is sent only while the dot is lit, so a weapon that is already known causes no
    // traffic. The dots are refreshed in the callback, not at once.
    if (DataPort::redV2->GetRed(NewsOf(*entry->baseEquip)))
        Request("RedsNew.closeEquip", { { "eid", entry->baseEquip->same_eid } }).Send(*this, [](HandBook&) {
            DataPort::redV2->UpdateAllNode(weaponsMark);
        });
}

// Leaves the list's rows and offset alone, so the player comes back to the place he left.
void HandBook::ReturnMain()
{
    obj_main->Shown(true);
    obj_show->Shown(false);
}

// With a page open, the key leads back to the list; from the list, the base class handles it.
void HandBook::OnBackKey() { obj_show->Shown() ? ReturnMain() : UIViewController::OnBackKey(); }

// ---- The page of a weapon ----

/// Shows a weapon: its attributes, what all further levels add, its model and its skill.
void HandBookEquip::UpdateUI()
{
    const auto& row = *data->baseEquip;
    star->SetImageShow(row);
    tra_head->Data(New<CommonCellData>(data->baseEquip));
    tra_head->onPointerClick = [](Ref<CommonCell>) { }; // a tap doesn't open the tip
    txt_name->text = Func::ColorQuality(row.name, row.quality);
    txt_type->text = Number2String::EquipEvoType(row.evoType);
    txt_property->text = values::Join(Property(row).GetFirstProBuyEquip("  +"), " ");
    Property growth;
    growth.InitValueFromJson(row.propertyUp);
    // `propertyUp` is the gain of one level, and a weapon starts at level 1. With a `maxlv` of 50
    // the gain counts 49 times.
    txt_propertyUp->text = values::Join((growth * float(row.maxlv - 1)).GetFirstProBuyEquip("  +"), " ");
    txt_lv->text = fmt::format("{0} / {0}", row.maxlv);
    // The experience depends on level, strength and star together. If no row fits, the text is "0
    // / 0".
    const auto exp = DBH().SelectFirstDB<Base_equip_exp>(
        "base_equip_exp", "lv = ? and strength = ? and star = ?", {}, { row.maxlv, row.strength, row.star });
    txt_maxexp->text = fmt::format("0 / {}", exp ? exp->exp : 0);
    ShowModel(tra_3DEquip, fmt::format("dressui/{}", row.urlswf), std::to_string(row.urlswf));
    ShowSkill();
}

void HandBookEquip::ShowSkill()
{
    const auto& skills = data->baseEquip->ListSkillID();
    // Hides the whole block for a weapon without skills. The return below also keeps `front()`
    // from being called on an empty list.
    obj_equipskill->Shown(!skills.empty());
    if (skills.empty())
        return;
    // A skill without a picture still shows its text.
    rimg_skill->Shown(!skills.front()->urlPic.empty());
    if (rimg_skill->Shown())
        AssetBundleTrack::GetSetImageSprite(rimg_skill, "icon/skill", skills.front()->urlPic);
    // Builds a temporary skill just to get its text at level 1, so the player needn't own the
    // weapon.
    txt_equipskill->text = User_skill(/*lv=*/1, DataPort::user->data->roleId, skills.front()->id, /*equip=*/0).Info();
}

// ---- The page of a hero's star parts ----

/// Shows a hero with the star parts, the effects of complete sets, and the skills.
void HandBookStar::UpdateUI()
{
    const auto& hero = *data->basePet;
    txt_name->text = Func::ColorQuality(hero.name, hero.quality);
    txt_character->text = Language::DebugGet(22016) + hero.info_trait; // "Nature: "
    txt_profession->text = hero.info_career == -1 ? Language::DebugGet(22017) : Base_career::GetName(hero.info_career); // "Any class"
    txt_weapon->Shown(!hero.info_weapon.empty());
    std::vector<Ptr<CommonCellData>> arms;
    // Ids that aren't in the weapon table are left out.
    for (const int32_t id : values::Numbers(hero.info_weapon))
        if (const auto row = DataPort::equip->ListBaseEquip.Find(id))
            arms.push_back(New<CommonCellData>(row));
    weapons->Rows(arms);
    std::vector<std::string> effects;
    // Each pair holds a number of parts and the effect of wearing that many. Empty texts give no
    // line, so a hero with effects for 2 and 4 parts gets two lines.
    for (const auto& [parts, text] : { std::pair(2, hero.twosuit_info), std::pair(4, hero.foursuit_info), std::pair(6, hero.sixsuit_info) })
        if (!text.empty())
            effects.push_back(Language::DebugGet("shop/setparts", { parts, text }));
    txt_effects->text = values::Join(effects, "\n");
    txt_getway->text = hero.source;
    _HeroModel->ShowHero(hero.id);
    ShowParts();
    ShowSkills();
    // Must come after ShowSkills, which fills `SkillArray`; earlier, it would describe a skill of
    // the hero shown before.
    OnClickBtn_SkillInfo(/*index=*/0);
}

void HandBookStar::OnClickHero() { MainController::OpenUI("Tip_Hero", { .data = data->basePet }); }

/// Shows each star part in the slot where the hero wears it.
void HandBookStar::ShowParts()
{
    const int32_t pid = data->basePet->id;
    // Empties every slot first, since a hero without a part for some slot would otherwise keep the
    // former hero's part there.
    for (const auto& cell : commonCells)
        cell->Data(nullptr);
    Property sum;
    for (const auto& row : DataPort::petStar->GetBaseStarItem(pid)) {
        // `pos` counts from 1 and the cells from 0. A part outside the slots is neither shown nor
        // added to the sum.
        if (row->pos < 1 || row->pos > std::ssize(commonCells))
            continue;
        const auto& cell = commonCells[size_t(row->pos) - 1];
        // Compares hero and slot instead of the row's id, so any part that the player has for this
        // slot counts.
        const bool isOwned = std::ranges::any_of(DataPort::petStar->GetUserAll(), [&](const auto& part) {
            const auto owned = part->BaseData();
            return owned && owned->pid == pid && owned->pos == row->pos;
        });
        cell->Data(New<CommonCellData>(row));
        cell->setGrey(!isOwned, /*isBorderGrey=*/true, /*direct=*/true);
        // Passes an index from 0, to which OnClickBtn_HeroStarInfo adds 1 again: `pos` 3 becomes 2
        // and then finds 3.
        cell->onPointerClick = [self = Ref<HandBookStar>(*this), row](Ref<CommonCell>) { self->OnClickBtn_HeroStarInfo(row->pos - 1); };
        // The sum includes parts that the player doesn't own, so it shows what the full set gives.
        if (!row->PropertyBase().empty())
            sum += PetStarPort::subJs(row->PropertyBase(), StarProperty::Add);
    }
    txt_allproperty->text = PropertyHandle(sum);
}

/// Returns the attributes that are greater than zero, as a text.
std::string HandBookStar::PropertyHandle(const Property& gains)
{
    // The Chinese labels are the keys by which Language finds the texts.
    constexpr std::array labels { std::pair("生命 +", &Property::hp), std::pair("能量 +", &Property::energy),
        std::pair("物攻 +", &Property::pAtk), std::pair("物防 +", &Property::pDef), std::pair("法攻 +", &Property::mAtk),
        std::pair("法防 +", &Property::mDef), std::pair("物穿 +", &Property::pArP), std::pair("法穿 +", &Property::mArP),
        std::pair("暴击 +", &Property::crit), std::pair("韧性 +", &Property::tenacity) };
    // Each label is paired with a pointer to its member, so one loop serves all attributes. With
    // 120 `hp` and 0 `crit`, only the `hp` piece appears.
    std::vector<std::string> pieces;
    for (const auto& [label, member] : labels)
        if (gains.*member > 0)
            pieces.push_back(Language::DebugGet(label) + values::Fixed(gains.*member, 0));
    return values::Join(pieces, " ");
}

/// Shows the hero's three normal skills and the ultimate skill.
void HandBookStar::ShowSkills()
{
    const auto& hero = *data->basePet;
    // Kept in a member, because OnClickBtn_SkillInfo later uses the same index as the pictures.
    SkillArray = hero.GetListSkills(hero.career);
    // Attacks go before the cut to three, or they would take the place of a normal skill.
    std::erase_if(SkillArray, [](const auto& skill) { return skill->type == SkillType::Attack; });
    // The minimum lets `resize` only shorten the list; growing it would add null pointers, which
    // are dereferenced below.
    SkillArray.resize(std::min<size_t>(SkillArray.size(), 3));
    // Added after the cut, so the ultimate is always last: with two normal skills it has index 2.
    if (const auto ultimates = hero.GetListAoyi(hero.career); !ultimates.empty())
        SkillArray.push_back(ultimates.front());
    for (size_t i = 0; i < raw_Skill.size(); ++i) {
        // Hides the picture's parent, so that the whole place disappears when there are fewer
        // skills than pictures.
        raw_Skill[i]->Parent()->Shown(i < SkillArray.size());
        if (i < SkillArray.size())
            AssetBundleTrack::GetSetImageSprite(raw_Skill[i], "icon/skill", SkillArray[i]->urlPic);
    }
}

void HandBookStar::OnClickBtn_SkillInfo(int32_t index)
{
    // UpdateUI asks for index 0 even if the hero has no skills, so the range is checked before the
    // array is read.
    if (index < std::ssize(SkillArray))
        txt_skillinfo->text = Language::DebugGet(11022, // "{0}{1}: {2}"
            { "", SkillArray[size_t(index)]->name, User_skill(/*lv=*/2, /*pid=*/0, SkillArray[size_t(index)]->id, /*equip=*/0).Info() });
}

/// Opens the description of a star part.
void HandBookStar::OnClickBtn_HeroStarInfo(int32_t index)
{
    // Finds the row by its slot and stops at the first match. The cast to void discards the result
    // of OpenUI.
    for (const auto& row : DataPort::petStar->GetBaseStarItem(data->basePet->id))
        if (row->pos == index + 1)
            return void(MainController::OpenUI(
                UIViewName::HEROSTARINFO, { .data = New<TipHeroStarInfoVO>(TipHeroStarInfoVO { TipHeroStarInfoVO::Row, row, nullptr }) }));
}
