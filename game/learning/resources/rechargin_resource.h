#pragma once

#include <memory>
#include <string>

#include "engine/core/value.h"

namespace game {

/// A resource that refills over time. All it keeps is the moment at which it will be full again, in seconds since 1970,
/// which is saved as id + "_recharge_time". The store has, each frame afresh, id + ".isNotFull", ".value", the number
/// of charges as text, and ".seconds", the time to the next one as in "3 : 05".
class RecharginResource {
public:
    /// An event of the shared dispatcher.
    static constexpr std::string_view CHANGE = "RechargingResource.CHANGE";

    /// It lives as long as the store, whose keys it computes.
    static std::shared_ptr<RecharginResource> Create(const std::string& resourceID);

    int maxValue = 5;
    int perChargeTimeSeconds = 1800;
    /// The key of the moment.
    std::string id;

    int timeWhenFullEpochSeconds() const;
    bool IsFull() const;
    engine::Value isNotFull() const { return !IsFull(); }
    int value() const;
    engine::Value GetValue();
    int GetTimeToNextCharge() const;
    engine::Value GetTimeToNextChargeStr() const;

    void Fill();
    /// Brings the moment nearer by so many charges.
    void award(int amount);
    /// 0 seconds a charge: always full.
    void setParams(int max, int time);
    /// These ignore 0.
    void SetMax(int max);
    void SetTime(int seconds);
    /// Asked before an activity starts. Energy doesn't limit how much is played: there is always enough, and none is
    /// taken.
    bool use(int numberOfCharges);

private:
    /// Below 0 once it is full.
    int64_t SecondsUntilFull() const;

    int prevValue_ = -1000;
    std::string prevValueString_;
};

}  // namespace game
