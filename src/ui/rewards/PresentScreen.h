#pragma once
#include "engine/draw/Canvas.h"
#include "engine/draw/Label.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/screens/CommonPopup.h"

struct App;
struct Reward;

// A screen that gives something, and says what for:
//
//     tasks.Enqueue(Templates::Create<SimpleRewardsScreen>().Init(app, rewards, {}).For(TextId::firstTry_title));
class PresentScreen : public CommonPopup {
public:
    Ref<Label> titleTxt;                                // "Your prize", until somebody knows better
    Ref<Transform> content;
    FIELDS_ON(CommonPopup, titleTxt, content)

    template<class Self> Self& For(this Self& self, const TextId0& title) { return self.For(UILocalizedTextData(title.Key())); }
    template<class Self> Self& For(this Self& self, UILocalizedTextData title) {
        LocalizedText::Of(*self.titleTxt).Initialize(std::move(title));
        return self;
    }

protected:
    // On a screen with more room than the table and the cards need, all of it is larger.
    void Enlarge(float cardsWidth) {
        auto& canvas = object->Need<Canvas>();
        canvas.room = {std::max(1000.0f, cardsWidth) + 80, 1080};
        canvas.FitToScreen();
    }
};
