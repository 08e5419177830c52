#include "engine/animation/AnimatedParts.h"

#include "engine/base/Log.h"

namespace tess {

void AnimatedParts::Part::take(Object& found) {
    object = found;
    position = found.transform().localPosition();
    rotation = found.transform().localRotation();
    scale = found.transform().localScale();
}

size_t AnimatedParts::find(Object& root, Name name) {
    for (size_t i = 0; i < parts_.size(); ++i) {
        if (parts_[i].name == name) return i;
    }
    Part& part = parts_.emplace_back(Part{name, {}});
    if (Ref<Object> found = name.empty() ? Ref<Object>(root) : root.findBelow(name.text())) part.take(*found);
    return parts_.size() - 1;
}

void AnimatedParts::findMissing(Object& root) {
    for (Part& part : parts_) {
        if (part.object) continue;
        if (Ref<Object> found = root.findBelow(part.name.text())) part.take(*found);
    }
}

void AnimatedParts::apply(size_t index, const PartPose& pose, uint8_t channels) const {
    const Part& part = parts_[index];
    Object* object = part.object.get();
    if (!object) return;
    Transform& transform = object->transform();
    if (channels & move) transform.setLocalPosition(part.position + pose.move);
    if (channels & turn) transform.setLocalRotation(part.rotation * pose.turn);
    if (channels & scale) transform.setLocalScale(part.scale * pose.scale);
}

BoundClip::BoundClip(const Asset<AnimationClip>& clip, AnimatedParts& known, Object& root) : clip(clip) {
    for (const AnimationClip::Part& part : clip->parts()) parts.push_back(known.find(root, part.name));
    for (auto* tracks : {&clip->show, &clip->set}) {
        for (const FieldTrack& track : *tracks) {
            Ref<Object> object = track.part.empty() ? Ref<Object>(root) : root.findBelow(track.part.text());
            if (!object) continue;
            Target target{&track, object, {}, nullptr};
            if (tracks == &clip->set) {
                size_t dot = track.field.find('.');
                const Type* type = Type::find(track.field.substr(0, dot));
                for (Component* component : object->components()) {
                    if (type && !target.component && component->type().isA(*type)) target.component = component;
                }
                if (target.component && dot != std::string::npos) target.field = type->field(track.field.substr(dot + 1));
                if (!target.field) {
                    logWarning(clip->path() + ": " + object->path() + " has no field " + track.field);
                    continue;
                }
            }
            fields_.push_back(target);
        }
    }
}

void BoundClip::setFields(float time) const {
    for (const Target& target : fields_) {
        Vector4 value = target.track->keys.at(time, target.track->ease, clip->loop ? clip->length : 0);
        if (!target.field) {
            if (target.object) target.object->setActive(value.x > 0.5f);
            continue;
        }
        if (!target.component) continue;
        Referable* owner = target.component.get();
        OpenField open(*target.field, owner, true);
        auto put = [&]<class T>(T converted) {
            if (&target.field->type != &fieldType<T>()) return false;
            *static_cast<T*>(open.value) = converted;
            return true;
        };
        put(value.x) || put(Vector2(value)) || put(Vector3(value)) || put(value) || put(value.x > 0.5f) ||
            put(roundedToInt(value.x)) ||
            put(Color{value.x, value.y, value.z, target.track->keys.width() > 3 ? value.w : 1});
    }
}

}
