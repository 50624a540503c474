#include "shop/ScriptedStore.h"
#include "engine/AtomicWrite.h"
#include "engine/Files.h"
#include "engine/GlobalRandom.h"
#include "foundation/JsonRecord.h"
#include "shop/Products.h"

JSON_RECORD(StoreBook)

std::string StoreBook::Path() { return Files::DataFolder() + "/store-book.json"; }
StoreBook StoreBook::Read() {
    const auto text = Files::Read(Path());
    return text ? JsonHelper::Deserialize<StoreBook>(*text) : StoreBook();
}
void StoreBook::Write() const { AtomicWrite(Path(), JsonHelper::SerializeToString(*this), Flush::later); }

void ScriptedStore::Open(const std::vector<const InAppProduct*>& products, StoreListener& newListener) {
    listener = &newListener;
    for (auto* product : products) {
        auto price = script.prices.find(product->productId.substr(std::string_view(InAppProducts::prefix).size()));
        const bool isNamed = price != script.prices.end();
        if (isNamed || product != &InAppProducts::zqTest)
            shelf[product->productId] = {product->productId, script.currency, isNamed ? price->second : product->revenueInUsd};
    }
    Invoke(script.ready, [this] {
        if (script.fails) return listener->OnStoreFailed(*script.fails);
        book = StoreBook::Read();
        listener->OnStoreOpened();
        for (auto& payment : book.payments)
            if (!payment.confirmed) Invoke(0, [this, payment] { Deliver(payment, 0); });
    });
}

const StoreProduct* ScriptedStore::GetProduct(const std::string& productId) const {
    auto found = shelf.find(productId);
    return found == shelf.end() ? nullptr : &found->second;
}

void ScriptedStore::Buy(const std::string& productId, int request) {
    const StoreScript::Purchase& answers = script.purchases[static_cast<size_t>(book.asked++) % script.purchases.size()];
    const StoreBook::Payment payment{fmt::format("scripted-{}-{:08x}", book.asked, GlobalRandom().NextInt(0, INT32_MAX)), productId};
    if (StoreScript::IsPaid(answers)) book.payments.push_back(payment);
    book.Write();
    for (auto& answer : answers)
        if (!answer.atRestart)
            Invoke(answer.after, [this, payment, request, failure = answer.failure] {
                if (failure) listener->OnPurchaseFailed(payment.productId, *failure, request);
                else Deliver(payment, request);
            });
}

void ScriptedStore::Deliver(const StoreBook::Payment& payment, int request) {
    const StoreProduct* product = GetProduct(payment.productId);
    listener->OnDelivered(
        {product ? *product : StoreProduct{payment.productId, script.currency, {}}, payment.transactionId, "scripted", request});
}

void ScriptedStore::Confirm(const std::string& transactionId) {
    auto payment = std::ranges::find(book.payments, transactionId, &StoreBook::Payment::transactionId);
    if (payment == book.payments.end() || payment->confirmed) return;
    payment->confirmed = true;
    book.Write();
}
