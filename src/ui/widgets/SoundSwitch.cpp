#include "ui/widgets/SoundSwitch.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Settings.h"
#include "ui/App.h"
#include "ui/sound/Sounds.h"

void SoundSwitch::Init(App& newApp) {
    app = &newApp;
    off->object->SetActive(IsMuted());
    btn->onClick.Add(this, [this] {
        const bool mute = !IsMuted();
        if (of == Of::music) {
            Sounds::EnableMusic(!mute);
            app->commands->ExecuteOrFail(MuteMusicCommand{mute});
        } else {
            Sounds::EnableSounds(!mute);
            app->commands->ExecuteOrFail(MuteSoundCommand{mute});
        }
        off->object->SetActive(mute);
    });
}
bool SoundSwitch::IsMuted() const {
    const PlayerSettings& settings = app->player().settings;
    return of == Of::music ? settings.musicMuted : settings.soundsMuted;
}
