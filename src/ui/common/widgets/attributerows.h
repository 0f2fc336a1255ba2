#pragma once

#include "data/fights/property.h"
#include "platform/ui/widgets.h"

/// A list of attributes with their names and values. If there are next values, such as those after an upgrade, they are shown in green
/// beside the present ones:
///
///     <AttributeRows id="attributes" gap="4"/>
///     attributes->Show(now, &next);
class AttributeRows : public Column {
public:
    /// Shows the attributes and, unless `next` is null, how they will be at the next stage.
    void Show(const Property& now, const Property* next = nullptr);
    /// The same for names and values that are given as texts, such as those of attributes that Property lacks. `next` may be shorter,
    /// or empty. Attributes that only `next` contains begin at 0.
    virtual void Show(const Property::Texts& now, const Property::Texts& next = {});
};

/// The same for a hero on a screen. Values that change are highlighted for a moment, except right after the list was hidden. While a finger
/// is on the list, a box beside it explains the attributes.
class HeroPropertyInfoController : public AttributeRows {
public:
    using AttributeRows::Show;
    void Show(const Property::Texts& now, const Property::Texts& next = {}) override;

private:
    bool TakesPress() const override { return true; }
    void OnDown(const Touch&) override { PointDown(); }
    void OnUp(const Touch&) override { PointUp(); }
    void OnDisable() override;
    void PointDown();
    void PointUp();
    void TweenEnd();

    Ref<Widget> tipInfo;
    std::vector<Ref<Label>> listTweenText;
    bool isFirst_ = true;
};

/// One line with an attribute. Its template is in ui/AttributeRows.xml.
class AttributeRow : public Row {
public:
    void Show(const std::string& name, const std::string& value, const std::string& next);

    Ref<Label> txtName, txtValue;

private:
    Ref<Label> txtNext;
    Ref<Image> arrow;
};
