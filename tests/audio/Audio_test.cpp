/*
 * Checks playback of sources through the device and the rendering of sounds and scores from their
 * text form. The playback tests move time on by hand with device.update, so a sound's end depends
 * on the seconds passed in and not on the clock. One of them opens a null device, where clips load
 * in the background and voices are counted. The Sound tests look at the samples themselves: their
 * number, loudness and the seam of a loop.
 */
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioListener.h"
#include "tests/scene/SceneTest.h"
#include "tools/builder/Recipe.h"
#include "tools/builder/sound/Score.h"

#include <thread>

namespace tess {

using builder::renderScore;
using builder::renderSound;

namespace {

// Renders a sine, encodes it as Ogg and wraps the bytes in a clip, so no sound file is needed. The
// length is a text because it is put into the recipe.
Asset<AudioClip> tone(const std::string& seconds) {
    auto ogg = builder::encodeOgg(renderSound("sine pitch 440 length " + seconds + " hold " + seconds), 3);
    return make<AudioClip>(Bytes(ogg.begin(), ogg.end()));
}

}

class AudioTest : public SceneTest {
protected:
    // Passes the time in ten equal steps, as frames would: hear(0.6f) is ten updates of 0.06
    // seconds.
    void hear(float seconds) {
        for (int i = 0; i < 10; ++i) device.update(seconds / 10);
    }
    // This device is shared by the whole process, so a test that opens it has to close it again.
    AudioDevice& device = AudioDevice::current();
    AudioSource& source = object("radio").add<AudioSource>();
};

TEST_F(AudioTest, SoundsLastAsLongWithoutADevice) {
    Asset<AudioClip> clip = tone("0.5");
    EXPECT_NEAR(clip->length(), 0.5f, 0.001f);
    EXPECT_TRUE(clip->isReady()) << "nothing has to be loaded";
    EXPECT_FALSE(source.isPlaying());
    source.play();
    EXPECT_FALSE(source.isPlaying()) << "without a clip there is silence";
    // The delay counts towards the playing time: 0.2 and 0.5 seconds end at 0.7, so the source
    // still plays after 0.6 and is done after 0.75.
    source.delay = 0.2f;
    source.play(clip);
    device.update(0);
    hear(0.6f);
    EXPECT_TRUE(source.isPlaying());
    hear(0.15f);
    EXPECT_FALSE(source.isPlaying());

    source.delay = 0;
    // At double pitch a round takes 0.25 seconds. Two seconds are eight rounds, which only a loop
    // survives, and 0.3 seconds are enough to finish the round under way once the loop is off.
    source.pitch = 2;
    source.loop = true;
    source.play();
    hear(2);
    EXPECT_TRUE(source.isPlaying());
    source.loop = false;
    hear(0.3f);
    EXPECT_FALSE(source.isPlaying()) << "the last round ends it";
    source.play();
    source.object().setActive(false);
    EXPECT_FALSE(source.isPlaying());
}

TEST_F(AudioTest, ADeviceGetsWhatIsNearEnough) {
    // OpenAL Soft reads this variable when it starts, so it must be set before open. The null
    // driver needs no sound card.
    setenv("ALSOFT_DRIVERS", "null", 1);
    if (!device.open()) GTEST_SKIP() << "no null device";
    // Far longer than the time passed below, so the source can't fall silent by reaching its end.
    Asset<AudioClip> clip = tone("30");
    Object& far = object("far");
    far.transform().setPosition({500, 0, 0});
    far.add<AudioSource>().play(clip);
    object("ears").add<AudioListener>();
    source.play(clip);
    // Waits for the loading thread, but for no more than about five seconds.
    for (int tries = 0; !clip->isReady() && tries < 500; ++tries) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_TRUE(clip->isReady()) << "loaded in the background";
    device.update(0.01f);
    device.update(0.01f);
    // The source 500 units away gets no voice, yet it goes on counting as playing.
    EXPECT_EQ(device.voiceCount(), 1u);
    EXPECT_TRUE(far.get<AudioSource>()->isPlaying());
    destroy(clip);
    device.update(0.01f);
    EXPECT_FALSE(source.isPlaying()) << "an ended clip falls silent";
    device.close();
}

TEST(Sound, LinesMakeLayers) {
    // Each line is a layer, and a line with nothing but volume sets the peak of the whole. The
    // noise starts at 0.1 and lasts 0.1, which makes 0.2 seconds.
    builder::Wave wave =
        renderSound("# a click\nsine pitch 1000>500 length 0.1\nnoise at 0.1 length 0.1 low 2000 volume 0.5\nvolume 0.7");
    EXPECT_NEAR(static_cast<float>(wave.left.size()) / builder::sampleRate, 0.2f, 0.03f);
    EXPECT_NEAR(*std::max_element(wave.left.begin(), wave.left.end()), 0.7f, 0.01f);
    // Lines count from 1, blank ones included; 0 means that the mistake belongs to no line.
    for (auto [text, line, message] : {std::tuple("sine length 0.1\nsaww length 1", 2, "there is no wave \"saww\""),
                                       {"\nsine lenght 0.1", 2, "a layer has no \"lenght\""},
                                       {"sine length 0.1 pitch 9x", 1, "\"9x\" is not a number"},
                                       {"", 0, "the sound is empty"}}) {
        try {
            renderSound(text);
            ADD_FAILURE() << text;
        } catch (const builder::Mistake& mistake) {
            EXPECT_EQ(mistake.line, line);
            EXPECT_STREQ(mistake.what(), message);
        }
    }
}

TEST(Sound, ALoopHasNoSeam) {
    // The sine runs from 0.9 to 1.1 seconds, past the end of the loop, yet the result must be
    // exactly one second long.
    const std::vector<float> loop =
        renderSound("noise length 1 low 300\nsine at 0.9 length 0.2 pitch 900 volume 0.1\nloop 1").left;
    ASSERT_EQ(loop.size(), size_t(builder::sampleRate));
    auto loudness = [&](size_t from) {
        float sum = 0;
        // The index wraps, so starting 200 samples before the end measures 200 samples on either
        // side of the seam.
        for (size_t i = from; i < from + 400; ++i) sum += std::abs(loop[i % loop.size()]);
        return sum / 400;
    };
    EXPECT_GT(loudness(loop.size() - 200), 0.1f) << "it doesn't fade out";
    EXPECT_LT(std::abs(loop.front() - loop.back()), 0.1f) << "it doesn't jump";
}

TEST(Sound, AScoreIsAsLongAsItsPartsAndLeadsBackIntoItself) {
    // The part has three rests and then a note. In the second round that note starts at 1.75
    // seconds and lasts 0.4, so 0.15 seconds of it must wrap to the start, which would otherwise
    // be silent.
    builder::Wave wave = renderScore("tempo 120 2\ninstrument a\n  sine note 1 length 0.4\npart p\n  a . . . a4\nplay p p");
    EXPECT_EQ(wave.left.size(), 2u * builder::sampleRate) << "8 steps of a quarter of a second";
    float loudest = 0;
    for (size_t i = 0; i < 2000; ++i) loudest = std::max(loudest, wave.left[i]);
    EXPECT_GT(loudest, 0.01f) << "the last note rings into the beginning";
    EXPECT_THROW(renderScore("instrument a\nsine note 1\npart p\na h4\nplay p"), builder::Mistake);
}

}
