#include "features/equipment/screens/artifacts/point.h"

#include "data/base/rows.h"
#include "data/equipment/artifactrecords.h"
#include "data/equipment/artifactrows.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

DESCRIBE(SuperEquipPointCell, imgPoint, objEff, toggle)
DESCRIBE(SuperEquipPoint, places, aid)

void SuperEquipPointCell::SetContent(theme::Color color, bool isWaiting)
{
    imgPoint->tint = color;
    objEff->Shown(isWaiting);
}

void SuperEquipPointCell::OnChangeToggle(bool isOn)
{
    toggle->Shown(isOn);
    if (isOn)
        superEquipPoint->SelectPoint(index);
}

void SuperEquipPointCell::OnClick(const Touch&)
{
    superEquipPoint->Choose(index);
    OnChangeToggle(/*isOn=*/true);
}

/// Creates the lines and the points of the figure.
void SuperEquipPoint::Create()
{
    if (const auto row = Rows<Base_artifact>().Find(aid))
        for (const std::string& ends : values::Split(row->line))
            AddLine(ends);
    for (const std::string& place : places) {
        const auto point = templates.Make<SuperEquipPointCell>("SuperEquipPointCell", *this);
        point->at = layout::Anchor::Read("center");
        point->x = static_cast<float>(values::ParseInt(values::Entry(place, 0, ':')));
        point->y = static_cast<float>(values::ParseInt(values::Entry(place, 1, ':')));
        point->index = static_cast<int32_t>(points.size());
        point->superEquipPoint = *this;
        points.push_back(point);
    }
}

/// Adds a line between two points. `ends` contains their numbers, such as "1_2".
void SuperEquipPoint::AddLine(const std::string& ends)
{
    const std::vector<int32_t> pair = values::Numbers(ends, '_');
    if (pair.size() != 2 || std::ranges::any_of(pair, [this](int32_t end) { return end < 1 || end > std::ssize(places); }))
        return;
    const auto placeOf = [this](int32_t point) {
        const std::string& place = places[static_cast<size_t>(point) - 1];
        return glm::vec2(values::ParseInt(values::Entry(place, 0, ':')), values::ParseInt(values::Entry(place, 1, ':')));
    };
    const glm::vec2 from = placeOf(pair[0]), way = placeOf(pair[1]) - from, middle = from + way * 0.5f;
    const auto line = templates.Make<Widget>("ArtifactLine", *this);
    line->at = layout::Anchor::Read("center");
    line->x = middle.x;
    line->y = middle.y;
    line->w = std::sqrt(way.x * way.x + way.y * way.y);
    line->turn = std::atan2(way.y, way.x) * 180 / 3.14159265f;
    lines.push_back(line);
    ends_.emplace_back(pair[0] - 1, pair[1] - 1);
}

void SuperEquipPoint::SetData(const Ptr<User_artifact>& _userArtifact, int32_t _curSelectPoint)
{
    constexpr float faint = 0.3f; // the opacity of lines unless both points are active
    userArtifact = _userArtifact;
    if (points.empty())
        Create(); // here, because the screen may still be hidden when the artifact arrives
    if (_curSelectPoint >= std::ssize(points))
        return;
    if (_curSelectPoint != -1)
        curSelectPoint = _curSelectPoint;
    const User_artifact& artifact = *userArtifact;
    const bool isDisk = artifact.lv >= 2; // whether it has stars
    const auto isActive
        // `spec` contains "0", "1" (can be activated) or "2" (active) for each point.
        = [&](int32_t point) { return point < std::ssize(artifact.spec) && artifact.spec[static_cast<size_t>(point)] == "2"; };
    const auto colorOf = [&](bool isLit) {
        return theme::Color::Read(fmt::format("q{}*{}", std::clamp(isLit ? artifact.lv : artifact.lv - 1, 0, 6), isLit ? 1.3 : 0.6));
    };
    for (size_t i = 0; i < points.size(); ++i) {
        const bool isLit = isDisk ? static_cast<int32_t>(i) < artifact.sort() : isActive(static_cast<int32_t>(i));
        const bool isWaiting = !isDisk && i < artifact.spec.size() && artifact.spec[i] == "1";
        points[i]->Shown(i < artifact.spec.size());
        points[i]->SetContent(isDisk ? colorOf(isLit) : theme::Color::Read(isLit ? "gold" : "#46506c"), isWaiting);
    }
    for (size_t i = 0; i < lines.size(); ++i)
        lines[i]->alpha = isDisk || (isActive(ends_[i].first) && isActive(ends_[i].second)) ? 1 : faint;
    Choose(curSelectPoint);
    SelectPoint(curSelectPoint);
}

/// Marks a point as selected, without calling the callback.
void SuperEquipPoint::Choose(int32_t index)
{
    for (const auto& point : points)
        point->toggle->Shown(point->index == index);
}

void SuperEquipPoint::SelectPoint(int32_t index)
{
    curSelectPoint = index;
    if (callBack)
        callBack(index);
}

Ref<Widget> SuperEquipPoint::PointObject(int32_t index) const
{
    return index >= 0 && index < std::ssize(points) ? Ref<Widget>(points[static_cast<size_t>(index)]) : nullptr;
}
