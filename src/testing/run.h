#pragma once

#include "platform/guard.h"
#include "testing/tourwords.h"

class Picture;
struct WireRequest;

namespace tour {

/// A tour that is being played, as the words of its steps use it. What the device and the servers store survives a restart of the client.
class Run {
public:
    explicit Run(const Tour::Settings& settings);
    ~Run();

    /// Runs one step, and then looks for faults on the screen.
    void Do(const std::vector<std::string>& line);
    /// Throws if Guard has caught an exception, or a request had no answer, since the last call.
    void CheckFailures();
    /// Ignores all failures until now, as they were expected.
    void ForgiveFailures();

    /// Starts the program, or ends it and starts it again on the same device.
    void Start();
    Client& TheClient();
    Ui& TheUi() { return *TheClient().ui; }
    /// Returns the account name of the present player on the local servers.
    std::string Account();

    /// Lets game time pass until the condition is true. If it isn't after `seconds`, the step fails with the text of `instead`.
    void Until(const std::function<bool()>& condition, double seconds, const std::function<std::string()>& instead = {});
    /// Waits a moment, and until no view is moving.
    void Settle();
    /// Repeats `touch` until it no longer throws, but gives up after a while. An element may be moving, or be covered for a moment.
    void Patiently(const std::function<void(int32_t tries)>& touch);
    /// Clicks an element by its id, or a label by its text, as soon as that is possible.
    void Click(const std::string& id);
    /// Returns the text and its translation into the language of the tour.
    std::vector<std::string> Meant(const std::string& text);
    /// Returns a label that shows this text or its translation, or null.
    Ref<Label> FindText(const std::string& text);
    /// Returns all labels that show this text or its translation.
    std::vector<Ref<Label>> FindTexts(const std::string& text);
    /// Returns a list of the visible views, for error messages.
    std::string Shown();
    /// Saves a picture of what is visible now. Only tours with a folder for pictures can do this, since others use plain fonts.
    void Shoot(const std::filesystem::path& file);

    const Tour::Settings& settings;
    /// Whether screens may open by themselves, and guides may point at buttons. It takes effect with the next start.
    bool hasPopups = false;
    int32_t steps = 0; // how many were begun
    bool isOver = false; // the remaining steps aren't played
    std::string before; // what Leftovers returned when a step first used the word `clean`
    /// The folder of built packs, for clients that download updates.
    std::filesystem::path packs;
    /// Tells clients that start from now on that their version is too old.
    bool hasOtherVersion = false;

    /// A request that the client sent to the game server.
    struct Request {
        std::string name;
        json::object parameters;
        bool hasCurtain = false; // touches were blocked until the reply came
    };
    std::vector<Request> requests;
    /// The requests that the last line with a word like `sent` has checked. If several such lines follow each other, they check the same
    /// list.
    struct {
        std::vector<Request> requests;
        int32_t step = -1;
    } asked;
    /// The texts with which the next request of a name is refused, once.
    std::map<std::string, std::string, std::less<>> refusals;

private:
    void Show();
    void Look();
    void Hear(const WireRequest& request);

    std::filesystem::path folder_;
    server::Local::Settings servers_; // keeps the same ports after a restart
    std::unique_ptr<Client> client_;
    std::unique_ptr<Picture> picture_;
    std::vector<std::string> failures_;
    bool hasLanguage_ = false; // the tour's language was chosen; its steps may choose another one later
    std::function<void(const Failure&)> formerListener_;
};

}
