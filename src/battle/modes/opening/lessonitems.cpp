#include "battle/modes/opening/lessonitems.h"

#include "battle/actors/waves/spawner.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "core/theworld.h"
#include "data/fights/fightrolevo.h"
#include "platform/stage/set.h"
#include "platform/values/numbers.h"
#include "platform/world.h"

DESCRIBE(M::Battle::TutorialItem, text)
DESCRIBE(M::Battle::TutorialPlayer, playerHead, nameText)
DESCRIBE(M::Battle::TutorialTip, moves, changeStart, changeEnd, waitOnEnd, marks)
DESCRIBE(M::Battle::TutorialPlayerBox)

namespace M::Battle {

static const bool registered = OnFreshStart([] { LessonWatch::learned.clear(); });

void LessonWatch::Begin()
{
    hero_ = InGameManager::I()->player;
    from_ = hero_->transform->WorldPosition();
}

bool LessonWatch::HasDone(std::string_view deed) const
{
    constexpr float way = 1.5f; // metres
    const Player& hero = *InGameManager::I()->player;
    if (deed == "move")
        return glm::distance(hero.transform->WorldPosition(), from_) > way;
    if (deed == "change")
        return &hero != hero_.Get();
    if (deed == "skill")
        return hero.currentMove() && hero.currentMove()->isSkill();
    if (deed.starts_with("wave ")) {
        const bool isEnd = deed.ends_with(" over");
        const auto wave = SpawnManager::Get().GetTidewellScript(values::ParseInt(deed.substr(5, deed.find(' ', 5) - 5)));
        return wave && (isEnd ? wave->isEndSpawn : wave->isStartSpawn);
    }
    return !deed.empty() && hero.currentMoveName().starts_with(deed);
}

bool LessonWatch::KnowsAlready(std::string_view deed) const { return deed != "move" && deed != "change" && HasDone(deed); }

void TutorialItem::SetItem(const std::string& words)
{
    if (text && !words.empty())
        text->text = words;
    Shown(true);
}

/// Shows the box with these words. They are those of the player's hero, unless SetSpeaker has set another one.
void TutorialPlayer::SetItem(const std::string& words)
{
    if (nameText->text.empty() && InGameManager::IsValid() && InGameManager::I()->player)
        SetSpeaker(*InGameManager::I()->player);
    TutorialItem::SetItem(words);
}

void TutorialPlayer::SetSpeaker(const Player& hero)
{
    const auto data = hero.fightRoleVo();
    nameText->text = data ? data->nameInfo : "";
    playerHead->src = data ? "icon/head/" + data->urlPic : "";
}

/// Shows the hint without any marks, and fades it in.
void TutorialTip::SetItem(const std::string& words)
{
    TutorialItem::SetItem(words);
    for (const Ref<Widget>& mark : marks)
        mark->Shown(false);
    used_.assign(moves.size(), false);
    isRun_ = true;
    alpha = 0;
    world.tweens.To(*this, &Widget::alpha, 1, changeStart).Real();
}

/// Checks which of the moves the hero has used, whether by buttons, keys or a gamepad.
void TutorialTip::OnFrame()
{
    if (!isRun_ || !InGameManager::IsValid() || !InGameManager::I()->player)
        return;
    const std::string move = InGameManager::I()->player->currentMoveName();
    for (size_t i = 0; i < moves.size(); ++i) {
        if (used_[i] || !move.starts_with(moves[i]))
            continue;
        used_[i] = true;
        marks.at(i)->Shown(true);
        marks[i]->scale = glm::vec2(0.3f);
        world.tweens.To(*marks[i], &Widget::scale, glm::vec2(1), 0.4).With(Ease::BackOut).Real();
    }
    if (std::ranges::find(used_, false) != used_.end())
        return;
    isRun_ = false;
    Start(Leave());
}

/// Fades the hint out after a moment, and reports that it is complete.
Routine TutorialTip::Leave()
{
    co_await RealSeconds(waitOnEnd);
    co_await world.tweens.To(*this, &Widget::alpha, 0, changeEnd).Real();
    complete();
}

/// Places the mark below the camera, on the hero's ground, and turns it towards the hero.
void TutorialPlayerBox::OnAfterFrame()
{
    const auto& eyes = world.Get<stage::OnStage>().eyes;
    const Ref<Player> hero = InGameManager::IsValid() ? InGameManager::I()->player : nullptr;
    if (!hero || eyes.empty())
        return;
    const glm::vec3 from = eyes.back()->transform->WorldPosition(), to = hero->transform->WorldPosition();
    const glm::vec2 way { to.x - from.x, to.z - from.z };
    transform->position = { from.x, to.y, from.z };
    transform->rotation = glm::angleAxis(std::atan2(way.x, way.y), glm::vec3(0, 1, 0));
}

}
