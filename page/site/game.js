'use strict';
// Loads the game into the page's canvas, and stands between the two. A network's page has its functions before this one.
const cover = document.getElementById('loading'), bar = cover.querySelector('progress'), word = cover.querySelector('p');

function stopWith(text) {
    cover.hidden = false;
    bar.hidden = true;
    word.textContent = text;
}

// One of the callbacks that a page has, after the frame that runs.
function tellGame(callback, text = '') {
    setTimeout(() => Module.ccall('hear', null, ['string', 'string'], [callback, String(text)]));
}

function pageFunction(name, values) {
    const parts = name.split('.'), last = parts.pop();
    const owner = parts.reduce((object, part) => object?.[part], window);
    owner?.[last]?.(...values);
}

function gameStarted() { cover.hidden = true; }
function gameFailed(why) { stopWith('The game can’t start here: ' + why); }
function gameEnded() {
    stopWith('');
    const again = document.createElement('button');
    again.textContent = 'PLAY AGAIN';
    again.onclick = () => location.reload();
    word.append(again);
}
window.OpenUrl ??= address => /^https?:\/\//.test(address) && open(address, '_blank', 'noopener');

async function fetchContent() {
    const answer = await fetch('base.bundle');
    if (!answer.ok) throw new Error('the server has no content');
    const size = Number(answer.headers.get('X-Whole-Size')), parts = [];
    let done = 0;
    for (const reader = answer.body.getReader(); ;) {
        const { value } = await reader.read();
        if (!value) return new Uint8Array(await new Blob(parts).arrayBuffer());
        parts.push(value);
        done += value.length;
        if (size) bar.value = done / size;
    }
}

// The player's settings stay in the browser, when it lets them.
const kept = 'tessora settings';
function saveSettings() {
    if (!Module.calledRun) return;
    Module._saveSettings();
    try {
        localStorage.setItem(kept, FS.readFile('/settings/settings.txt', { encoding: 'utf8' }));
    } catch { }
}

var Module = {
    canvas: document.getElementById('canvas'),
    arguments: [location.origin],
    print: text => console.log(text),
    printErr: text => console.log(text),
    preRun: [() => {
        FS.mkdir('/content');
        FS.mkdir('/settings');
        try {
            FS.writeFile('/settings/settings.txt', localStorage.getItem(kept) ?? '');
        } catch { }
        addRunDependency('content');
        fetchContent().then(bytes => {
            FS.writeFile('/content/base.bundle', bytes, { canOwn: true });
            removeRunDependency('content');
        }).catch(error => gameFailed(error.message));
    }],
    onAbort: why => gameFailed(why),
};

if (document.createElement('canvas').getContext('webgl2')) {
    const program = document.createElement('script');
    program.src = 'tessora.js';
    program.onerror = () => gameFailed('its program is missing');
    document.head.append(program);
} else {
    stopWith('The game draws with WebGL 2, which this browser doesn’t have. Newer ones do, and it may be switched off in the settings.');
}

const ticks = new Worker(URL.createObjectURL(new Blob(['setInterval(() => postMessage(0), 50)'])));
ticks.onmessage = () => document.hidden && Module.calledRun && Module._hiddenFrame();
setInterval(saveSettings, 5000);
addEventListener('pagehide', saveSettings);
Module.canvas.oncontextmenu = () => false;
// Escape takes the mouse from the game without telling it.
let isGivenBack = false;
document.exitPointerLock = () => {
    isGivenBack = true;
    Document.prototype.exitPointerLock.call(document);
};
document.addEventListener('pointerlockchange', () => {
    if (!document.pointerLockElement && !isGivenBack) Module._mouseGivenBack();
    isGivenBack = false;
});
// Control and W close the page. Whoever is in a fight didn't mean that.
addEventListener('beforeunload', event => document.pointerLockElement && event.preventDefault());
