#pragma once

#include "platform/data.h"

/// Base of records whose members can be filled from a JSON object with the same names.
struct BaseData {
    BaseData() = default;
    explicit BaseData(const json::object& data, std::string_view prefix = {}) { InitFromDictionary(data, prefix); }

    /// Fills the members from `data`, where each name begins with `prefix`. Members without an entry keep their values.
    void InitFromDictionary(const json::object& data, std::string_view prefix = {});
    /// Returns the members as a JSON object.
    json::object GenerateDictionary() const;

    std::string id = "0";
    int32_t isShow = 0;
};
