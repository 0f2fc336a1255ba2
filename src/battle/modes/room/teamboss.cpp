#include "battle/modes/room/teamboss.h"

#include "data/texts/language.h"
#include "platform/values/lists.h"
#include "platform/world.h"

#include <fmt/format.h>

DESCRIBE(M::Battle::TeamBossRow, bg, icon, nameText, damage)
DESCRIBE(M::Battle::TeamBossUIController, launchTime, moveTrans, clickTrans, infos, rankTip, moveStartPos, OnClick)
DESCRIBE(M::Battle::KillInfoTipUI, text)

namespace M::Battle {

void TeamBossRow::Show(const std::string& face, const std::string& player, int32_t value, bool isMe)
{
    object->Active(true);
    bg->Shown(isMe);
    icon->src = face.empty() ? "" : "icon/head/" + face;
    nameText->text = Escaped(player);
    damage->text = std::to_string(value);
}

void TeamBossUIController::InitUI(int32_t rankType, const std::string& tip)
{
    RankType = rankType;
    rankTip->text = tip.empty() ? Language::DebugGet(17003) : tip; // "Damage"
    for (const Ref<TeamBossRow>& row : infos)
        row->object->Active(false);
    moveTrans->shift = { moveStartPos, 0 };
    clickState_ = false;
    OnClick(); // opens the panel
}

void TeamBossUIController::SetData(int32_t me, std::vector<RoleData> rows)
{
    std::ranges::stable_sort(rows, std::greater(), &RoleData::damage);
    for (size_t i = 0; i < infos.size(); ++i) {
        infos[i]->object->Active(i < rows.size());
        if (i < rows.size())
            infos[i]->Show(rows[i].iconUrl, rows[i].playerName, rows[i].damage, rows[i].playerId == me);
    }
}

void TeamBossUIController::OnClick()
{
    clickState_ = !clickState_;
    clickTrans->turn = clickState_ ? 180 : 0;
    const float goal = clickState_ ? 0 : moveStartPos, way = std::abs(moveTrans->shift.x - goal);
    world.tweens.Kill(*moveTrans);
    world.tweens.To(*moveTrans, &Widget::shift, glm::vec2(goal, 0), launchTime * way / std::max(1.f, std::abs(moveStartPos)));
}

void KillInfoTipUI::Init(const std::string& tip, int32_t enemies)
{
    goal_ = values::Join(values::Split(tip, '_'), " ");
    enemies_ = enemies;
    object->Active(!goal_.empty() && enemies > 0);
    SetValue(0);
}

void KillInfoTipUI::SetValue(int32_t count) { text->text = fmt::format("{} {}/{}", goal_, count, enemies_); }

}
