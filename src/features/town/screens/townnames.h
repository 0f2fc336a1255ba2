#pragma once

#include "platform/stage/set.h"
#include "platform/ui/ui.h"
#include "ui/common/persons/personname.h"

/// Shows all names, behind the screens. They keep clear of each other by moving up, and are smaller far away.
class TownNames : public Component {
public:
    static constexpr int Order = 1000; // after the camera

private:
    struct Tag {
        Ref<PersonName> name;
        Ref<stage::Body> body;
        Ref<Label> label;
    };
    struct Area {
        float middle, width, top, bottom;
    };
    void OnStart() override { Repeat(0, 0.5, "Look"); }
    void OnAfterFrame() override;
    void Look();
    static int32_t Rank(const Tag& tag);
    static float Nearness(const Tag& tag, float distance);
    static std::optional<float> Above(std::vector<Area>& taken, const glm::vec2& at, const glm::vec2& size);
    void Place(const Tag& tag, glm::vec3 at, bool hasRoom) const;

    Ref<stage::Set> town_;
    Ref<Ui> ui_;
    std::vector<Tag> tags_;
};
