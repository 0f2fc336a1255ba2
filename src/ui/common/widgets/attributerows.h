#pragma once

#include "data/base/property.h"
#include "platform/ui/widgets.h"

/// Attributes by name and value, each on a line of its own; beside them, in green, what they will be:
///
///     <AttributeRows id="attributes" gap="4"/>
///     attributes->Show(now, &next);
class AttributeRows : public Column {
public:
    void Show(const Property& now, const Property* next = nullptr);
    /// Names and values as texts, for attributes that are no Property. `next` may be shorter, or empty.
    virtual void Show(const Property::Texts& now, const Property::Texts& next = {});
};

/// The same for a hero on a screen: values that change light up and swell for a moment. The first ones after it was hidden don't.
class HeroPropertyInfoController : public AttributeRows {
public:
    using AttributeRows::Show;
    void Show(const Property::Texts& now, const Property::Texts& next = {}) override;

private:
    void OnDisable() override;
    void TweenEnd();

    std::vector<Ref<Label>> listTweenText;
    bool isFirst_ = true;
};

/// One line. Its template is in ui/AttributeRows.xml.
class AttributeRow : public Row {
public:
    void Show(const std::string& name, const std::string& value, const std::string& next);

    Ref<Label> txtValue;

private:
    Ref<Label> txtName, txtNext;
    Ref<Image> arrow;
};
