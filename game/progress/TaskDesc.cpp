#include "game/progress/TaskDesc.h"

namespace tess {

void TaskDesc::describe(Describe<TaskDesc>& task) {
    task.field("id", &TaskDesc::id)
        .field("title", &TaskDesc::title)
        .field("ico", &TaskDesc::ico)
        .field("score", &TaskDesc::score)
        .field("episode", &TaskDesc::episode)
        .field("daily", &TaskDesc::daily)
        .field("type", &TaskDesc::Type);
}

}
