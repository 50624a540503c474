#include "ui/screens/PlacePicture.h"
#include "engine/draw/Atlas.h"
#include "engine/files/Resources.h"
#include "engine/json/JsonValue.h"
#include "player/state/Buildings.h"
#include "ui/helpers/ResourcesHelper.h"

static std::string place = "harbour";
static std::vector<int> unrestoredThere; // ids of buildings

static JsonValue ReadList(const std::string& file) {
    const auto text = Resources::LoadText(file);
    return text ? JsonValue::Parse(*text, file) : JsonValue();
}
void PlacePicture::GoTo(int buildingId, const PlayerBuildings& buildings) {
    const JsonValue places = ReadList("places.json"); // the place of each house, by the house's id
    if (const auto house = static_cast<size_t>(buildingId); house < places.Items().size()) place = places.Items()[house].Text();
    unrestoredThere.clear();
    const JsonValue houses = ReadList("place-houses.json"); // the houses that can be seen in each place
    const JsonValue* here = houses.Find(place);
    for (auto& house : here ? here->Items() : std::vector<JsonValue>()) {
        const int id = static_cast<int>(house.Integer());
        if (buildings.GetState(id) != BuildingState::available) unrestoredThere.push_back(id);
    }
}
void PlacePicture::Show(std::string newMoment) {
    OnDestroyed();
    moment = std::move(newMoment);
    pages = fmt::format("place-{}/{}", place, moment);
    const std::string look = moment == "loading" ? "place-" + place : fmt::format("place-{}-{}", place, moment);
    object->Need<Image>().sprite = ResourcesHelper::LoadSprite(look);
    for (auto& old : std::exchange(houses, {})) old->Destroy();
    for (int house : unrestoredThere) {
        SceneObject& copy = unrestored->object->Copy(transform);
        copy.transform->SetAsFirstSibling();
        copy.Need<Image>().sprite = ResourcesHelper::LoadSprite(fmt::format("{}-{}", look, house));
        copy.SetActive(true);
        houses.push_back(copy);
    }
}
void PlacePicture::OnDestroyed() {
    auto showsIt = [this](const PlacePicture* other) { return other != this && other->pages == pages; };
    if (!pages.empty() && std::ranges::none_of(World::FindAll<PlacePicture>(), showsIt)) Atlas::Unload(pages);
}
