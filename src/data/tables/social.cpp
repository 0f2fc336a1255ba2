/*
 * Describes the rows of flowers, titles, faces and chat tips, each with its table, and those of
 * notes, mails and notices, which have a member list but no table name.
 */
#include "data/tables/social.h"

#include "data/tables/table.h"

// The struct for base_chat_tip is Base_chatTip, so search for both spellings when changing it.
TABLE("base_flower", Base_flower, id, name, openVip, price, give, gain)

TABLE("base_flower_ranking", Base_flower_ranking, id, min, max, award)

TABLE("base_title", Base_title, id, sort, name, type, timeType, genre, info, property, condition, num, prevId, nextId,
    urlPic, orderfunc, eff)

TABLE("base_title_order", Base_title_order, id, genre, orderfunc)

TABLE("base_face", Base_face, id, type, sex, info, anim, iconurl, urlSwf)

TABLE("base_chat_tip", Base_chatTip, id, content)

DESCRIBE(Base_note, id, title, content, breakTime, time_s, time_e, date_s, date_e, isSwitch)

DESCRIBE(Base_mail, id, title, content, prizes, time, startlv, endlv, regtime_s, regtime_e, starttime, endtime, url)

DESCRIBE(Base_notice, id, starttime, endtime, gmtitle, title, content, time)

DESCRIBE(Base_noticeAct, id, pic, openlv, func)
