#pragma once
#include "engine/draw/Canvas.h"
#include "engine/draw/Label.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/screens/CommonPopup.h"

struct App;
struct Reward;

// A screen that gives something to the player. The function For sets a title that names the reason:
//
//     tasks.Enqueue(Templates::Create<SimpleRewardsScreen>().Init(app, rewards, {}).For(TextId::firstTry_title));
class PresentScreen : public CommonPopup {
public:
    Ref<Label> titleTxt; // "Your prize", unless the function For sets another title
    Ref<Transform> content;
    FIELDS_ON(CommonPopup, titleTxt, content)

    template<class Self> Self& For(this Self& self, const TextId0& title) { return self.For(UILocalizedTextData(title.Key())); }
    template<class Self> Self& For(this Self& self, UILocalizedTextData title) {
        LocalizedText::Of(*self.titleTxt).Initialize(std::move(title));
        return self;
    }

protected:
    // The cards are arranged in a row that is `width` wide. In an upright window, more than three cards are arranged in several
    // rows, so that they needn't shrink. Spread makes room for these rows.
    static constexpr float rowHeight = 370;
    static size_t CardsInRow(size_t cards);
    void Spread(Transform& place, size_t cards, float width);

    // Enlarges the whole screen if there is more room than the table and the cards need.
    void Enlarge(float cardsWidth, float moreHeight = 0) {
        auto& canvas = object->Need<Canvas>();
        canvas.room = {std::max(1000.0f, cardsWidth) + 80, 1080 + moreHeight};
        canvas.FitToScreen();
    }

private:
    float apart = 0; // the additional height that Spread has made for further rows
};
