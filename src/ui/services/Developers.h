#pragma once

struct AdmModule {
    virtual ~AdmModule() = default;
    virtual bool IsAdm() const { return false; }        // may open the developers' tools
};
struct AbTestModule {
    virtual ~AbTestModule() = default;
    virtual bool CanActivateHourCompetition() const { return false; }
    virtual bool CanActivateWoodenLives() const { return false; }
};
