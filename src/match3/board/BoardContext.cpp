#include "match3/board/BoardContext.h"

BoardContext BoardContext::WithDefaults() const {
    static BoardPlayer nobody;
    static BoardCommands noCommands;
    static BoardLiveEvents noEvents;
    static BoardScreens noScreens;
    static BoardReports noReports;
    static BoardSounds silence;
    return {player ? player : &nobody,
            commands ? commands : &noCommands,
            liveEvents ? liveEvents : &noEvents,
            screens ? screens : &noScreens,
            reports ? reports : &noReports,
            sounds ? sounds : &silence,
            views};
}
