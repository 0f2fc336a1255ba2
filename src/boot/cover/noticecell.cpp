#include "boot/cover/notice.h"

#include "platform/values/numbers.h"

#include <boost/algorithm/string/erase.hpp>
#include <boost/algorithm/string/replace.hpp>

#include <cmath>

DESCRIBE(NoticeCell, m_Text)

namespace {

bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }

}

void NoticeCell::Show(const std::string& val, bool title)
{
    std::string text = val;
    boost::replace_all(text, "[", "<");
    boost::replace_all(text, "]", ">");
    text = GetNumFromString(std::move(text));
    boost::erase_all(text, "<u>");
    boost::erase_all(text, "</u>");
    m_Text->text = text;
    m_Text->font = theme::FontName::Read(title ? "title" : "body");
    m_Text->align = title ? layout::Align::Center : layout::Align::Start;
}

std::string NoticeCell::GetNumFromString(std::string data)
{
    constexpr double share = 0.525; // a text's size in announcements, relative to its size on this screen
    for (size_t at = 0; (at = data.find("px", at)) != data.npos; at += 2) {
        if (at < 2 || !IsDigit(data[at - 1]) || !IsDigit(data[at - 2]) || (at > 2 && IsDigit(data[at - 3])))
            continue;
        data.replace(at - 2, 2, std::to_string(values::ToWhole(values::ParseInt(data.substr(at - 2, 2)) / share)));
    }
    return data;
}

int32_t NoticeCell::GetSize(std::string_view data, int32_t index)
{
    const auto first = std::find_if(data.begin() + std::clamp<int64_t>(std::max(index, 1), 0, int64_t(data.size())), data.end(), IsDigit);
    return int32_t(std::find_if_not(first, data.end(), IsDigit) - first);
}

int32_t NoticeCell::StyleRoundByKeyWord(std::string_view data, std::string_view keyWord)
{
    int32_t count = 0;
    for (size_t at = 0; !keyWord.empty() && (at = data.find(keyWord, at)) != data.npos; at += keyWord.size())
        ++count;
    return count;
}

float NoticeCell::CreateImage(const std::string& picture, float left)
{
    const Ref<Image> image = AddChild<Image>();
    image->src = picture;
    image->at = layout::Anchor::Read("top left");
    image->x = left;
    image->y = -8;
    return image->Wanted().y;
}

void NoticeCell::CreatLine(Ref<Label> text, float width, float leftSize)
{
    if (!text)
        return;
    const Ref<Label> line = text->AddChild<Label>("Underline");
    line->font = text->font;
    line->at = layout::Anchor::Read("top left");
    line->x = leftSize;
    line->text = "_";
    line->text = std::string(size_t(std::max(1.f, std::nearbyint(width / line->Wanted().x))), '_');
}
