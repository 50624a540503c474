#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/ui/TextInput.h"
#include "tests/app/GameWorld.h"
#include "tests/helpers/Hand.h"
#include "tools/shot/Stage.h"

// A player taps whatever looks like a part of a button: also the texts, marks and pictures that lie on it, and what sticks out of it. This
// test looks at all templates, with the same data as in ./run shot, and finds the parts from which a tap doesn't reach their button. It
// also finds buttons that do nothing.

namespace {

// Parts for which that is right, by a part of their path.
constexpr std::string_view exceptions[] = {
    "BankPopup/root/content/edge/coinsPane/icon", // has a tap area of its own, for developers
    "GemFeverTab/held/pegs",                      // clothes pegs, which only hold the card
    "LevelOfTheDayStep/today/end",                // a plank that reaches into the next day, which takes the tap
    "PiggyPopup/root/content/timer",              // in front of the pig, which only wobbles
    "highlights/area/pointer",                    // an arrow of a lesson, in which only the highlighted object takes taps
    "/sill",                                      // the window sill behind a price
    "startIcon/gold",                             // only one of the chests is shown
    "WinScreen/safe/top/coinsPane",               // a tap anywhere continues
};

// As long as this exists, the pointer hits everything that can be seen, also what normally lets taps through.
class EverythingTakesTaps {
public:
    EverythingTakesTaps() {
        for (Transform* root : World::Roots()) {
            for (auto* group : root->object->GetAllInChildren<CanvasGroup>()) Change(group->blocksRaycasts, true);
            for (auto* drawable : root->object->GetAllInChildren<Drawable>()) Change(drawable->raycastTarget, true);
            for (auto* image : root->object->GetAllInChildren<Image>()) Change(image->tapThreshold, 0.5f); // except transparent corners
        }
    }
    ~EverythingTakesTaps() {
        for (auto& undo : undos) undo();
    }

private:
    template<class T> void Change(T& field, T value) {
        undos.push_back([&field, before = std::exchange(field, value)] { field = before; });
    }
    std::vector<std::function<void()>> undos;
};

bool IsOnCanvas(const SceneObject& object) { return CastTo<RectTransform>(*object.transform); }
Rect PlaceOf(const SceneObject& object) { return object.GetRectTransform().WorldRect(); }
float AreaOf(const SceneObject& object) { return PlaceOf(object).width * PlaceOf(object).height; }

// The button or text field that takes the taps on this object. Veils and backgrounds also take taps, but are much larger.
const SceneObject* ButtonOf(SceneObject* object) {
    const SceneObject* field = Pointer::HandlerFor<KeyHandler>(object);
    const SceneObject* taker = field ? field : Pointer::HandlerFor<PointerClickHandler>(object);
    return taker && AreaOf(*taker) < Screen::Size().x * Screen::Size().y / 4 ? taker : nullptr;
}

bool IsOnLetters(const Label& label, Vec2 place) { // the rectangle of a text is often much larger than its letters
    const Rect box = label.GetRectTransform().LocalRect();
    const Vec2 size = label.PreferredSize(label.wrap ? box.width : 1e9f) * (label.ShownSize() / label.Look().size);
    const Vec2 low{box.x + (box.width - size.x) * static_cast<float>(label.align) / 2,
                   box.Top() - size.y - (box.height - size.y) * static_cast<float>(label.valign) / 2};
    return Rect{low.x, low.y, size.x, size.y}.Contains(label.transform->LocalPoint(place));
}
// Everything that can be seen at this place or is covered there, topmost first. Needs EverythingTakesTaps.
std::vector<Drawable*> PicturesAt(Vec2 place) {
    auto found = Pointer::HitsAt(place);
    std::erase_if(found, [&](const Drawable* picture) {
        auto* label = dynamic_cast<const Label*>(picture);
        return picture->color.a * CanvasGroup::At(picture->transform).alpha < 0.5f || (label && !IsOnLetters(*label, place));
    });
    return found;
}

struct Part {
    const SceneObject *object, *button;
    std::vector<Vec2> places; // where nothing covers it
};

// What isn't inside a button can belong to a button beside it: a mark that lies on the button, or the button's frame.
const SceneObject* OwnerOf(SceneObject& picture, const std::vector<const SceneObject*>& buttons) {
    if (const SceneObject* own = ButtonOf(&picture)) return own;
    auto owner = std::ranges::find_if(buttons, [&](const SceneObject* button) {
        const Rect common = PlaceOf(*button).Intersection(PlaceOf(picture));
        const Transform* parent = button->transform->Parent();
        return parent && picture.transform->IsBelow(*parent) && common.width * common.height > 0.4f * AreaOf(picture);
    });
    return owner == buttons.end() ? nullptr : *owner;
}

std::vector<const SceneObject*> FindButtons() {
    std::vector<const SceneObject*> buttons;
    for (Transform* root : World::Roots())
        for (auto* place : root->object->GetAllInChildren<RectTransform>())
            if (ButtonOf(place->object) == place->object) buttons.push_back(place->object);
    return buttons;
}
std::vector<Part> FindParts(const SceneObject& screen) {
    const EverythingTakesTaps everything;
    const auto buttons = FindButtons();
    std::vector<Part> parts;
    for (auto* picture : screen.GetAllInChildren<Drawable>()) {
        SceneObject& object = *picture->object;
        Part part{&object, IsOnCanvas(object) ? OwnerOf(object, buttons) : nullptr, {}};
        if (!part.button) continue;
        const Rect area = PlaceOf(object);
        for (float x = 1; x < 16; x += 2)
            for (float y = 1; y < 16; y += 2) {
                const Vec2 place{area.x + area.width * x / 16, area.y + area.height * y / 16};
                const auto pictures = PicturesAt(place);
                if (!pictures.empty() && pictures[0] == picture) part.places.push_back(place);
            }
        parts.push_back(std::move(part));
    }
    return parts;
}

bool Reaches(Vec2 tap, const SceneObject& button) {
    const auto hits = Pointer::HitsAt(tap);
    const SceneObject* taker = hits.empty() ? nullptr : ButtonOf(hits[0]->object);
    return taker && taker->transform->IsBelow(*button.transform);
}

void FindHidden(SceneObject& object, std::vector<SceneObject*>& hidden) {
    if (!object.IsActive()) return hidden.push_back(&object);
    for (Transform* child : object.transform->Children()) FindHidden(*child->object, hidden);
}
// Marks that are shown only sometimes, such as a check mark. What covers the middle of a button is no mark, but shown instead of the
// button.
std::vector<SceneObject*> FindHiddenMarks() {
    std::vector<SceneObject*> marks;
    for (Transform* root : World::Roots()) FindHidden(*root->object, marks);
    const auto buttons = FindButtons();
    std::erase_if(marks, [&](const SceneObject* mark) {
        const auto parts = mark->GetAllInChildren<RectTransform>(true);
        return std::ranges::any_of(buttons, [&](const SceneObject* button) {
            return std::ranges::any_of(parts, [&](auto* part) { return part->WorldRect().Contains(PlaceOf(*button).Center()); });
        });
    });
    return marks;
}

}

TEST_CASE("A tap on any visible part of a button presses the button, and each button does something") {
    GameWorld world;
    std::set<std::string> lost, dead;
    auto check = [&](const SceneObject& screen) {
        for (auto& [object, button, places] : FindParts(screen)) {
            const std::string path = object->Path();
            if (std::ranges::any_of(exceptions, [&](auto part) { return path.contains(part); })) continue;
            if (!std::ranges::all_of(places, [&](Vec2 place) { return Reaches(place, *button); })) lost.insert(path);
        }
    };
    for (auto& name : Resources::TemplatePaths())
        for (auto [width, height] : {std::pair(2560, 1080), {1080, 1920}}) {
            Stage stage(name, width, height);
            for (float seconds : {6.0f, 1.2f}) { // until popups have opened; until things that swing are in another place
                world.Run(seconds);
                for (Transform* root : World::Roots()) check(*root->object);
            }
            const auto* popup = World::FindFirst<BasePopup>();
            if (popup && popup->State() != UITaskState::created) dead.merge(Hand::DeadButtons()); // others have no sample data
            for (SceneObject* mark : FindHiddenMarks()) {
                mark->SetActive(true);
                check(*mark);
                mark->SetActive(false);
            }
        }
    CHECK(lost == std::set<std::string>{});
    CHECK(dead == std::set<std::string>{});
    CHECK(world.TakeErrors() == std::vector<std::string>(2, "TownMain in TownMain: TownManager is not found on scene")); // in both sizes
}
