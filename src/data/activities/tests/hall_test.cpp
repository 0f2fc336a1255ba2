#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/activities/records.h"
#include "data/activities/rows.h"
#include "data/base/dbhandle.h"
#include "platform/values/convert.h"
#include "testing/ports.h"

namespace {

class PlanListener : public Component {
public:
    void OnAdd(const Ptr<Base_plan>& plan) { heard += fmt::format("+{} ", plan->id); }
    void OnRemove(const Ptr<Base_plan>& plan) { heard += fmt::format("-{} ", plan->id); }

    std::string heard;
};

}
DESCRIBE(PlanListener)

TEST_F(PortsTest, PlansThatAreNoLongerListedAreOver)
{
    const auto listener = world.Create("Plans")->Add<PlanListener>();
    DataPort::activity->OnAddNewPlan.Add(*listener, &PlanListener::OnAdd);
    DataPort::activity->OnRemoveOldPlan.Add(*listener, &PlanListener::OnRemove);
    DataPort::activity->LoadBasePlan(json::parse(R"([{"id":1},{"id":2,"status":1}])"));
    DataPort::activity->LoadBasePlan(json::parse(R"([{"id":2},{"id":3}])"));
    EXPECT_EQ(listener->heard, "+1 +2 +2 +3 -1 ");
    EXPECT_TRUE(DataPort::activity->IsPlanCanGetPrize(2));
}

TEST_F(PortsTest, TheStaminaGiftWaitsInItsHours)
{
    // A day begins at midnight in the server's time zone (UTC+8), wherever the player is.
    const int32_t midnight = 1'800'000'000 / 86'400 * 86'400 - 8 * 3600;
    const auto activity = DBH().SelectFirstDB<Base_activity>("base_activity", "id = 8");
    const json::value& slot = activity->propertyDataSeven().at("0");
    const int32_t from = values::ParsedInt(slot.at("timeS"));
    Load(R"({ "user_activity_action": { "id": 1, "uid": 7, "status": "0", "lastTime": 0 } })");
    Now(midnight + from);
    EXPECT_FALSE(DataPort::activity->GetActionStatus());
    Now(midnight + from + 1);
    EXPECT_TRUE(DataPort::activity->GetActionStatus());
}
