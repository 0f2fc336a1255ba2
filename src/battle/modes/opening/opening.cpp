#include "battle/modes/opening/opening.h"

#include "assets/loading/loadprogressui.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/moves/messages.h"
#include "battle/flow/gameinfo.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/states/fade.h"
#include "core/above/login.h"
#include "core/constutility.h"
#include "core/fixedmirror.h"
#include "data/skills/records.h"
#include "data/texts/language.h"
#include "platform/story/story.h"
#include "platform/ui/templates.h"
#include "presentation/sound/soundmanager.h"
#include "ui/framework/views/uicontroller.h"

DESCRIBE(M::Battle::InGameManager_XuZhang)

namespace M::Battle {

FightStartOpening::FightStartOpening()
{
    manager = "InGameManager_XuZhang";
    name = M::Language::Get("opening/name");
    conditionInfo = M::Language::Get("opening/task");
    ui_Battle = "InGameUI_XuZhang";
    ui_Pause = "";
    battleData = "Chapter_Opening";
    battleLv = 10;
    // The enemies of the three waves, and which wave follows which.
    jsonData = R"({"1":[{"id":2003,"amount":3}],"s1":{"nextList":"2"},"2":[{"id":2005,"amount":3},{"id":2006,"amount":2}],)"
               R"("s2":{"nextList":"3"},"3":[{"id":2105,"amount":1}],"s3":{"last":1,"startWait":1}})";
    leave = [] { above::login->MakeRole(); };
}

void GameInfo::LoadOpeningScene()
{
    if (isLoadFight())
        return;
    const auto start = New<FightStartOpening>();
    Begin(start);
    constexpr int32_t level = 32;
    for (const int32_t id : { 1002, 1004, 1003 }) {
        const Ptr<FightRoleVo> hero = GetEnemyFightData(id, level, -1, "Role"); // -1: they belong to no spawner
        if (!hero)
            continue;
        for (const auto& [key, skill] : hero->skills) {
            constexpr const char* states[] { "", "Skill1", "Skill2", "Skill3" };
            const auto slot = std::ranges::find(states, skill->state);
            // numbers of the skill buttons; 10 is that of the ultimate skill
            skill->slot = skill->us->pos = skill->state == "Ultimate" ? 10 : slot == std::end(states) ? 0 : int32_t(slot - states);
        }
        listRole.push_back(hero);
    }
    LoadProgressUI::isFirstLoadFight = true;
    Enter(start);
}

void InGameManager_XuZhang::Initialize()
{
    MessageBus::AddListener(ConstUtility::MESSAGESCENEOPENING, *this, &InGameManager_XuZhang::OnPlotEnd, "end");
    InGameManager::Initialize();
}

Routine InGameManager_XuZhang::StartBattle()
{
    co_await InGameManager::StartBattle();
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->SetLockView(false);
}

/// The hero says something once, after the third kill.
void InGameManager_XuZhang::OnCharacterDied(const Message& message)
{
    InGameManager::OnCharacterDied(message);
    const auto* death = message.data.Value<com::Oxbrel::Messages::CharacterDiedEveneMessage>();
    const Ref<Player> killer = death ? dynamic_cast<Player*>(death->killer.Get()) : nullptr;
    if (!killer || doKillBark_ || killerDict_[killer->Id()] != 3)
        return;
    doKillBark_ = true;
    if (const Ref<story::Story> story = world.Find<story::Story>())
        story->Bark("Tutorial_bark_idle_OnGameStart", killer->object, story::Story::Order::Random);
}

/// Ends the opening battle, which has no result panel but leads on in the story.
Routine InGameManager_XuZhang::FightEndImmediate(bool, bool doClean)
{
    if (std::exchange(isGameEnd, true))
        co_return;
    if (!doClean)
        StopWaves();
    SetAllAI(false);
    SpawnManager::Get().KillAllEnemy();
    co_await NextFrame();
    co_await AwaitLastMove();
    Tell("OnGameEnd");
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->FadeOut();
    co_await Seconds(0.8); // the interface fades out
    MessageBus::SendMessage(ConstUtility::MESSAGESHOWMAINUI, false);
    SpawnManager::Get().CloseAllSpawnImmediate();
    EndScenes();
    CleanOtherStageObject(player);
    M::Common::TimeManager::ResetGameSpeed();
    co_await Fade(/*toBlack=*/true, 0.5f);
    if (player)
        player->object->Active(false);
    M::Common::SoundManager::I()->StopCurrentBg(0.1f);
    const Ref<GameObject> canvas = UIController::Canvas();
    if (!canvas)
        co_return OnPlotEnd();
    templates.Make("OpeningEnd", world, canvas);
    co_await Fade(/*toBlack=*/false, 1);
}

void InGameManager_XuZhang::OnPlotEnd()
{
    MessageBus::RemoveListener(ConstUtility::MESSAGESCENEOPENING, *this, &InGameManager_XuZhang::OnPlotEnd, "end");
    M::Common::TimeManager::ResetGameSpeed();
    if (const Ref<story::Story> story = world.Find<story::Story>())
        story->StopTalk();
    GameInfo::CloseBattleScene(/*isReFight=*/false);
}

}
