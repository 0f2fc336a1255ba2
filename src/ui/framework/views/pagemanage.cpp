#include "ui/framework/views/pagemanage.h"

#include <fmt/format.h>

DESCRIBE(PageManage, num, fewest, turned, btnLeft, btnRight, txtPage, OnClickLeft, OnClickRight)

/// Shows a page. A number outside of the list leads to the first or the last one.
void PageManage::Go(int32_t page)
{
    const int32_t pages = PageMax();
    current_ = std::clamp(page, 0, std::max(0, pages - 1));
    txtPage->text = fmt::format("{}/{}", std::min(current_ + 1, pages), pages);
    btnLeft->grey = current_ == 0;
    btnRight->grey = current_ + 1 >= pages;
    turned();
}
