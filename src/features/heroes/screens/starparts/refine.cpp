#include "features/heroes/screens/starparts/refine.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redmessagev2.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/heroes/rows.h"
#include "data/heroes/starpartsport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/ui/list.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/world.h"
#include "ui/common/awards/tipupimg.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/tipitembag.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/common/widgets/tipnumber.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(HeroStarRefine, cellStar, cellLuckStone, cellBall, cellStarItem, txtNextPro, txtLv, txtDownLv, txtPercent, txtLuckName,
    txtStarItemName, txtBallName, txtLuckNum, txtStarItemNum, txtBallNum, txtGoldNum, txtSoulNum, objLuck, objStone, objStarItem, toggle,
    chance, btnUse, OnChangeToogle, OnClickUseLuck, OnClickEnter, OnClickHelp)
DESCRIBE(HeroStarResetCell, cell, selectObj)
DESCRIBE(HeroStarReset, list, txtSoul, btnReset, toggles, OnClickQuality, OnClickReset)

using M::Language;

namespace {

constexpr int32_t keepingStone = 1230, luckyStone = 1231; // ids of items

/// Returns how many pieces of an item the player has.
int32_t InBag(int32_t item) { return DataPort::item->CountInBag(item); }

/// Returns a text such as "3/5", in red if the player has too few.
std::string Of(int32_t has, int32_t needed)
{
    return has < needed ? fmt::format("<color=red>{}/{}</color>", has, needed) : fmt::format("{}/{}", has, needed);
}

/// Returns the values that all parts of the same quality have in common, such as the highest level.
Ptr<Base_pet_basis> BasisOf(const User_pet_star_item& part)
{
    return Rows<Base_pet_basis>().First([quality = part.BaseData()->quality](const Base_pet_basis& row) { return row.quality == quality; });
}

/// Returns the costs and chances for refining a part of this level, or null.
Ptr<Base_pet_refine> RefineOf(int32_t lv)
{
    return Rows<Base_pet_refine>().First([lv](const Base_pet_refine& row) { return row.refine_lv == lv; });
}

/// Removes the parts that were used up, whose ids are in the reply.
void RemoveParts(const json::object& reply)
{
    if (const json::value* gone = reply.if_contains("deleteSid"))
        DataPort::petStar->RemoveUser(values::Split(values::Text(*gone)));
}

}

// ---- Refining ----

void HeroStarRefine::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::petStar->onValueChanged.Add(*this, &HeroStarRefine::ChangeValue);
}

/// Shows the part's new values, or closes the page when the part has reached its highest level.
void HeroStarRefine::ChangeValue()
{
    const auto part = data ? DataPort::petStar->GetUserByID(data->id) : nullptr;
    if (!part || !object->ActiveInScene())
        return;
    const auto basis = BasisOf(*part);
    if (basis && part->refine_lv >= basis->max_lv)
        return OnBackKey();
    Data(part);
}

/// Updates the numbers of stones, which may change while another window is open in front of this one.
void HeroStarRefine::OnRecordsChanged()
{
    if (!data)
        return;
    ShowCosts();
    ShowChance();
}

std::vector<Ptr<User_pet_star_item>> HeroStarRefine::Materials() const
{
    const auto row = data->BaseData();
    std::vector<Ptr<User_pet_star_item>> alike;
    for (const auto& part : DataPort::petStar->GetUserAllNoEquip()) {
        const auto other = part->BaseData();
        if (part->refine_lv == 0 && part->id != data->id && other->pid == row->pid && other->pos == row->pos
            && other->quality == row->quality)
            alike.push_back(part);
    }
    return alike;
}

/// Shows the part, with its attributes now and at the next level.
void HeroStarRefine::UpdateUI()
{
    const auto row = data->BaseData();
    baseRefine = RefineOf(data->refine_lv);
    luckStoneNum = 0;
    cellStar->Data(New<CommonCellData>(data));
    txtLv->text = Func::ColorQuality(data->refine_lv > 0 ? fmt::format("{} +{}", row->name, data->refine_lv) : row->name, row->quality);
    const auto values = [&](int32_t lv) {
        Property::Texts texts = PetStarPort::subJs(row->PropertyBuyLv(lv), StarProperty::Add).ToDictionary();
        for (const auto& [name, share] : PetStarPort::subJs(row->PropertyBuyLv(lv), StarProperty::Per).ToDictionary(/*isPercent=*/true))
            texts.emplace_back(name + " %", share);
        return texts;
    };
    txtNextPro->Show(values(data->refine_lv), values(data->refine_lv + 1));
    ShowCosts();
    ShowChance();
}

/// Shows what the next attempt costs: stones, parts, gold and souls.
void HeroStarRefine::ShowCosts()
{
    const Base_pet_refine none, &refine = baseRefine ? *baseRefine : none;
    objLuck->Shown(refine.lucky_stone > 0 && refine.success_rate < 100);
    objStone->Shown(refine.fixed_stone >= 1);
    objStarItem->Shown(refine.sid_num >= 1);
    cellLuckStone->Data(New<CommonCellData>(fmt::format("i_{}:0", luckyStone)));
    cellBall->Data(New<CommonCellData>(fmt::format("i_{}:0", keepingStone)));
    cellStarItem->Data(New<CommonCellData>(data->BaseData()));
    cellStarItem->setGrey(int32_t(Materials().size()) < refine.sid_num, /*isBorderGrey=*/true, /*direct=*/true);
    txtLuckName->text = cellLuckStone->Data()->name;
    txtBallName->text = cellBall->Data()->name;
    txtStarItemName->text = Func::ColorQuality(data->BaseData()->name, data->BaseData()->quality);
    txtBallNum->text = Of(InBag(keepingStone), refine.fixed_stone);
    txtStarItemNum->text = Of(int32_t(Materials().size()), refine.sid_num);
    txtGoldNum->text = std::to_string(refine.gold_num);
    txtGoldNum->Parent()->Shown(refine.gold_num > 0);
    txtSoulNum->text = std::to_string(refine.soul_num);
    txtSoulNum->Parent()->Shown(refine.soul_num > 0);
    ShowKeeping();
    // the number of lucky stones that makes success certain
    needLuckNum = refine.lucky_stone > 0 ? int32_t(std::ceil((100 - (data->add_success + refine.success_rate)) / refine.lucky_stone)) : 0;
}

/// Returns whether a failure can't lower the part's level.
bool HeroStarRefine::IsKept() const
{
    return !baseRefine || baseRefine->success_rate >= 100
        || (toggle->On() && baseRefine->fixed_stone > 0 && InBag(keepingStone) >= baseRefine->fixed_stone);
}

/// Shows the chance of success, and whether a failure would cost a level.
void HeroStarRefine::ShowChance()
{
    const int32_t rate = baseRefine ? std::min(baseRefine->success_rate, 100) : 0;
    const double extra = std::min(100. - rate, data->add_success + luckStoneNum * (baseRefine ? baseRefine->lucky_stone : 0));
    txtPercent->text = extra > 0 ? fmt::format("{}% +{:g}%", rate, std::round(extra * 10) / 10) : fmt::format("{}%", rate);
    chance->value = float(rate + extra) / 100;
    txtLuckNum->text = luckStoneNum > 0 ? fmt::format("{}/{}", InBag(luckyStone), luckStoneNum) : std::to_string(InBag(luckyStone));
    txtDownLv->Shown(data->refine_lv > 2); // at lower levels, a failure costs no level
    txtDownLv->text
        = IsKept() ? Language::DebugGet("heroes/keepslevel") : Language::DebugGet("heroes/losslevel", { int64_t(data->refine_lv - 1) });
}

/// Called when the player decides whether to use the stones that keep the level.
void HeroStarRefine::OnChangeToogle()
{
    ShowKeeping();
    ShowChance();
}

/// Shows the stone that keeps the level, in grey if it won't be used.
void HeroStarRefine::ShowKeeping()
{
    const bool isUsed = toggle->On() && baseRefine && InBag(keepingStone) >= baseRefine->fixed_stone;
    cellBall->setGrey(!isUsed, /*isBorderGrey=*/true, /*direct=*/true);
}

/// Lets the player choose how many lucky stones to use. Each raises the chance of success.
void HeroStarRefine::OnClickUseLuck()
{
    if (InBag(luckyStone) < 1)
        return TipPort::ViewGetWayTo(fmt::format("i_{}:1", luckyStone));
    const auto choice = New<TipSelectNumVO>();
    choice->itemObj = fmt::format("i_{}:1", luckyStone);
    choice->currNum = luckStoneNum;
    choice->maxNum = std::clamp(needLuckNum, 0, InBag(luckyStone));
    choice->CloseCB = [self = Ref<HeroStarRefine>(*this)](int32_t count) {
        if (!self)
            return;
        self->luckStoneNum = count;
        self->ShowChance();
    };
    MainController::OpenUI(UIViewName::TIP_SELECT_NUM, { .data = choice });
}

void HeroStarRefine::OnClickHelp() { TipPort::ViewExplain(27); } // the rules of refining

/// Refines the part, or tells what is missing. If `toggle` is on, the player also pays stones that keep the part's level after a failure.
void HeroStarRefine::OnClickEnter()
{
    const auto& user = DataPort::user->data;
    const char* hindrance = !baseRefine || (baseRefine->success_rate == 0 && baseRefine->lucky_stone == 0) ? "heroes/highest"
        : user->soul < baseRefine->soul_num                                                                ? "heroes/nosouls"
        : user->gold < baseRefine->gold_num                                                                ? "heroes/nogold"
        : int32_t(Materials().size()) < baseRefine->sid_num                                                ? "heroes/noparts"
                                                                                                           : nullptr;
    if (hindrance)
        return TipPort::ViewSys(Language::DebugGet(hindrance));
    if (toggle->On() && baseRefine->fixed_stone > 0
        && !DataPort::item->GetUserIsHasNum(fmt::format("i_{}:{}", keepingStone, baseRefine->fixed_stone), /*isTip=*/true))
        return;
    json::object wish { { "tid", data->id }, { "lucky_stone", luckStoneNum } };
    if (toggle->On())
        wish["fixed_stone"] = baseRefine->fixed_stone;
    Request("PetSatrRefine.refine", std::move(wish)).Send(*this, &HeroStarRefine::OnRefined);
}

/// Removes the parts that were used up, and shows how the attempt has ended.
void HeroStarRefine::OnRefined(const json::object& reply)
{
    RemoveParts(reply);
    const int32_t outcome = values::IntIn(reply, "state");
    if (outcome >= 200 && outcome <= 202) { // the part has gained a level, kept its level, or lost one
        constexpr TipUpType types[] { TipUpType::StarRefine_Success, TipUpType::StarRefine_Normal, TipUpType::StarRefine_Fall };
        TipUpImg::ShowTip(nullptr, types[outcome - 200], outcome == 200);
    }
}

// ---- Breaking down ----

void HeroStarResetCell::UpdateUI()
{
    cell->Data(New<CommonCellData>(data->data));
    selectObj->Shown(data->isSelect);
}

void HeroStarResetCell::UpdateUINull()
{
    cell->Data(nullptr);
    selectObj->Shown(false);
}

void HeroStarReset::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::petStar->onValueChanged.Add(*this, &HeroStarReset::UpdateUI);
    list->pick.Add(*this, &HeroStarReset::OnPick);
}

/// Lists the parts that can be broken down, which are all that aren't worn.
void HeroStarReset::UpdateUI()
{
    auto parts = DataPort::petStar->GetUserAllNoEquip();
    std::ranges::stable_sort(
        parts, {}, [](const auto& part) { return std::tuple(part->BaseData()->quality, part->BaseData()->pid, part->sid); });
    dataList.clear();
    for (const auto& part : parts)
        dataList.push_back(New<HeroStarResetCellVo>(HeroStarResetCellVo { part, chosen_.contains(part->id) }));
    list->least = dataList.empty() ? 0 : 1;
    list->Rows(dataList);
    ShowSouls();
}

void HeroStarReset::OnPick(int32_t row)
{
    const auto& cell = dataList.at(row);
    cell->isSelect = !cell->isSelect;
    cell->isSelect ? void(chosen_.insert(cell->data->id)) : void(chosen_.erase(cell->data->id));
    list->Refresh();
    ShowSouls();
}

/// Selects or deselects all parts of a quality. Parts of heroes that can be called must be selected one by one.
void HeroStarReset::OnClickQuality(int32_t quality)
{
    const bool isOn = qualities_.erase(quality) == 0;
    if (isOn)
        qualities_.insert(quality);
    toggles.at(quality - 1)->frame = isOn ? "tabon" : "tab";
    for (const auto& cell : dataList) {
        const auto row = cell->data->BaseData();
        if (row->quality == quality && !(isOn && row->basePet() && row->basePet()->callpet > 0))
            isOn ? void(chosen_.insert(cell->data->id)) : void(chosen_.erase(cell->data->id));
    }
    UpdateUI();
}

/// Returns how many souls the player gets for breaking down the chosen parts.
int32_t HeroStarReset::Souls() const
{
    int32_t sum = 0;
    for (const auto& cell : dataList) {
        if (!cell->isSelect)
            continue;
        const auto refine = RefineOf(cell->data->refine_lv);
        const auto basis = BasisOf(*cell->data);
        sum += (refine ? refine->add_decomposition : 0) + (basis ? basis->decomposition : 0);
    }
    return sum;
}

void HeroStarReset::ShowSouls()
{
    txtSoul->text = std::to_string(Souls());
    btnReset->grey = Souls() == 0;
}

/// Shows what the chosen parts yield, and breaks them down if the player agrees.
void HeroStarReset::OnClickReset()
{
    if (std::ranges::none_of(
            dataList, &HeroStarResetCellVo::isSelect, [](const auto& cell) -> const HeroStarResetCellVo& { return *cell; }))
        return TipPort::ViewSys(Language::DebugGet("heroes/chooseparts"));
    TipItemBagVO question;
    question.award = fmt::format("soul:{}", Souls());
    question.info = Language::DebugGet("heroes/willgain");
    question.strBtnEnter = Language::DebugGet("heroes/breakdown");
    question.strBtnBack = Language::DebugGet(2); // "Close"
    question.actionEnter = [self = Ref<HeroStarReset>(*this)] {
        if (self)
            self->Resolve();
    };
    TipItemBag::Show(std::move(question));
}

/// Breaks the chosen parts down.
void HeroStarReset::Resolve()
{
    std::vector<std::string> ids;
    for (const auto& cell : dataList) {
        if (cell->isSelect)
            ids.push_back(std::to_string(cell->data->id));
    }
    Request("PetSatrRefine.resolve", { { "tid", values::Join(ids) } }).Send(*this, [](HeroStarReset& screen, const json::object& reply) {
        screen.chosen_.clear();
        for (const int32_t quality : std::exchange(screen.qualities_, {}))
            screen.toggles.at(quality - 1)->frame = "tab";
        RemoveParts(reply);
        TipPort::ShowAwards(reply);
        const json::value* state = reply.if_contains("state"); // 200: success, 301: failure
        if (state && *state == 301)
            TipPort::ViewSys(Language::DebugGet("heroes/notbroken"));
        else if (state && *state == 200)
            TipPort::ViewSys(Language::DebugGet("heroes/broken"));
        DataPort::redV2->UpdateAllNode("root/petStar");
        screen.UpdateUI();
    });
}
