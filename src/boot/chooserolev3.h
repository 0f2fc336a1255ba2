#pragma once

#include "data/tables/fwd.h"
#include "platform/motion/animator.h"
#include "platform/ui/widgets.h"

namespace stage { class Eye; }

/// A new player makes the main role: two stand there, a drag turns to the other one, and the chosen one gets a name.
class ChooseRoleV3 : public Component {
public:
    /// The roles on offer, by hero id.
    static constexpr std::array<int32_t, 2> MAIN_ROLE { 1001, 3000 };

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

    void OnBeginDrag(const Touch& touch);
    void OnEndDrag(const Touch& touch);
    void OnClickRole(int32_t role);
    /// The camera goes to a role, or stands there at once.
    void Turn(int32_t role, double seconds);
    void Arrived();
    void Play(int32_t role, std::string_view state, motion::Animator::IfPlaying same);

    void OnClickBtnRandomName();
    std::string GetRankName() const;
    bool IsTextHasSensitiveKeyWord(std::string_view text) const;
    void OnClickBtnConfirm();
    Routine Enter();
    void SendToServerToGame();
    void Unlock();
    void Made();

    // The scene.
    std::vector<Ref<motion::Animator>> personModels;
    Ref<stage::Eye> eye;
    glm::vec3 view { 0 }, target { 0 }; // where the camera stands for the first role, and looks; the other's mirrors it

    // The screen.
    std::vector<Ref<Image>> img_icon;
    std::vector<Ref<Widget>> objRoleInfo, rings;
    std::vector<Ref<Label>> txtNames, txtInfos;
    Ref<Input> txt_input;
    Ref<Button> btnRand, btn_confirm;

    std::vector<Ptr<Base_pet>> lsBasePet;
    std::vector<Ptr<Base_name>> names;
    std::vector<Ptr<Base_name_filter>> filters;
    int32_t position = 0;
    bool isCameraAnimation = false, entering = false, isMade = false;
    std::array<bool, 2> wasShown {}; // a role introduces itself once
    float dragXValueOnDrag = 20;
};
