#include "features/chat-mail/server/smalltalk.h"

std::pair<server::Words, server::Words> SmallTalkOf(int64_t number)
{
    static constexpr std::pair<server::Words, server::Words> talks[] {
        { { "Has anybody seen my left boot?", "谁看见我的左脚靴子了？" },
            { "There is one on the lighthouse stairs.", "灯塔楼梯上有一只。" } },
        { { "The fog is so thick that I greeted a post.", "雾太大了，我刚才跟一根柱子打了招呼。" },
            { "Did it greet you back? /0001", "它回礼了吗？/0001" } },
        { { "Fish soup again tonight.", "今晚又是鱼汤。" }, { "I'll bring the bread.", "我带面包来。" } },
        { { "Who can tie a knot that holds?", "谁会打那种不会松的结？" }, { "Ask somebody who still has a boat.", "去问船还在的人。" } },
        { { "The gulls took my breakfast.", "海鸥把我的早饭叼走了。" }, { "They took mine yesterday. /0005", "昨天叼走的是我的。/0005" } },
        { { "I counted forty lanterns from the pier.", "我在码头上数到四十盏灯笼。" },
            { "One of them was the moon.", "其中一盏是月亮。" } },
        { { "My mount won't leave the bakery.", "我的坐骑赖在面包店门口不走。" }, { "Neither will I.", "我也不想走。" } },
        { { "Does anybody play the fiddle?", "有人会拉琴吗？" },
            { "I do, but the neighbours would rather I didn't.", "我会，不过邻居们宁愿我不会。" } },
        { { "I lost three times to the same crab.", "我输给同一只螃蟹三次了。" },
            { "Then it knows you by now. /0001", "那它已经认识你了。/0001" } },
        { { "It smells of rain.", "闻着要下雨了。" }, { "That is my coat, sorry.", "抱歉，那是我的外套。" } },
        { { "What do you read on night watch?", "你们守夜时读什么？" }, { "The names of the ships that pass.", "读来往船只的名字。" } },
        { { "Somebody has painted the bell blue.", "有人把钟涂成了蓝色。" }, { "It sounds better now.", "听起来更好听了。" } },
        { { "My lamp went out halfway home.", "回家路上灯灭了。" },
            { "I saw you. You waved at a barrel.", "我看见了，你还朝一只木桶挥手。" } },
        { { "Is the water warm yet?", "水暖和了吗？" }, { "Ask again in summer.", "夏天再问吧。" } },
        { { "I found a bottle with a letter in it.", "我捡到一个装着信的瓶子。" },
            { "Is it a bill? Mine was a bill.", "是账单吗？我捡到的那封是账单。" } },
        { { "Good morning to everybody who is still up.", "还没睡的各位，早上好。" },
            { "Good night to everybody who got up.", "已经起床的各位，晚安。" } },
        { { "The old cat has chosen a new boat.", "老猫换了一条船住。" }, { "Lucky boat.", "那条船有福了。" } },
        { { "How deep is the harbour?", "港口的水有多深？" }, { "Deeper than my purse.", "比我的钱袋深。" } },
        { { "I am learning to whistle.", "我在学吹口哨。" }, { "We know. /0005", "我们都听见了。/0005" } },
        { { "Thanks to whoever mended my net!", "谢谢帮我补网的人！" }, { "What net? /0000", "什么网？/0000" } },
        { { "The wind turned, and so did my hat.", "风向变了，我的帽子也跟着飞了。" },
            { "It is on the statue. It suits him.", "在雕像头上呢，挺合适的。" } },
        { { "Tea at the long pier, bring a cup.", "长堤有茶喝，自带杯子。" }, { "I'll bring two.", "我带两个。" } },
        { { "Can anybody hear that humming?", "有人听见嗡嗡声吗？" },
            { "The choir is looking for its first note. /0013", "合唱团在找第一个音。/0013" } },
        { { "I dreamt of a staircase under the sea.", "我梦见海底有一道楼梯。" }, { "Up or down?", "往上还是往下？" } },
    };
    return talks[size_t(number) % std::size(talks)];
}
