#pragma once
#include "engine/draw/Label.h"
#include "engine/draw/Screen.h"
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
    // In a tall window there is room for more than a small picture in its middle.
    void Enlarge(float cardsWidth) {
        constexpr float tableWidth = 1000, margin = 40, largest = 1.7f;
        const Vec2 screen = Screen::Size();
        content->SetLocalScale(std::clamp(std::min(screen.y / 1080, screen.x / (std::max(tableWidth, cardsWidth) + 2 * margin)), 1.0f, largest));
    }
};
