#include "bench/Recording.h"

#include "engine/base/ByteReader.h"
#include "engine/base/compress.h"
#include "engine/wire/messages.h"

#include <deque>
#include <fstream>

namespace tess::bench {

namespace {

// The relay answers each message on its own, so the first part tells what it is.
wire::Kind kindOf(ByteView message) { return static_cast<wire::Kind>(message.front()); }

template<class Part>
Bytes messageOf(const Part& part) {
    ByteWriter message;
    wire::write(message, part);
    return message.take();
}

class Recorder : public Connection {
public:
    Recorder(std::unique_ptr<Connection> connection, Recording& recording)
        : connection_(std::move(connection)), recording_(recording) {}

    void send(Bytes message) override { connection_->send(std::move(message)); }
    std::optional<Event> next() override {
        std::optional<Event> event = connection_->next();
        if (event && !event->message.empty()) keep(*event);
        return event;
    }

private:
    void keep(const Event& event) {
        const wire::Kind kind = kindOf(event.message);
        if (kind == wire::Kind::pong) {
            ByteReader reader(event.message);
            reader.setPosition(1);
            relayStart_ = wire::read<wire::Pong>(reader).time - event.at;
            return;
        }
        if (kind == wire::Kind::entered) {
            enteredAt_ = event.at;
            recording_.relayTime = relayStart_ + event.at;
        }
        if (enteredAt_ > 0) recording_.messages.push_back({static_cast<float>(event.at - enteredAt_), event.message});
    }

    std::unique_ptr<Connection> connection_;
    Recording& recording_;
    double relayStart_ = 0, enteredAt_ = 0;
};

class Player : public Connection {
public:
    Player(const Recording& recording, std::function<float()> clock) : recording_(recording), clock_(std::move(clock)) {}

    void send(Bytes message) override {
        if (kindOf(message) == wire::Kind::login) answers_.push_back(messageOf(wire::Welcome{"bench"}));
        if (kindOf(message) != wire::Kind::enter) return;
        answers_.push_back(messageOf(wire::Pong{steadyTime(), recording_.relayTime, 0}));
        enteredAt_ = clock_();
    }
    std::optional<Event> next() override {
        if (!answers_.empty()) {
            Bytes answer = std::move(answers_.front());
            answers_.pop_front();
            return Event{std::move(answer), {}, steadyTime()};
        }
        if (!enteredAt_ || next_ == recording_.messages.size()) return {};
        const Recording::Message& message = recording_.messages[next_];
        if (message.at > clock_() - *enteredAt_) return {};
        ++next_;
        return Event{message.bytes, {}, steadyTime()};
    }

private:
    const Recording& recording_;
    const std::function<float()> clock_;
    std::deque<Bytes> answers_;
    std::optional<float> enteredAt_;
    size_t next_ = 0;
};

}

Recording Recording::read(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    const Bytes content = inflate(Bytes{std::istreambuf_iterator<char>(stream), {}});
    ByteReader reader(content);
    Recording recording;
    recording.relayTime = reader.read<double>();
    while (reader.left() > 0) {
        const auto at = reader.read<float>();
        recording.messages.push_back({at, reader.readBytes(reader.read<uint32_t>())});
    }
    return recording;
}

void Recording::write(const std::filesystem::path& file) const {
    ByteWriter content;
    content.write(relayTime);
    for (const Message& message : messages) {
        content.write(message.at);
        content.write(static_cast<uint32_t>(message.bytes.size()));
        content.write(ByteView(message.bytes));
    }
    const Bytes packed = deflate(content.data());
    std::ofstream stream(file, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(packed.data()), static_cast<std::streamsize>(packed.size()));
    if (!stream.flush()) throw std::runtime_error("can't write " + file.string());
}

std::unique_ptr<Connection> record(std::unique_ptr<Connection> connection, Recording& recording) {
    return std::make_unique<Recorder>(std::move(connection), recording);
}
std::unique_ptr<Connection> play(const Recording& recording, std::function<float()> clock) {
    return std::make_unique<Player>(recording, std::move(clock));
}

}
