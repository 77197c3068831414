/*
 * Connects the services to the code that must not depend on them, by registering component types
 * under their names and choosing the class behind each service interface.
 */
#include "game/services/services_types.h"

#include "game/core/store/provided.h"
#include "game/services/account/password_eye.h"
#include "game/services/account/sign_in_view.h"
#include "game/services/all_analytics_services.h"
#include "game/services/customer_engagement.h"
#include "game/services/engagement/mailing_list_popup_view.h"
#include "game/services/engagement/review_feedback_5_star_fx.h"
#include "game/services/engagement/review_feedback_toggle.h"
#include "game/services/messaging_service.h"
#include "game/services/notification_service.h"

namespace game {

void RegisterServicesTypes() {
    using engine::ComponentTypes;
    // The name is a plain string, separate from the class, so renaming a class does not change the
    // name it is registered under.
    ComponentTypes::Register<MailingListPopupView>("MailingListPopupView");
    ComponentTypes::Register<PasswordEye>("PasswordEye");
    ComponentTypes::Register<ReviewFeedback5StarFX>("ReviewFeedback5StarFX");
    ComponentTypes::Register<ReviewFeedbackToggle>("ReviewFeedbackToggle");
    ComponentTypes::Register<SignInView>("SignInView");
    // Callers that know just the interface reach these classes through Provided, so the bindings
    // have to be made before such a caller asks for one.
    Provided<IAccount>::By<Account>();
    Provided<IAnalyticsService>::By<AllAnalyticsServices>();
    Provided<ICustomerEngagement>::By<CustomerEngagement>();
    Provided<IMessagingService>::By<MessagingService>();
    Provided<INotificationService>::By<NotificationService>();
}

}  // namespace game
