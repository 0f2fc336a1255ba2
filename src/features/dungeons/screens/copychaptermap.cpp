#include "features/dungeons/screens/copychaptermap.h"

#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "features/dungeons/screens/stageinfo.h"
#include "platform/ui/painter.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

DESCRIBE(CopyPassPointCell, txtPass, selectEff, starBG, flageNormal, flageBoss, stars)
DESCRIBE(CopyChapterMap, road, picked)

CopySelectChapterVO::CopySelectChapterVO(Ptr<Base_copy> row)
    : dataBase(std::move(row))
    , dataUser(DataPort::copy->GetCopyBuyID(dataBase->id))
{
}

CopySelectChapterVO::CopySelectChapterVO(Ptr<User_copy> record)
    : dataBase(record->baseData())
    , dataUser(std::move(record))
{
}

// ---- A stage on the map ----

void CopyPassPointCell::SetData(Ptr<CopySelectChapterVO> stage)
{
    data = std::move(stage);
    const bool isReached = bool(data->dataUser);
    txtPass->text = fmt::format("{}-{}", data->dataBase->part, data->dataBase->pass);
    constexpr std::array spritesNormal { "func/map", "ui/flag", "ui/flame" }, spritesBoss { "ui/crown", "ui/boss", "ui/claw" };
    const size_t type = std::min<size_t>(size_t(std::max(1, data->dataBase->type)), spritesNormal.size()) - 1;
    flageNormal->src = spritesNormal.at(type);
    flageBoss->src = spritesBoss.at(type);
    flageBoss->Shown(data->dataBase->isBoss == 1);
    flageNormal->Shown(data->dataBase->isBoss != 1);
    starBG->Shown(isReached);
    for (size_t i = 0; i < stars.size(); ++i)
        stars[i]->src = StarPicture(isReached && int32_t(i) < data->dataUser->starNum);
    grey = !isReached;
    UpdateSelect();
}

void CopyPassPointCell::UpdateSelect() { selectEff->Shown(data->isSelectPass); }

void CopyPassPointCell::OnClick(const Touch&)
{
    if (!data->dataUser)
        return DataPort::copy->TipNoOpenCopy(data->dataBase->id);
    WeakTip::onClickBtnNext(object, fmt::format("CopyPass{}", data->dataBase->pass)); // an event that tutorials may wait for
    picked(data);
}

// ---- The map ----

void CopyChapterMap::SetData(int32_t copyType, int32_t chapter)
{
    if (copyType != Base_copy::TYPE_HARD || picture_.empty()) // the hard difficulty keeps the picture that is already shown
        picture_ = Picture(copyType, chapter);
    const Ptr<User_copy> last = DataPort::copy->getLastCopy(copyType, /*isComplete=*/0);
    listVO.clear();
    for (const Ptr<Base_copy>& row : DataPort::copy->ListBase(fmt::format("type={} and part={}", copyType, chapter))) {
        const auto& stage = listVO.emplace_back(New<CopySelectChapterVO>(row));
        stage->isSelectPass = last && last->copyID == row->id;
    }
    for (const Ref<CopyPassPointCell>& cell : cells_)
        cell->object->Destroy(When::Now);
    cells_.clear();
    // The places of the stages are a setting in the chapter's own template, so that they fit its picture.
    const auto* own = templates.Setting<std::vector<std::string>>(fmt::format("Map_{}_1", chapter), Class::Of<CopyChapterMap>(), "road");
    places_ = own ? *own : road;
    for (size_t i = 0; i < std::min(listVO.size(), places_.size()); ++i) {
        const Ref<CopyPassPointCell> cell = templates.Make("CopyPassPointCell", world, object)->Find<CopyPassPointCell>();
        if (i == 0)
            cell->object->name = "stage1"; // the name by which tutorials find the first stage
        cell->SetData(listVO[i]);
        cell->picked.Add(*this, &CopyChapterMap::OnPicked);
        cells_.push_back(cell);
    }
    MakeRoads();
}

void CopyChapterMap::UpdateSelect(const CopySelectChapterVO& stage)
{
    for (size_t i = 0; i < cells_.size(); ++i) {
        listVO[i]->isSelectPass = listVO[i]->dataBase->id == stage.dataBase->id;
        cells_[i]->UpdateSelect();
    }
}

/// Calculates the two parts of the road: a bright one up to the furthest stage of the player, and a dark one behind it.
void CopyChapterMap::MakeRoads()
{
    std::vector<glm::vec2> places;
    for (const std::string& place : places_) {
        const auto numbers = values::Split(place, ' ');
        places.push_back(numbers.size() == 2 ? glm::vec2(values::ParseFloat(numbers[0]), values::ParseFloat(numbers[1])) : glm::vec2(0.5f));
    }
    lineOpen_ = lineClose_ = M::Paths::BezierPath::Through(places);
    for (size_t i = 0; i < places.size(); ++i) {
        const bool isStage = i < cells_.size();
        const bool isReached = isStage && listVO[i]->dataUser;
        const bool follows = isReached
            && (listVO[i]->dataBase->IsFirstOfChapter() || i == 0 || (listVO[i - 1]->dataUser && listVO[i - 1]->dataUser->isPass == 1));
        lineOpen_.points[i].isOpen = follows;
        lineClose_.points[i].isOpen = isStage && !follows;
    }
    // The dark part begins at the last reached stage, where the bright one ends.
    for (size_t i = cells_.size(); i-- > 0;) {
        if (i + 1 < cells_.size() && !lineClose_.points[i].isOpen) {
            lineClose_.points[i].isOpen = true;
            break;
        }
    }
    lineOpen_.Compute();
    lineClose_.Compute();
}

/// Moves the symbols of the stages to their places along the road.
void CopyChapterMap::Placed()
{
    Box::Placed();
    const glm::vec2 size(Place().w, Place().h);
    for (size_t i = 0; i < cells_.size(); ++i) {
        const glm::vec2 at = lineOpen_.points[i].position * size;
        cells_[i]->x = at.x - cells_[i]->Place().w / 2;
        cells_[i]->y = at.y - cells_[i]->Place().h / 2;
    }
}

std::string CopyChapterMap::Picture(int32_t copyType, int32_t chapter)
{
    constexpr int32_t pictures = 7;
    return fmt::format("icon/copyselect/BG_{}_1{}", chapter <= pictures ? chapter : 1, copyType == Base_copy::TYPE_ELITE ? "A" : "");
}

/// Draws the chapter's picture, and the two parts of the road as rows of lights.
void CopyChapterMap::Paint(theme::Painter& painter)
{
    painter.DrawBackdrop(picture_, Place());
    const glm::vec2 size(Place().w, Place().h), corner(Place().x, Place().y);
    const auto draw = [&](const M::Paths::BezierPath& line, theme::Light kind, float width, const theme::Color& color) {
        std::vector<theme::Spark> stones;
        for (size_t i = 0; i < line.Sampled().size(); i += 2)
            stones.push_back({ corner + line.Sampled()[i] * size, width, 0, color });
        painter.DrawSparks(kind, stones);
    };
    draw(lineClose_, theme::Light::Dot, 13, theme::Color::Read("#e8ecff90"));
    draw(lineOpen_, theme::Light::Dot, 18, theme::Color::Read("#ffd070"));
}
