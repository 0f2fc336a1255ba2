#include "testing/run.h"
#include "ui/mainscreen/cameraplayerinfo.h"

static const tour::Words words {
    { "crowd NAME ...", "touches the figures of these players in town, who stand behind each other",
        [](tour::Run& run, const tour::Args& names) {
            std::vector<int32_t> uids;
            for (const std::string& name : names)
                uids.push_back(run.TheClient().game.Named(name).Uid());
            CameraPlayerInfo::Tap(uids);
            run.Settle();
        } },
};
