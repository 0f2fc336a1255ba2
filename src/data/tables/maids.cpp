/*
 * Binds the maid row structs to their tables, where names such as Base_maidExp and base_maid_exp
 * differ in form.
 */
#include "data/tables/maids.h"

#include "data/tables/table.h"

// A misspelt table name still compiles, because it is just a text.
TABLE("base_maid", Base_maid, id, name, preid, nextid, max, openGift, giftNum, spar, highSpar, conSpar, exp, talk1, pic1,
    talk2, pic2, resName)

TABLE("base_maid_exp", Base_maidExp, id, mid, lv, exp, proRole, proPet, talentlv, info)

TABLE("base_maid_other", Base_maidOther, id, speedup, openHigh, openCon)

TABLE("base_maidtalent", Base_maidTalent, id, lv, gold, gift, box, award)
