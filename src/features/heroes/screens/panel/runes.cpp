#include "features/heroes/screens/panel/runes.h"

#include "data/ports/dataport.h"
#include "data/ports/rune.h"
#include "data/records/pet.h"
#include "data/records/rune.h"
#include "data/tables/heroes.h"
#include "data/tables/language.h"
#include "features/heroes/model/petport.h"
#include "features/heroes/screens/panel/risetexts.h"
#include "features/tutorials/model/teach.h"
#include "features/tutorials/model/weaktip.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/getway/getway.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewname.h"

DESCRIBE(RunePropertyCell, commonCell, addIcon, num)
DESCRIBE(HeroRunePage, cells, txtTier, values, floating, btnWearRune, btnRiseRune, OnClickWearRune, OnClickRiseRune)
DESCRIBE(HeroPetRuneUpSucceed, heroModel, txtHero, values)

using M::Language;

void RunePropertyCell::Show(const Ptr<User_pet>& hero, int32_t index)
{
    hero_ = hero;
    index_ = index;
    addIndex = PetPort::RuneSlotOf(*hero, index);
    const auto tier = DataPort::rune->SelectFirstBaseRuneUpgrade(hero->upgrade + 1, hero->BasePet()->heroType);
    baseRune = tier && index < std::ssize(tier->runeIdList()) ? DataPort::rune->SelectFirstBase(tier->runeIdList()[index]) : nullptr;
    isWorn = index < std::ssize(hero->rune) && hero->rune[index] != "0";
    commonCell->Data(baseRune ? New<CommonCellData>(baseRune) : nullptr);
    commonCell->setGrey(!isWorn, true, true);
    num->text = "";
    if (baseRune && !isWorn && hero->lv > 0) {
        const auto held = DataPort::rune->getUserRune(baseRune->id);
        const int32_t has = held ? held->num : 0;
        needNum = DataPort::rune->GetNeedRuneNum(index, *hero);
        num->text = fmt::format("<color={}>{}/{}</color>", has >= needNum ? "green" : "red", has, needNum);
    }
    addIcon->Shown(addIndex == State::CanWear && !IsLevelShort());
}

bool RunePropertyCell::IsLevelShort() const { return baseRune && hero_->lv < baseRune->lv; }

void HeroRunePage::OnCreate()
{
    DataPort::rune->onValueChangedN.Add(*this, &HeroRunePage::OnRunesChanged);
    for (const auto& cell : cells)
        cell->OnClickRune.Add(*this, &HeroRunePage::OnClickCell);
}

void HeroRunePage::OnRunesChanged()
{
    if (data && Shown())
        UpdateUI();
}

void HeroRunePage::UpdateUI()
{
    for (size_t i = 0; i < cells.size(); ++i)
        cells[i]->Show(data, int32_t(i));
    txtTier->text = fmt::format("+{}", data->upgrade);
    values->Show(DataPort::rune->RuneProperty(*data));
    const bool isFull = Port_Rune::isCheckWearRuneEnough(*data);
    const bool hasNext = DataPort::rune->SelectFirstBaseRuneUpgrade(data->upgrade + 1, data->BasePet()->heroType) != nullptr;
    btnWearRune->Shown(!isFull && hasNext);
    btnRiseRune->Shown(isFull && hasNext);
    btnWearRune->grey = !CheckCanWear();
}

bool HeroRunePage::CheckCanWear() const
{
    return std::ranges::any_of(
        cells, [](const auto& cell) { return cell->AddIndex() == RunePropertyCell::State::CanWear && !cell->IsLevelShort(); });
}

void HeroRunePage::OnClickCell(int32_t index)
{
    const auto& cell = cells.at(index);
    if (data->lv == 0 || !cell->baseRune)
        return;
    WeakTip::onClickBtnNext(cell->object, "Rune");
    if (cell->isWorn)
        return TipPort::ViewData(cell->baseRune);
    if (cell->IsLevelShort())
        return TipPort::ViewSys(Language::DebugGet(1015, { int64_t(cell->baseRune->lv) }));
    if (cell->AddIndex() == RunePropertyCell::State::CanWear)
        return Wear(index);
    TipPort::ViewGetWayTo(fmt::format("f_{}:{}", cell->baseRune->id, cell->needNum));
}

void HeroRunePage::OnClickWearRune()
{
    if (data->lv == 0)
        return TipPort::ViewSys(Language::DebugGet(1010));
    if (!CheckCanWear())
        return TipPort::ViewSys(Language::DebugGet(1011));
    Wear(-1);
}

/// -1: all that fit.
void HeroRunePage::Wear(int32_t index)
{
    Request("Rune.EquipRune", { { "index", index }, { "heroType", data->BasePet()->heroType }, { "pid", data->pid }, { "isUpdataPet", 0 } })
        .Locks(btnWearRune)
        .Send(*this, &HeroRunePage::Worn);
}

void HeroRunePage::Worn(const json::object& reply)
{
    Data(DataPort::pet->GetUserPetPID(data->pid));
    Gained(reply, *btnWearRune);
    world.Get<audio::Mixer>().Play("EquipOn");
    Teach::StepNext("BtnWearRune");
    const json::value* taken = reply.if_contains("subWards");
    std::vector<std::string> lines;
    for (const std::string& rune : taken ? values::Split(values::Text(*taken)) : std::vector<std::string>())
        std::ranges::copy(values::Split(DataPort::rune->GetRuneProStr(rune)), std::back_inserter(lines));
    RiseTexts(*floating, lines);
}

void HeroRunePage::OnClickRiseRune()
{
    if (CheckCanWear())
        return TipPort::ViewSys(Language::DebugGet(1012));
    before_ = data->Property();
    Request("Rune.RiseRune", { { "pid", data->pid }, { "heroType", data->BasePet()->heroType }, { "isUpdataPet", 0 } })
        .Locks(btnRiseRune)
        .Send(*this, &HeroRunePage::Risen);
}

void HeroRunePage::Risen(const json::object& reply)
{
    Data(DataPort::pet->GetUserPetPID(data->pid));
    Gained(reply, *btnRiseRune);
    MainController::OpenUI(
        UIViewName::HEROPETRUNEUPSUCCEED, { .data = New<HeroPetRuneUpData>(HeroPetRuneUpData { before_, data }), .isAdd = true });
    Teach::StepNext("BtnRiseRune");
}

void HeroPetRuneUpSucceed::UpdateUI()
{
    const auto& hero = data->userPet;
    heroModel->Data(hero);
    heroModel->Play("cheer");
    txtHero->text = fmt::format("{} +{}", hero->BasePet()->name, hero->upgrade);
    const Property now = hero->Property();
    values->Show(data->pty, &now);
    world.Get<audio::Mixer>().Play("StarUp");
}
