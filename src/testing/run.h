#pragma once

#include "platform/guard.h"
#include "testing/tourwords.h"

class Picture;
struct WireRequest;

namespace tour {

/// A tour that is being played, as its words see it. What the device and the servers keep outlives a restart of the client.
class Run {
public:
    explicit Run(const Tour::Settings& settings);
    ~Run();

    /// Does one step, then looks for faults.
    void Do(const std::vector<std::string>& line);
    /// Throws when something was caught by the guard or found no answer since the last call.
    void CheckFailures();
    /// Whatever has failed until now was to be expected.
    void ForgiveFailures();

    /// Starts the program, or ends it and starts it again on the same device.
    void Start();
    Client& TheClient();
    Ui& TheUi() { return *TheClient().ui; }
    /// The name that the local servers know the present player by.
    std::string Account();

    /// Game time passes until the condition holds. After so many seconds the step fails, with what `instead` says.
    void Until(const std::function<bool()>& condition, double seconds, const std::function<std::string()>& instead = {});
    /// A moment passes, until no view moves.
    void Settle();
    /// Does something again until it no longer throws, but not for ever: what is to be touched may move, or be covered for a moment.
    void Patiently(const std::function<void(int32_t tries)>& touch);
    /// Clicks an element by its id, or a label by its text, as soon as it can be.
    void Click(const std::string& id);
    /// Returns the text and its translation into the language of the tour.
    std::vector<std::string> Meant(const std::string& text);
    /// Whether a label shows that text, or its translation.
    Ref<Label> FindText(const std::string& text);
    /// All labels that do.
    std::vector<Ref<Label>> FindTexts(const std::string& text);
    /// A list of the views that are shown, for messages.
    std::string Shown();
    /// Draws what is shown now. Needs a tour that may draw pictures, since others have plain fonts.
    void Shoot(const std::filesystem::path& file);

    const Tour::Settings& settings;
    /// Whether screens open by themselves, and guides point at buttons. From the next start on.
    bool hasPopups = false;
    int32_t steps = 0; // that were begun
    bool isOver = false; // the rest is not played
    std::string before; // what there was when "clean" was first said
    /// Built packs for clients that update themselves.
    std::filesystem::path packs;
    /// Clients that start from now on are told that they are too old.
    bool hasOtherVersion = false;

    /// A request that the client sent to the game server.
    struct Request {
        std::string name;
        json::object parameters;
        bool hasCurtain = false; // nothing could be touched meanwhile
    };
    std::vector<Request> requests;
    /// What the last line that asked for requests looked at. Lines that ask one after the other look at the same list.
    struct {
        std::vector<Request> requests;
        int32_t step = -1;
    } asked;
    /// What the next request of that name is refused with, once.
    std::map<std::string, std::string, std::less<>> refusals;

private:
    void Show();
    void Look();
    void Hear(const WireRequest& request);

    std::filesystem::path folder_;
    server::Local::Settings servers_; // the same addresses after a restart
    std::unique_ptr<Client> client_;
    std::unique_ptr<Picture> picture_;
    std::vector<std::string> failures_;
    bool hasLanguage_ = false; // a tour may choose another one later
    std::function<void(const Failure&)> formerListener_;
};

}
