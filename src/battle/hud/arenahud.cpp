#include "battle/hud/arenahud.h"

#include "battle/fighter/moves/movesetscript.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/attackbutton.h"
#include "battle/hud/roleinfo.h"
#include "core/timemanager.h"
#include "data/tables/language.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(M::Battle::InGameUIManager_Arena, enemyInfos)
DESCRIBE(M::Battle::InGameUIManager_XuZhang, PauseClick)

using M::Common::TimeManager;

namespace M::Battle {

// Whoever asks for the interface gets these variants.

void InGameUIManager_Arena::OnCreate()
{
    SetInstance(*this);
    InGameUIManager::OnCreate();
}

void InGameUIManager_XuZhang::OnCreate()
{
    SetInstance(*this);
    InGameUIManager::OnCreate();
}

void InGameUIManager_Arena::ShowHeroes(const InGameManager& battle, float cover)
{
    InGameUIManager::ShowHeroes(battle, cover);
    for (size_t i = 0; i < enemyInfos.size(); ++i) {
        const Ref<Character> opponent = i < battle.opponentList.size() ? battle.opponentList[i] : nullptr;
        RoleInfo& panel = *enemyInfos[i];
        if (!opponent || !opponent->characterInfo) {
            if (panel.IsFree())
                panel.Show(false);
            continue;
        }
        panel.Show(true);
        panel.roleIndex = int32_t(i);
        if (std::exchange(panel.preRoleIndex, int32_t(i)) != int32_t(i))
            panel.ShowFighter(*opponent);
        panel.ShowValues(*opponent);
        panel.ShowDead(opponent->IsDied());
        panel.ShowCover(opponent->IsDied() ? 0 : cover);
    }
}

void InGameUIManager_Arena::ShowLieutenant(const InGameManager& battle)
{
    if (battle.player)
        roleLieutenantInfo->Show(false);
}

void InGameUIManager_XuZhang::ShowButton(AttackButton& button, Player& player)
{
    InGameUIManager::ShowButton(button, player);
    const bool isCooling = player.characterInfo->GetLaveCD(button.moveName) > 0;
    const bool isKnown = button.move && !player.MoveSetScript()->invalidMoveHashSet.contains(button.moveName);
    button.SetRoot(button.isEnabled && (isKnown || isCooling));
}

void InGameUIManager_XuZhang::PauseClick()
{
    if (disabledPause || !InGameManager::IsValid() || InGameManager::I()->disabledButton || TimeManager::GamePause())
        return;
    TimeManager::GamePause(true);
    const auto goOn = [] { TimeManager::GamePause(false); };
    TipPort::ViewAnswer(
        Language::DebugGet(423),
        [goOn] {
            MessageBus::SendMessage(ConstUtility::MESSAGESCENEOPENING, std::string("end"));
            goOn();
        },
        goOn);
}

}
