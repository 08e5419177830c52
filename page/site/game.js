'use strict';
// Loads the game into the page's canvas and connects both. Pages of networks load their functions before this file.
const cover = document.getElementById('loading'), bar = cover.querySelector('progress'), word = cover.querySelector('p');
const isPhone = matchMedia('(hover: none) and (pointer: coarse)').matches;

// The page's own texts, for those who read the game in Russian.
const russian = {
    'TRY AGAIN': 'ЕЩЁ РАЗ',
    'PLAY AGAIN': 'ИГРАТЬ СНОВА',
    'The game can’t start here: ': 'Игра здесь не запускается: ',
    'its program is missing': 'на сервере нет программы',
    'the server doesn’t answer': 'сервер не отвечает',
    'The game draws with WebGL 2, which this browser doesn’t have. Newer ones do, and it may be switched off in the settings.':
        'Игре нужен WebGL 2, а в этом браузере его нет. Он есть в новых браузерах, а иногда выключен в настройках.',
    'The game has stopped by a fault of its own.': 'Игра остановилась из-за своей ошибки.',
    'The graphics card has been reset.': 'Видеокарта перезапустилась.',
    'The page of the network doesn’t let you in: ': 'Страница сети не пускает вас: ',
    'G crouches, too: Control and W together close a page.': 'Приседать можно и клавишей G: Control и W вместе закрывают страницу.',
    'The server doesn’t answer. The game goes on trying': 'Сервер не отвечает. Игра продолжает попытки',
    'Turn your phone': 'Поверните телефон',
};
const say = text => /^(ru|uk|be)/.test(navigator.language) && russian[text] || text;
word.textContent = isPhone ? '' : say('G crouches, too: Control and W together close a page.');
document.getElementById('turn').textContent = say('Turn your phone');

function stopWith(text, button = 'TRY AGAIN') {
    const again = document.createElement('button');
    text = say(text);
    again.textContent = say(button);
    again.onclick = () => location.reload();
    clearInterval(news);
    cover.hidden = false;
    bar.hidden = true;
    word.replaceChildren(text, document.createElement('br'), again);
}

// Calls a callback of the game after the running frame.
function tellGame(callback, text = '') {
    setTimeout(() => Module.ccall('hear', null, ['string', 'string'], [callback, String(text)]));
}

function pageFunction(name, values) {
    const parts = name.split('.'), last = parts.pop();
    const owner = parts.reduce((object, part) => object?.[part], window);
    owner?.[last]?.(...values);
}

function gameStarted() {
    clearInterval(news);
    cover.hidden = true;
    // The game asks for the full screen or the mouse in the frame after a click. Its library would wait for the next click, though
    // browsers allow both for some seconds.
    if (navigator.userActivation) JSEvents.canPerformEventHandlerRequests = () => navigator.userActivation.isActive;
}
function gameFailed(why) { stopWith(say('The game can’t start here: ') + say(why)); }
function gameEnded() { stopWith('', 'PLAY AGAIN'); }
window.OpenUrl ??= address => /^https?:\/\//.test(address) && open(address, '_blank', 'noopener');

// A phone's line has gaps. So each file is asked for again until the server has been silent for a minute.
const hint = word.textContent, patience = 60_000, silence = 15_000, newsAfter = 5_000;    // milliseconds
const pause = time => new Promise(done => setTimeout(done, time));
let waiting = 0, heardAt = Date.now();
function hear() {
    heardAt = Date.now();
    if (waiting && !bar.hidden) word.textContent = hint;    // without the bar, the word tells why the game has stopped
}
async function persist(work) {
    for (++waiting; ;) {
        try {
            const result = await work();
            --waiting;
            return result;
        } catch (error) {
            if (error.isFinal) throw error;
            if (Date.now() - heardAt > patience) throw new Error('the server doesn’t answer');
            await pause(1000);
        }
    }
}
const news = setInterval(() => {
    if (waiting && Date.now() - heardAt > newsAfter) word.textContent = say('The server doesn’t answer. The game goes on trying');
}, 500);

// The files come side by side, and the bar shows how much of all is there.
const parts = {};
async function load(file) {
    const line = new AbortController(), part = parts[file] = { whole: 0, there: 0 };
    let watch = setTimeout(() => line.abort(), silence);
    const answer = await fetch(file, { signal: line.signal });
    if (!answer.ok) {
        clearTimeout(watch);
        const isLater = answer.status === 429 || (answer.status >= 502 && answer.status <= 504);
        throw Object.assign(new Error('its program is missing'), { isFinal: !isLater });
    }
    part.whole = Number(answer.headers.get('X-Whole-Size'));
    const reader = answer.clone().body.getReader();
    (async () => {
        for (let piece; piece = (await reader.read()).value;) {
            hear();
            clearTimeout(watch);
            watch = setTimeout(() => line.abort(), silence);
            part.there += piece.length;
            const sum = name => Object.values(parts).reduce((sum, part) => sum + part[name], 0);
            if (sum('whole')) bar.value = sum('there') / sum('whole');
        }
    })().catch(() => { }).finally(() => clearTimeout(watch));    // load()'s caller gets the error
    return answer;
}
const program = persist(async () => WebAssembly.compileStreaming(await load('tessora.wasm')));
const content = persist(async () => (await load('base.bundle')).arrayBuffer());

// The browser keeps the settings if it allows that. Only changes are written, since another page may have made some.
const kept = 'tessora settings';
let settings = '';
function saveSettings() {
    if (!Module.calledRun) return;
    Module._saveSettings();
    const now = FS.readFile('/settings/settings.txt', { encoding: 'utf8' });
    if (now === settings) return;
    settings = now;
    try {
        localStorage.setItem(kept, now);
    } catch { }
}

var Module = {
    canvas: document.getElementById('canvas'),
    arguments: [location.origin, ...(isPhone ? ['--phone'] : [])],
    print: text => console.log(text),
    printErr: text => console.log(text),
    preRun: [() => {
        FS.mkdir('/content');
        FS.mkdir('/settings');
        try {
            settings = localStorage.getItem(kept) ?? '';
        } catch { }
        FS.writeFile('/settings/settings.txt', settings);
        addRunDependency('content');
        content.then(bytes => {
            FS.writeFile('/content/base.bundle', new Uint8Array(bytes), { canOwn: true });
            removeRunDependency('content');
        }).catch(error => gameFailed(error.message));
    }],
    instantiateWasm(imports, done) {
        program.then(module => WebAssembly.instantiate(module, imports))
            .then(done).catch(error => gameFailed(error.message));
        return {};
    },
    onAbort: why => gameFailed(why),
};

if (document.createElement('canvas').getContext('webgl2')) {
    // A script element would wait for a dead connection for minutes, and load() gives it up.
    persist(async () => (await load('tessora.js')).blob()).then(text => {
        const script = document.createElement('script');
        script.src = URL.createObjectURL(text);
        document.head.append(script);
    }).catch(error => gameFailed(error.message));
} else {
    stopWith('The game draws with WebGL 2, which this browser doesn’t have. Newer ones do, and it may be switched off in the settings.');
}

const ticks = new Worker(URL.createObjectURL(new Blob(['setInterval(() => postMessage(0), 50)'])));
ticks.onmessage = () => document.hidden && Module.calledRun && Module._hiddenFrame();
setInterval(saveSettings, 5000);
addEventListener('pagehide', saveSettings);
Module.canvas.oncontextmenu = () => false;
// Without this the page would show the last picture for ever.
addEventListener('error', ({ error }) => error instanceof WebAssembly.RuntimeError && stopWith('The game has stopped by a fault of its own.'));
Module.canvas.addEventListener('webglcontextlost', () => stopWith('The graphics card has been reset.'));

// Phones show their keyboard for fields of a page alone. The game has the same text in its own field, below this one.
const field = document.getElementById('typing');
let isTyping = false;
const tellTyped = end => Module.ccall('typed', null, ['string', 'number'], [field.value, end]);
function showKeyboard(text) {
    isTyping = true;
    field.hidden = false;
    field.value = text;
    field.focus();
}
function hideKeyboard() {
    isTyping = false;
    field.hidden = true;
}
function endTyping(end) {
    if (!isTyping) return;
    hideKeyboard();
    tellTyped(end);
}
field.oninput = () => tellTyped(0);
field.onblur = () => endTyping(2);
field.onkeyup = field.onkeypress = event => event.stopPropagation();
field.onkeydown = event => {
    event.stopPropagation();    // the game would take Backspace from the field
    if (event.key === 'Enter') endTyping(1);
};
// Some browsers open the keyboard only while they handle a touch.
addEventListener('touchend', () => isTyping && document.activeElement !== field && field.focus());

// Gives the picture a part of the display's pixels along each side.
function fitPicture(part) {
    if (isTyping) return;    // the keyboard may take a part of the page
    const { canvas } = Module, area = canvas.getBoundingClientRect();    // clientWidth has no fractions, and a pixel more blurs all
    for (const side of ['width', 'height']) {
        const pixels = Math.round(area[side] * devicePixelRatio * part);
        if (pixels && canvas[side] !== pixels) canvas[side] = pixels;    // even the same number would clear the picture
    }
}

// Browsers hand over what was copied elsewhere only with this event, which the game's own keys would prevent.
addEventListener('keydown', event => {
    const pastes = (event.ctrlKey || event.metaKey) && event.code === 'KeyV';
    if (pastes && Module.calledRun && Module._takesText()) event.stopImmediatePropagation();
}, true);
addEventListener('paste', event => {
    const text = event.clipboardData.getData('text/plain').trim().replace(/\s+/g, ' ');
    if (event.target !== field && Module.calledRun && Module._takesText()) Module.ccall('paste', null, ['string'], [text]);
});

// Escape takes the mouse from the game without telling it. So does another window.
if (isPhone) delete Element.prototype.requestPointerLock;    // there is no mouse to be taken
let isGivenBack = false;
document.exitPointerLock = () => {
    isGivenBack = true;
    Document.prototype.exitPointerLock.call(document);
};
document.addEventListener('pointerlockchange', () => {
    if (!document.pointerLockElement && !isGivenBack) setTimeout(() => document.hasFocus() && Module._mouseGivenBack(), 100);
    isGivenBack = false;
});
// A phone's way back is Escape in the game. A swipe from the edge, where the stick lies, would leave the page and the battle instead.
// A player who goes back twice without a touch leaves all the same.
if (isPhone) {
    addEventListener('touchend', () => cover.hidden && !history.state && history.pushState('playing', ''));
    addEventListener('popstate', () => cover.hidden && Module._mouseGivenBack());
}
// The game takes the page's size only when the page has one again.
document.addEventListener('fullscreenchange', () => document.fullscreenElement || setTimeout(() => dispatchEvent(new Event('resize'))));
// Control and W close the page, and both keys are used in a fight.
addEventListener('beforeunload', event => document.pointerLockElement && event.preventDefault());
