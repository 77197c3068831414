#pragma once

#include <string_view>

namespace game {

struct DirectSalesEvents {
    static constexpr std::string_view INSTALLATION = "installation";
    static constexpr std::string_view LOGIN = "login";
};
struct DirectSalesVars {
    /// Saved once an invite link has named a sponsor.
    static constexpr std::string_view SPONSOR = "prefs.direct.sponsor";
};

/// Tells the sponsor who invited the player about the installation and sign-ins. Without a sponsor, or without the
/// setting "env.direct_sales_report_url", nothing is sent.
class DirectSales {
public:
    /// One of `DirectSalesEvents`; any other is logged.
    static void ReportEvent(std::string_view eventType);
};

}  // namespace game
