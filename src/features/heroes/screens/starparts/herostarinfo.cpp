#include "features/heroes/screens/starparts/herostarinfo.h"

#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/heroes/port.h"
#include "data/heroes/rows.h"
#include "data/heroes/starpartsport.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(TipHeroStarGroupInfo, card, txtName, txtWorn, txtProperty, txtGetWay)
DESCRIBE(TipHeroStarEquipInfo, cell, txtName, txtProperty, txtPos, txtProBase, txtFightCall, btnEquip, btnRefine, isEquipObj, onClcikApi,
    OnClickRefine)
DESCRIBE(TipHeroStarInfo, leftTip, rightTip)

using M::Language;

std::string TextsOfSet(const Base_pet& hero, int32_t worn, std::string_view between)
{
    std::vector<std::string> lines;
    for (const auto& [needed, info] :
        { std::pair(2, hero.twosuit_info), std::pair(4, hero.foursuit_info), std::pair(6, hero.sixsuit_info) }) {
        if (info.empty())
            continue;
        const auto line = Language::DebugGet("shop/setparts", { needed, info });
        lines.push_back(worn >= needed ? fmt::format("<color=gold>{}</color>", line) : line);
    }
    return values::Join(lines, between);
}

void TipHeroStarGroupInfo::UpdateUI()
{
    const auto hero = data->dataBase->basePet();
    card->Data(hero);
    txtName->text = Func::ColorQuality(hero->name, data->dataBase->quality);
    txtWorn->text = Language::DebugGet("heroes/worn", { int64_t(data->num) });
    txtProperty->text = TextsOfSet(*hero, data->num, "\n\n");
    txtGetWay->text = Language::DebugGet("heroes/partsfrom");
}

// ---- Texts about a part ----

void TipHeroStarEquipInfo::setData(const Ptr<TipHeroStarInfoVO>& vo, Buttons type, std::function<void()> closeCB)
{
    type_ = type;
    closeCB_ = std::move(closeCB);
    Data(vo);
}

namespace {

/// Returns the kind of a part, which is at the end of its name: the last word, or the last character if the name has no spaces, as in
/// Chinese.
std::string KindOf(const std::string& name)
{
    const size_t blank = name.rfind(' ');
    if (blank != name.npos)
        return name.substr(blank + 1);
    size_t at = name.size();
    while (at > 0 && (uint8_t(name[--at]) & 0xC0) == 0x80)
        ;
    return name.substr(at);
}

}

/// Shows a part with its level, its place, and the effects of its set.
void TipHeroStarEquipInfo::UpdateUI()
{
    const auto& [row, part] = std::tie(data->data, data->dataUser);
    const auto& hero = *DataPort::pet->SelectFirstBase(row->pid);
    const auto face = part ? New<CommonCellData>(part) : New<CommonCellData>(row);
    face->hideLv = true;
    cell->Data(face);
    cell->onPointerClick = [](Ref<CommonCell>) { }; // a tap doesn't open the tip
    txtName->text
        = Func::ColorQuality(part && part->refine_lv > 0 ? fmt::format("{}+{}", hero.name, part->refine_lv) : hero.name, row->quality);
    txtPos->text = Language::DebugGet("镶嵌部件:") + KindOf(row->name); // English: "Slot: "
    txtProperty->text = TextsOfSet(hero, PetStarPort::GetEquipNum(DataPort::petStar->GetUserAll(), *row), "\n");
    txtFightCall->Shown(hero.callpet != -1);
    txtFightCall->text = Language::DebugGet("skills/callsat", { int64_t(hero.callpet) });
    isEquipObj->Shown(part && part->pos > 0);
    setTxtPro();
    setBtnType();
}

/// Shows what the part gives at its level: first the fixed amounts, then the percentages.
void TipHeroStarEquipInfo::setTxtPro()
{
    const std::string entry = data->data->PropertyBuyLv(data->dataUser ? data->dataUser->refine_lv : 0);
    auto lines = PetStarPort::subJs(entry, StarProperty::Add).ToStringArray(" +");
    for (const std::string& line : PetStarPort::subJs(entry, StarProperty::Per).ToStringArray(" +"))
        lines.push_back(line.ends_with('%') ? line : line + "%");
    txtProBase->text = values::Join(lines, "\n");
}

/// Shows the buttons for refining and for putting the part on or taking it off, if they are possible.
void TipHeroStarEquipInfo::setBtnType()
{
    const auto basis = DBH().SelectFirstDB<Base_pet_basis>("base_pet_basis", "quality = ?", {}, { data->data->quality });
    const bool isFull = data->dataUser && basis && data->dataUser->refine_lv >= basis->max_lv;
    btnRefine->Shown(type_ != None && !isFull);
    btnEquip->Shown(type_ != None);
    if (type_ != None)
        btnEquip->text = Language::DebugGet(type_ == Down ? 1537 : type_ == Put ? 2032 : 3021); // "Take off", "Insert", "Replace"
}

/// Puts the part on or takes it off.
void TipHeroStarEquipInfo::onClcikApi()
{
    if (type_ == None || !data->dataUser)
        return;
    const bool isPut = type_ != Down;
    Request("PetSatr.equip", { { "type", isPut ? 1 : 0 }, { "id", data->dataUser->id } }).Send(*this, [isPut](TipHeroStarEquipInfo& tip) {
        WeakTip::onClickBtnNext(tip.object, isPut ? "PutHeroStar" : "DownHeroStar"); // an event that tutorials may wait for
        if (tip.closeCB_)
            tip.closeCB_();
    });
}

void TipHeroStarEquipInfo::OnClickRefine()
{
    const auto part = data->dataUser;
    if (!part)
        return;
    MainController::CloseUI(UIViewName::HEROSTARINFO);
    MainController::OpenUI(UIViewName::HEROSTAR_REFINE, { .data = part });
}

// ---- The window ----

/// Shows a part. If the player wears another one in its place, both are shown side by side.
void TipHeroStarInfo::UpdateUI()
{
    using Tip = TipHeroStarEquipInfo;
    const auto close = [self = Ref<TipHeroStarInfo>(*this)] {
        if (self)
            self->OnBackKey();
    };
    const auto worn = data->type == TipHeroStarInfoVO::InBag ? DataPort::petStar->GetUserByPosEquip(data->data->pos) : nullptr;
    rightTip->Shown(bool(worn));
    if (worn) {
        leftTip->setData(New<TipHeroStarInfoVO>(TipHeroStarInfoVO { TipHeroStarInfoVO::InBag, worn->BaseData(), worn }), Tip::None, close);
        rightTip->setData(data, Tip::Change, close);
    } else {
        leftTip->setData(data,
            data->type == TipHeroStarInfoVO::Inlaid      ? Tip::Down
                : data->type == TipHeroStarInfoVO::InBag ? Tip::Put
                                                         : Tip::None,
            close);
    }
    if (data->type == TipHeroStarInfoVO::InBag)
        WeakTip::onClickBtnNext(object, "HeroStarBagClick");
}
