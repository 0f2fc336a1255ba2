#pragma once

#include "platform/ui/widgets.h"

struct CopyMission_Vo;
struct FightRoleVo;

namespace M::Battle {

/// A row of stars. Those that were earned appear one after the other.
class FEStar : public Component {
public:
    void SetData(int32_t starNum);

    float playDelay = 0.25f; // seconds between two stars

private:
    Routine Land(int32_t starNum);

    std::vector<Ref<Widget>> stars;
};

/// The star missions of the battle, with a tick for each that was passed.
class FEMission : public Component {
public:
    /// An entry "1" in `status` means that the mission was passed.
    void SetData(const std::vector<Ptr<CopyMission_Vo>>& missions, const std::vector<std::string>& status);

    bool useCross = true; // true: failed missions get a cross

private:
    std::vector<Ref<Widget>> rows, checks, cross;
    std::vector<Ref<Label>> texts;
};

/// The experience of one hero. The gained amount rises as a number, the bar fills, and a new level is announced.
class FEExpItem : public Component {
public:
    /// Prepares the bar, which rises from the experience in `role` to the hero's present one. `exp` is the gained amount.
    void Init(const FightRoleVo& role, int32_t exp);
    void UpdateUI(float seconds);
    bool IsEnd() const { return isTxtEnd_ && isExpEnd_; }
    float Fill() const { return expBar->value; }

    float txtMoveHeight = 90, txtMoveTime = 1, txtStayTime = 1, txtAlpTime = 0.5f;
    float expTime = 0.5f; // seconds in which the bar fills

private:
    void MoveText(float seconds);
    /// Fills the bar up to the next level. Returns true when that is reached.
    bool RiseLevel(float share);

    Ref<Widget> lvEff;
    Ref<Image> headIcon;
    Ref<Bar> expBar;
    Ref<Label> expText, lvText;
    enum class TextState : uint8_t { Rising, Staying, Fading } txtState_ {};
    float txtDeltaTime_ = 0, expDeltaTime_ = 0;
    float currentExp_ = 0, currentExpMax_ = 1, nextExp_ = 0, nextExpMax_ = 1;
    int32_t nextLv_ = 0;
    bool updateLv_ = false, isTxtEnd_ = false, isExpEnd_ = false;
};

/// The experience of all heroes who fought.
class FEExp : public Component {
public:
    /// Adds a bar for each hero. The main role has gained `expRole`, and all others `expPet`.
    void SetData(const std::vector<Ptr<FightRoleVo>>& roles, int32_t expRole, int32_t expPet);
    void StartRun() { run_ = true; }
    bool IsEnd() const { return isEnd_; }

private:
    void OnFrame() override;

    std::vector<Ref<FEExpItem>> items_;
    bool run_ = false, isEnd_ = false;
};

/// A player or hero with a number, or with a bar for its remaining life.
class FEInfoItem : public Component {
public:
    /// Empty texts are hidden.
    void SetData(
        const std::string& icon, const std::string& name, const std::string& valueName, const std::string& value, const std::string& tip);
    /// `value` is the remaining share of the hero's life. Dead heroes are grey.
    void SetData(const std::string& icon, const std::string& name, float value);

private:
    Ref<Image> iconImg;
    Ref<Label> nameText, valueNameText, valueText, tipText;
    Ref<Bar> valueBar;
    Ref<Widget> effectObj;
};

}
