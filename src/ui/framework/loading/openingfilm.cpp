#include "core/above/plots.h"
#include "core/above/town.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "net/socketcontroller.h"
#include "platform/gameobject.h"
#include "ui/framework/loading/uisceneloader.h"

// The part of UserPort that needs the loading screen.

void UserPort::CheckPlayPlot(Ref<UISceneLoader> loader, const std::string& plotId, std::function<void()> onCompleted)
{
    const auto row = GetBasePlot(plotId);
    if (!row || IsExistPlotId(std::to_string(row->id)) || !above::plots->Has(plotId)) {
        if (onCompleted)
            onCompleted();
        return;
    }
    above::town->ShowJoystick(false);
    const auto wait = [loader](bool waits) {
        if (loader)
            loader->onCompleteWait = waits;
    };
    wait(/*waits=*/true);
    above::plots->Play(
        plotId, [wait] { wait(/*waits=*/false); },
        [wait, id = row->id, onCompleted] {
            wait(/*waits=*/false); // needed if the film couldn't begin
            above::town->ShowJoystick(true);
            if (const Ptr<User> user = DataPort::user->data)
                user->plotid.push_back(std::to_string(id)); // noted here already, because the server's reply may take a while
            SocketController::api("Plot.update", { { "id", id } });
            if (onCompleted)
                onCompleted();
        });
}
