#pragma once

#include "data/tables/fwd.h"
#include "platform/component.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

class PersonName;

namespace stage {
class Body;
}

namespace Quorl2::Walk {

/// Somebody of the town, by the number in the table. The name comes from there, and a mark shows who waits for the player in the story.
/// `<Object position="-9,0,-7"><stage.Body look="..."/><Quorl2.Walk.NPCCtrl npc_name="1"/></Object>`
class NPCCtrl : public Component {
public:
    const Ptr<Base_npc>& BaseNpc() const { return baseNpc_; }
    /// Where somebody who comes from there stands to talk: at the nearest child named "Talk", or else an arm's length before it.
    glm::vec3 GetTalkTargetPos(const glm::vec3& position) const;
    /// Turns to the player's figure. They talk about the story, if it waits for that, and else it says what it always says.
    void Talk();
    /// Sends the player's figure to them. The talk begins when it arrives.
    void Meet();
    void SetTxtName(bool isShown);
    /// Whether the story has this person in town. During a talk with somebody else, the person is hidden nevertheless.
    bool IsHere() const { return isHere_; }
    /// The direction that it faces or turns to, in degrees.
    float Facing() const { return wanted_; }

    std::string npc_name;
    std::vector<std::string> ani_action; // what it does now and then, by the names of clips
    std::vector<int32_t> ani_actionRate; // how likely each is, in percent; for the rest it does nothing. Empty: all alike
    glm::vec2 timeRange { 6, 16 }; // seconds between two of them
    bool useThisCamSetting = false; // a talk shows it as the OverrideCameraSetting on its object says
    bool isTriggerEnter = false; // the player's figure stands beside it

    static constexpr float TriggerRadius = 2.6f; // beyond the places where one stands to talk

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
    /// Shows or hides the person as the player's record of them says.
    void ChangeNpc();

    Ptr<Base_npc> baseNpc_;
    Ref<PersonName> name_;
    Ref<stage::Body> body_;
    bool isHere_ = true;
    float turn_ = 0, wanted_ = 0; // where it looks by itself, and where to now
};

}
