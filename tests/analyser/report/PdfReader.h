#pragma once

#include <cstdio>
#include <string>

/// The output of a reader that is not ours, or "failed". The path has no apostrophe.
inline std::string runOnPdf(const std::string& reader, const std::string& path,
                            const std::string& more = "") {
    std::string output;
    FILE* pipe = popen((reader + " '" + path + "' 2>/dev/null " + more).c_str(), "r");
    for (int c; (c = std::fgetc(pipe)) != EOF;)
        output += static_cast<char>(c);
    return pclose(pipe) == 0 ? output : "failed";
}

/// What stands between the margins, give or take a point, line by line.
inline std::string readPdfText(const std::string& path) {
    if (runOnPdf("qpdf --check", path) == "failed")
        return "unsound";
    return runOnPdf("pdftotext -raw -r 72 -x 71 -y 0 -W 470 -H 792", path, "-");
}
