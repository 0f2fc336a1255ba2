/*
 * Binds the columns of the social tables and the keys of the JSON records to the fields of the
 * structs in rows.h. The names listed here must match the fields, and those given without a
 * separate key also serve as the key, so renaming a field changes what is read.
 */
#include "data/social/rows.h"

#include "data/base/keys.h"
#include "data/base/table.h"

TABLE("base_flower", Base_flower, id, name, openVip, price, give, gain)

TABLE("base_flower_ranking", Base_flower_ranking, id, min, max, award)

TABLE(
    "base_title", Base_title, id, sort, name, type, timeType, genre, info, property, condition, num, prevId, nextId, urlPic, orderfunc, eff)

TABLE("base_title_order", Base_title_order, id, genre, orderfunc)

TABLE("base_face", Base_face, id, type, sex, info, anim, iconurl, urlSwf)

TABLE("base_chat_tip", Base_chatTip, id, content)

RECORD(Base_note)
{
    KEYS(Int, id);
    KEYS(Text, title, content);
    KEYS(Int, breakTime, time_s, time_e);
    // Here `starttime` and `endtime` are texts under other field names; in Base_mail and
    // Base_notice the same keys are numbers.
    KEY("starttime", Text, date_s);
    KEY("endtime", Text, date_e);
    KEYS(Bool, isSwitch);
}

RECORD(Base_mail)
{
    REQUIRED(ParsedInt, id);
    REQUIRED(Text, title, content, prizes);
    REQUIRED(ParsedInt, time, startlv, endlv, regtime_s, regtime_e, starttime, endtime);
    KEYS(TextForm, url);
}

RECORD(Base_notice)
{
    REQUIRED(ParsedInt, id, starttime, endtime);
    REQUIRED(TextForm, gmtitle, title, content);
    REQUIRED(ParsedInt, time);
}

RECORD(Base_noticeAct)
{
    REQUIRED(Int, id);
    REQUIRED(Text, pic);
    REQUIRED(Int, openlv);
    REQUIRED(Text, func);
}
