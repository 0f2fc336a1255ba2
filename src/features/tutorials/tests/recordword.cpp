#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "features/tutorials/model/newbienoserver.h"
#include "net/socketcontroller.h"
#include "platform/values/convert.h"
#include "testing/run.h"

#include <fstream>

/// Records the lessons for players without a server: what the server says to somebody who plays them becomes the table base_newbie. After
/// each change of lessons, missions or early fights it has to be recorded again:
///
///     build/daily/play --tour src/features/tutorials/tests/record.txt
namespace {

/// Answers the client in the server's place, as the offline mode does, and notes each answer.
class Recorder {
public:
    explicit Recorder(tour::Run& run)
        : client_(run.TheClient())
        , player_(client_.game.Find(run.Account()))
    {
        Note("Main.test", {}, client_.servers.Act(player_, "Main.test", {}));
        SocketController::answersOffline = [this](std::string_view api, const json::object& parms, const SocketController::Answered& then) {
            return Answer(api, parms, then);
        };
    }
    ~Recorder() { SocketController::answersOffline = nullptr; }
    Recorder(const Recorder&) = delete;
    Recorder& operator=(const Recorder&) = delete;

    void Write(const std::filesystem::path& file) const
    {
        std::ofstream out(file);
        out << "id\tstep\tstepForLogin\tapi\tparms\treJson\n";
        for (size_t i = 0; i < rows_.size(); ++i) {
            const Row& row = rows_[i];
            out << i + 1 << '\t' << i << '\t' << row.resumes << '\t' << row.api << '\t' << json::serialize(row.parms) << '\t'
                << json::serialize(row.reply) << '\n';
        }
    }

private:
    struct Row {
        std::string api;
        json::object parms, reply;
        size_t resumes; // the step from which a login goes on
    };

    bool Answer(std::string_view api, const json::object& parms, const SocketController::Answered& then)
    {
        if (NewBieNoServer::IsIgnored(api))
            return true;
        const json::object reply = client_.servers.Act(player_, api, parms);
        Note(api, parms, reply);
        json::object loaded = reply;
        SocketController::before(loaded);
        if (then)
            then(reply);
        return true;
    }

    void Note(std::string_view api, const json::object& parms, json::object reply)
    {
        fmt::print("{} {} {} {}\n", DataPort::user->data->teachID, api, json::serialize(parms), json::serialize(reply).substr(0, 300));
        rows_.push_back({ std::string(api), parms, std::move(reply), rows_.size() });
    }

    Client& client_;
    server::Player& player_;
    std::vector<Row> rows_;
};

void Record(tour::Run& run, const tour::Args& args)
{
    const Recorder recorder(run);
    run.Do({ "follow" });
    recorder.Write(args[0]);
}

const tour::Words words { { "record FILE", "does what the forced tutorial points at, and writes the server's answers as base_newbie", Record } };

}
