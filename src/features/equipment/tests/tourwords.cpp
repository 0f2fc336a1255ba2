#include "features/equipment/screens/materialinterface.h"
#include "platform/values/lists.h"
#include "testing/run.h"
#include "ui/framework/cells/commoncelldata.h"

/// The furnace's window is filled by whoever opens it.
static const tour::Words words { { "furnace AWARDS", "the window that fills the furnace offers these things",
    [](tour::Run& run, const tour::Args& args) {
        std::vector<FurnaceMaterial> materials;
        for (const std::string& award : values::Split(args[0]))
            materials.push_back({ New<CommonCellData>(award), 2 });
        run.TheUi().object->FindAll<MaterialInterface>().at(0)->displayMaterials(materials, New<MaterialInterface::Materials>());
        run.Settle();
    } } };
