#pragma once
#include "engine/draw/Label.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/tasks/UITaskManager.h"

// The popup before a level.
class DemoPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"DemoPopup"};
    DemoPopup& Init(int level);
    Listeners<> onPlay;
    FIELDS_ON(CommonPopup, title, closeBtn, playBtn)

private:
    Ref<Label> title;
    Ref<Button> closeBtn, playBtn;
};

// The town behind it, whose button opens it.
class DemoTown : public Component {
public:
    void OnCreated() override;
    void OnStarted() override { Open(); }
    FIELDS(levelBtn)

private:
    void Open() { tasks.Enqueue(Templates::Create<DemoPopup>().Init(12)); }
    Ref<Button> levelBtn;
    UITaskManager tasks{*this};
};
