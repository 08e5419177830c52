'use strict';
// Plays the page of a social network, ?sn=ok&user=5: the functions that the game calls there, over the server's trial networks.
const visit = new URLSearchParams(location.search), sn = visit.get('sn') ?? 'vk', user = visit.get('user') ?? '1';
const names = { vk: 'VK', ok: 'Odnoklassniki', mm: 'My World', fb: 'Facebook' };
const find = id => document.getElementById(id);
find('name').textContent = names[sn] ?? sn;
find('player').textContent = 'Player ' + user;

let token;
async function ask(page, fields, method = 'GET') {
    const form = new URLSearchParams(fields);
    const answer = await (method === 'GET' ? fetch(`/networks/${sn}/${page}?${form}`) : fetch(`/networks/${sn}/${page}`, { method, body: form }));
    if (!answer.ok) throw new Error(`${names[sn] ?? sn} refuses ${page}`);
    return answer.json();
}

function confirmed(question) {
    const box = find('box');
    box.querySelector('p').textContent = question;
    box.showModal();
    return new Promise(done => box.onclose = () => done(box.returnValue === 'yes'));
}

async function pay(what, price) {
    if (await confirmed(`Pay ${price}? Nobody is charged here.`) && await ask('order', { token, what }, 'POST')) tellGame('OnOrderSuccess');
}

// Social missions, by their numbers. The first two are to install the game and to tell others about it; VK has others there.
const installed = 1, told = 2;
async function doMission(question, number) {
    if (await confirmed(question)) tellGame('OnMissionDone', number);
}

async function post(text, picture) {
    const posts = await ask('wall', { token, user, text, picture }, 'POST');
    find('posts').replaceChildren('On your wall: ' + posts.length, ...posts.slice(0, 3).flatMap(({ text, picture }) => {
        const image = new Image();
        image.src = `/networks/${sn}/picture?id=${picture}`;
        return /^\d+$/.test(picture) ? [image] : [' · ' + (text || picture)];
    }));
}

Object.assign(window, {
    async SendSettingsToPlayer() {
        const settings = await ask('start', { user }).catch(({ message }) => stopWith(say('The page of the network doesn’t let you in: ') + message));
        if (!settings) return;
        token = settings.access_token ?? settings.session_key;
        tellGame('PageVars', JSON.stringify(settings));
    },
    async GetUserInfo(id) { tellGame('OnUserInfo', JSON.stringify(await ask('user', { user: id }))); },

    showPaymentBox: amount => sn === 'fb' ? pay('gold' + amount, `for ${amount} coins`) : pay(amount, amount),
    VK: {
        callMethod(method, order) {
            if (method === 'showOrderBox') pay(order.votes ?? order.item, order.votes ? order.votes + ' votes' : 'for ' + order.item);
        },
    },

    // A player who has opened this page has installed the game.
    GetMissionStatus() { if (sn !== 'vk') tellGame('OnMissionDone', installed); },
    async TessPostOnWall(text, picture) {
        await post(text, picture);
        if (sn !== 'vk' && text === 'Вступай!') tellGame('OnMissionDone', told);
    },
    TessPostStory: (action, kind, what) => post([action, kind, what].join(' '), kind),
    PostOnWallLevelUp: (id, picture) => post('', picture),

    PostInvite: () => doMission('Tell your friends about the game?', 1),
    InstallMenu: () => doMission('Keep the game in your menu?', 2),
    InviteFrends: () => doMission('Invite three friends?', 3),
    OpenUrl(address) {
        const pages = { vk: 'https://vk.com/games', ok: 'https://ok.ru/games', mm: 'https://my.mail.ru/apps', fb: 'https://www.facebook.com/games' };
        const link = address === 'ui_sn_url' ? pages[sn] : address;
        if (/^https?:\/\//.test(link)) open(link, '_blank', 'noopener');
        else doMission(`The game has no group in ${names[sn]} yet. Join it all the same?`, 4);
    },
    GotoUserByUID: id => open(`?sn=${sn}&user=${id}`, '_blank', 'noopener'),
});
