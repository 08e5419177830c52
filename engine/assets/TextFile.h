#pragma once

#include "engine/assets/LateFields.h"
#include "engine/scene/Object.h"
#include "engine/scene/Template.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace tess {

// A mistake in a text file of the content.
struct Problem {
    std::string file;
    int line = 0;
    std::string text;
    std::string message() const { return file + ":" + std::to_string(line) + ": " + text; }
};

// Gives the reader of a text file its assets and takes its mistakes. The reader skips each mistake and goes on, so the
// builder shows all of them and the game runs with the correct rest.
class FileSurroundings {
public:
    virtual ~FileSurroundings() = default;
    virtual Asset<Resource> asset(const std::string& path, const Type& kind) = 0;    // throws when the asset is missing
    virtual void expect(const std::string&, const Type&) {}                          // checks an asset that is loaded later
    virtual void problem(const Problem& problem) = 0;
    virtual void late(LateFields::Late, const Problem&) {}    // fields that name objects of other files, and their place
};

// A scene is the list of its top-level objects:
//
//     <scene>
//       <object name="Door" tag="Exit" layer="Items" position="1 0 2" rotation="0 90 0">
//         <DoorScript openTime="0.6" creak="#leaf"/>
//         <object name="leaf"> <Model of="models/door_leaf"/> </object>
//       </object>
//       <copy of="templates/lamp" name="Lamp 2" position="4 0 2">
//         <Light at="bulb" intensity="2"/>
//         <part at="pole" active="false"/>
//       </copy>
//     </scene>
//
// Lower-case elements are structure, the others are components, attributes are fields. <button text="Play"/> is short for
// <copy of="ui/button" text="Play"/>: the building blocks of screens. "#path" names an object of the same file, and first of all
// objects that are named there rather than in a template. The field's type picks the component, on the object or below it.
// "##Gate/door" names an object of another file, from the top level of the running scenes on. Inside a <copy>, parts with
// at="child/path" change fields of that part or are added to it, a <part> changes the object itself, and <object> adds to it.
// Lists of records are child elements named after the field. Attributes of a copy are also fields of its components. A template
// may give short names to fields deep inside, which then are attributes of its copies, and say which part takes the elements
// inside them:  <expose text="label:Label.text" children="view/contents"/>
std::vector<std::unique_ptr<Object>> readScene(std::string_view xml, const std::string& file, FileSurroundings& around);

// A file with one <object> is a template; any other root element is a record of the class it is named after.
Asset<Resource> readResource(std::string_view xml, const std::string& file, FileSurroundings& around);
bool isScene(std::string_view xml);

// Writes scenes and records back to text. Copies of templates stay copies, with their differences. `store` gives a path to
// assets that were made at run time and have none yet.
using StoreAsset = std::function<std::string(const Resource& resource)>;
std::string writeScene(const std::vector<Object*>& objects, const StoreAsset& store = {});
std::string writeTemplate(const Object& root, const StoreAsset& store = {});
std::string writeRecord(const Resource& record, const StoreAsset& store = {});

}
