#pragma once

#include "data/base/fwdrows.h"
#include "platform/component.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

class PersonName;

namespace stage {
class Body;
}

namespace Quorl2::Walk {

/// An NPC in a town; `npc_name` is the id of its table row, which contains the name to show. A mark shows whether the main mission leads to
/// this NPC. `<Object position="-9,0,-7"><stage.Body look="..."/><Quorl2.Walk.NPCCtrl npc_name="1"/></Object>`
class NPCCtrl : public Component {
public:
    const Ptr<Base_npc>& BaseNpc() const { return baseNpc_; }
    /// Returns where a character that comes from `position` stands to talk: at the nearest child object named "Talk", or else 1.5 metres in
    /// front of the NPC.
    glm::vec3 GetTalkTargetPos(const glm::vec3& position) const;
    /// Turns to the player's character and opens a talk: about the main mission if that leads to this NPC, otherwise with the NPC's usual
    /// words.
    void Talk();
    /// Lets the player's character walk to this NPC. The talk begins when it arrives.
    void Meet();
    void SetTxtName(bool isShown);
    /// Returns whether the NPC is in town according to the story. A talk with somebody else hides the NPC, but doesn't change this.
    bool IsHere() const { return isHere_; }
    /// Returns the direction that the NPC faces or turns to, in degrees.
    float Facing() const { return wanted_; }

    std::string npc_name;
    std::vector<std::string> ani_action; // the names of the animation clips that the NPC plays now and then
    // The probability of each clip in percent; with the rest, none is played. If empty, all clips are equally likely.
    std::vector<int32_t> ani_actionRate;
    glm::vec2 timeRange { 6, 16 }; // the shortest and longest pause between two clips, in seconds
    bool useThisCamSetting = false; // whether the camera uses the OverrideCameraSetting on the NPC's object during a talk
    bool isTriggerEnter = false; // whether the player's character stands next to the NPC

    static constexpr float TriggerRadius = 2.6f; // in metres; more than the distance at which a character stands to talk

private:
    void OnStart() override;
    void OnFrame() override;
    void OnEnable() override;
    void OnDisable() override;
    double Pause() const;
    void Look();
    void Offer();
    void StopOffering();
    void Act();
    void missionChange();
    /// Shows or hides the NPC, depending on the player's record of it.
    void ChangeNpc();

    Ptr<Base_npc> baseNpc_;
    Ref<PersonName> name_;
    Ref<stage::Body> body_;
    bool isHere_ = true;
    float turn_ = 0, wanted_ = 0; // the NPC's usual direction, and the one to which it turns now, in degrees
};

}
