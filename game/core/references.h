#pragma once

#include "engine/base/FieldType.h"
#include "engine/base/Type.h"
#include "engine/scene/Template.h"

#include <string>

namespace tess {

class AudioClip;
class Material;
class Texture;

// An asset by its stored path, loaded when it is first asked for. One that can't be found yet is looked for again next
// time.
class ObjectRef {
public:
    ObjectRef() = default;
    explicit ObjectRef(std::string path) : path(std::move(path)) {}

    std::string path;
    const std::string& guid() const { return path; }    // what makes two references equal
    std::string name() const;                           // of the file, without folder
    const Asset<Resource>& obj() const { return load(Resource::staticType()); }

    void parse(std::string_view text, Links& links) { parseAs(text, links, Resource::staticType()); }
    std::string print(Links&) const { return path; }
    friend bool operator==(const ObjectRef& a, const ObjectRef& b) { return a.path == b.path; }

protected:
    const Asset<Resource>& load(const Type& kind) const;
    void parseAs(std::string_view text, Links& links, const Type& kind);
    mutable Asset<Resource> _go;
};

// One that leads to a certain kind, and reads as none when something else lies there.
template<class T>
class RefTo : public ObjectRef {
public:
    using ObjectRef::ObjectRef;
    RefTo() = default;
    RefTo(const Asset<T>& loaded) { _go = loaded; }

    Asset<T> get() const { return load(T::staticType()).template as<T>(); }
    operator Asset<T>() const { return get(); }
    void parse(std::string_view text, Links& links) { parseAs(text, links, T::staticType()); }
};

using GORef = RefTo<Template>;
using TexureRef = RefTo<Texture>;
using MaterialRef = RefTo<Material>;
using AudioClipRef = RefTo<AudioClip>;

}
