#include "data/base/basedata.h"

#include "platform/describe.h"
#include "platform/values/convert.h"

DESCRIBE(BaseData, id, isShow)

void BaseData::InitFromDictionary(const json::object& data, std::string_view prefix)
{
    const auto find = [&](std::string_view name) { return data.if_contains(std::string(prefix).append(name)); };
    if (const json::value* value = find("id"); value && !value->is_null())
        id = values::TextForm(*value);
    if (const json::value* value = find("isShow"); value && !value->is_null()) {
        try {
            isShow = value->is_bool() ? value->get_bool() : values::ParsedInt(*value);
        } catch (const std::exception&) {
            isShow = 0; // the text is no number
        }
    }
}

json::object BaseData::GenerateDictionary() const { return WriteRecord(typeid(BaseData), this).as_object(); }
