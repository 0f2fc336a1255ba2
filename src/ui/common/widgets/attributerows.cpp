#include "ui/common/widgets/attributerows.h"

#include "data/texts/language.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "ui/common/widgets/beside.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(AttributeRows)
DESCRIBE(HeroPropertyInfoController)
DESCRIBE(AttributeRow, txtName, txtValue, txtNext, arrow)

void AttributeRows::Show(const Property& now, const Property* next)
{
    // Battles read poise (`hitRecover`) and speed (`mov`) from the fighter's table row, so growth doesn't change them. Poise is never
    // listed, and speed only where no next stage is compared.
    const auto textsOf = [next](Property set) {
        set.hitRecover = 0;
        set.mov = next ? 0 : set.mov;
        return set.ToDictionary();
    };
    Show(textsOf(now), next ? textsOf(*next) : Property::Texts());
}

void AttributeRows::Show(const Property::Texts& now, const Property::Texts& next)
{
    Property::Texts all = now;
    const auto find = [](const Property::Texts& texts, const std::string& name) {
        return std::ranges::find(texts, name, &std::pair<std::string, std::string>::first);
    };
    for (const auto& [name, value] : next)
        if (find(now, name) == now.end())
            all.emplace_back(name, "0");
    while (Kids().size() < all.size())
        templates.Make("AttributeRow", *this);
    constexpr float between = 24; // the least distance from the values in one column to the names in the next one
    for (size_t i = 0; i < Kids().size(); ++i) {
        Kids()[i]->pad.right = cols > 0 && int32_t(i + 1) % cols != 0 ? std::max(0.f, between - gap) : 0;
        Kids()[i]->Shown(i < all.size());
        if (i >= all.size())
            continue;
        const auto& [name, value] = all[i];
        const auto later = find(next, name);
        static_cast<AttributeRow*>(Kids()[i])->Show(name, value, later == next.end() || later->second == value ? "" : later->second);
    }
}

void AttributeRow::Show(const std::string& name, const std::string& value, const std::string& next)
{
    txtName->text = name;
    txtValue->text = value;
    txtNext->text = next;
    txtNext->Shown(!next.empty());
    arrow->Shown(!next.empty());
}

/// Shows the attributes, and highlights for a moment the values that have changed since the last call.
void HeroPropertyInfoController::Show(const Property::Texts& now, const Property::Texts& next)
{
    std::vector<std::string> before;
    for (Widget* row : Kids())
        before.push_back(row->Shown() ? static_cast<AttributeRow*>(row)->txtValue->text : "");
    AttributeRows::Show(now, next);
    if (std::exchange(isFirst_, false) || !listTweenText.empty())
        return;
    for (size_t i = 0; i < std::min(before.size(), Kids().size()); ++i)
        if (const auto& value = static_cast<AttributeRow*>(Kids()[i])->txtValue; Kids()[i]->Shown() && value->text != before[i])
            listTweenText.push_back(value);
    for (const auto& text : listTweenText) {
        text->color = "#00ff00";
        world.tweens.To(*text, &Widget::scale, glm::vec2(1.15f), .4).Then(*this, [this, text] {
            world.tweens.To(*text, &Widget::scale, glm::vec2(1), .4).Then(*this, [this] { TweenEnd(); });
        });
    }
}

/// Ends the highlighting of changed values.
void HeroPropertyInfoController::TweenEnd()
{
    for (const auto& text : std::exchange(listTweenText, {})) {
        text->color = "";
        text->scale = glm::vec2(1);
    }
}

/// Shows a window that explains the listed attributes.
void HeroPropertyInfoController::PointDown()
{
    using Field = PropertyField;
    constexpr std::pair<Field, const char*> explained[] { { Field::Hp, "attribute/health" }, { Field::Energy, "attribute/energy" },
        { Field::PAtk, "attribute/attack" }, { Field::PDef, "attribute/armour" }, { Field::MAtk, "attribute/magic" },
        { Field::MDef, "attribute/warding" }, { Field::PArP, "attribute/piercing" }, { Field::MArP, "attribute/unravelling" },
        { Field::Crit, "attribute/critical" }, { Field::Tenacity, "attribute/tenacity" }, { Field::Mov, "attribute/speed" } };
    PointUp();
    const auto front = MainController::ContainerFrontTop();
    if (!front)
        return;
    std::vector<std::string> lines;
    for (Widget* row : Kids()) {
        const auto& name = static_cast<AttributeRow*>(row)->txtName->text;
        const auto known = std::ranges::find_if(explained, [&](const auto& each) { return Property::GetFieldName(each.first) == name; });
        if (row->Shown() && known != std::end(explained))
            lines.push_back(fmt::format("<color=#ffd76a>{}</color>  {}", name, M::Language::DebugGet(known->second)));
    }
    if (lines.empty())
        return;
    tipInfo = templates.Make("AttributeTip", world, front)->Find<Widget>();
    for (const std::string& line : lines)
        templates.Make<Label>("AttributeTipLine", *tipInfo)->text = line;
    PutBeside(*tipInfo, *this, /*isToTheRight=*/false);
}

void HeroPropertyInfoController::PointUp()
{
    if (tipInfo)
        tipInfo->object->Destroy();
    tipInfo = nullptr;
}

void HeroPropertyInfoController::OnDisable()
{
    PointUp();
    isFirst_ = true;
    TweenEnd();
}
