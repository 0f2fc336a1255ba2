#include "features/gems-items/screens/gemcomposing.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/search.h"
#include "data/equipment/port.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/rows.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/motion/animator.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/tipproperty.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(EquipStonesComposeController, prefLoad, container, tabController, OnClickSwitchPage, OnClickOpenQuestion)
DESCRIBE(EquipStoneComposeSlot, img_stone, txt_lv)
DESCRIBE(GemPage, slots, tipStone)
DESCRIBE(EquipStoneComposeAnimation, imgN, imgNP, imgNPP, OnAnimationCompleteFunc)
DESCRIBE(EquipStoneComposeSelectController, img_mayGet, txtMayGet, txt_succeed, btn_compose, btn_oneKey, animationr, OnClickCompose,
    OnClickBtnOneKeyCompose, ResultGet)

using M::Language;

// ---- The screen ----

void EquipStonesComposeController::OpenPage(const EquipStonesComposeVo& open)
{
    curPage = int32_t(open.openType); // set first, because the tabs will call this function again for the same page
    LoadUI(open.openType)->SetData(open.data);
    tabController->OnSwitchTab(curPage);
}

/// Shows one of the two pages, which is created when it is opened for the first time.
Ref<GemPage> EquipStonesComposeController::LoadUI(EquipStonesComposeOpenType page)
{
    const auto wanted = size_t(page);
    obj_data.resize(prefLoad.size());
    if (!obj_data.at(wanted))
        obj_data[wanted] = templates.Make(prefLoad[wanted], *container)->Find<GemPage>();
    for (size_t i = 0; i < obj_data.size(); ++i)
        if (obj_data[i])
            obj_data[i]->object->Active(i == wanted);
    return obj_data[wanted];
}

void EquipStonesComposeController::OnClickSwitchPage(int32_t page)
{
    if (page != curPage)
        OpenPage({ EquipStonesComposeOpenType(page), nullptr });
}

void EquipStonesComposeController::OnRecordsChanged()
{
    if (size_t(curPage) < obj_data.size() && obj_data[size_t(curPage)])
        obj_data[size_t(curPage)]->Renew();
}

void EquipStonesComposeController::OnClickOpenQuestion() { TipPort::ViewExplain(24); } // the rules of gems

// ---- Parts of both pages ----

void EquipStoneComposeSlot::Data(const std::string& gidData)
{
    source_ = GemSource::Read(gidData);
    const auto gem = DataPort::gem->GetBaseByID(source_.gid);
    img_stone->Shown(bool(gem));
    txt_lv->text = gem ? std::to_string(gem->lv) : "";
    if (gem)
        AssetBundleTrack::GetSetImageSprite(img_stone, "icon/gem", gem->urlPic);
}

void EquipStoneComposeSlot::OnClick(const Touch&)
{
    if (OnClickCell && source_.from != GemSource::None)
        OnClickCell();
}

void GemPage::OnCreate()
{
    TableViewList::OnCreate();
    for (size_t i = 0; i < slots.size(); ++i) {
        slots[i]->Shown(i < SlotCount());
        slots[i]->OnClickCell = [self = Ref<GemPage>(*this), i] { self->OnSlotClick(i); };
    }
    StoneIDInit();
}

void GemPage::SetData(const Ptr<EquipStoneComposeOpenVo>& vo)
{
    StoneIDInit();
    if (vo)
        std::copy_n(vo->listID.begin(), std::min(vo->listID.size(), stoneID.size()), stoneID.begin());
    UpdateUI();
}

void GemPage::Renew()
{
    if (std::ranges::all_of(stoneID, [](const std::string& text) { return GemSource::Read(text).from == GemSource::None; }))
        UpdateUI();
}

void GemPage::OnUpdateCell(Ref<Cell> cell, int32_t)
{
    cell->object->Find<EquipStoneCell>()->OnClickCell
        = [self = Ref<GemPage>(*this)](const Ptr<EquipStoneCellVo>& gem) { self->OnClickGemCell(*gem); };
}

/// Puts a gem from the list into the first free slot.
void GemPage::OnClickGemCell(const EquipStoneCellVo& gem)
{
    const auto free = std::ranges::find(stoneID, GemSource().Write());
    if (free == stoneID.end())
        return;
    *free = GemSource { GemSource::Bag, gem.gid }.Write();
    UpdateUI();
}

void GemPage::OnSlotClick(size_t slot) { Clear(slot); }

void GemPage::Clear(size_t slot)
{
    stoneID.at(slot) = GemSource().Write();
    UpdateUI();
}

void GemPage::ShowSlots()
{
    for (size_t i = 0; i < stoneID.size(); ++i)
        slots[i]->Data(stoneID[i]);
}

void GemPage::ShowGem(const Ref<Image>& image, const Ptr<Base_gem>& gem) const
{
    image->Shown(bool(gem));
    if (gem)
        AssetBundleTrack::GetSetImageSprite(image, "icon/gem", gem->urlPic);
}

/// Enables or disables a button.
void GemPage::Switch(const Ref<Button>& button, bool isOn)
{
    button->touch = isOn ? Touchable::On : Touchable::Off;
    Func::SetGrey(button->object, !isOn);
}

// ---- The animation ----

void EquipStoneComposeAnimation::Play(const EquipStoneComposeAnimationVo& vo)
{
    const auto before = DataPort::gem->GetBaseByID(vo.GetGem->prevStoneID);
    Shown(true);
    for (const auto& [image, gem] : { std::pair(imgN, before), { imgNP, vo.GetGem }, { imgNPP, before } })
        if (gem)
            AssetBundleTrack::GetSetImageSprite(image, "icon/gem", gem->urlPic);
    object->Find<motion::Animator>()->Play(vo.result == 1 ? "成功" : "失败"); // "success" or "failure"
    world.Get<audio::Mixer>().Play(vo.result == 1 ? "GemComposed" : "GemCrumbled");
}

// ---- The page for composing ----

void EquipStoneComposeSelectController::OnCreate()
{
    GemPage::OnCreate();
    // The last picture of the animation stays for half a second before the result replaces it.
    animationr->OnAnimationComplete = [self = Ref<EquipStoneComposeSelectController>(*this)] { self->Later(0.5, "ResultGet"); };
}

/// Unblocks the screen, as the page may be closed during the animation.
void EquipStoneComposeSelectController::OnDisable()
{
    TipPort::ViewUnblock(*this);
    CancelLater();
    animationr->Shown(false);
}

size_t EquipStoneComposeSelectController::SlotCount() const { return std::min(slots.size(), size_t(Port_gem::HeChengNum())); }

/// Counts the gems in the slots, and shows what they can become.
void EquipStoneComposeSelectController::UpdateUI()
{
    ShowSlots();
    curStoneNum = 0;
    composeGID = -1;
    hasOther = false;
    for (const std::string& text : stoneID) {
        const GemSource source = GemSource::Read(text);
        if (source.from == GemSource::None)
            continue;
        ++curStoneNum;
        composeGID = source.gid;
        hasOther |= source.from != GemSource::Bag;
    }
    ShowOutcome();
    ListGems();
}

std::string EquipStoneComposeSelectController::ChanceText(float chance) { return fmt::format("{}%", std::lround(chance * 100)); }

/// Shows the gem that the player would get, and the chance of success.
void EquipStoneComposeSelectController::ShowOutcome()
{
    const auto next = curStoneNum >= 2 ? DataPort::gem->GetNextOf(composeGID) : nullptr;
    Switch(btn_compose, bool(next));
    ShowGem(img_mayGet, next);
    txtMayGet->text = next ? Func::ColorQuality(next->name, next->quality) : "";
    txt_succeed->Shown(bool(next));
    succeedper = Port_gem::ComposeChance(curStoneNum);
    txt_succeed->text = ChanceText(succeedper);
}

/// Lists all gems that can be composed. If some are in the slots already, lists only the remaining ones of the same kind.
void EquipStoneComposeSelectController::ListGems()
{
    dataList.clear();
    if (curStoneNum == 0) {
        for (const auto& gem : DataPort::gem->Sorted())
            if (gem->BaseGem()->nextStoneID != 0)
                dataList.push_back(New<EquipStoneCellVo>(EquipStoneCellVo { gem->gid, gem->num }));
    } else if (const auto gem = DataPort::gem->GetUserGemByGid(composeGID)) {
        const int32_t left = gem->num - curStoneNum + (hasOther ? 1 : 0);
        if (left > 0)
            dataList.push_back(New<EquipStoneCellVo>(EquipStoneCellVo { gem->gid, left }));
    }
    Switch(btn_oneKey, curStoneNum == 0);
    Reload();
}

/// Removes the gem from a slot. If it is in a socket of equipment or belongs to a hero, it is taken out of there first.
void EquipStoneComposeSelectController::OnSlotClick(size_t slot)
{
    const GemSource source = GemSource::Read(stoneID.at(slot));
    const auto take = [&](const char* request, json::object parameters) {
        Request(request, std::move(parameters)).Send(*this, [slot](EquipStoneComposeSelectController& page) { page.Clear(slot); });
    };
    if (source.from == GemSource::Equip)
        // type 0: only this gem
        take("Gem.TakeOff", { { "type", 0 }, { "id", source.owner }, { "index", DataPort::equip->FindIndex(source.owner, source.gid) } });
    else if (source.from == GemSource::Hero)
        take("God.UnEquip", { { "godIndex", source.godIndex }, { "index", source.index }, { "pid", source.owner } });
    else
        Clear(slot);
}

/// Composes the gems in the slots. If there are only two, the player must confirm the risk.
void EquipStoneComposeSelectController::OnClickCompose()
{
    enum Text : int32_t { OK = 1, NotNow = 25, Question = 3013 };
    if (curStoneNum > 2) // only two gems have such a low chance that the player is asked
        return CallForCompose();
    TipPort::ViewDialog({ .content = hasOther ? Language::DebugGet("gems/raiserisk", { ChanceText(succeedper) })
                                              : Language::DebugGet(Question, { ChanceText(succeedper) }),
        .isAnswer = true,
        .enterBtnName = Language::DebugGet(OK),
        .cancelBtnName = Language::DebugGet(NotNow),
        .onEnter = [self = Ref<EquipStoneComposeSelectController>(*this)] {
            if (self)
                self->CallForCompose();
        } });
}

/// Asks the server to combine the chosen gems. If one of them is in equipment or in a hero, it is raised there.
void EquipStoneComposeSelectController::CallForCompose()
{
    GemSource equip, hero;
    int32_t num = 0;
    for (const std::string& text : stoneID) {
        const GemSource source = GemSource::Read(text);
        num += source.from == GemSource::Bag;
        if (source.from == GemSource::Equip)
            equip = source;
        else if (source.from == GemSource::Hero)
            hero = source;
    }
    const bool isEquipGem = equip.from != GemSource::None, isPetGem = !isEquipGem && hero.from != GemSource::None;
    json::object wish { { "gid", composeGID }, { "type", 0 }, { "num", num } }; // type 0: only gems like this one
    if (isEquipGem)
        wish = { { "equipid", equip.owner }, { "gid", equip.gid }, { "num", num },
            { "index", DataPort::equip->FindIndex(equip.owner, equip.gid) } };
    else if (isPetGem)
        wish = { { "godIndex", hero.godIndex }, { "index", hero.index }, { "pid", hero.owner }, { "num", num } };
    // A copy, since the player may change the slots before the reply arrives.
    const auto wished = New<EquipStoneComposeAnimationVo>();
    wished->GetGem = DataPort::gem->GetNextOf(isEquipGem ? equip.gid : composeGID);
    wished->isEquipGem = isEquipGem;
    wished->isPetGem = isPetGem;
    Request(isEquipGem || isPetGem ? "Gem.Lvup" : "Gem.Composite", std::move(wish))
        .Send(*this, [wished](EquipStoneComposeSelectController& page, const json::object& reply) { page.OnComposed(reply, wished); });
}

/// Called when the server has composed the gems: plays the animation for success or failure.
void EquipStoneComposeSelectController::OnComposed(const json::object& reply, const Ptr<EquipStoneComposeAnimationVo>& wished)
{
    const json::value* success = reply.if_contains("success");
    if (!object->ActiveInScene())
        return StoneIDInit(); // The page is hidden, so no animation is played, but the gems in the slots no longer exist.
    if (!success || !wished->GetGem)
        return;
    outcome = wished;
    outcome->result = values::ParsedInt(*success) != 0;
    for (const char* key : { "addAwards", "addWards" })
        if (const json::value* awards = reply.if_contains(key); awards && outcome->result == 0)
            outcome->award = values::TextForm(*awards);
    TipPort::ViewBlock(*this);
    img_mayGet->Shown(false);
    animationr->Play(*outcome);
}

/// Called after the animation: shows what the player has got, and empties the slots.
void EquipStoneComposeSelectController::ResultGet()
{
    animationr->Shown(false);
    TipPort::ViewUnblock(*this);
    tipStone->SetData(*outcome);
    StoneIDInit();
    UpdateUI();
}

void EquipStoneComposeSelectController::OnClickBtnOneKeyCompose()
{
    DataPort::gem->OneKeyComposeGemAPI(
        [self = Ref<EquipStoneComposeSelectController>(*this)](const json::object&) {
            if (self)
                self->UpdateUI();
        },
        /*isTip=*/true);
}
