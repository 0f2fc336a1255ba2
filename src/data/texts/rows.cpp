#include "data/texts/rows.h"

#include "data/base/table.h"

TABLE("base_language", Base_language, id, ch, language)

TABLE("base_loadInfo", Base_loadInfo, id, info, openLv)

TABLE("base_explain", Base_explain, id, zoneid, eid, name, content)

TABLE("base_rule", Base_rule, id, title, info)

TABLE("base_name", Base_name, id, name1, name2, name3)

TABLE("base_name_filter", Base_name_filter, id, fname)

TABLE("base_GMData", Base_GMData, id, content, type, param, value)
