#include "town/scene/worldmap.h"

#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/heroes/port.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "game/uiviewname.h"
#include "platform/world.h"
#include "town/scene/controllerscene.h"
#include "town/scene/localrolecreater.h"
#include "ui/framework/loading/uisceneloader.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/townontop.h"

#include <fmt/format.h>

DESCRIBE(ControllerMap, page, picture, headImg, titleName, infoText, pageText, leftBtn, rigthBtn, btnGo, btnLeft, btnRight, changeScene,
    closeUI, OnDragEnd)

using M::Language;

void ControllerMap::Travel(const std::string& town, bool showsFilm)
{
    const std::string scene = "scene_" + town;
    UISceneLoader::CreateWithMain(scene, [scene, showsFilm](const Ref<UISceneLoader>& loader) {
        const bool isOff = !showsFilm || TheWorld().Get<Popups>().areOff;
        DataPort::user->CheckPlayPlot(loader, isOff ? "" : fmt::format("plot/{0}/Plot_{0}", scene), [] {
            MainController::PlayBGSound();
            Quorl2::Walk::LocalRoleCreater::OnArrived();
        });
    });
}

void ControllerMap::OnStart()
{
    constexpr int32_t usual = 1, thirdTown = 4; // an ordinary kind of stages, and the chapter that opens the last town
    const Ptr<User_copy> last = DataPort::copy->getLastCopy(usual, /*isComplete=*/0);
    curMapIndex = ControllerScene::Number();
    mapMaxPage = std::max(curMapIndex, last && last->chapter >= thirdTown ? 3 : 2); // A portal may have led the player to the last town.
    headImg->src = "icon/head/" + DataPort::pet->getMainRoleHeadIconURL();
    ShowPage(0);
}

/// Turns to the next page of the map, or to the previous one if `by` is -1.
void ControllerMap::Turn(int32_t by)
{
    if (page->shift.x != 0) // The page is still moving.
        return;
    const int32_t next = std::clamp(curMapIndex + by, 1, mapMaxPage);
    if (std::exchange(curMapIndex, next) != next)
        ShowPage(float(by) * 60);
}

/// Shows the current page, which slides in from the horizontal offset `from`.
void ControllerMap::ShowPage(float from)
{
    picture->src = fmt::format("town/map{}", curMapIndex);
    titleName->text = Language::DebugGet(fmt::format("town/name{}", curMapIndex), {});
    infoText->text = Language::DebugGet(fmt::format("town/info{}", curMapIndex), {});
    pageText->text = fmt::format("{}/{}", curMapIndex, mapMaxPage);
    const bool isHere = curMapIndex == ControllerScene::Number();
    headImg->Shown(isHere);
    btnGo->grey = isHere;
    leftBtn->grey = curMapIndex <= 1;
    rigthBtn->grey = curMapIndex >= mapMaxPage;
    page->shift = { from, 0 };
    world.tweens.To(*page, &Widget::shift, glm::vec2(0), 0.2);
}

void ControllerMap::OnDragEnd(Touch touch)
{
    constexpr float least = 20;
    const float way = touch.start.x - touch.at.x;
    if (std::abs(way) >= least)
        Turn(way > 0 ? 1 : -1);
}

/// Travels to the town on the current page, unless the player is there already.
void ControllerMap::changeScene()
{
    if (curMapIndex != ControllerScene::Number())
        Travel(std::to_string(curMapIndex));
}

void ControllerMap::closeUI() { MainController::CloseUI(UIViewName::SELECTMAP); }
