#pragma once

#include <string>

struct SiteInfo;

/// Writes the report with the screenshot that was taken for it. False, and no file, when anything fails.
[[nodiscard]] bool writeReportPdf(const SiteInfo& site, const std::string& path);
