#pragma once

#include "platform/stage/set.h"
#include "platform/ui/ui.h"
#include "ui/common/persons/personname.h"

/// The mark over a name, for who waits for the player. It pops up when it comes, and shrinks away when it goes.
class NpcTalkTip : public Component {
public:
    /// Shows the mark with this picture. An empty name hides it.
    void SetShowHide(const std::string& picture);
    /// Returns it as the first line of a label, or an empty text.
    std::string Line() const;

private:
    void OnFrame() override;

    std::string picture_;
    bool currType = false;
    float size_ = 0; // 1 is its full one
};

/// Shows all names, behind the screens. They keep clear of each other by moving up, and are smaller far away.
class TownNames : public Component {
public:
    static constexpr int Order = 1000; // after the camera

private:
    struct Tag {
        Ref<PersonName> name;
        Ref<stage::Body> body;
        Ref<Label> label;
        Ref<NpcTalkTip> tip;
        glm::vec2 size { 0 }; // of the label
        std::optional<bool> isClear = {}; // of the screen's controls, when that was last looked at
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
    void Place(Tag& tag, glm::vec3 at, bool hasRoom, bool looksAgain) const;

    Ref<stage::Set> town_;
    Ref<Ui> ui_;
    std::vector<Tag> tags_;
    double nextLook_ = 0; // for controls over names: the search takes longer than all else, and names fade anyway
};
