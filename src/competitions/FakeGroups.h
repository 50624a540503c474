#pragma once
#include <map>
#include "competitions/GroupService.h"

// Stores groups on this device. Each kind of event has a file of its own, with one table for each event.
class FakeGroupFile {
public:
    FakeGroupFile(const App& app, std::string name) : app(app), name(std::move(name)) {}

    struct Group {
        int id = 0;                         // the event's id
        std::optional<std::string> groupId; // empty for tournaments
        GroupTable rows;                    // including the player's row
        FIELDS(id, groupId, rows)
    };
    Group* Find(int eventId);
    bool Set(Group group); // true: the file has changed
    void Clear(int eventId);

private:
    std::string Path() const;
    void Read();
    bool Save();
    const App& app;
    std::string name;
    std::optional<std::vector<Group>> groups; // none: not read yet
    std::string saved;
};

// Replaces the game server for events that aren't on any server. Events of the game's calendar have rivals that move (Rivals.h);
// the rows of an event made in the console stay as a developer sets them.
class FakeGroupService : public GroupService {
public:
    FakeGroupService(App& app, const BundleEventMeta& meta, FakeGroupFile& file) : GroupService(app, meta), file(file) {}
    std::string Describe() const override { return "FakeGroupService"; }

    GroupTable GetSortedTable(const std::string& groupId, int playerScore) const override;
    Task<GroupTable> LazyUpdateScoreTable(std::string groupId, int playerScore, TableRefresh refresh) override;
    Task<std::string> InitGroup() override;
    Task<> SendTrackedData(std::string, std::vector<ScoreStamp>) override { co_return; }

    void SetTable(GroupTable rows); // the rows may be in any order
    void ClearTable() { file.Clear(happeningMeta.id); }
    GroupTable Rows() const;
    void FillFakeGroup(int cheaters, bool selfCheater);
    void AdmEditFakeGroup(int maxScore); // draws the controls with which developers edit the group

private:
    int OwnScore() const;
    std::optional<DateTime> GroupStart() const;
    DateTime RivalsMoveUntil() const; // now, or the time at which the player's boat finished
    void MoveRivals();
    void UpdateSelfScore(int playerScore);
    CompetitionTableRow OwnRow(int playerScore) const;
    FakeGroupFile& file;
};
