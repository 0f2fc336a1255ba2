#include "ui/common/widgets/playerrow.h"

#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/rows.h"
#include "data/social/rows.h"
#include "data/social/titleport.h"
#include "data/texts/language.h"
#include "game/func.h"

#include <fmt/format.h>

DESCRIBE(PlayerRow, face, head, txtLv, txtName, txtTitle, txtVip, txtNote)
DESCRIBE(RankMark, medal, txtRank)

void PlayerRow::Show(const PlayerOfRow& player)
{
    const auto role = DataPort::pet->SelectFirstBase(player.roleId);
    const std::string icon = role ? PetPort::GetDressIconByDressID(role, player.dressId) : "";
    face->src = !player.picture.empty() ? player.picture : icon.empty() ? "head/face" : "icon/head/" + icon;
    head->grey = !player.isOnline;
    txtLv->Shown(player.picture.empty());
    txtLv->text = std::to_string(player.lv);
    txtName->text = Escaped(player.name);
    const auto title = player.titleId != 0 ? DataPort::title->GetBaseTitle.Find(player.titleId) : nullptr;
    txtTitle->text = title ? title->name : "";
    txtVip->Shown(player.vip > 0);
    txtVip->text = fmt::format("VIP {}", player.vip);
    const std::string power = player.isWhole ? std::to_string(player.power) : Func::NumAddUintComm(double(player.power));
    const std::string label = player.powerName.empty() ? M::Language::DebugGet(101) : player.powerName; // "Power "
    txtNote->text = !player.note.empty() ? player.note : label + power;
}

void RankMark::Show(int32_t rank)
{
    const bool hasMedal = rank >= 1 && rank <= 3;
    medal->Shown(hasMedal);
    medal->src = fmt::format("rank/{}medal", std::array { "gold", "silver", "bronze" }[hasMedal ? size_t(rank) - 1 : 0]);
    txtRank->text = rank < 1 ? M::Language::DebugGet(40) : std::to_string(rank); // "Unranked"
    txtRank->font = rank < 1 ? "tiny" : hasMedal ? "strong" : "title";
    txtRank->y = hasMedal ? 5 : 0; // the disc of a medal is below its ribbon
}
