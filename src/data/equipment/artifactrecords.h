#pragma once

#include "data/base/record.h"

struct Base_artifact;
struct Base_artifact_wish;

struct User_artifact : Record<User_artifact> {
    Ptr<Base_artifact> BaseArtifact() const;
    /// Returns how many points of the artifact's disk are activated. The first grade has no disk yet.
    int32_t sort() const;
    Ptr<User_artifact> Copy() const;

    int32_t id = 0, uid = 0, aid = 0, lv = 0;
    std::vector<std::string> spec; // one entry for each point of the disk; "2" if it is activated
    int32_t soul = 0, slv = 0, luck = 0; // the soul points and the soul level
};

struct User_artifact_wish : Record<User_artifact_wish> {
    int32_t id = 0, uid = 0, lv = 0;
    std::string free;
    int32_t time = 0;
};

struct User_artifact_wish_log : Record<User_artifact_wish_log> {
    Ptr<Base_artifact_wish> BaseData() const;

    int32_t id = 0, uid = 0, aid = 0; // `aid` is the id of the wish, not that of the artifact
    int32_t endTime = 0, isGet = 0;
};
