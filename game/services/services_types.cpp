#include "game/services/services_types.h"

#include "game/core/provided.h"
#include "game/services/account/sign_in_view.h"
#include "game/services/all_analytics_services.h"
#include "game/services/customer_engagement.h"
#include "game/services/messaging_service.h"
#include "game/services/notification_service.h"

namespace game {

void RegisterServicesTypes() {
    engine::ComponentTypes::Register<SignInView>("SignInView");
    Provided<IAccount>::By<Account>();
    Provided<IAnalyticsService>::By<AllAnalyticsServices>();
    Provided<ICustomerEngagement>::By<CustomerEngagement>();
    Provided<IMessagingService>::By<MessagingService>();
    Provided<INotificationService>::By<NotificationService>();
}

}  // namespace game
