#pragma once

#include "platform/ref.h"

#include <cstdint>
#include <string>

struct Base_skill;
struct User_skill;

/// A skill of one fighter during a battle: its button, its cooldown, and whether it can be used. The cooldown counts physics steps, and is
/// at its full length when the battle begins.
class SkillData {
public:
    /// Creates the entry for a missing skill, for example the weapon skill of a fighter without a weapon.
    SkillData() = default;
    explicit SkillData(Ptr<User_skill> vo);

    /// Returns the skill's table row. Throws for a missing skill.
    Ptr<Base_skill> bs() const;

    /// Returns the rest of the cooldown in seconds; 0 when the skill is ready.
    float cd() const;
    /// Starts the cooldown anew, with the share `maxR` of its full length.
    void Reset(float maxR);
    /// Adds the share `percent` of the full cooldown and `value` seconds to the rest of the cooldown; negative values shorten it.
    void AddCd(float percent, float value);
    /// Pause stops the cooldown. Resume continues it with the same rest.
    void Pause();
    void Resume();

    int32_t id = 0;
    std::string name;
    std::string state; // the name of the move that the skill plays; empty for a passive skill
    double timeRecovery = 0; // when the cooldown ends, in seconds of the clock that counts physics steps
    float atk = 0, atk2 = 0, cdMax = 0, distance = 0;
    int32_t slot = -1; // the index of the button that shows the skill; -1 for none
    bool useless = false; // whether the skill can't be used in this battle

    // The pictures of the button: the pack and name of the icon, and the pack and names of the two overlays, the second of which is the
    // lock.
    std::string iconPath, iconUrl, bgPath, bg2Url, bg3Url;
    /// The message when the player presses the button of a useless skill, and the text on that button.
    std::string tipInfo, tipBtnInfo;

    Ptr<User_skill> us; // null for a missing skill
    bool isPause = false;
    float cdPause = 0;
};
