#include "battle/actors/things/trap.h"
#include "battle/fighter/character.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/modes/room/netplayerinfo.h"
#include "core/theworld.h"
#include "platform/room/rooms.h"
#include "platform/story/story.h"
#include "platform/world.h"

// What sequences do in battles.

namespace command {

using M::Battle::InGameManager;

/// Returns the hero who counts as the killer in a room, or null: the first one of the player who hurt the dead one last.
static Ref<M::Battle::BattleStageObject> KillerIn(M::Battle::NetInGameManager& room, const M::Battle::Character& died)
{
    for (const int32_t helper : room.GetDiedHelp(died.netOwnerID())) {
        if (const auto info = room.GetNetPlayerInfo(helper); info && !info->roles.empty())
            return info->roles.front()->player();
    }
    return nullptr;
}

/// Kills the listener.
class SDSObject : public Command {
public:
    void OnStart() override
    {
        const Rooms& rooms = In().world.Get<Rooms>();
        if (rooms.IsInRoom() && !rooms.IsMaster()) // the master's client decides there
            return;
        const Ref<GameObject> listener = Subject("listener");
        const Ref<M::Battle::Character> character = listener ? listener->Find<M::Battle::Character>() : nullptr;
        if (!character || character->IsDied())
            return;
        character->CurrentLifePoints(0);
        character->IsDied(true);
        character->StunTime1(9999);
        character->currentSubState(M::Enums::SubStates::Stunned);
        character->PhysicsScript()->overrideStunAnimation = M::Enums::BasicMoveReference::diedFromStanding;
        character->ControlsScript()->PlayBasicMove(character->MoveSetScript()->basicMoves->diedFromStanding); // all machines show it
        if (const auto room = M::Battle::NetInGameManager::I())
            M::Ostrel::FireOnCharacterDied(character, KillerIn(*room, *character));
        M::Ostrel::FireOnCharacterDestroy(*character, true);
    }
};

/// Opens the speaker's traps with "enter", and closes them with "exit".
class TrapSwitch : public Command {
public:
    void OnStart() override
    {
        const Ref<GameObject> speaker = Subject("speaker");
        for (const auto& trap : speaker ? speaker->FindAll<M::Battle::TrapController>() : std::vector<Ref<M::Battle::TrapController>>()) {
            if (word == "enter")
                trap->Enter();
            else if (word == "exit")
                trap->Exit();
        }
    }

    std::string word;
};

namespace {

/// "{actor}" in a title is the name of the one who speaks.
void Begin(story::Story& story, std::string title, const story::Roles& roles, const std::string& entry)
{
    if (const size_t place = title.find("{actor}"); place != title.npos && roles.speaker)
        title.replace(place, 7, roles.speaker->name);
    if (entry.empty() || !(story.Talking() && story.At(entry)))
        story.Talk(title, roles, entry);
}

/// Returns whether a conversation may begin in this fight: in stages of the story only, and with a mark only until the stage is won.
bool TalksHere(const std::string& mark)
{
    const auto& start = M::Battle::GameInfo::fightSType;
    const auto type = start ? start->fightStartType : nullptr;
    return !type || (type->copyType == 1 && (mark.empty() || type->isPass < 1));
}

}

class StartConversation : public Command {
public:
    void OnStart() override
    {
        story::Story& story = Teller();
        const Ref<GameObject> other = display.empty() ? Ref<GameObject>() : story.transform->Find(display);
        const auto found = other ? other->Find<story::TalkDisplay>() : nullptr;
        // What the player only overhears doesn't end a conversation that is being read.
        if (!TalksHere(mark) || (found && story.Talking()))
            return;
        const auto usual = story.display;
        if (found)
            story.display = found;
        Begin(story, conversation, { actor.empty() ? nullptr : Subject(actor), conversant.empty() ? nullptr : Subject(conversant) }, entry);
        if (!story.Talking()) // there is no such conversation
            story.display = usual;
    }

    std::string conversation, entry, actor, conversant;
    std::string display; // "Bubbles": they talk over their heads, and nobody has to tap
    std::string mark;
};

/// The hero that the player steers speaks.
class PlayerStartConversation : public Command {
public:
    void OnStart() override
    {
        if (InGameManager::IsValid() && InGameManager::I()->player)
            Begin(
                Teller(), conversation, { InGameManager::I()->player->object, conversant.empty() ? nullptr : Subject(conversant) }, entry);
    }

    std::string conversation, entry, conversant;
};

}

DESCRIBE(command::SDSObject)
DESCRIBE(command::TrapSwitch, word)
DESCRIBE(command::StartConversation, conversation, entry, actor, conversant, display, mark)
DESCRIBE(command::PlayerStartConversation, conversation, entry, conversant)
