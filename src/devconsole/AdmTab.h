#pragma once
#include <string>
#include "commands/core/CommandsModule.h"
#include "ui/App.h"
#include "ui/adm/AdmServices.h"
#include "ui/adm/EditFields.h"
#include "ui/adm/GUITools.h"

// A page of the console. It lives as long as that, and draws itself anew in each frame. Whatever it changes of the player's
// state is a command, so that it is journaled, saved and synchronised like any other.
class AdmTab {
public:
    AdmTab(App& app, HideAdm hideAdm) : app(app), hideAdm(std::move(hideAdm)) {}
    virtual ~AdmTab() = default;
    virtual std::string GetName() const = 0;
    virtual void OnGuiTab() = 0;

protected:
    template<class Command> void Run(Command command) const { app.commands->ExecuteOrFail(std::move(command)); }
    // A row of buttons with what each does.
    static void Buttons(const std::vector<std::tuple<const char*, float, std::function<void()>>>& buttons) {
        for (auto& [caption, width, action] : buttons)
            if (Gui::Button(caption, {.width = width})) action();
    }
    App& app;
    const HideAdm hideAdm;                              // closes the console
};
