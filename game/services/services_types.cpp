#include "game/services/services_types.h"

#include "game/core/provided.h"
#include "game/services/all_analytics_services.h"

namespace game {

void RegisterServicesTypes() { Provided<IAnalyticsService>::By<AllAnalyticsServices>(); }

}  // namespace game
