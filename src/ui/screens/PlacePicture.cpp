#include "ui/screens/PlacePicture.h"
#include "engine/JsonValue.h"
#include "engine/Resources.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Image.h"

static std::string place = "harbour";

void PlacePicture::GoTo(int buildingId) {
    const auto text = Resources::LoadText("places.json");          // a list, by the ids of the houses
    if (!text) return;
    const JsonValue places = JsonValue::Parse(*text, "places.json");
    if (const auto house = static_cast<size_t>(buildingId); house < places.Items().size()) place = places.Items()[house].Text();
}
void PlacePicture::Show(std::string newMoment) {
    OnDestroyed();
    moment = std::move(newMoment);
    pages = fmt::format("place-{}/{}", place, moment);
    object->Need<Image>().sprite = Sprite::Find(moment == "loading" ? "place-" + place : fmt::format("place-{}-{}", place, moment));
}
void PlacePicture::OnDestroyed() {
    if (!pages.empty()) Atlas::GiveBack(pages);
}
