#pragma once

namespace engine {

/// Makes the widgets' component types known to scene data.
void RegisterWidgetTypes();

}  // namespace engine
