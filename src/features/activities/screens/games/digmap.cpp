#include "features/activities/screens/games/digmap.h"

#include "boot/cover/cover.h"
#include "core/prefs.h"
#include "data/activities/gamerecords.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dungeons/challengerows.h"
#include "data/fights/rows.h"
#include "data/gems-items/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "data/texts/language.h"
#include "features/activities/model/dig.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/cells/commoncell.h"

#include <fmt/format.h>

DESCRIBE(DigGem_cellMap, isEmeny, bg, imgShow, costs, boxs, objDiging, earth, txtGet, txtNeedNum, itemCell, Choose, EventAnimComp)
DESCRIBE(DigGem_panelDig, boxesFrom, contMap, txtLayer, txtNum, barNum, contGems, closed, OnClickEnd)

using M::Language;

DigGem_voCellList::DigGem_voCellList(Ptr<Base_experience_dig> row)
    : baseData(std::move(row))
{
    Refresh();
}

void DigGem_voCellList::Refresh() { user = DataPort::dig->GetUserByBaseID(baseData->id); }

// ---- A cell ----

void DigGem_cellMap::SetData(Ptr<DigGem_voCellList> level, int32_t index, Ref<DigGem_panelDig> panel)
{
    vo_ = std::move(level);
    index_ = index;
    panel_ = panel;
    UpdateUI();
}

/// Shows the cell covered with earth, with its content, or empty.
void DigGem_cellMap::UpdateUI()
{
    const DigCell cell(vo_->user.get(), index_);
    objDiging->Shown(false);
    costs->Shown(false);
    txtGet->text = "";
    bg->Shown(cell.state != DigCell::State::Cleared);
    imgShow->Shown(cell.state == DigCell::State::Covered);
    itemCell->Shown(false);
    for (const auto& box : boxs)
        box->Shown(false);
    if (cell.state == DigCell::State::Found || cell.state == DigCell::State::Free)
        ShowContent(cell);
}

/// Shows what was found in the cell: an award, or an enemy with the shovels that it costs.
void DigGem_cellMap::ShowContent(const DigCell& cell)
{
    if (cell.content == DigCell::Content::Nothing)
        return;
    const bool isEnemy = cell.content != DigCell::Content::Award;
    const auto enemy = isEnemy ? DBH().GetBaseData<Base_enemy>(cell.enemy) : nullptr;
    if (isEnemy && !enemy)
        return;
    costs->Shown(isEnemy);
    txtNeedNum->text = std::to_string(cell.Cost(*vo_->baseData));
    if (isEnemy && !isEmeny) // higher levels show a box in place of the enemy
        return boxs.at(cell.content == DigCell::Content::Boss)->Shown(true);
    const auto content = isEnemy ? New<CommonCellData>(Any(enemy)) : New<CommonCellData>(cell.award);
    content->hideNum = content->num == 1;
    content->hideLv = true;
    itemCell->Data(content);
    itemCell->Shown(true);
    if (cell.state == DigCell::State::Free)
        txtGet->text = Language::DebugGet(40006); // "Take it"
    if (cell.content == DigCell::Content::Boss)
        txtGet->text = Language::DebugGet(40010); // "Boss"
}

/// Digs in this cell. If shovels are missing, first asks whether to buy them, unless the player has turned that question off.
void DigGem_cellMap::Choose()
{
    if (!panel_ || panel_->isPlayAnim || !vo_ || !vo_->user)
        return;
    const DigCell cell(vo_->user.get(), index_);
    const bool isEmpty = cell.state == DigCell::State::Found && cell.content == DigCell::Content::Nothing;
    if (cell.state == DigCell::State::Cleared || isEmpty || !guard_.Takes())
        return;
    const int32_t missing = cell.Cost(*vo_->baseData) - vo_->user->shovel;
    const std::string asked = Prefs().Get(fmt::format("{}DigGemTip", DataPort::user->data->uid), "");
    if (cell.state != DigCell::State::Free && missing > 0 && (asked.empty() || asked != Cover::LoginTimeGet()))
        return AskForShovels(missing);
    CallDig();
}

/// Asks whether the player wants to buy the missing shovels. With the tick "don't ask again", this and further shovels are bought without a
/// question until the next login.
void DigGem_cellMap::AskForShovels(int32_t needed)
{
    const std::string price(values::Entry(DataPort::BaseInit->experience_shovel, 0));
    const std::string_view amount = values::EntryOfAll(price, 1, ':');
    const int64_t cost = (amount.empty() ? 0 : values::ParseLong(amount)) * needed;
    const Ref<DigGem_cellMap> self(*this);
    TipPort::ViewAnswerVO({ .content = Language::DebugGet(40009, { cost, CommonCellData(price).name, needed, needed }), // "Shovels…"
        .isAnswer = true,
        .onEnter =
            [self] {
                if (self && DataPort::item->GetUserIsHasNum(DataPort::BaseInit->experience_shovel, /*isTip=*/true))
                    self->CallDig();
                else if (self)
                    self->guard_.Reset();
            },
        .onCancel =
            [self] {
                if (self)
                    self->guard_.Reset();
            },
        .isShowToggle = true,
        .toggleStr = Language::DebugGet(40011), // "Don't ask again until the next login"
        .toggleChange =
            [](bool isOn) {
                if (isOn)
                    Prefs().Set(fmt::format("{}DigGemTip", DataPort::user->data->uid), Cover::LoginTimeGet());
            } });
}

/// Asks the server to dig in this cell.
void DigGem_cellMap::CallDig()
{
    if (!panel_ || !vo_->user)
        return;
    // Taking a free prize has no animation.
    panel_->isPlayAnim = DigCell(vo_->user.get(), index_).state != DigCell::State::Free;
    Request("ExperienceDig.dig", { { "index", index_ }, { "edid", vo_->baseData->id } })
        .Finishes()
        .Send(*this, &DigGem_cellMap::OnDug, &DigGem_cellMap::Unlock);
}

/// Called when the server refuses the action: the player can click the map again.
void DigGem_cellMap::Unlock()
{
    if (panel_)
        panel_->isPlayAnim = false;
    guard_.Reset();
}

/// Shows the awards, and a shovel that digs for a moment, unless the player has only taken a free prize.
void DigGem_cellMap::OnDug(const json::object& reply)
{
    TipPort::ShowAwards(reply);
    if (!panel_ || !object)
        return;
    if (!std::exchange(panel_->isPlayAnim, false))
        return UpdateUI();
    world.Get<audio::Mixer>().Play("ShovelDigs");
    objDiging->Shown(true);
    objDiging->turn = -24;
    world.tweens.Kill(*objDiging);
    world.tweens.To(*objDiging, &Widget::turn, 22.f, 0.16).ThereAndBack(4).With(Ease::QuadInOut);
    earth->Burst(22);
    Later(0.66, "EventAnimComp"); // after the last stroke of the shovel
}

/// Called after the shovel's animation. Shows what the cell contains.
void DigGem_cellMap::EventAnimComp()
{
    UpdateUI();
    if (!itemCell->Shown())
        return;
    itemCell->scale = glm::vec2(0.3f);
    world.tweens.To(*itemCell, &Widget::scale, glm::vec2(1), 0.35).With(Ease::BackOut);
}

// ---- The map ----

void DigGem_panelDig::OnCreate() { DataPort::dig->onValueChanged.Add(*this, &DigGem_panelDig::OnValueChanged); }

void DigGem_panelDig::SetData(Ptr<DigGem_voCellList> level)
{
    vo = std::move(level);
    isPlayAnim = false;
    UpdateUI();
}

void DigGem_panelDig::UpdateUI()
{
    contGems->setData(vo->baseData->outAward, false); // false: without numbers
    txtLayer->text = vo->baseData->name;
    ShowShovels();
    while (std::ssize(listMap) < DigCell::Cells) {
        listMap.push_back(templates.Make<DigGem_cellMap>("DigGem_cellMap", *contMap));
        listMap.back()->object->name = fmt::format("cell{}", listMap.size() - 1);
    }
    for (int32_t i = 0; i < DigCell::Cells; ++i) {
        listMap[i]->isEmeny = vo->baseData->id < boxesFrom;
        listMap[i]->SetData(vo, i, *this);
    }
}

void DigGem_panelDig::ShowShovels()
{
    if (!vo->user)
        return;
    txtNum->text = fmt::format("{}/{}", vo->user->shovel, vo->baseData->shovel);
    barNum->value = std::clamp(float(vo->user->shovel) / float(std::max(1, vo->baseData->shovel)), 0.f, 1.f);
}

/// Updates the number of shovels. If the server has deleted the player's record of the level, the level is over and `closed` is called.
void DigGem_panelDig::OnValueChanged()
{
    if (!vo)
        return;
    const bool wasOpen = bool(vo->user);
    vo->Refresh();
    ShowShovels();
    if (wasOpen && !vo->user && object->ActiveInScene())
        closed();
}

/// Ends the level for good. If shovels are left, asks first.
void DigGem_panelDig::OnClickEnd()
{
    if (!vo || !guard_.Takes())
        return;
    if (!vo->user || vo->user->shovel < 1)
        return CallEnd();
    TipPort::ViewAnswer(Language::DebugGet(40013), [self = Ref<DigGem_panelDig>(*this)] { // "You still have shovels. They are lost when…"
        if (self)
            self->CallEnd();
    });
}

/// Ends the level on the server, which gives the player the prizes that were found but not yet taken.
void DigGem_panelDig::CallEnd()
{
    Request("ExperienceDig.closeTreasure", { { "edid", vo->baseData->id } })
        .Send(*this, [](DigGem_panelDig& panel, const json::object& reply) {
            TipPort::ShowAwards(reply);
            if (panel.object->ActiveInScene())
                panel.closed();
        });
}
