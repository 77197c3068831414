/*
 * Lets callers start a mailing list sign-up without knowing which class does it.
 */
#pragma once

namespace game {

class ICustomerEngagement {
public:
    virtual ~ICustomerEngagement() = default;
    virtual void SubscribeToMailingList() = 0;
};

}  // namespace game
