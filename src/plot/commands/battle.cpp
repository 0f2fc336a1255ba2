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

// Commands for sequences in battles.

namespace command {

using M::Battle::InGameManager;

/// Returns the hero who counts as the killer in a room, or null. It is the first hero of the player who was the last to hurt the dead
/// character.
static Ref<M::Battle::BattleStageObject> KillerIn(M::Battle::NetInGameManager& room, const M::Battle::Character& died)
{
    for (const int32_t helper : room.GetDiedHelp(died.netOwnerID())) {
        if (const auto info = room.GetNetPlayerInfo(helper); info && !info->roles.empty())
            return info->roles.front()->player();
    }
    return nullptr;
}

/// Kills the listener of the sequence.
class SDSObject : public Command {
public:
    void OnStart() override
    {
        const Rooms& rooms = In().world.Get<Rooms>();
        if (rooms.IsInRoom() && !rooms.IsMaster()) // In a room, only the master's client decides who dies.
            return;
        const Ref<GameObject> listener = Subject("listener");
        const Ref<M::Battle::Character> character = listener ? listener->Find<M::Battle::Character>() : nullptr;
        if (!character || character->IsDied())
            return;
        character->CurrentLifePoints(0);
        character->IsDied(true);
        character->StunTime1(9999); // for good
        character->currentSubState(M::Enums::SubStates::Stunned);
        character->PhysicsScript()->overrideStunAnimation = M::Enums::BasicMoveReference::diedFromStanding;
        // This animation is sent to all clients of the room.
        character->ControlsScript()->PlayBasicMove(character->MoveSetScript()->basicMoves->diedFromStanding);
        if (const auto room = M::Battle::NetInGameManager::I())
            M::Ostrel::FireOnCharacterDied(character, KillerIn(*room, *character));
        M::Ostrel::FireOnCharacterDestroy(*character, /*byScene=*/true);
    }
};

/// Opens the traps of the speaker if `word` is "enter", and closes them if it is "exit".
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

/// Begins a conversation. "{actor}" in the title is replaced by the name of the speaker's object.
void Begin(story::Story& story, std::string title, const story::Roles& roles, const std::string& entry)
{
    if (const size_t place = title.find("{actor}"); place != title.npos && roles.speaker)
        title.replace(place, 7, roles.speaker->name);
    if (entry.empty() || !(story.Talking() && story.At(entry)))
        story.Talk(title, roles, entry);
}

/// Returns whether a conversation may begin in this battle. That is so only in stages of the story; a conversation with a `mark` begins
/// only until the player has won the stage.
bool TalksHere(const std::string& mark)
{
    const auto& start = M::Battle::GameInfo::fightSType;
    const auto type = start ? start->fightStartType : nullptr;
    // `copyType` 1 are the stages of the main story.
    return !type || (type->copyType == 1 && (mark.empty() || type->isPass < 1));
}

}

/// Begins a conversation between two objects of the scene.
class StartConversation : public Command {
public:
    void OnStart() override
    {
        story::Story& story = Teller();
        const Ref<GameObject> other = display.empty() ? Ref<GameObject>() : story.transform->Find(display);
        const auto found = other ? other->Find<story::TalkDisplay>() : nullptr;
        // Bubbles are only heard in passing, so they must not end a conversation that the player is reading.
        if (!TalksHere(mark) || (found && story.Talking()))
            return;
        const auto usual = story.display;
        if (found)
            story.display = found;
        Begin(story, conversation, { actor.empty() ? nullptr : Subject(actor), conversant.empty() ? nullptr : Subject(conversant) }, entry);
        if (!story.Talking()) // The conversation doesn't exist.
            story.display = usual;
    }

    std::string conversation, entry, actor, conversant;
    std::string display; // "Bubbles": the lines appear as bubbles above the speakers, and the player doesn't have to tap
    std::string mark;
};

/// Begins a conversation with the player's hero as the speaker.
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
