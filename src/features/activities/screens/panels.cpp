#include "features/activities/screens/panels.h"

#include <map>
#include <stdexcept>

namespace {

/// A map from activity or plan types to what was registered for them. Registering a type twice throws.
template <class T>
class Registry {
public:
    bool Add(int32_t type, T entry)
    {
        if (!entries_.try_emplace(type, std::move(entry)).second)
            throw std::logic_error("two panels for activity or plan type " + std::to_string(type));
        return true;
    }
    const T* Find(int32_t type) const
    {
        const auto found = entries_.find(type);
        return found == entries_.end() ? nullptr : &found->second;
    }
    const std::map<int32_t, T>& All() const { return entries_; }

private:
    std::map<int32_t, T> entries_;
};

/// Returns the templates of the panels in the activity hall.
Registry<std::string>& InHall()
{
    static Registry<std::string> panels;
    return panels;
}

Registry<std::string>& PlanPanels()
{
    static Registry<std::string> panels;
    return panels;
}

Registry<PlanScreen>& PlanScreens()
{
    static Registry<PlanScreen> screens;
    return screens;
}

const std::string& NameOrEmpty(const std::string* name)
{
    static const std::string none;
    return name ? *name : none;
}

}

bool HallPanel(ActivityType type, std::string templateName) { return InHall().Add(int32_t(type), std::move(templateName)); }
const std::string& FindHallPanel(ActivityType type) { return NameOrEmpty(InHall().Find(int32_t(type))); }

std::vector<ActivityType> HallPanels()
{
    std::vector<ActivityType> types;
    for (const auto& [type, name] : InHall().All())
        types.push_back(ActivityType(type));
    return types;
}

bool PlanPanel(PlanType type, std::string templateName) { return PlanPanels().Add(int32_t(type), std::move(templateName)); }
const std::string& FindPlanPanel(PlanType type) { return NameOrEmpty(PlanPanels().Find(int32_t(type))); }

bool PlanView(PlanType type, PlanScreen screen) { return PlanScreens().Add(int32_t(type), std::move(screen)); }
const PlanScreen* FindPlanView(PlanType type) { return PlanScreens().Find(int32_t(type)); }

std::vector<const PlanScreen*> InsidePlanViews()
{
    std::vector<const PlanScreen*> inside;
    for (const auto& [type, screen] : PlanScreens().All())
        if (screen.isInside)
            inside.push_back(&screen);
    return inside;
}
