#include "game/debug/screenshots.h"

#include "core/application.h"
#include "core/log.h"
#include "platform/store/folder.h"
#include "platform/ui/ui.h"
#include "platform/world.h"

DESCRIBE(ScreenShots, CaptureScreenshot, CaptureByCamera)

std::filesystem::path ScreenShots::File() const { return world.Get<store::Folder>().Path() / "image" / "ScreenshotCorvane.png"; }

void ScreenShots::CaptureScreenshot() { Take(*object->Find<Widget>()); }
void ScreenShots::CaptureByCamera() { Take(*world.Find<Ui>()); }

/// Saves a picture of the window without this widget.
void ScreenShots::Take(Widget& hidden) const
{
    const auto& takePicture = world.Get<Application>().takePicture;
    if (!takePicture)
        return;
    hidden.alpha = 0;
    Guard(object.Get(), "a picture of the window", [&] {
        std::filesystem::create_directories(File().parent_path());
        takePicture(File());
        spdlog::info("the picture is {}", File().string());
    });
    hidden.alpha = 1;
}

Routine ScreenShots::CaptureScreenshot2(layout::Rect part)
{
    co_await EndOfFrame();
    const auto& takePart = world.Get<Application>().takePart;
    std::filesystem::create_directories(File().parent_path());
    if (takePart)
        takePart(File(), part);
}
