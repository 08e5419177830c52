#pragma once

#include "engine/base/FieldType.h"
#include "engine/base/Type.h"
#include "engine/scene/Template.h"

#include <string>

namespace tess {

class AudioClip;
class Material;
class Texture;

// An asset by its stored path. The asset is loaded at the first access; if it can't be found yet, the next access tries
// again.
class ObjectRef {
public:
    ObjectRef() = default;
    explicit ObjectRef(std::string path) : path(std::move(path)) {}

    std::string path;
    const std::string& guid() const { return path; }    // references with equal paths are equal
    std::string name() const;                           // name of the file without its folder
    const Asset<Resource>& obj() const { return load(Resource::staticType()); }

    void parse(std::string_view text, Links& links) { parseAs(text, links, Resource::staticType()); }
    std::string print(Links&) const { return path; }
    friend bool operator==(const ObjectRef& a, const ObjectRef& b) { return a.path == b.path; }

protected:
    const Asset<Resource>& load(const Type& kind) const;
    void parseAs(std::string_view text, Links& links, const Type& kind);
    mutable Asset<Resource> _go;
};

// A reference to an asset of type T. It is empty when the path leads to an asset of another type.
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
