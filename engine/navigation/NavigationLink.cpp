#include "engine/navigation/NavigationLink.h"

namespace tess {

void NavigationLink::describe(Describe<NavigationLink>& link) {
    link.field("from", &NavigationLink::from).field("to", &NavigationLink::to);
}

}
