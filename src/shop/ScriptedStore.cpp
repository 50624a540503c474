#include "shop/ScriptedStore.h"
#include "engine/GlobalRandom.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "engine/json/JsonRecord.h"
#include "shop/Products.h"

JSON_RECORD(PaymentLog)

std::string PaymentLog::Path() { return Files::DataFolder() + "/store-book.json"; }
PaymentLog PaymentLog::Read() {
    const auto text = Files::Read(Path());
    return text ? JsonHelper::Deserialize<PaymentLog>(*text) : PaymentLog();
}
void PaymentLog::Write() const { AtomicWrite(Path(), JsonHelper::SerializeToString(*this), Flush::later); }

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
        paymentLog = PaymentLog::Read();
        listener->OnStoreOpened();
        for (auto& payment : paymentLog.payments)
            if (!payment.confirmed) Invoke(0, [this, payment] { Deliver(payment, 0); });
    });
}

const StoreProduct* ScriptedStore::GetProduct(const std::string& productId) const {
    auto found = shelf.find(productId);
    return found == shelf.end() ? nullptr : &found->second;
}

void ScriptedStore::Buy(const std::string& productId, int request) {
    const StoreScript::Purchase& answers = script.purchases[static_cast<size_t>(paymentLog.asked++) % script.purchases.size()];
    const PaymentLog::Payment payment{fmt::format("scripted-{}-{:08x}", paymentLog.asked, GlobalRandom().NextInt(0, INT32_MAX)), productId};
    if (StoreScript::IsPaid(answers)) paymentLog.payments.push_back(payment);
    paymentLog.Write();
    for (auto& answer : answers)
        if (!answer.atRestart)
            Invoke(answer.after, [this, payment, request, failure = answer.failure] {
                if (failure) listener->OnPurchaseFailed(payment.productId, *failure, request);
                else Deliver(payment, request);
            });
}

void ScriptedStore::Deliver(const PaymentLog::Payment& payment, int request) {
    const StoreProduct* product = GetProduct(payment.productId);
    listener->OnDelivered(
        {product ? *product : StoreProduct{payment.productId, script.currency, {}}, payment.transactionId, "scripted", request});
}

void ScriptedStore::Confirm(const std::string& transactionId) {
    auto payment = std::ranges::find(paymentLog.payments, transactionId, &PaymentLog::Payment::transactionId);
    if (payment == paymentLog.payments.end() || payment->confirmed) return;
    payment->confirmed = true;
    paymentLog.Write();
}
