#pragma once

#include "platform/data.h"

/// A record that fills its members from data of any kind, by their names.
struct BaseData {
    BaseData() = default;
    explicit BaseData(const json::object& data, std::string_view prefix = {}) { InitFromDictionary(data, prefix); }

    /// `prefix` stands before the names in the data. What is missing stays as it was.
    void InitFromDictionary(const json::object& data, std::string_view prefix = {});
    json::object GenerateDictionary() const;

    std::string id = "0";
    int32_t isShow = 0;
};
