#pragma once
#include "engine/Owner.h"
#include "engine/json/Json.h"
#include "shop/StoreScript.h"

// A store for developers and tests that follows a script. It writes every payment into a file in the data folder before it reports the
// result, so that no payment is lost when the game ends: those that aren't confirmed are delivered again at each start.
struct PaymentLog {
    struct Payment {
        std::string transactionId, productId;
        bool confirmed = false;
        FIELDS(transactionId, productId, confirmed)
    };
    int asked = 0; // number of purchases so far; a restarted script continues after them
    std::vector<Payment> payments;
    FIELDS(asked, payments)

    static std::string Path();
    static PaymentLog Read(); // returns an empty log if there is no file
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
    void Deliver(const PaymentLog::Payment& payment, int request);
    const StoreScript script;
    std::map<std::string, StoreProduct> shelf;
    StoreListener* listener = nullptr;
    PaymentLog paymentLog;
};
