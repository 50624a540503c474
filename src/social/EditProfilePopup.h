#pragma once
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "social/ProfileParts.h"

// Lets the player choose a name and a face. The Enter key saves, too.
class EditProfilePopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"EditProfilePopup"};
    Ref<Btn> closeBtn, okBtn;
    Ref<TextInput> input;
    Ref<SceneObject> avatarTemplate;
    Ref<ScrollView> faces;
    Ref<GridLayout> avatarContainer;
    Ref<FlyTextAnimator> flyText;
    FIELDS_ON(CommonPopup, closeBtn, okBtn, input, avatarTemplate, faces, avatarContainer, flyText)
    EditProfilePopup& Init(App& newApp, PlayerAvatar& avatar);

    void OnUpdate() override; // fits the faces to the popup's scale, which changes when the window does

private:
    SceneObject& AddEntry();
    void FillDefaultAvatars();
    void FitFingers();
    void SetSocialAvatar(PlayerAvatar& avatar);
    void Choose(int avatar);
    void SaveAndClose();
    App* app = nullptr;
    int avatarId = 1;
    float fingertip = 0; // its size in the popup's own pixels
};
