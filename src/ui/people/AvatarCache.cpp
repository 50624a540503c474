#include "ui/people/AvatarCache.h"
#include "engine/files/Files.h"
#include "engine/motion/Tween.h"
#include "foundation/Log.h"
#include "player/state/SmallStates.h"
#include "ui/helpers/ResourcesHelper.h"
#include "ui/people/RoundAvatar.h"

static const Log logger = Log::create<AvatarCache>();
static constexpr int tries = 4;
static constexpr size_t largest = 2'000'000; // size limit of a downloaded picture, in bytes
static constexpr float fadeDuration = 0.15f; // seconds

AvatarCache::AvatarCache(size_t downloadCacheSize)
    : downloadCacheSize(std::max<size_t>(downloadCacheSize, 1)),
      http("AvatarCache", tries, Files::DataFolder()) {}

void AvatarCache::LoadAvatarTo(Image& image, const AvatarPic& avatar, SceneObject* hideWhileLoad, SceneObject* showWhileLoad) {
    const int ticket = wanted[&image] = ++lastTicket;
    const bool isAway = std::holds_alternative<AvatarPicUrl>(avatar);
    if (hideWhileLoad) hideWhileLoad->SetActive(!isAway);
    if (showWhileLoad) showWhileLoad->SetActive(isAway);
    if (auto* resource = std::get_if<AvatarPicResource>(&avatar)) {
        image.sprite = ResourcesHelper::LoadSprite(resource->path);
    } else if (auto* file = std::get_if<AvatarPicFile>(&avatar)) {
        const Pixels pixels = RoundAvatar(DecodePicture(Files::Read(file->path).value_or("")));
        image.sprite = pixels.IsEmpty() ? SpriteRef() : SpriteRef(Sprite::FromPixels(pixels, "avatar"));
    } else {
        if (!hideWhileLoad) image.sprite = {};
        Start(Load(image, std::get<AvatarPicUrl>(avatar), hideWhileLoad, showWhileLoad, ticket));
    }
}

// Returns a built-in face for an address. The same address has the same face on every machine.
static int FaceFor(const std::string& url) {
    uint32_t sum = 5381;
    for (const unsigned char c : url) sum = sum * 33 ^ c;
    return static_cast<int>(sum % PlayerSocial::lastAvatar) + 1;
}

Task<> AvatarCache::Load(Ref<Image> image, AvatarPicUrl avatar, Ref<SceneObject> hidden, Ref<SceneObject> shown, int ticket) {
    Pixels pixels;
    try {
        if (!GetFromCache(avatar.url)) {
            if (!IsSafeAddress(avatar.url)) throw ArgumentError("The address isn't https");
            std::string bytes = co_await http.Get(avatar.url, avatar.logRequest);
            if (bytes.size() > largest || DecodePicture(bytes).IsEmpty())
                throw ArgumentError("The downloaded file is no picture, or too large");
            SaveToCache(avatar.url, std::move(bytes));
        }
        pixels = RoundAvatar(DecodePicture(*GetFromCache(avatar.url)));
    } catch (const Error&) {
        logger.info("Unable to load avatar", std::current_exception());
    }
    if (!image || wanted[image.get()] != ticket) co_return;
    image->sprite = pixels.IsEmpty() ? ResourcesHelper::LoadSprite(AvatarPicResource::Embedded(FaceFor(avatar.url)).path)
                                     : SpriteRef(Sprite::FromPixels(pixels, "avatar"));
    if (shown) shown->SetActive(false);
    if (!hidden) co_return;
    hidden->SetActive(true);
    image->color.a = 0;
    Tweens::Fade(image.get(), 1, fadeDuration);
}

const std::string* AvatarCache::GetFromCache(const std::string& url) const {
    const auto found = cache.find(url);
    return found == cache.end() ? nullptr : &found->second;
}
void AvatarCache::SaveToCache(const std::string& url, std::string bytes) {
    if (!cache.contains(url)) {
        for (; cacheKeys.size() >= downloadCacheSize; cacheKeys.pop_front()) cache.erase(cacheKeys.front());
        cacheKeys.push_back(url);
    }
    cache[url] = std::move(bytes);
}
