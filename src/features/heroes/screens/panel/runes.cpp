#include "features/heroes/screens/panel/runes.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/gems-items/runeport.h"
#include "data/gems-items/runerecords.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/skills/rows.h"
#include "data/skills/ultimates.h"
#include "data/texts/language.h"
#include "features/heroes/screens/panel/heropanel.h"
#include "features/heroes/screens/panel/risetexts.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/awards/tippowerup.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/levelup.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/tipitem.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(RunePropertyCell, commonCell, addIcon, num)
DESCRIBE(HeroPetRuneAni, iconObjs)
DESCRIBE(HeroRunePage, cells, txtTier, values, floating, btnWearRune, btnRiseRune, btnRiseRuneComplete, heroPetRuneAni, OnClickWearRune,
    OnClickRiseRune, OnClickWearRuneComplete, ShowHeroUpSucceed)
DESCRIBE(HeroPetRuneUpSucceed, heroModel, txtHero, values, aoyiObj, imgSkill, txtSkillName)

using M::Language;

void RunePropertyCell::Show(const Ptr<User_pet>& hero, int32_t index)
{
    hero_ = hero;
    index_ = index;
    addIndex = PetPort::RuneSlotOf(*hero, index);
    const auto tier = DataPort::rune->SelectFirstBaseRuneUpgrade(hero->upgrade + 1, hero->BasePet()->heroType);
    baseRune = tier && index < std::ssize(tier->runeIdList()) ? DataPort::rune->SelectFirstBase(tier->runeIdList()[index]) : nullptr;
    Shown(bool(baseRune)); // the highest tier needs no more runes
    isWorn = index < std::ssize(hero->rune) && hero->rune[index] != "0";
    commonCell->Data(baseRune ? New<CommonCellData>(baseRune) : nullptr);
    commonCell->setGrey(!isWorn, /*isBorderGrey=*/true, /*direct=*/true);
    num->text = "";
    if (baseRune && !isWorn && hero->lv > 0) {
        const auto held = DataPort::rune->getUserRune(baseRune->id);
        const int32_t has = held ? held->num : 0;
        needNum = DataPort::rune->GetNeedRuneNum(index, *hero);
        if (has >= needNum)
            num->text = fmt::format("<color=#00FF16FF>{}/{}\n{}</color>", has, needNum, Language::DebugGet(1013)); // "Wear"
        else if (addIndex == State::CanGet)
            num->text = fmt::format("{}/{}\n<color=#ffe519>{}</color>", has, needNum, Language::DebugGet(1014)); // "Find"
    }
    addIcon->src = addIndex == State::CanWear ? "ui/plus" : "ui/next";
    addIcon->Shown(addIndex != State::Nothing && hero->lv > 0);
}

bool RunePropertyCell::IsLevelShort() const { return baseRune && hero_->lv < baseRune->lv; }

void HeroPetRuneAni::StarPlay(const std::vector<int32_t>& runes, const std::vector<Ref<RunePropertyCell>>& from)
{
    Shown(true);
    const glm::vec2 middle = Parent()->OnScreen().Middle(); // this widget has no place yet when it is shown for the first time
    for (size_t i = 0; i < std::min({ runes.size(), from.size(), iconObjs.size() }); ++i) {
        const auto& icon = iconObjs[i];
        AssetBundleTrack::GetSetImageSprite(icon, "icon/rune", DataPort::rune->SelectFirstBase(runes[i])->urlPic);
        icon->shift = from[i]->OnScreen().Middle() - middle;
        icon->alpha = 1;
        world.tweens.To(*icon, &Widget::shift, glm::vec2(0), .6).With(Ease::QuadIn);
        world.tweens.To(*icon, &Widget::alpha, 0, .2).Delay(.6);
    }
}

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

/// Shows the runes for the hero's next tier. Below them is the button that sets runes, or raises the hero to that tier when all are set.
void HeroRunePage::UpdateUI()
{
    for (size_t i = 0; i < cells.size(); ++i)
        cells[i]->Show(data, int32_t(i));
    txtTier->text = fmt::format("+{}", data->upgrade);
    values->Show(DataPort::rune->RuneProperty(*data));
    const bool isFull = Port_Rune::isCheckWearRuneEnough(*data);
    constexpr int32_t highest = 12; // the highest tier; runes for a further one can be set, but have no next tier
    const auto next = DataPort::rune->SelectFirstBaseRuneUpgrade(data->upgrade + 1, data->BasePet()->heroType);
    btnWearRune->Shown(next && !isFull);
    btnRiseRune->Shown(next && isFull && next->grow <= highest);
    btnRiseRuneComplete->Shown(!btnWearRune->Shown() && !btnRiseRune->Shown());
    btnWearRune->grey = !CheckCanWear();
}

bool HeroRunePage::CheckCanWear() const
{
    return std::ranges::any_of(
        cells, [](const auto& cell) { return cell->AddIndex() == RunePropertyCell::State::CanWear && !cell->IsLevelShort(); });
}

/// Puts the rune on if the player has enough of it, otherwise shows its description.
void HeroRunePage::OnClickCell(int32_t index)
{
    const auto& cell = cells.at(index);
    if (data->lv == 0 || !cell->baseRune)
        return;
    WeakTip::onClickBtnNext(cell->object, "Rune"); // an event that tutorials may wait for
    if (cell->isWorn)
        return TipPort::ViewData(cell->baseRune);
    if (cell->IsLevelShort())
        return TipPort::ViewSys(Language::DebugGet(1015, { int64_t(cell->baseRune->lv) })); // "The hero must be level {0} for this rune."
    if (cell->AddIndex() == RunePropertyCell::State::CanWear)
        return Wear(index);
    TipItem::Needs(fmt::format("f_{}:{}", cell->baseRune->id, cell->needNum));
    TipPort::ViewData(cell->baseRune);
}

/// Sets all runes that the player has for this hero.
void HeroRunePage::OnClickWearRune()
{
    if (data->lv == 0)
        return TipPort::ViewSys(Language::DebugGet(1010)); // "Summon this hero first."
    if (!CheckCanWear())
        return TipPort::ViewSys(Language::DebugGet(1011)); // "No rune in your bag fits here."
    TipItem::Needs("");
    Wear(-1);
}

/// Sets the rune of one slot, or all runes that fit if `index` is -1.
void HeroRunePage::Wear(int32_t index)
{
    worn_.clear();
    for (const auto& cell : cells)
        worn_.push_back(cell->isWorn);
    // "isUpdataPet" 0: no potions are given to the hero together with the runes
    Request("Rune.EquipRune", { { "index", index }, { "heroType", data->BasePet()->heroType }, { "pid", data->pid }, { "isUpdataPet", 0 } })
        .Send(*this, [index](HeroRunePage& page, const json::object& reply) {
            page.Worn(reply, index < 0 ? Ref<Widget>(page.btnWearRune) : Ref<Widget>(page.cells.at(index)));
        });
}

/// Shows the runes that were just put on, with their effects.
void HeroRunePage::Worn(const json::object& reply, const Ref<Widget>& pressed)
{
    Data(DataPort::pet->GetUserPetPID(data->pid));
    Gained(reply, *pressed);
    for (size_t i = 0; i < cells.size(); ++i)
        if (cells[i]->isWorn && !worn_[i])
            templates.Make("RuneWornEffect", *cells[i]);
    world.Get<audio::Mixer>().Play("RuneOn");
    Teach::StepNext("BtnWearRune");
    const json::value* taken = reply.if_contains("subWards");
    std::vector<std::string> lines;
    for (const std::string& rune : taken ? values::Split(values::Text(*taken)) : std::vector<std::string>())
        std::ranges::copy(values::Split(DataPort::rune->GetRuneProStr(rune)), std::back_inserter(lines));
    RiseTexts(*floating, lines);
}

/// Raises the hero to the next tier, which uses up its runes.
void HeroRunePage::OnClickRiseRune()
{
    if (CheckCanWear())
        return TipPort::ViewSys(Language::DebugGet(1012)); // "First put on the runes that you have."
    TipItem::Needs("");
    before_ = data->Property();
    hadUltimate_ = HasUltimate(*data);
    used_.clear();
    for (const auto& cell : cells)
        used_.push_back(cell->baseRune->id);
    // "isUpdataPet" 0: no potions are given to the hero at the same time
    Request("Rune.RiseRune", { { "pid", data->pid }, { "heroType", data->BasePet()->heroType }, { "isUpdataPet", 0 } })
        .Send(*this, &HeroRunePage::Risen);
}

/// Plays an animation in which the six runes unite, then shows the new tier. Touches are blocked meanwhile.
void HeroRunePage::Risen(const json::object& reply)
{
    TipPort::ViewBlock(*this);
    heroPetRuneAni->StarPlay(used_, cells);
    Data(DataPort::pet->GetUserPetPID(data->pid));
    if (const auto panel = HeroPanel::Instance()) {
        panel->Shine();
        panel->SetExpValue(reply, *btnRiseRune); // a new level of the account is shown later, after the new tier
    }
    world.Get<audio::Mixer>().Play("RunesUp");
    Later(.8, "ShowHeroUpSucceed"); // at the end of the animation in StarPlay
}

/// Called when the animation is over: opens the window with the hero's new tier.
void HeroRunePage::ShowHeroUpSucceed()
{
    heroPetRuneAni->Shown(false);
    TipPort::ViewUnblock(*this);
    if (!object->ActiveInScene()) // another screen has opened during the animation
        return;
    TipPowerUpV2::wait(); // delays the notice about the new power until the next window closes
    const bool isNew = !hadUltimate_ && HasUltimate(*data);
    MainController::OpenUI(
        UIViewName::HEROPETRUNEUPSUCCEED, { .data = New<HeroPetRuneUpData>(HeroPetRuneUpData { before_, data, isNew }) });
    Teach::StepNext("BtnRiseRune");
}

/// Hides the animation of the runes. A call of ShowHeroUpSucceed() that is still due isn't cancelled, because it allows touches again.
void HeroRunePage::OnDisable()
{
    TipItem::Needs("");
    heroPetRuneAni->Shown(false);
}

void HeroRunePage::OnClickWearRuneComplete() { TipPort::ViewSys(Language::DebugGet(1045)); } // "These runes have reached their highest…"

/// Shows the hero in its new tier, with the attributes before and after.
void HeroPetRuneUpSucceed::UpdateUI()
{
    const auto& hero = data->userPet;
    heroModel->Data(hero);
    heroModel->Play("cheer");
    txtHero->text = fmt::format("{}+{}", hero->BasePet()->name, hero->upgrade);
    const Property now = hero->Property();
    values->Show(data->pty, &now);
    SetAoYi();
    if (const auto panel = HeroPanel::Instance())
        panel->IsShowHideMode(/*isShown=*/false); // hides the figure in the panel, because this window shows the same hero
    world.Get<audio::Mixer>().Play("StarUp");
}

void HeroPetRuneUpSucceed::OnAfterHide()
{
    if (const auto panel = HeroPanel::Instance())
        panel->IsShowHideMode(/*isShown=*/true);
    Tip_TeamLvUp::CheckOldLvUp({}, /*isShowEff=*/true);
}

void HeroPetRuneUpSucceed::OnDestroy()
{
    UIViewController::OnDestroy();
    TipPowerUpV2::goOnPlay();
}

/// Shows the ultimate skill if this tier has unlocked it.
void HeroPetRuneUpSucceed::SetAoYi()
{
    aoyiObj->Shown(false);
    if (!data->hasNewUltimate)
        return;
    for (const auto& [career, skills] : data->userPet->DicSkillAoyi())
        for (const auto& skill : skills->listBase)
            if (skill->type == SkillType::Ultimate) {
                AssetBundleTrack::GetSetImageSprite(imgSkill, "icon/skill", skill->urlPic);
                txtSkillName->text = Language::DebugGet(1044, { skill->name }); // "New ultimate: {0}"
                return aoyiObj->Shown(true);
            }
}
