#pragma once

#include "features/tutorials/model/guidestep.h"
#include "platform/component.h"
#include "platform/hold.h"

#include <glm/vec3.hpp>

class Spotlight;
class Widget;

namespace M::Battle {

/// Teaches in the first fights of the story what the buttons do, one after the other: the guide "Battle101" belongs to stage 101. A step is
/// over when the hero has done what it is about (`on`: "move", or the beginning of a move's name), or after some seconds. Who has won the
/// stage before isn't taught.
class TutorialController : public Component {
public:
    /// Something in the battle has happened that the present step was about.
    void SetStepComplete(int32_t step);
    /// From 1 on.
    int32_t CurrentStep() const { return int32_t(current_) + 1; }

private:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;
    bool IsReady() const;
    bool HasDone(std::string_view lesson) const;
    void Open();
    void Close();

    const GuidePlan* plan_ = nullptr;
    Ref<Spotlight> light_;
    size_t current_ = 0;
    double openedAt_ = 0, closedAt_ = -1; // in real time, which goes on while the fight stands still
    glm::vec3 from_ { 0 }; // where the hero stood then
    bool isOpen_ = false;
    Hold pause_;
};

}
