#pragma once

#include "platform/ref.h"

#include <cstdint>
#include <string>

struct Base_skill;
struct User_skill;

/// One skill of one fighter for the length of a battle: its button, whether it may be used, and a cooldown that counts by
/// physics steps. A skill begins the battle on its full cooldown.
class SkillData {
public:
    /// A place without a skill, such as that of a weapon skill when there is no weapon.
    SkillData() = default;
    explicit SkillData(Ptr<User_skill> vo);

    /// The skill's row. Throws for a place without a skill.
    Ptr<Base_skill> bs() const;

    /// What is left of the cooldown, in seconds. 0: ready.
    float cd() const;
    /// Starts this share of the full cooldown.
    void Reset(float maxR);
    /// Moves the end of the cooldown by a share of the full one and by seconds; negative values shorten it.
    void AddCd(float percent, float value);
    /// Freezes the cooldown, and lets it go on with what was left.
    void Pause();
    void Resume();

    int32_t id = 0;
    std::string name;
    std::string state; // the move it plays; empty for a passive skill
    double timeRecovery = 0; // when the cooldown ends, by the clock of physics steps
    float atk = 0, atk2 = 0, cdMax = 0, distance = 0;
    int32_t slot = -1; // the button that shows it, or none
    bool useless = false; // it can't be used in this battle

    // The button: pack and name of its picture; pack of its two overlays, and their names (the second one is the lock).
    std::string iconPath, iconUrl, bgPath, bg2Url, bg3Url;
    /// What the player is told who presses the button of a useless skill, and what stands on it.
    std::string tipInfo, tipBtnInfo;

    Ptr<User_skill> us; // null for a place without a skill
    bool isPause = false;
    float cdPause = 0;
};
