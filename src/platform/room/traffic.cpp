// The part of Rooms that deals with the objects of a room: their views, calls and states, and the objects that belong to the room.

#include "platform/room/rooms.h"

#include "platform/world.h"

#include <fmt/format.h>

DESCRIBE(RoomView, states)

using namespace room;

namespace {

/// The range of ids for views that are created during the game. All other ids are constants in the code.
constexpr int32_t FirstFreeView = 1000, LastFreeView = 8999;
constexpr int Repeats = 5; // how often an unchanged state is sent again, in case a packet was lost

}

Ref<RoomView> RoomView::Of(const GameObject& object)
{
    if (const Ref<RoomView> found = object.Find<RoomView>())
        return found;
    const Ref<GameObject> parent = object.transform->Parent();
    return parent ? Of(*parent) : nullptr;
}

void RoomView::Id(int32_t id) { world.Get<Rooms>().Register(*this, id); }
int32_t RoomView::Owner() const { return world.Get<Rooms>().OwnerOf(*this); }

/// Returns whether this player owns the view. Outside a room, this is always true.
bool RoomView::IsMine() const
{
    const Rooms& rooms = world.Get<Rooms>();
    return !rooms.IsInRoom() || Owner() == rooms.Me()->number;
}

void RoomView::Give(const Player& to) { world.Get<Rooms>().Send(message::GiveView { viewId_, to.number }); }
void RoomView::AskFor() { world.Get<Rooms>().Send(message::AskForView { viewId_ }); }

Any RoomView::Call(const To& to, const RemoteCall& call, const List& arguments)
{
    return world.Get<Rooms>().Call(*this, to, call, arguments);
}

RoomListener::RoomListener() { world.Get<Rooms>().listeners_.push_back(*this); }

Ref<RoomView> RoomListener::View()
{
    const Ref<RoomView> found = object->Find<RoomView>();
    return found ? found : object->Add<RoomView>();
}

/// Makes a networked object known under this id, and takes the id from any other one. Id 0 only makes it unknown.
void Rooms::Register(RoomView& view, int32_t id)
{
    if (FindView(view.viewId_).Get() == &view)
        views_.erase(view.viewId_);
    view.viewId_ = id;
    view.lastSender_ = 0;
    if (id == 0)
        return;
    if (const Ref<RoomView> other = FindView(id))
        other->viewId_ = 0;
    views_[id] = view;
}

Ref<RoomView> Rooms::FindView(int32_t id) const
{
    const auto found = views_.find(id);
    return found == views_.end() ? nullptr : found->second;
}

int32_t Rooms::NewViewId(int32_t count)
{
    const int32_t first = IsMaster() ? 0 : me_->number * ViewsPerMember;
    int32_t inRow = 0;
    for (int32_t tries = FirstFreeView; tries <= LastFreeView; ++tries) {
        const bool isAtEnd = lastViewId_ < FirstFreeView || lastViewId_ >= LastFreeView;
        lastViewId_ = isAtEnd ? FirstFreeView : lastViewId_ + 1;
        inRow = FindView(first + lastViewId_) ? 0 : isAtEnd ? 1 : inRow + 1;
        if (inRow == count)
            return first + lastViewId_ - count + 1;
    }
    throw std::runtime_error("there are too many networked objects");
}

/// Returns the member who owns a view: the one to whom it was given, or else its creator. The master owns the views of the room and of
/// members who have left.
int32_t Rooms::OwnerOf(const RoomView& view) const
{
    const auto given = owners_.find(view.viewId_);
    const int32_t owner = given == owners_.end() ? view.Creator() : given->second;
    return owner != 0 && Find(owner) ? owner : room_.master;
}

/// Returns whether this player may send a call for this view.
bool Rooms::MaySend(const RemoteCall& call, const RoomView& view) const
{
    return call.sender == Sender::Anyone || (call.sender == Sender::Master ? IsMaster() : view.IsMine());
}

/// Sends a call to the members that `to` names, and runs its handlers here if this player is one of them. Outside a room and offline, it
/// only runs the handlers.
Any Rooms::Call(RoomView& view, const To& to, const RemoteCall& call, const List& arguments)
{
    if (!MaySend(call, view))
        throw std::logic_error(
            fmt::format("only the {} may send {}", call.sender == Sender::Master ? "master" : "view's owner", call.text));
    const bool isAlone = !IsInRoom() || IsOffline();
    const bool isForMe = to.whom == To::All || (to.whom == To::AllViaServer && isAlone)
        || (to.whom == To::Master && (isAlone || IsMaster())) || (to.whom == To::One && to.member == me_->number);
    const bool isForOthers = to.whom == To::All || to.whom == To::Others || !isForMe;
    if (!isAlone && isForOthers) {
        if (view.viewId_ == 0)
            throw std::logic_error(fmt::format("{} is sent for an object that the room doesn't know", call.text));
        Writer packed;
        for (size_t i = 0; i < arguments.size(); ++i)
            packed.Put(arguments[i], call.parameters[i]);
        Send(message::Call { view.viewId_, call.number, to.whom, to.isBuffered, to.member, std::move(packed.bytes) });
    }
    return isForMe ? Run(view, call, arguments, me_) : Any();
}

/// Runs the handlers of a call. Meanwhile, Caller returns its sender.
Any Rooms::Run(RoomView& view, const RemoteCall& call, const List& arguments, const Ptr<Player>& caller)
{
    const Ptr<Player> before = std::exchange(caller_, caller); // restored afterwards, because a handler may make calls itself
    const Any result = lastResult = call.Run(*view.object, arguments);
    caller_ = before;
    return result;
}

/// Runs a remote call that another member has sent. Drops calls for unknown objects or handlers, and all calls while the client is in no
/// room. If the caller has left in the meantime, the handler gets a player without a name instead of null, which would mean a trusted call
/// from this machine.
void Rooms::Take(const message::Call& message)
{
    const RemoteCall* call = RemoteCall::Find(message.number);
    const Ref<RoomView> view = FindView(message.view);
    if (!IsInRoom() || !call || !view)
        return;
    Reader from(message.arguments, &members_);
    List arguments;
    for (const Kind kind : call->parameters)
        arguments.push_back(from.Take(kind));
    from.ExpectEnd();
    const Ptr<Player> member = Find(message.member);
    events_.push_back([=, this, caller = member ? member : New<Player>(Player { message.member })] {
        if (view)
            Run(*view, *call, arguments, caller);
    });
}

/// Called at the end of each frame. Sends states and all messages of the frame.
void Rooms::EndFrame()
{
    if (IsInRoom() && !IsOffline() && world_.clock.RealNow() >= nextStates_)
        WriteStates();
    if (line_)
        line_->Flush();
    MarkUnderway();
}

/// Sends the states of all objects that this player owns.
void Rooms::WriteStates()
{
    const double now = world_.clock.RealNow();
    nextStates_ = std::max(nextStates_ + 1.0 / statesPerSecond, now - 1.0 / statesPerSecond); // missed states aren't made up for
    for (const auto& [id, view] : views_) {
        if (view && view->object->ActiveInScene() && view->IsMine())
            Guard(view.Get(), "WriteState", [&] { WriteState(*view); });
    }
    std::erase_if(views_, [](const auto& entry) { return !entry.second; });
}

/// Sends an object's state, unless it has been the same for a while.
void Rooms::WriteState(RoomView& view)
{
    const bool isOrdered = view.states == States::Ordered;
    const Ref<StateSource> source = view.object->Find<StateSource>();
    if (!source || (isOrdered && IsMaster()))
        return;
    StateWriter to;
    source->WriteState(to);
    view.unchanged_ = to.Bytes() == view.lastState_ ? view.unchanged_ + 1 : 0;
    // after some repeats, an unchanged state is sent only once a second
    if (to.Bytes().empty() || (!isOrdered && view.unchanged_ > Repeats && view.unchanged_ % statesPerSecond != 0))
        return;
    view.lastState_ = to.Bytes();
    const message::State state { view.viewId_, ++view.stateNumber_, isOrdered, 0, to.Bytes() };
    if (isOrdered)
        Send(state);
    else
        line_->SendLatest(view.viewId_, Pack(state));
}

/// Takes over a state. States that are older than the last one are dropped, unless they are from another sender, because each owner of a
/// view numbers its states anew.
void Rooms::Take(const message::State& message)
{
    const Ref<RoomView> view = FindView(message.view);
    if (!view || (!message.isOrdered && view->IsMine()))
        return;
    const bool isNewer = view->lastSender_ != message.sender || static_cast<int16_t>(message.number - view->stateNumber_) > 0;
    if (!isNewer)
        return;
    view->lastSender_ = message.sender;
    view->stateNumber_ = message.number;
    events_.push_back([view, items = message.items] {
        const Ref<StateSource> source = view ? view->object->Find<StateSource>() : nullptr;
        StateReader from(items);
        if (source)
            Guard(view.Get(), "ReadState", [&] { source->ReadState(from); });
    });
}

void Rooms::Take(const message::GiveView& message)
{
    owners_[message.view] = message.member;
    if (const Ref<RoomView> view = FindView(message.view))
        Tell(&RoomListener::OnOwnershipTransferred, view);
}

void Rooms::Take(const message::AskForView& message)
{
    const Ref<RoomView> view = FindView(message.view);
    const Ptr<Player> by = Find(message.member);
    if (view && by)
        Tell(&RoomListener::OnOwnershipAsked, view, by);
}

Ref<GameObject> Rooms::Make(const std::string& what, const glm::vec3& position, const glm::quat& rotation, const List& data)
{
    if (!IsMaster())
        throw std::logic_error("only the master makes objects of the room's own");
    const Ref<GameObject> object = objects.make(what, position, rotation);
    if (!object)
        return nullptr;
    const auto views = object->FindAll<RoomView>(Look::Everywhere);
    const message::Make made { NewViewId(static_cast<int32_t>(views.size())), static_cast<uint8_t>(views.size()), what, position, rotation,
        data };
    if (IsInRoom() && !IsOffline())
        Send(made);
    Settle(*object, made);
    return object;
}

/// Creates an object that the master has created.
void Rooms::Take(const message::Make& message)
{
    if (!IsInRoom())
        return;
    events_.push_back([this, message] {
        if (const Ref<GameObject> object = objects.make(message.what, message.position, message.rotation))
            Settle(*object, message);
    });
}

/// Sets the ids and the data of a new object's views, and then activates the object, so that its callbacks can use them.
void Rooms::Settle(GameObject& object, const message::Make& made)
{
    int32_t id = made.view;
    for (const Ref<RoomView>& view : object.FindAll<RoomView>(Look::Everywhere)) {
        view->Id(id++);
        view->data = made.data;
        view->madeAs_ = made.view;
    }
    object.Active(true);
}

void Rooms::Unmake(GameObject& object)
{
    const auto views = object.FindAll<RoomView>(Look::Everywhere);
    if (!views.empty() && IsInRoom() && !IsOffline())
        Send(message::Unmake { views[0]->madeAs_, static_cast<uint8_t>(views.size()) });
    objects.remove(object);
}

void Rooms::Take(const message::Unmake& message)
{
    events_.push_back([this, id = message.view] {
        if (const Ref<RoomView> view = FindView(id))
            objects.remove(*view->object);
    });
}
