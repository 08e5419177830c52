#pragma once

#include <filesystem>

namespace tess {

class FileSurroundings;
class InventoryScript;

}

// The game leaves out what a list doesn't name, and says nothing. So the builder tells what the lists of the content lack.
namespace tess::builder {

void checkCatalogues(FileSurroundings& content, const std::filesystem::path& project, const InventoryScript& inventory);
void checkMapTable(FileSurroundings& content, const std::filesystem::path& project);

}
