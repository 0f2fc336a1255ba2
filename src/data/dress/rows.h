#pragma once

#include "data/base/row.h"

/// One costume piece for one body part.
struct Base_dress {
    int32_t id = 0, suitId = 0;
    std::string name;
    int32_t quality = 0, part = 0, career = 0, sex = 0;
    std::string property, collectProperty;
    int32_t shopId = 0, achvId = 0, activityId = 0;
    std::string info, info2, urlpic, urlswf;
    int32_t vip = 0, isopen = 0, isPokedex = 0;
    std::string head, gain_buy;
    int32_t gain_exchange = 0, gain_merge = 0, expirydays = 0, resolve_pieces = 0;
    std::string info3, skillid, skill_info;

    bool IsForBody() const { return part == 2; }
    /// Returns false if the costume expires after `expirydays`.
    bool IsForGood() const { return expirydays == -1; }
    const json::object& PropertyData() const;

private:
    Kept<json::object> data_;
};

/// A costume fragment, as lists of rewards and item tips show it.
struct Base_dress_chip {
    int32_t id = 0;
    std::string name, urlPic;
    int32_t quality = 0;
    std::string info;

    Base_dress_chip() = default;
    explicit Base_dress_chip(int32_t did) { SetData(did); }
    /// Copies name, picture and quality from the costume. Does nothing if there is no such costume.
    void SetData(int32_t did);
};

/// The time-limited costume offer, which costs `discount` tenths of `price`. Players get the row with the highest id whose `openlv` they
/// have reached, so the others of the same level never come.
struct Base_dress_discount {
    int32_t id = 0, showpic = 0, discount = 0;
    std::string showaward, award;
    int32_t price = 0;
    std::string info;
    int32_t openlv = 0, passTime = 0;
};

/// A costume as the common item cell shows it.
struct Base_dress_new {
    int32_t id = 0;
    std::string name;
    int32_t quality = 0, sex = 0;
    std::string property;
    int32_t gain_buy = 0, gain_exchange = 0, gain_merge = 0, expirydays = 0, resolve_prices = 0;
    std::string info, info2, info3;
    int32_t urlpic = 0, urlswf = 0, vip = 0, isopen = 0;
};

/// One costume set. Nothing reads `upRate`.
struct Base_dress_suit {
    int32_t id = 0;
    std::string name, career;
    float upRate = 0;

    const std::vector<Ptr<Base_dress>>& Dresses() const;
    void Dresses(std::vector<Ptr<Base_dress>> dresses) { dresses_.Set(std::move(dresses)); }

private:
    Kept<std::vector<Ptr<Base_dress>>> dresses_;
};
