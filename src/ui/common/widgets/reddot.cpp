#include "ui/common/widgets/reddot.h"

#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "platform/ui/painter.h"

DESCRIBE(RedDot, imgType)
DESCRIBE(RedNodeController, nodeName)
DESCRIBE(RedNode, noteName, firstEnterSet, ckeckFirstEnter, clickOnce, clickAfterUpdate)

RedDot::RedDot()
{
    at = { .free = true, .across = 1, .down = -1 };
    x = -1;
    y = -3;
}

glm::vec2 RedDot::Content(float) { return glm::vec2(imgType == RedNodeImgType::Big ? 22 : 16); }

void RedDot::Paint(theme::Painter& painter)
{
    const auto around = Parent();
    if (isRed_ && !(around && around->grey)) // elements that are locked and grey show no dot
        painter.DrawFrame(theme::Current().FrameOf("dot"), Place());
}

void RedNodeController::OnCreate() { DataPort::redV2->onUpdated.Add(*this, &RedNodeController::Refresh); }

void RedNodeController::SetNodeName(std::string name)
{
    nodeName = std::move(name);
    Refresh();
}

void RedNodeController::UpdateNew(bool isOpen)
{
    isOpen_ = isOpen;
    Refresh();
}

void RedNodeController::Refresh()
{
    const auto service = DataPort::redV2.Get();
    SetRed(isOpen_ && service && service->IsOpen() && service->GetRed(nodeName));
}

/// Listens to the state of the key, and to the clicks that change it.
void RedNode::OnStart()
{
    Port_RedMessage& service = *DataPort::redMessage;
    if (const auto news = service.NewsOf(noteName)) {
        news->changed.Add(*this, &RedNode::OnNewUpdate);
        OnNewUpdate(news->isRed);
    }
    Request();
    if (!clickOnce) // an update would show the dot again that a click has just hidden
        DataPort::redV2->onUpdated.Add(*this, &RedNode::Request);
    if (firstEnterSet && service.HasMark(noteName))
        service.SetMark(noteName, -1); // -1 means that the news have been seen
    if (ckeckFirstEnter || clickOnce || clickAfterUpdate)
        Parent()->click.Add(*this, &RedNode::OnPointerClick);
}

/// Has the service check the key again. The answer arrives in OnNewUpdate.
void RedNode::Request()
{
    if (isOpen_)
        DataPort::redMessage->UpdateWithParts(noteName);
}

void RedNode::UpdateNew(bool isOpen)
{
    isOpen_ = isOpen;
    SetRed(false);
    Request();
}

void RedNode::OnPointerClick()
{
    Port_RedMessage& service = *DataPort::redMessage;
    if (ckeckFirstEnter)
        service.SetPointerDownActive(noteName);
    if (clickOnce)
        service.SetPointerDownOneActive(noteName);
    if (clickAfterUpdate)
        service.OnRedNodeClick(noteName);
}
