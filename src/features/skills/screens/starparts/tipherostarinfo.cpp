#include "features/skills/screens/starparts/tipherostarinfo.h"

#include "core/game/func.h"
#include "data/ports/dataport.h"
#include "data/tables/dbhandle.h"
#include "data/tables/heroes.h"
#include "data/tables/language.h"
#include "features/tutorials/model/weaktip.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewname.h"

DESCRIBE(TipHeroStarInfoParent, cell, txtName, txtProperty, txtGetWay)
DESCRIBE(TipHeroStarEquipInfo, txtPos, txtProBase, txtFightCall, btnEquip, btnRefine, isEquipObj, onClcikApi, OnClickRefine)
DESCRIBE(TipHeroStarInfo, leftTip, rightTip)
DESCRIBE(TipHeroStarGroupInfo, tip)

using M::Language;

// ---- A set ----

void TipHeroStarInfoParent::setIcon()
{
    const auto face = New<CommonCellData>(data->dataBase->basePet());
    face->hideLv = true;
    cell->Data(face);
    cell->onPointerClick = [](Ref<CommonCell>) { };
}

std::string TipHeroStarInfoParent::Title() const { return data->dataBase->basePet()->name; }

/// Bonuses that the worn parts give already shine.
void TipHeroStarInfoParent::UpdateUI()
{
    const auto& hero = data->dataBase->basePet();
    setIcon();
    txtName->text = Func::ColorQuality(Title(), data->dataBase->quality);
    std::vector<std::string> bonuses;
    for (const auto& [needed, text] :
        { std::pair(2, hero->twosuit_info), std::pair(4, hero->foursuit_info), std::pair(6, hero->sixsuit_info) })
        if (!text.empty())
            bonuses.push_back(
                data->num >= needed ? fmt::format("<color=#FFE50AFF>{}: {}</color>", needed, text) : fmt::format("{}: {}", needed, text));
    txtProperty->text = values::Join(bonuses, "\n");
    txtProperty->Shown(!bonuses.empty());
    txtGetWay->text = hero->source.empty() ? "" : Language::DebugGet("获取途径：") + hero->source;
    txtGetWay->Shown(!hero->source.empty());
}

// ---- A part ----

void TipHeroStarEquipInfo::setData(const Ptr<TipHeroStarInfoVO>& vo, Buttons type, std::function<void()> closeCB)
{
    vo_ = vo;
    type_ = type;
    closeCB_ = std::move(closeCB);
    const auto shown = New<HeroStarPropertyCellVO>(vo->data);
    shown->data = vo->dataUser;
    shown->num = PetStarPort::GetEquipNum(DataPort::petStar->GetUserAll(), *vo->data);
    Data(shown);
}

void TipHeroStarEquipInfo::setIcon()
{
    const auto face = vo_->dataUser ? New<CommonCellData>(vo_->dataUser) : New<CommonCellData>(vo_->data);
    face->hideLv = true;
    cell->Data(face);
    cell->onPointerClick = [](Ref<CommonCell>) { };
}

std::string TipHeroStarEquipInfo::Title() const
{
    const std::string name = TipHeroStarInfoParent::Title();
    return vo_->dataUser && vo_->dataUser->refine_lv > 0 ? fmt::format("{}+{}", name, vo_->dataUser->refine_lv) : name;
}

namespace {

/// The kind of part stands at the end of its name: the last word, or the last character of names without blanks.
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

void TipHeroStarEquipInfo::UpdateUI()
{
    TipHeroStarInfoParent::UpdateUI();
    txtPos->text = Language::DebugGet("镶嵌部件:") + KindOf(vo_->data->name);
    txtGetWay->Shown(false); // the line for battles says more
    setTxtPro();
    setBtnType(type_);
}

void TipHeroStarEquipInfo::setTxtPro()
{
    const std::string entry = vo_->data->PropertyBuyLv(vo_->dataUser ? vo_->dataUser->refine_lv : 0);
    auto lines = PetStarPort::subJs(entry, StarProperty::Add).ToStringArray(" +");
    for (const std::string& line : PetStarPort::subJs(entry, StarProperty::Per).ToStringArray(" +"))
        lines.push_back(line.ends_with('%') ? line : line + "%");
    txtProBase->text = values::Join(lines, "\n");
}

void TipHeroStarEquipInfo::setBtnType(Buttons type)
{
    const auto& hero = data->dataBase->basePet();
    txtFightCall->Shown(hero->callpet != -1);
    txtFightCall->text = Language::DebugGet("skills/callsat", { int64_t(hero->callpet) });
    isEquipObj->Shown(vo_->dataUser && vo_->dataUser->pos > 0);
    const auto basis = DBH().SelectFirstDB<Base_pet_basis>("base_pet_basis", "quality = ?", {}, { vo_->data->quality });
    const bool isFull = vo_->dataUser && basis && vo_->dataUser->refine_lv >= basis->max_lv;
    btnRefine->Shown(type != None && !isFull);
    btnEquip->Shown(type != None);
    if (type != None)
        btnEquip->text = Language::DebugGet(type == Down ? 1537 : type == Put ? 2032 : 3021);
}

void TipHeroStarEquipInfo::onClcikApi()
{
    if (type_ == None || !vo_->dataUser)
        return;
    const bool isPut = type_ != Down;
    Request("PetSatr.equip", { { "type", isPut ? 1 : 0 }, { "id", vo_->dataUser->id } })
        .Locks(btnEquip)
        .Send(*this, [isPut](TipHeroStarEquipInfo& tip) {
            WeakTip::onClickBtnNext(tip.object, isPut ? "PutHeroStar" : "DownHeroStar");
            if (tip.closeCB_)
                tip.closeCB_();
        });
}

void TipHeroStarEquipInfo::OnClickRefine()
{
    const auto part = vo_->dataUser;
    if (!part)
        return;
    MainController::CloseUI(UIViewName::HEROSTARINFO, true);
    MainController::OpenUI(UIViewName::HEROSTAR_REFINE, { .data = part, .isAdd = true });
}

// ---- The tip ----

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
