#pragma once

#include "data/base/row.h"

/// One localised text by number.
struct Base_language {
    int32_t id = 0;
    std::string ch, language;
};

/// One tip of the loading screen.
struct Base_loadInfo {
    int32_t id = 0;
    std::string info;
    int32_t openLv = 0;
};

/// One text that a screen's help button shows. `eid` is the number by which screens name it.
struct Base_explain {
    int32_t id = 0, zoneid = 0, eid = 0;
    std::string name, content;
};

/// One rule text with its title. The game doesn't use this table: what a "?" explains stands in base_explain.
struct Base_rule {
    int32_t id = 0;
    std::string title, info;
};

/// One row of name parts for random role names, one part per column.
struct Base_name {
    int32_t id = 0;
    std::string name1, name2, name3;
};

/// One forbidden word.
struct Base_name_filter {
    int32_t id = 0;
    std::string fname;
};

/// One command of the debug command tool.
struct Base_GMData {
    int32_t id = 0;
    std::string content;
    int32_t type = 0;
    std::string param, value;
};
