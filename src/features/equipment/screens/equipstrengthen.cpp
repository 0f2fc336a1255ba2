#include "features/equipment/screens/equipstrengthen.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/texts.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/player/constantsport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/texts/number2string.h"
#include "features/equipment/screens/equiplvupeff.h"
#include "features/equipment/screens/equipselect.h"
#include "features/equipment/screens/expprog.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/equipment/equipstar.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/btnlongpress.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(EquipStrengthenMatCell, cell, btn_clear, obj_numAdd, txt_num, OnClickBtnNon, OnClickBtnClear)
DESCRIBE(EquipUpgradeStrengthenController, nextObj, obj_upgrade, txtsLv, txtsPropertyLvUp, txtGoldLvUp, txt_exp, txt_equipLv, txt_equipName,
    txt_equipType, txt_maxLv, sliderExp, sliderAddExp, expProg, expController, btnOneKey, btnUpgrade, listCellMats, cell, equipSelect, star,
    expVersion, OnClickOneKeyAdd, OnEquipLvUpClick)

using M::Language;

// ---- A place for a material ----

/// Shows the material. If it has changed, a long press on the button to remove it is ended, because it was meant for the previous material.
void EquipStrengthenMatCell::UpdateUI()
{
    if (std::exchange(shownMid_, data->mid) != data->mid)
        btn_clear->object->Find<BtnLongPress>()->Stop();
    const auto shown = New<CommonCellData>(data->data);
    shown->hideNum = true;
    cell->Shown(true);
    cell->Data(shown);
    btn_clear->Shown(true);
    const bool isItem = bool(data->data.Record<User_item>());
    obj_numAdd->Shown(isItem); // other materials are pieces of equipment, and each has a place of its own
    txt_num->text = std::to_string(data->num);
}

void EquipStrengthenMatCell::UpdateUINull()
{
    for (const Ref<Widget>& part : { Ref<Widget>(cell), btn_clear, obj_numAdd })
        part->Shown(false);
}

void EquipStrengthenMatCell::OnClickBtnNon()
{
    WeakTip::onClickBtnNext(object, "MatCellClick"); // an event that tutorials may wait for
    Teach::StepNext("MatCellClick");
    if (OnClickNon)
        OnClickNon(data);
}

void EquipStrengthenMatCell::OnClickBtnClear()
{
    if (OnClickClear && data)
        OnClickClear(data);
}

// ---- The panel ----

/// Connects this panel with the list of materials, which asks it before each addition.
void EquipUpgradeStrengthenController::OnCreate()
{
    const Ref<EquipUpgradeStrengthenController> self(*this);
    for (const auto& place : listCellMats) {
        place->OnClickClear = [self](Ptr<EquipStrengthenMatCellVo> obj) { self->OnClickClearFunc(obj); };
        place->OnClickNon = [self](Ptr<EquipStrengthenMatCellVo>) { self->OnClickNonFunc(); };
    }
    equipSelect->Shown(false);
    equipSelect->beforeExit = [self](const Strengthening::Materials& chosen) {
        self->listMaterial.clear();
        for (const auto& each : chosen)
            self->listMaterial.push_back(New<EquipStrengthenMatCellVo>(*each));
        self->UpdateMatSelect(self->listMaterial);
        self->UpdateSliderExp(self->data, self->listMaterial);
        return true;
    };
    equipSelect->BeforeAddEquipList = [self](const Strengthening::Materials& chosen, const EquipMaterialCellVo& added) {
        using enum EquipsSelectController::Addition;
        const bool isChosen = added.num > 0;
        const auto chip = added.data.Record<User_item>();
        if (isChosen && !chip)
            return Refused; // each piece of equipment can be chosen only once
        const auto held = chip ? DataPort::item->GetUserBag(chip->iid) : nullptr;
        if (chip && (!held || added.num >= held->num))
            return Refused;
        if (DataPort::equip->GetInfoAddExp(*self->data, Strengthening::Experience(*self->data, chosen)).isMax) {
            TipPort::ViewSys(Language::DebugGet(2010)); // "These are already enough for the highest level."
            return Refused;
        }
        if (!isChosen && chosen.size() >= Strengthening::maxSelectNum) {
            TipPort::ViewSys(Language::DebugGet(2011)); // "Six kinds of materials at most."
            return Refused;
        }
        return isChosen ? More : New;
    };
}

/// Shows the piece without any chosen materials, and ends an animation for the piece before.
void EquipUpgradeStrengthenController::UpdateUI()
{
    expProg->Stop();
    expController->Stop();
    const auto row = data->BaseEquip();
    cell->Data(New<CommonCellData>(data));
    cell->onPointerClick = [](auto) { }; // a tap doesn't open the tip
    txt_equipLv->text = Language::DebugGet(204, { fmt::format(". {}", data->lv) }); // "Lv{0}"
    txt_equipName->text = EquipTexts::Name(*row);
    txt_equipType->text = Number2String::EquipType(row->type);
    txt_maxLv->text = fmt::format("({})", Language::DebugGet(2012, { int64_t(row->maxlv) })); // "up to Lv. {0}"
    orgEquip = data->Copy();
    star->SetImageShow(*row);
    listMaterial.clear();
    btnOneKey->Shown(data->lv < row->maxlv);
    obj_upgrade->Shown(data->lv < row->maxlv);
    equipSelect->Shown(false);
    UpdateMatSelect(listMaterial);
    UpdateSliderExp(data, listMaterial);
}

/// Shows the chosen materials in their places.
void EquipUpgradeStrengthenController::UpdateMatSelect(const Strengthening::Materials& listData)
{
    for (size_t i = 0; i < listCellMats.size(); ++i)
        listCellMats[i]->Data(i < listData.size() ? listData[i] : nullptr);
}

int32_t EquipUpgradeStrengthenController::SpanOf(int32_t lv) const
{
    const auto row = data->BaseEquip();
    const auto span = [&](int32_t of) {
        return DataPort::equip->ListBaseEquipExp.First(
            [&](const Base_equip_exp& each) { return each.star == row->star && each.strength == row->strength && each.lv == of; });
    };
    const auto next = span(lv + 1), own = next ? next : span(lv);
    return own ? std::max(1, own->exp) : 1;
}

/// Shows the level and experience that the piece would reach with these materials, and the price.
void EquipUpgradeStrengthenController::UpdateSliderExp(const Ptr<User_equip>& ue, const Strengthening::Materials& list)
{
    if (!ue)
        return;
    txtsLv[0]->text = Language::DebugGet(340, { int64_t(ue->lv) }); // "Lv. {0}"
    sliderAddExp->value = 0;
    ueCopy = ue->Copy();
    const auto info = DataPort::equip->GetInfoAddExp(*ue, Strengthening::Experience(*ue, list));
    txtsPropertyLvUp[0]->text = values::Join(ue->BaseProperty().GetFirstProBuyEquip("  +", /*isPercent=*/false, "FFE50AFF"), " ");
    ueCopy->lv = info.lv;
    ueCopy->exp = info.exp;
    const bool isWay = ueCopy->lv < ue->BaseEquip()->maxlv;
    if (!isWay || !list.empty())
        cost = info.gold;
    txtGoldLvUp->text = std::to_string(isWay && list.empty() ? 0 : cost);
    btnUpgrade->grey = list.empty();
    if (isWay)
        ShowWay(*ue, !list.empty());
    else
        ShowTop();
    const float share = info.isMax ? 0 : std::clamp(float(info.exp) / float(std::max(1, info.expOfLevel)), 0.f, 1.f);
    txt_exp->text = info.isMax ? Language::DebugGet(61) : fmt::format("{}/{}", info.exp, info.expOfLevel); // "Highest level"
    sliderExp->value = share;
    sliderAddExp->value = info.isMax ? 1 : 0;
}

/// Shows the level and the bonus after using the chosen materials. Without any, those of the next level are shown.
void EquipUpgradeStrengthenController::ShowWay(const User_equip& ue, bool hasMaterials)
{
    const int32_t previewed = ueCopy->lv + (hasMaterials ? 0 : 1);
    txtsLv[1]->text = std::to_string(previewed);
    const std::string bonus = EquipTexts::LevelBonusText(*ue.BaseEquip(), previewed, /*hasNamesAlone=*/true);
    // At the first level, there is no bonus yet to compare the next one with.
    const bool isFirstStep = ue.lv == 1 && previewed == 2 && sliderExp->value < 1;
    nextObj->Shown(!bonus.empty() && !isFirstStep);
    txtsPropertyLvUp[1]->text = bonus;
}

/// Shows the highest level and its bonus, if the piece reaches that level with the chosen materials.
void EquipUpgradeStrengthenController::ShowTop()
{
    txtsLv[1]->text = std::to_string(ueCopy->lv);
    const std::string bonus = EquipTexts::LevelBonusText(*ueCopy->BaseEquip(), ueCopy->lv, /*hasNamesAlone=*/false);
    if (!bonus.empty())
        nextObj->Shown(true);
    txtsPropertyLvUp[1]->text = bonus;
}

void EquipUpgradeStrengthenController::SetNextEquipProperty(const User_equip& next)
{
    if (next.lv >= DataPort::gameConfig->GetIntValue(GameConfigName::EQUIP_LV_MAX, /*index=*/0))
        return;
    txtsLv[0]->text = Language::DebugGet(340, { int64_t(next.lv) }); // "Lv. {0}"
    const std::string bonus = EquipTexts::LevelBonusText(*next.BaseEquip(), next.lv, /*hasNamesAlone=*/true);
    txtsPropertyLvUp[1]->text = bonus;
    if (bonus.empty())
        nextObj->Shown(false);
}

// ---- Materials ----

/// Removes one unit of a chosen material.
void EquipUpgradeStrengthenController::OnClickClearFunc(const Ptr<EquipStrengthenMatCellVo>& obj)
{
    const auto found = std::ranges::find(listMaterial, obj->mid, [](const auto& each) { return each->mid; });
    if (found == listMaterial.end())
        return;
    if (--(*found)->num < 1)
        listMaterial.erase(found);
    UpdateMatSelect(listMaterial);
    UpdateSliderExp(data, listMaterial);
}

/// Opens the list of materials. Called when an empty place is pressed.
void EquipUpgradeStrengthenController::OnClickNonFunc()
{
    if (data && data->lv < data->BaseEquip()->maxlv)
        equipSelect->UpdateUI2(data, listMaterial, data->BaseEquip()->type);
}

/// Chooses chips automatically, up to the highest level of the piece.
void EquipUpgradeStrengthenController::OnClickOneKeyAdd()
{
    const auto chips = Strengthening::ChipsFor(*data);
    if (chips.empty()) // equipment isn't chosen automatically
        // "Not enough materials."
        return TipPort::ViewSys(Strengthening::Offers(*data).empty() ? Language::DebugGet(348) : Language::DebugGet("equipment/nochips"));
    if (data->lv >= data->BaseEquip()->maxlv)
        return;
    listMaterial = Strengthening::Choose(*data, chips);
    UpdateMatSelect(listMaterial);
    UpdateSliderExp(data, listMaterial);
}

// ---- The request to the server ----

/// Strengthens the piece. Asks first if valuable equipment or equipment with gems would be used up.
void EquipUpgradeStrengthenController::OnEquipLvUpClick(int32_t time)
{
    Teach::StepNext("BtnEquipStrong");
    const auto ask = [&](int32_t question, int32_t yes) {
        TipDialogVo vo { .content = Language::DebugGet(question), .isAnswer = true };
        vo.enterBtnName = Language::DebugGet(yes);
        vo.onEnter = [self = Ref<EquipUpgradeStrengthenController>(*this), time] {
            if (self)
                self->EquipLvUpClickCallForApply(time);
        };
        TipPort::ViewDialog(std::move(vo));
    };
    const auto isAny = [&](auto test) {
        return std::ranges::any_of(listMaterial, [&](const auto& material) {
            const auto piece = material->data.template Record<User_equip>();
            return piece && test(*piece);
        });
    };
    enum Text : int32_t { UsesGems = 2013, UseGems = 2014, UsesValuable = 2017, UseValuable = 2018 };
    constexpr int32_t valuable = 3; // a quality
    if (isAny([](const User_equip& piece) { return piece.BaseEquip()->quality >= valuable; }))
        return ask(UsesValuable, UseValuable);
    // 0 and 1 stand for locked and empty slots, other numbers for gems.
    if (isAny(
            [](const User_equip& piece) { return std::ranges::any_of(values::Numbers(piece.gem), [](int32_t gem) { return gem >= 2; }); }))
        return ask(UsesGems, UseGems);
    EquipLvUpClickCallForApply(time);
}

/// Checks the conditions and asks the server to strengthen the piece, at most once a second.
void EquipUpgradeStrengthenController::EquipLvUpClickCallForApply(int32_t time)
{
    constexpr int32_t noPiece = 2015, highestLevel = 376, noGold = 62, noMaterials = 2016; // numbers of texts
    const int32_t now = Singleton::Instance()->curServerTime();
    if (curTime >= 0 && now - curTime < 1)
        return;
    curTime = now;
    if (!data)
        return TipPort::ViewSys(Language::DebugGet(noPiece));
    if (data->lv >= data->BaseEquip()->maxlv)
        return TipPort::ViewSys(Language::DebugGet(highestLevel));
    if (DataPort::user->data->gold < int64_t(time) * cost)
        return TipPort::ViewSys(Language::DebugGet(noGold));
    if (listMaterial.empty())
        return TipPort::ViewSys(Language::DebugGet(noMaterials));
    apiOrgEquip = orgEquip->Copy();
    apiEquipCopy = ueCopy->Copy();
    Request("Equip.UpdateLv", Parameters(time)).Send(*this, &EquipUpgradeStrengthenController::Strengthened);
}

/// Returns the parameters of the request: the piece, and the equipment and the chips that are used up.
json::object EquipUpgradeStrengthenController::Parameters(int32_t time) const
{
    std::vector<std::string> pieces, chips;
    for (const auto& material : listMaterial) {
        const auto data = material->strengthenData();
        if (data->EquipStrengthenType() == IEquipStrengthenable::Piece)
            pieces.push_back(fmt::format("{}:1", data->EquipableId()));
        else
            chips.push_back(fmt::format("i_{}:{}", data->EquipableId(), material->num));
    }
    json::object parameters { { "id", data->id }, { "num", time } };
    if (!pieces.empty())
        parameters["stuffid"] = values::Join(pieces);
    if (!chips.empty())
        parameters["useid"] = values::Join(chips);
    return parameters;
}

/// Called when the server has strengthened the piece: animates the change from the old to the new experience.
void EquipUpgradeStrengthenController::Strengthened()
{
    PlayResult();
    sliderExp->value = std::clamp(float(apiOrgEquip->exp) / float(SpanOf(apiOrgEquip->lv)), 0.f, 1.f);
    sliderAddExp->value = 0;
    SetNextEquipProperty(*apiOrgEquip);
    if (expVersion == 0) // the bar moves by a share in each frame, otherwise within a fixed time
        RunFrames();
    else
        RunTime();
    world.Get<audio::Mixer>().Play("EquipUpgrade");
    Teach::StepNext("MatSelectEnter");
}

/// Plays the animation in which the materials fly into the piece.
void EquipUpgradeStrengthenController::PlayResult()
{
    const auto row = apiEquipCopy->BaseEquip();
    const int32_t span = SpanOf(apiOrgEquip->lv);
    const auto vo = New<TipEquipLvUpEffVo>();
    vo->ue = data;
    vo->ei = *this;
    vo->star = row->star;
    vo->strength = row->strength;
    vo->beforeLv = apiOrgEquip->lv;
    vo->beforeExp = apiOrgEquip->exp;
    vo->afterLv = apiEquipCopy->lv;
    vo->afterExp = apiEquipCopy->exp;
    vo->expvalue = fmt::format("{}/{}", apiOrgEquip->exp, span);
    vo->slidervalue = float(apiOrgEquip->exp) / float(span);
    if (const auto result = TipEquipLvUpEff::Make()) {
        result->EquipStrengthenHandle(vo);
        result->ItemIconCountHandle(listMaterial);
    }
}

void EquipUpgradeStrengthenController::OnRunProgress(int32_t lv, int32_t exp, int32_t span)
{
    if (lv < apiOrgEquip->lv)
        return;
    sliderExp->value = std::clamp(float(exp) / float(std::max(1, span)), 0.f, 1.f);
    txt_exp->text = fmt::format("{}/{}", std::min(exp, span), span);
}

/// Animates the bar of experience, which rises by a share of the level in each frame.
void EquipUpgradeStrengthenController::RunFrames()
{
    const Ref<EquipUpgradeStrengthenController> self(*this);
    expProg->SetData(apiOrgEquip->lv, apiOrgEquip->exp, SpanOf(apiOrgEquip->lv), apiEquipCopy->exp, apiEquipCopy->lv);
    expProg->OnLevelUp = [self](int32_t lv) {
        self->expProg->_curExpTotal = self->SpanOf(lv);
        const auto shown = self->apiEquipCopy->Copy();
        shown->lv = lv;
        self->SetNextEquipProperty(*shown);
    };
    expProg->OnProgress = [self](int32_t lv, int32_t exp, int32_t span) { self->OnRunProgress(lv, exp, span); };
    expProg->OnLevelComplete = [self] { self->UpdateUI(); };
    expProg->Play();
}

/// Animates the bar of experience within a fixed time.
void EquipUpgradeStrengthenController::RunTime()
{
    const Ref<EquipUpgradeStrengthenController> self(*this);
    expController->SetData({ apiOrgEquip->exp, apiOrgEquip->lv, apiEquipCopy->lv, apiEquipCopy->exp, apiEquipCopy->BaseEquip()->strength,
        apiEquipCopy->BaseEquip()->star });
    expController->OnExpStart = [self](const ExpProgProgressVo&) { self->SetNextEquipProperty(*self->apiOrgEquip); };
    expController->OnExpProg = [self](const ExpProgProgressVo& vo) {
        self->apiEquipCopy->lv = vo.curLv;
        self->apiEquipCopy->exp = vo.curExp;
        self->OnRunProgress(vo.curLv, vo.curExp, vo.curTotalExp);
        self->SetNextEquipProperty(*self->apiEquipCopy);
    };
    expController->OnExpComplete = [self](const ExpProgProgressVo&) { self->UpdateUI(); };
    expController->Play();
}
