#include "battle/hud/panels/buffui.h"

#include "battle/actors/battlestageobject.h"
#include "battle/buffs/buffcontroller.h"
#include "core/constutility.h"
#include "data/base/rows.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "platform/ui/templates.h"
#include "platform/world.h"

DESCRIBE(M::Battle::BuffUIItem, img, OnClick)
DESCRIBE(M::Battle::BuffUITip, buffIcon, buffName, buffInfo)
DESCRIBE(M::Battle::BuffUIController, tipDuration, gridTrans, tip)

namespace M::Battle {

constexpr float endless = 86400; // seconds; a longer remaining time means that the buff has no end

void BuffUIItem::SetData(Ref<BuffUIController> controller, Ptr<Base_skill_buff> row, const std::string& picture, bool isGood)
{
    controller_ = std::move(controller);
    buff = std::move(row);
    img->src = std::string(ConstUtility::BUNDLEICONBUFF) + "/" + picture;
    object->Find<Widget>()->frame = isGood ? "buffgood" : "buffbad";
}

void BuffUIItem::OnClick()
{
    if (controller_)
        controller_->ShowTip(*this);
}

void BuffUITip::SetData(const BuffUIItem& item, float seconds)
{
    const Ref<Widget> icon = item.object->Find<Widget>();
    object->Find<Widget>()->shift.x = icon->OnScreen().x - icon->Parent()->OnScreen().x;
    buffIcon->src = item.img->src;
    buffName->text = item.buff->name;
    const std::string left = seconds < endless ? " " + Language::DebugGet("battle/buffleft", { int32_t(seconds) }) : "";
    buffInfo->text = User_skill_buff(item.lv, item.buff->id).Info() + left;
}

void BuffUIController::SetData(const std::shared_ptr<Buff::BuffController>& buffs)
{
    if (!buffs)
        return;
    std::vector<int32_t> held;
    for (const Ptr<Buff::BaseBuff>& buff : buffs->buffs()) {
        if (!buff)
            continue;
        held.push_back(buff->sId);
        const Ref<BuffUIItem> item = ContainsItem(buff->sId);
        if (!item) {
            CreateItem(*buff);
            continue;
        }
        item->lv = buff->lv;
        const float left = buff->lessTime();
        if (left <= 1e-4f)
            RemoveItem(item);
        else if (tipItem_ == item) {
            tip->object->Active(true);
            tip->SetData(*item, left);
        }
    }
    for (const Ref<BuffUIItem>& item : std::vector<Ref<BuffUIItem>>(useItemList_)) {
        if (std::ranges::find(held, item->buff->id) == held.end())
            RemoveItem(item);
    }
    RemoveTip();
}

/// Returns the picture of this buff, or null.
Ref<BuffUIItem> BuffUIController::ContainsItem(int32_t buffId) const
{
    const auto found = std::ranges::find(useItemList_, buffId, [](const Ref<BuffUIItem>& each) { return each->buff->id; });
    return found == useItemList_.end() ? nullptr : *found;
}

/// Adds the picture of a buff. Permanent buffs from the hero's own passive skills are shown as good, even if their type usually weakens a
/// fighter.
void BuffUIController::CreateItem(const Buff::BaseBuff& buff)
{
    const Ptr<Base_skill_buff> row = Rows<Base_skill_buff>().Find(buff.sId);
    const Ptr<Base_skill_bufftype> type = row ? Rows<Base_skill_bufftype>().Find(row->type) : nullptr;
    if (!type || type->urlPic.empty())
        return;
    Ref<BuffUIItem> item;
    if (spareItemList_.empty()) {
        item = templates.Make<BuffUIItem>("BuffUIItem", *gridTrans);
    } else {
        item = spareItemList_.front();
        spareItemList_.erase(spareItemList_.begin());
        item->transform->Parent(gridTrans->object, Placement::KeepLocal); // moves the picture to the end of the row
    }
    item->object->Active(true);
    useItemList_.push_back(item);
    const bool isOwnSkill = (buff.sourceType & Buff::SourceType::Passive) && buff.lessTime() > endless;
    item->SetData(*this, row, type->urlPic, type->state != 0 || isOwnSkill); // 0: this type weakens a fighter
}

/// Hides the picture of a buff, and keeps it for reuse.
void BuffUIController::RemoveItem(const Ref<BuffUIItem>& item)
{
    std::erase(useItemList_, item);
    spareItemList_.push_back(item);
    item->object->Active(false);
    item->transform->Parent(object, Placement::KeepLocal);
}

void BuffUIController::ShowTip(const Ref<BuffUIItem>& item)
{
    tipItem_ = item;
    tipStartTime_ = world.clock.Now();
}

/// Closes the explanation if its time is over or its buff has ended.
void BuffUIController::RemoveTip()
{
    if (!tipItem_ || (tipItem_->object->Active() && world.clock.Now() < tipStartTime_ + tipDuration))
        return;
    tip->object->Active(false);
    tipItem_ = nullptr;
}

}
