#pragma once
#include <string>
#include "commands/core/CommandsModule.h"
#include "ui/App.h"
#include "ui/adm/AdmServices.h"
#include "ui/adm/EditFields.h"
#include "ui/adm/GUITools.h"

// A tab of the console. It exists as long as the console and is drawn again in each frame. It changes the player's state only by
// commands, so that the changes are journaled, saved and synchronised like all others.
class AdmTab {
public:
    AdmTab(App& app, HideAdm hideAdm) : app(app), hideAdm(std::move(hideAdm)) {}
    virtual ~AdmTab() = default;
    virtual std::string GetName() const = 0;
    virtual void OnGuiTab() = 0;

protected:
    template<class Command> void Run(Command command) const { app.commands->ExecuteOrFail(std::move(command)); }
    // Draws buttons, each with its caption, width and action.
    static void Buttons(const std::vector<std::tuple<const char*, float, std::function<void()>>>& buttons) {
        for (auto& [caption, width, action] : buttons)
            if (Gui::Button(caption, {.width = width})) action();
    }
    App& app;
    const HideAdm hideAdm; // closes the console
};
