#pragma once
#include "engine/Owner.h"
#include "foundation/Json.h"
#include "shop/StoreScript.h"

// A store for developers and tests that does what a script says. Its book in the data folder holds every payment, written
// before the first answer, so that it outlives the game: what isn't confirmed comes again at each start.
struct StoreBook {
    struct Payment {
        std::string transactionId, productId;
        bool confirmed = false;
        FIELDS(transactionId, productId, confirmed)
    };
    int asked = 0;                                     // purchases: a restart goes on in the script
    std::vector<Payment> payments;
    FIELDS(asked, payments)

    static std::string Path();
    static StoreBook Read();                           // an empty one if there is none
    void Write() const;
};

class ScriptedStore : public PlatformStore, public Owner {
public:
    explicit ScriptedStore(StoreScript script) : script(std::move(script)) {}
    std::string Describe() const override { return "ScriptedStore"; }
    void Open(const std::vector<const InAppProduct*>& products, StoreListener& newListener) override;
    const StoreProduct* GetProduct(const std::string& productId) const override;
    void Buy(const std::string& productId, int request) override;
    void Confirm(const std::string& transactionId) override;

private:
    void Deliver(const StoreBook::Payment& payment, int request);
    const StoreScript script;
    std::map<std::string, StoreProduct> shelf;
    StoreListener* listener = nullptr;
    StoreBook book;
};
