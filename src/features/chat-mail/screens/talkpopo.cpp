#include "features/chat-mail/screens/talkpopo.h"

DESCRIBE(TalkPoPoCell, txt)
DESCRIBE(TalkPoPo, setMoveY)

void TalkPoPo::OnCreate()
{
    List::OnCreate();
    cell = "TalkPoPoCell";
    uneven = true;
    cellFor = [](const Any& row) -> std::string {
        const auto said = row.Record<TalkPoPoVo>();
        return said && !said->isLeft ? "TalkPoPoCellRight" : "TalkPoPoCell";
    };
}

void TalkPoPo::addOneData(bool isLeft, const std::string& text)
{
    list_.push_back(New<TalkPoPoVo>(TalkPoPoVo { isLeft, text }));
    Rows(list_);
    BeginAt(int32_t(list_.size()) - 1);
    CancelLater("setMoveY");
    Later(0.1, "setMoveY"); // when the new bubble has got its height
}

/// Scrolls to the latest bubble.
void TalkPoPo::setMoveY() { ScrollToRow(int32_t(list_.size()) - 1); }
