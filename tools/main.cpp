/*
 * Runs one content build from two command-line arguments and reports its problems on stderr,
 * exiting with 0 on success, 1 on a failed build or exception, 2 on wrong usage.
 */
#include "engine/base/Log.h"
#include "tools/builder/Builder.h"

#include <cstdio>
#include <cstring>

// tessora-content PROJECT OUTPUT: turns the content of the project into bundles.
int main(int count, char** arguments) {
    // The count includes the program name, so 3 means exactly two arguments.
    if (count != 3) {
        std::fprintf(stderr, "usage: %s PROJECT OUTPUT\n", arguments[0]);
        return 2;
    }
    tess::setLogEcho(tess::LogEcho::problems);
    try {
        tess::builder::Builder builder(arguments[1], arguments[2]);
        bool good = builder.build();
        // Runs whatever build() returned, so problems of a successful build are printed too.
        for (const tess::Problem& problem : builder.problems()) {
            // Messages for files under samples/ print unchanged; others gain a content/ prefix.
            bool sample = problem.file.starts_with("samples/");
            std::fprintf(stderr, "%s%s\n", sample ? "" : "content/", problem.message().c_str());
        }
        if (!good) std::fprintf(stderr, "%zu mistakes in the content\n", builder.problems().size());
        return good ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "tessora-content: %s\n", error.what());
        return 1;
    }
}
