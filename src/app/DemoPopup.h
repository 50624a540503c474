#pragma once
#include "engine/draw/Canvas.h"
#include "engine/draw/Label.h"
#include "engine/ui/Selectable.h"

// The popup before a level. It bounces in, and ends with a tap on one of its two buttons.
class DemoPopup : public Component {
public:
    void SetLevel(int number);
    void Close();
    Listeners<> onPlay;

    void OnCreated() override;
    FIELDS(root, blackVeil, title, closeBtn, playBtn)

private:
    Ref<CanvasGroup> root;
    Ref<Image> blackVeil;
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
    void Open();
    Ref<Button> levelBtn;
    Ref<DemoPopup> popup;
};
