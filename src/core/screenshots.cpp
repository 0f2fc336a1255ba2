#include "core/screenshots.h"

#include "core/application.h"
#include "core/log.h"
#include "platform/store/folder.h"
#include "platform/ui/widget.h"
#include "platform/world.h"

DESCRIBE(ScreenShots, CaptureScreenshot)

std::filesystem::path ScreenShots::File() const { return world.Get<store::Folder>().Path() / "image" / "ScreenshotCorvane.png"; }

void ScreenShots::CaptureScreenshot()
{
    const auto& takePicture = world.Get<Application>().takePicture;
    if (!takePicture)
        return;
    const Ref<Widget> button = object->Find<Widget>();
    button->alpha = 0;
    Guard(this, "a picture of the window", [&] {
        std::filesystem::create_directories(File().parent_path());
        takePicture(File());
        spdlog::info("the picture is {}", File().string());
    });
    button->alpha = 1;
}
