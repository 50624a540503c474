#pragma once
#include "engine/Task.h"
#include "ui/adm/AdmServices.h"

class Game;

// Gives the developer console access to the game itself.
class AdmShellImpl : public AdmShell, public Owner {
public:
    explicit AdmShellImpl(Game& game) : game(game) {}
    bool IsAvailable() const override { return true; }
    bool IsDevContent() override;
    void SetDevContent(bool isDev) override;
    void LoadTown(App& app) override;
    AbTestStatus GetAbTest() override;
    void OverrideCohort(int cohort) override;
    void PlayCurtain(std::optional<int> withHintsForLevel) override;
    UITaskRef CreatePopup(App& app, ShellPopup kind, const std::string& text) override;

private:
    Task<> Play(std::optional<int> withHintsForLevel);
    Game& game;
};
