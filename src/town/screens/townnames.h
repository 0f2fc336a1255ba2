#pragma once

#include "platform/stage/set.h"
#include "platform/ui/ui.h"
#include "ui/common/persons/personname.h"

/// The mark above the name of an NPC who has something for the player. It grows when it appears, and shrinks when it disappears.
class NpcTalkTip : public Component {
public:
    /// Shows the mark with the picture of this name. An empty name hides the mark.
    void SetShowHide(const std::string& picture);
    /// Returns the mark as the first line of the name's label, or an empty text while it is hidden.
    std::string Line() const;

private:
    void OnFrame() override;

    std::string picture_;
    bool currType = false;
    float size_ = 0; // the mark's scale; 1 is its full size
};

/// Shows the names of all characters and places in town, below the screens. Overlapping names move up, and distant ones are smaller.
class TownNames : public Component {
public:
    static constexpr int Order = 1000; // runs after the camera has moved

private:
    struct Tag {
        Ref<PersonName> name;
        Ref<stage::Body> body;
        Ref<Label> label;
        Ref<NpcTalkTip> tip;
        glm::vec2 size { 0 }; // the label's size
        std::optional<bool> isClear = {}; // whether no control of the screen covers the name, as of the last check
    };
    struct Area {
        float middle, width, top, bottom;
    };
    void OnStart() override { Repeat(0, 0.5, "Look"); }
    void OnAfterFrame() override;
    void Look();
    void Add(const Ref<PersonName>& name);
    static int32_t Rank(const Tag& tag);
    static float Nearness(const Tag& tag, float distance);
    static std::optional<float> Above(const std::vector<Area>& taken, const glm::vec2& at, const glm::vec2& size);
    bool IsClear(const glm::vec2& corner, const glm::vec2& size) const;
    void Place(Tag& tag, glm::vec3 at, bool hasRoom, bool checksAgain) const;

    Ref<stage::Set> town_;
    Ref<Ui> ui_;
    std::vector<Tag> tags_;
    double nextCheck_ = 0; // when to check again which names controls cover; not in each frame, since that check takes longest
};
