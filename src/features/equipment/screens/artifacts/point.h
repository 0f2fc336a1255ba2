#pragma once

#include "platform/ui/widgets.h"

struct User_artifact;

/// A point in the figure of an artifact. The player can select it.
class SuperEquipPointCell : public Box {
public:
    /// Sets the colour, which shows the point's state. With `isWaiting` the point glows, because it can be activated.
    void SetContent(theme::Color color, bool isWaiting);
    /// Shows whether the point is selected. A selected point is also reported to the figure to which it belongs.
    void OnChangeToggle(bool isOn);

    int32_t index = 0;

private:
    friend class SuperEquipPoint;
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override;

    Ref<Image> imgPoint;
    Ref<Widget> objEff, toggle;
    Ref<class SuperEquipPoint> superEquipPoint;
};

/// The figure of an artifact: its points, connected by lines. Each artifact has a different one.
class SuperEquipPoint : public Box {
public:
    /// Shows an artifact and selects a point. If `_curSelectPoint` is -1, the selection doesn't change.
    void SetData(const Ptr<User_artifact>& _userArtifact, int32_t _curSelectPoint);
    void SelectPoint(int32_t index);
    Ref<Widget> PointObject(int32_t index) const;
    Ref<Widget> PointObj() const { return PointObject(curSelectPoint); }

    std::function<void(int32_t)> callBack; // called when a point is selected, with its index

private:
    friend class SuperEquipPointCell;
    void Create();
    void AddLine(const std::string& ends);
    void Choose(int32_t index);

    std::vector<std::string> places; // positions such as "120:40", relative to the middle
    int32_t aid = 1;
    std::vector<Ref<SuperEquipPointCell>> points;
    std::vector<Ref<Widget>> lines;
    std::vector<std::pair<int32_t, int32_t>> ends_; // for each line: the indices of the points that it connects
    Ptr<User_artifact> userArtifact;
    int32_t curSelectPoint = 0;
};
