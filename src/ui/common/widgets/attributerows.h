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
    void Show(const Property::Texts& now, const Property::Texts& next = {});
};

/// One line. Its template is in ui/AttributeRows.xml.
class AttributeRow : public Row {
public:
    void Show(const std::string& name, const std::string& value, const std::string& next);

private:
    Ref<Label> txtName, txtValue, txtNext;
    Ref<Image> arrow;
};
