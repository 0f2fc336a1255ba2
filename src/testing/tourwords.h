#pragma once

#include "testing/tour.h"

class Picture;

namespace tour {

/// One tour on its way. What the device and the servers keep outlives a restart of the client.
class Run {
public:
    explicit Run(const Tour::Settings& settings);
    ~Run();

    void Do(const std::vector<std::string>& words);
    void Start();
    Client& TheClient();
    Ui& TheUi() { return *TheClient().ui; }
    bool ClickText(const std::string& text);
    void Shoot(const std::string& file);
    /// What moves or is covered for a moment is clicked as soon as it can be.
    void Click(const std::string& id);
    /// Every screen that shows, for whoever looks for something else.
    std::string Shown();

    const Tour::Settings& settings;
    std::string before; // what there was when "clean" was first said
    /// Built packs for clients that update themselves.
    std::filesystem::path packs;

private:
    void Show();

    std::filesystem::path folder_;
    server::Local::Settings servers_; // the same addresses after a restart
    std::unique_ptr<Client> client_;
    std::unique_ptr<Picture> picture_;
};

struct Word {
    size_t least, most; // words behind it
    void (*act)(Run& run, const std::vector<std::string>& words);
};
const std::map<std::string, Word>& AllWords();

}
