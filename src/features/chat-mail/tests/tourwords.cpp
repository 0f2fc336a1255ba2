#include "features/chat-mail/screens/talkpopo.h"
#include "platform/ui/templates.h"
#include "testing/run.h"
#include "ui/common/getway/tipgoto.h"

static const tour::Words words {
    { "bubbles TEXT ...", "these texts in speech bubbles, in turn on the left and on the right",
        [](tour::Run& run, const tour::Args& texts) {
            const auto talk = templates.Make<TalkPoPo>("TalkPoPo", *run.TheUi().transform);
            for (size_t i = 0; i < texts.size(); ++i)
                talk->addOneData(i % 2 == 0, texts[i]);
            run.Settle();
        } },
    { "worldnews TEXT", "a strip tells it for half a minute, with a button that leads there",
        [](tour::Run& run, const tour::Args& news) {
            TipGoto::Show(New<TipGotoData>(news[0], 30));
            run.Settle();
        } },
};
