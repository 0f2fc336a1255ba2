#include "battle/modes/room/netplayerinfo.h"

#include "battle/fighter/player.h"
#include "battle/net/utility.h"

DESCRIBE(M::Battle::NetPlayerRoleInfo, viewId, characterName)
DESCRIBE(M::Battle::NetPlayerInfo, actorNumber, UID, playerName, heroName, heroURL, m_camp, m_station, takeTimes, killTimes, helpTimes,
    diedTimes, maxComboTimes, hurt, skillScore, roles)

namespace M::Battle {

Ref<Player> NetPlayerRoleInfo::player() const
{
    if (!m_player || !m_player->View() || m_player->View()->Id() != viewId) {
        const Ref<RoomView> view = M_Utility::FindRoomnetView(viewId);
        m_player = view ? view->object->Find<Player>() : nullptr;
    }
    return m_player;
}

Ref<Player> NetPlayerInfo::GetPlayer(int32_t viewId) const
{
    const auto found = std::ranges::find(roles, viewId, [](const auto& role) { return role->viewId; });
    return found == roles.end() ? nullptr : (*found)->player();
}

// Combos of five hits or more give skill points. In a fight of three minutes, normal attacks give about ten, and skills in a row several
// times as many.
std::string NetPlayerInfo::skillScoreStr() const
{
    return skillScore >= 50 ? "SS" : skillScore >= 25 ? "S" : skillScore >= 20 ? "A" : skillScore >= 10 ? "B" : "C";
}

void NetPlayerInfo::Set(ValueType type, const room::Value& value)
{
    switch (type) {
    case ValueType::TakeTimes: takeTimes = value.As(takeTimes); break;
    case ValueType::KillTimes: killTimes = value.As(killTimes); break;
    case ValueType::HelpTimes: helpTimes = value.As(helpTimes); break;
    case ValueType::MaxComboTimes: maxComboTimes = value.As(maxComboTimes); break;
    case ValueType::Hurt: hurt = value.As(hurt); break;
    case ValueType::DiedTimes: diedTimes = value.As(diedTimes); break;
    case ValueType::SkillScore: skillScore = value.As(skillScore); break;
    }
}

}
