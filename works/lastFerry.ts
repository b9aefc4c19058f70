import { lightsGame } from './lastFerry/lights';
import { NOTES_GROUND, notesApp } from './lastFerry/notes';
import { neighboursShop } from './lastFerry/shop';
import { Telephone } from './lastFerry/Telephone';
import { aside, choice, goTo, inARush, notice, pause, waitFor, when } from './writer/flow';
import { call, chat, pictureBook, post } from './writer/looks';
import {
  background,
  illustration,
  LayerPicture,
  music,
  noMusic,
  noSound,
  openScene,
  shake,
  sound,
} from './writer/scenery';
import type { Part } from './writer/script';
import type { NumberValue } from './writer/values';
import { Work } from './writer/Work';

/** A sentence in the wrong group, and the two people on both sides of a river whom it cuts off. */
export const lastFerry = new Work('你撤回了一条消息', { material: new URL('./lastFerry/', import.meta.url) });
const work = lastFerry;

// What it looks and sounds like

const paper = work.background('paper.svg');
const balcony = work.background('balcony.svg');
const bedroom = work.background('bedroom.svg');
const landing = work.background('landing.svg');
const cabin = work.background('cabin.svg');
const roof = work.background('roof.svg');
const roofAnswered = work.background('roof-answered.svg');
const pier = work.background('pier.svg');
const pierAnswered = work.background('pier-answered.svg');

const foghorn = work.illustration('foghorn.svg');
const lamp = work.illustration('lamp.svg');
const screenshot = work.illustration('screenshot.svg');
/** The sentence in the wrong group, as long as it stands there. */
const mistake = new LayerPicture(work.illustration('sent.svg'), 12);
const sharedScreenshot = work.illustration('shared-screenshot.svg');
const greenThing = work.illustration('green-thing.svg');
const bookCover = work.illustration('book-cover.svg');
const bookLamp = work.illustration('book-lamp.svg');
const bookPhones = work.illustration('book-phones.svg');
const bookScarf = work.illustration('book-scarf.svg');
const bookSea = work.illustration('book-sea.svg');
const bookDoors = work.illustration('book-doors.svg');
const bookTogether = work.illustration('book-together.svg');

const toyPiano = work.music('toy-piano.mp3');
const river = work.music('river.mp3');
const horn = work.sound('horn.mp3');
const twoShort = work.sound('horn-twice.mp3');
const muffledHorn = work.sound('horn-muffled.mp3');
const ringing = work.sound('ringing.mp3');
const hangUp = work.sound('hang-up.mp3');
const knock = work.sound('knock.mp3');
const buzz = work.sound('buzz.mp3');

// Who is there, and the moods that they have

const me = work.role('一苇', {
  stands: 'main',
  picture: work
    .figure('yiwei.svg', 'yiwei-smiling.svg', 'yiwei-awkward.svg', 'yiwei-moved.svg')
    .seenCloser({ face: [48, 130, 360], ground: '#2f8f83' }),
  description: '502。给手机应用写提示语。“此操作不可撤销”就是她写的。',
});
const liang = work.role('老梁', {
  stands: 'left',
  picture: work
    .figure('liang.svg', 'liang-smiling.svg', 'liang-quiet.svg', 'liang-moved.svg')
    .seenCloser({ bust: [170, 440, 470] }),
  description: '602。开了三十一年船。打字用一根手指。',
});
const smiling = { mood: 1 };
/** She would like to sink into the ground; he doesn't want to be a burden. */
const awkward = { mood: 2 };
const moved = { mood: 3 };

const doudou = work.role('豆豆', {
  stands: 'right',
  picture: work
    .figure('doudou.svg', 'doudou-happy.svg')
    .seenCloser({ bust: [178, 680, 454], face: [225, 760, 360], ground: '#f4775a' }),
  description: '601。七岁零三个月。作家，兼画家。',
});
const qiu = work.role('秋婆婆', {
  picture: work.figure('qiu.svg'),
  description: '南岸渡口卖票的。退休了，没下班。',
});
const crocodile = work.role('鳄鱼先生', {
  picture: work.figure('face-crocodile.svg'),
  description: '吃苏打饼干。',
});

/** Somebody of whom one knows nothing but the picture beside his messages. */
const member = (name: string, face: string, description?: string) =>
  work.role(name, { picture: work.figure(face), description });

const sun = member('301 孙姐', 'face-sun.svg', '什么都能接龙。');
const gao = member('404 高工', 'face-gao.svg', '退休工程师。凡事先查资料。');
const kai = member('203 阿凯', 'face-kai.svg', '今天练腿。');
const chen = member('物业小陈', 'face-chen.svg', '收到。');
/** Whoever has her telephone in hand. */
const mother = member('601 豆豆妈妈', 'face-mother.svg');
const oldLiang = member('602 老梁', 'face-liang.svg');
const chai = member('阿柴', 'face-chai.svg', '一苇的朋友。那句话本来是发给她的。');
const he = member('南岸小禾', 'face-he.svg', '秋婆婆的孙女。上夜班。');
const patient = member('挂过三次耳鼻喉科', 'face-patient.svg');
const angler = member('夜钓老吴', 'face-angler.svg');
const curious = member('数学不好但会算日子', 'face-curious.svg');
const cousin = member('3栋表妹', 'face-cousin.svg');
const stranger = member('早睡早起', 'face-stranger.svg');

/** The time between messages, which nobody waits for. */
const clock = (time: string) => inARush(notice(time))[0];

/** What she thinks of a chat stands in it, between the messages: nothing covers what is still being read. */
const between = notice;

// What it remembers

/** How much of a crocodile lives in the house; nothing that anybody says makes it smaller. */
const topic = work.text();
const rumour = work.barNumber('鳄鱼', {
  left: `${topic}`,
  sections: [
    // Before there is one
    { name: '太平', to: 0, colour: '#2f8f83' },
    { name: '比喻', to: 1, colour: '#2f8f83' },
    { name: '传闻', to: 3, colour: '#e9a24a' },
    { name: '常识', to: 5, colour: '#f4775a' },
  ],
  gauge: 'name',
});
const sorry = work.number('道过歉');
const lied = work.number('哄过婆婆');
const owned = work.number('认过账');
const finished = work.number('看完了书');
/** Whom she has met of the two: nobody, the one on the south bank, both. */
const met = work.number('认识的人');
const open = work.number('没塞袜子');
const purse = work.number('零钱');
const spray = work.number('买了喷雾');
const crackers = work.number('买了饼干');
const earplugs = work.number('买了耳塞');
const seeds = work.number('买了瓜子');
/** The draft of her apology that she has with her. */
const draft = work.number('带上楼的那一版');
/** Houses that the game's player has put to sleep. */
const asleep = work.number('睡着的楼');
// Saves know numbers by their places: what came later stands below the others.
const excuse = work.number('怎么解释的');
const denial = work.number('怎么否认的');
const order = work.number('接了龙没有');

const foghornTerm = work.term('雾笛', '江上起雾、看不见灯的时候，船用它说话。一长声：我在这儿，我要开了。');

/**
 * Her answers, and what comes of them. It's told behind the options, so that it still stands among the earlier messages of
 * another day.
 */
function answers(answer: NumberValue, told: Record<string, Part[]>): Part[] {
  const options = Object.keys(told).map((title, at) => [title, [answer.set(at)]]);
  return [
    choice(Object.fromEntries(options)),
    ...Object.values(told).map((parts, at) => when(answer.is(at), parts)),
  ];
}

// Her telephone, from which all of it is opened

const tap = work.sound('tap.mp3');
const telephone = new Telephone(work, { tap, buzz, open: work.sound('open.mp3') });
const frame = { tap, back: work.illustration('back.svg') };
const lights = openScene(lightsGame(work, frame, asleep));
const shop = openScene(
  neighboursShop(work, frame, purse, [
    {
      name: '防鳄喷雾',
      remark: '从来没有鳄鱼给过差评。',
      price: 39,
      picture: 'spray.svg',
      bought: spray,
    },
    { name: '苏打饼干', remark: '干的时候最好吃。', price: 8, picture: 'crackers.svg', bought: crackers },
    {
      name: '耳塞一副',
      remark: '防呼噜，防水管，防练腿。',
      price: 12,
      picture: 'earplugs.svg',
      bought: earplugs,
    },
    { name: '原味瓜子', remark: '适合站着看热闹。', price: 6, picture: 'seeds.svg', bought: seeds },
  ]),
);

/** What she reads at the door, and what one says to it. */
const drafts = [
  ['“抱歉，出了点问题，请稍后再试。”', '那你稍后再来？'],
  ['“您的反馈对我们很重要。”', '我没有反馈。'],
  ['“对不起[玫瑰]”', '花呢？'],
  ['“确定要道歉吗？　确定 / 取消”', '……确定？'],
  ['“对不起。但是真的很响。”', '是响。铜的嘛。'],
  ['“亲爱的用户：”', '你是来推销的？'],
  ['“尊敬的梁伯：因个人原因，造成不便……”', '你是物业的？'],
] as const;
const notes = openScene(
  notesApp(
    work,
    { tap },
    '带哪一版上楼？',
    drafts.map(([text]) => text),
    draft,
  ),
);

// Its chapters

const tuesday = work.chapter('周二，23:04', {
  mode: 'chat',
  look: chat('临江里3栋业主群(186)'),
});
const book = work.chapter('鳄鱼先生，晚上好', {
  mode: 'pictureBook',
  look: pictureBook,
  background: paper,
});
const friday = work.chapter('周五，23:00', { mode: 'chat', look: chat('阿柴') });
const page = work.chapter('对岸的帖子', {
  mode: 'article',
  background: balcony,
  look: post({ title: '对岸每晚十一点鸣笛的那位，您还好吗？', author: '南岸小禾' }),
});
const granddaughter = work.chapter('周五，23:41', { mode: 'chat', look: chat('南岸小禾') });
const southBank = work.chapter('南岸', {
  mode: 'phone',
  background: bedroom,
  look: call(qiu, '南岸 · 座机'),
});
const upstairs = work.chapter('602', { mode: 'bust', background: landing, music: river });
const saturday = work.chapter('周六，22:08', {
  mode: 'chat',
  look: chat('3栋防鳄指挥部(186)'),
  earlier: [
    clock('周一 09:12'),
    sun.says('土鸡蛋接龙，最后两板[玫瑰]'),
    gao.says('上次的鸡蛋，我称过，平均每个轻两克。'),
    sun.says('高工，鸡也有累的时候'),
    chen.says('各位业主，三楼声控灯已修好。请大家不要专门去咳嗽。'),
    kai.says('那我下次跺脚'),
    chen.says('收到。'),
    tuesday,
    notice('“物业小陈”修改群名为“3栋防鳄指挥部”'),
  ],
});
const rooftop = work.chapter('天台', { background: roof, music: river });
const received = work.ending('收到', {
  kind: 'good',
  mode: 'chat',
  look: chat('末班船(187)'),
  synopsis: '撤不回来的话，就再发一条。',
});
const logbook = work.chapter('航行日志', {
  mode: 'pictureBook',
  look: pictureBook,
  background: paper,
  music: river,
});
const newHome = work.ending('鳄鱼搬家', {
  kind: 'good',
  background: pier,
  music: river,
  synopsis: '楼里安静了。江边多了一声，对岸少了一盏。',
});

liang.hasStory(
  '航行日志',
  '三十一年，一晚一行。字很小，因为驾驶室的灯也很小。\n' +
    '规章要求记四样：天气，乘客，鸣笛，机器。\n' +
    '他记了五样。',
  { chapter: logbook, opensWhen: met.is(2) },
);
doudou.hasStory(
  '下一本书',
  '《高工的瑜伽垫》\n' +
    '第一页：高工有一张绿色的垫子。\n' +
    '第二页：它不动。\n' +
    '第三页：它在等大家都睡着。\n' +
    '第四页还没有画。妈妈说，先写作业。',
  { opensWhen: finished.is(1) },
);
qiu.hasStory(
  '保温杯',
  '大桥通车那天，请她去剪彩，发了一个保温杯。\n' +
    '盖子漏水。\n' +
    '她把盖子扔了，杯子放在阳台的灯旁边，种了一把葱。\n' +
    '葱长得很好。桥，她到现在也没有走过。',
  { opensWhen: met.above(0) },
);

/** What the colours of chats, books and calls are, where her telephone opens them. */
const grounds = { chat: '#efe8dc', book: '#fffdf6', call: '#22366b' };

tuesday.tells(
  topic.set('3栋今晚'),
  met.set(0),
  sorry.set(0),
  lied.set(0),
  owned.set(0),
  finished.set(0),
  open.set(0),
  purse.set(60),
  ...[spray, crackers, earplugs, seeds, asleep].map(value => value.set(0)),
  openScene(
    telephone.home({
      day: '周二 · 晴',
      time: '23:04',
      app: 'chat',
      title: '临江里3栋业主群(186)',
      messages: ['301 孙姐：？', '203 阿凯：？？？', '301 孙姐：小苇，你发错群了吧'],
      ground: grounds.chat,
      others: {
        post: '江边论坛：今晚无事。',
        notes: '买牛奶。买耳塞。跟楼上说一声。',
        weather: '晴。月亮有脸盆那么大。',
        call: '没有未接来电。',
        shop: '孙姐收摊了。明早八点开团。',
        lights: [lights],
      },
    }),
  ),
  clock('周二 23:04'),
  mistake.show(0, 330),
  // The last word is what to do, and it counts from there on.
  aside('发错群了。\n两分钟以内，还能撤回：按住它。#>', 'middle'),
  waitFor({ type: 'hold', area: { left: 0.3, top: 0.1, right: 1, bottom: 0.4 } }),
  mistake.hide(),
  ...inARush(notice('你撤回了一条消息'), sun.says('别撤啊')),
  sun.says('我都截图了', { picture: screenshot }),
  between('这句话，本来只发给阿柴一个人。'),
  between('我看了一眼顶上：业主群，186个人。'),
  ...answers(excuse, {
    '“不好意思，发错群了。”': [
      me.says('不好意思，发错群了'),
      sun.says('那对的群，也有鳄鱼？'),
      sun.says('几个群都有？？'),
    ],
    '“刚才手机不在我手里。”': [
      me.says('刚才手机不在我手里'),
      sun.says('那在谁手里'),
      sun.says('在鳄鱼手里？'),
    ],
  }),
  topic.set('3栋的鳄鱼，目前是'),
  rumour.set(1),
  gao.says('我是404高工。请问“楼上”具体是几楼。'),
  ...answers(denial, {
    '“开玩笑的，没有鳄鱼。”': [
      me.says('开玩笑的，没有鳄鱼'),
      gao.says('没有人会凭空说鳄鱼。'),
      sun.says('对呀，你怎么不说老虎'),
    ],
    '“是个比喻。”': [me.says('是个比喻'), kai.says('比喻是什么品种'), kai.says('咬人吗')],
  }),
  ...inARush(
    sun.says('@所有人 楼上有鳄鱼！！！'),
    chen.says('各位业主晚上好。经查，3栋没有登记过鳄鱼。'),
    sun.says('那就是没登记的！！！'),
    gao.says('湾鳄体长三到六米。本楼电梯深一米四。'),
  ),
  rumour.set(2),
  gao.says('所以它走的是楼梯。'),
  kai.says('怕什么，我下去看看'),
  sun.says('不是在楼上吗'),
  kai.says('我先下去，热个身'),
  mother.says('我是豆豆 我妈妈在洗澡'),
  mother.says('鳄鱼叫什么名字'),
  mother.says('它吃不吃酸奶'),
  kai.says('我回来了'),
  kai.says('四楼半。绿的，一米多，不动', { picture: greenThing }),
  ...inARush(sun.says('天哪'), sun.says('它在装死'), chen.says('请各位业主远离四楼半。')),
  gao.says('那是我的瑜伽垫。'),
  pause(1),
  sun.says('高工你练瑜伽？？'),
  gao.says('请大家聚焦鳄鱼。'),
  notice('“301 孙姐”申请改名“3栋防鳄指挥部”'),
  chen.says('收到。群名审批，三个工作日。'),
  chen.says('经请示，今晚电梯停运，以防鳄鱼使用。'),
  gao.says('它够不到按钮。'),
  mother.says('我也够不到'),
  mother.says('但是我会跳'),
  sun.says('……鳄鱼会跳吗'),
  gao.says('会。刚查的。'),
  ...inARush(
    sun.says('防鳄喷雾要不要，39一瓶，两瓶包邮[玫瑰]'),
    kai.says('管用吗'),
    sun.says('店家说，从来没有鳄鱼给过差评'),
    gao.says('逻辑上没有漏洞。'),
  ),
  sun.says('接龙\n1. 孙姐 两瓶\n2. 阿凯 一瓶\n3. 物业 走公摊'),
  ...answers(order, {
    '“大家冷静，真的没有鳄鱼。”': [
      me.says('大家冷静，真的没有鳄鱼'),
      sun.says('小苇吓坏了'),
      sun.says('4. 小苇 一瓶，我送的[玫瑰]'),
    ],
    '“4. 一苇 两瓶”': [
      me.says('4. 一苇 两瓶'),
      gao.says('目击者本人都买了。可见情况严重。'),
      between('我也不知道我为什么要买。'),
    ],
  }),
  rumour.set(4),
  chen.says('请目击者描述一下叫声，我要填表。'),
  me.says('“呜——”'),
  me.says('很低，很长。每晚十一点整，只叫一声'),
  sun.says('有的！我一直以为是我家老孙打呼'),
  gao.says('我以为是水管。为此换过两次水管。'),
  kai.says('我以为是我自己'),
  kai.says('那天刚练完腿'),
  mother.says('是鳄鱼先生 他在跟人说晚安'),
  mother.says('我妈妈洗好了 再见'),
  chen.says('收到。明天上门，逐户排查叫声。'),
  ...inARush(sun.says('收到'), kai.says('收到'), gao.says('收到。')),
  clock('23:52'),
  oldLiang.says('各位邻居好。我是602老梁。'),
  oldLiang.says('十一点那个声音，是我。'),
  oldLiang.says('不好意思，打扰大家休息了。以后没有了。'),
  pause(2),
  clock('周三 00:10'),
  between('186个人，没有一个说话。'),
  between('连接龙都停在第四个。'),
  choice({ '“梁伯，是我嘴欠。对不起。”': [sorry.set(1)], '打了一行字，又删掉': [] }),
  when(
    sorry.is(1),
    [
      me.says('梁伯，是我嘴欠。对不起'),
      between('等到一点。没有回。'),
      clock('周三 06:30'),
      notice('“602 老梁”拍了拍你'),
    ],
    [between('那行字是“对不起”。'), between('三个字，我删了四次。'), clock('周三 06:30')],
  ),
  clock('周三 20:20'),
  mother.says('不好意思，那天晚上是豆豆拿了我的手机。'),
  mother.says('她回去画了一本书，一定要给全楼的人看。'),
  mother.says('是我写的 也是我画的'),
  goTo(book),
);

book.tells(
  openScene(
    telephone.home({
      day: '周三 · 晴',
      time: '20:21',
      app: 'book',
      title: '601 豆豆 分享给全楼',
      messages: ['《鳄鱼先生，晚上好》', '看完要说好看。'],
      ground: grounds.book,
      others: {
        post: '江边论坛：昨晚十一点，有人没听见那一声吗？',
        notes: '买牛奶。跟楼上说一声。跟楼上说一声。',
        weather: '晴。对岸有人在收衣服。',
        chat: '阿柴：你群里出名了',
        call: '没有未接来电。',
        shop: [shop],
        lights: [lights],
      },
    }),
  ),
  music(toyPiano, { fade: 1 }),
  illustration(bookCover, '豆豆 写，豆豆 画。看的时候不许折角。'),
  '我们楼的最上面，住着鳄鱼先生。',
  '他的帽子是白的，上面有一个锚。因为他是一只开船的鳄鱼。',
  sound(muffledHorn),
  crocodile.says('呜——'),
  '他每天晚上叫一声，就一声。大人说，他想吃人。',
  '我问过他了。',
  doudou.says('你吃人吗？'),
  crocodile.says('不吃。我吃苏打饼干。'),
  doudou.says('那你叫什么？'),
  crocodile.says('我不叫什么。我就叫一声。'),
  illustration(bookLamp, '他叫一声，河对面就关一盏灯。'),
  '我在窗户上看见的。每天都是。妈妈说，这是巧合。',
  '巧合就是一种灯。',
  illustration(bookPhones, '有一天，大家在手机里说：有鳄鱼！好吵！'),
  '鳄鱼先生也有手机。',
  '他看了很久。他怎么办呢？',
  choice({
    用围巾把嘴巴包起来: [
      illustration(bookScarf, '他包了三圈，还打了一个蝴蝶结。'),
      '楼里不吵了。大家都睡着了。',
      '可是河对面的灯不知道可以关了。它就亮着，一直亮着。',
      '早上，灯的眼睛都红了。',
      '这一页，我自己画哭了。',
      '你要是也不喜欢，就往上翻，重新选一个。书就是这点好。',
      choice({ 就停在这一页: ['好吧。那灯就先亮着。'] }),
    ],
    搬到没有人的地方去: [
      illustration(bookSea, '他带着苏打饼干，搬到海的中间。'),
      '那里没有人嫌他吵。',
      crocodile.says('呜——'),
      '没有灯。',
      crocodile.says('呜——'),
      '海说：你打错了。',
      '不要停在这里。往上翻，重新选。饼干都湿了。',
      choice({ 就停在这一页: ['好吧。那他就先漂着。'] }),
    ],
    去问问是谁嫌他吵: [
      illustration(bookDoors, '他从楼下开始，一家一家敲门。'),
      '三楼说：不是我，我以为是我老公。',
      '四楼说：不是我，我以为是水管。',
      '五楼的门开得很慢。里面有一个头发很乱的姐姐。',
      crocodile.says('晚上好。请问，是你嫌我吵吗？'),
      '姐姐说：',
      choice({
        '“不是我。”': [
          '鳄鱼先生说：哦。',
          '他又去敲门卫的门，敲自行车的门，敲河的门。河没有门，他就掉下去了。',
          '你骗他干什么。往上翻。',
          choice({ 就停在这一页: ['好吧。那他就先游着。'] }),
        ],
        '“是我。对不起。”': [
          finished.set(1),
          '鳄鱼先生说：没关系。你吃不吃苏打饼干？',
          '她吃了四块。',
          illustration(bookTogether, '晚上，他们一起叫了一声。河对面的灯就关了。'),
          '灯睡得很香。',
          '完。',
          '别的页也很好看，我画了很久的。你可以往上翻。',
          choice({ 合上书: ['封底写着：下一本讲高工的瑜伽垫。'] }),
        ],
      }),
    ],
  }),
  goTo(friday),
);

friday.tells(
  // Nothing is to be heard from here on: that's what keeps her awake.
  noMusic(1),
  openScene(
    telephone.home({
      day: '周五 · 晴',
      time: '23:00',
      app: 'chat',
      title: '提醒 · 每天 23:00',
      messages: ['找阿柴，骂楼上。'],
      ground: grounds.chat,
      others: {
        book: '封底写着：下一本讲高工的瑜伽垫。',
        post: '江边论坛：今日热帖，一条。',
        notes: '对不起（第四版）',
        weather: '晴。江上没有雾。也没有声音。',
        call: '没有未接来电。',
        shop: [shop],
        lights: [lights],
      },
    }),
  ),
  clock('周五 23:00'),
  me.says('十一点了'),
  me.says('你听'),
  chai.says('听什么，我住另一个区'),
  me.says('什么都没有'),
  me.says('安静得我能听见冰箱在想事情'),
  when(asleep.atLeast(1), [
    chai.says('好友动态说你在玩关灯'),
    me.says(`哄睡了${asleep}栋楼`),
    chai.says('就剩你了'),
  ]),
  chai.says('你跟我骂了他三个月'),
  chai.says('现在人家不响了，你失眠'),
  chai.says('你上班写的那句话，怎么说来着'),
  me.says('“此操作不可撤销，确定要继续吗？”'),
  chai.says('对'),
  chai.says('你周二点了确定'),
  choice({
    '“他自己说以后没有了。那就算了吧。”': [
      me.says('他自己说以后没有了。那就算了吧'),
      chai.says('行'),
      chai.says('那你睡'),
      pause(2),
      chai.says('睡啊'),
      me.says('冰箱又开始想了'),
    ],
    '“我在写道歉。写到第五版了。”': [
      me.says('我在写道歉。写到第五版了'),
      chai.says('念'),
      me.says('“抱歉，出了点问题，请稍后再试”'),
      chai.says('谁出了问题'),
      me.says('……第六版'),
    ],
  }),
  chai.says('对了，你家鳄鱼红了'),
  chai.says('[链接] 对岸每晚十一点鸣笛的那位，您还好吗？'),
  choice({
    点开: [],
    '“四百多条评论。我不敢看。”': [
      me.says('四百多条评论。我不敢看'),
      chai.says('放心'),
      chai.says('只有三百条在骂你'),
    ],
  }),
  goTo(page),
);

page.tells(
  '我奶奶今年八十二，退休前在南岸渡口卖票，卖了三十一年。',
  '渡口有个老规矩：末班船十一点从北岸开，开之前拉一声长笛。南岸卖票的听见了，就把窗口的灯关一下。',
  '意思是：收到。',
  '三月，大桥通车，船停了。',
  '可是每天晚上十一点，北岸还是会响一声。很轻，像捂着嘴。奶奶听见了，就去阳台上把灯关掉，然后睡觉，一觉到天亮。',
  illustration(lamp, '就是这盏灯。'),
  '前天开始，没有声音了。',
  '她穿着卖票的那件外套，坐在阳台上等。我说奶奶，船早就停了。她说：嘘，你说话，我听不见。',
  '医生说，这个年纪，糊涂一点是正常的。',
  '今天是第三个晚上。灯还亮着。',
  '北岸的那位朋友，我不知道您是谁。您还好吗？',
  '',
  '全部评论  412',
  patient.says('原来真的有！我以为是耳鸣，挂了三次号。第三次，医生说他也听见了。'),
  angler.says('我拿它对表收竿。前天没响，钓到一点半，老婆把门反锁了。'),
  curious.says('等一下。船停了九十多天，他响了九十多次，她关了九十多次灯。他们认识吗？'),
  he.says('不认识。奶奶说，开船的和卖票的隔着一条江，三十一年没说过话。'),
  cousin.says('是鳄鱼！我表姐住北岸3栋，群里都传疯了。有图。'),
  illustration(sharedScreenshot),
  stranger.says('这话谁说的？把人家说得不敢出声了。'),
  he.says('如果有人认识说这句话的人，麻烦告诉她：我不怪她。我就是想知道，怎么才能再响一声。'),
  '',
  '我从头看到尾，又从尾看到头。',
  '左上角有一个返回。它回不到周二。',
  '可是点了它，我可以去找小禾，说那句话是我说的。',
  goTo(granddaughter),
);

granddaughter.tells(
  clock('周五 23:41'),
  me.says('你好。那句话是我说的'),
  pause(2),
  notice('“南岸小禾”输入了半天，只发来一句'),
  he.says('你就是鳄鱼那位？'),
  choice({
    '“是。我想当面道歉。”': [me.says('是。我想当面道歉'), he.says('跟我道歉没用')],
    '“是。你骂吧。”': [me.says('是。你骂吧'), he.says('没空骂，三号床按铃了')],
  }),
  he.says('我上夜班。奶奶没睡，你自己跟她讲'),
  he.says('她脑子有时候不大清楚，你别跟她争'),
  he.says('打家里座机。多响几声，她从阳台走过来要一会儿'),
  goTo(southBank),
);

southBank.tells(
  openScene(
    telephone.home({
      day: '周五 · 晴',
      time: '23:52',
      app: 'call',
      title: '南岸小禾 发来一个号码',
      messages: ['奶奶，家里座机。'],
      ground: grounds.call,
      others: {
        book: '封底写着：下一本讲高工的瑜伽垫。',
        post: '江边论坛：灯还亮着。',
        notes: '对不起（第六版）',
        weather: '晴，无雾。月亮有脸盆那么大。',
        chat: '阿柴：你睡了没',
        shop: [shop],
        lights: [lights],
      },
    }),
  ),
  sound(ringing),
  '嘟——',
  qiu.card(),
  sound(ringing),
  '响到第十一声。',
  noSound(),
  qiu.says('喂，南岸。'),
  met.set(1),
  me.says('您好……是秋婆婆吗？', awkward),
  qiu.says('大点声！我这边是码头。'),
  me.says('您不是在家吗？'),
  qiu.says('人在家。嗓子在码头，改不掉了。'),
  qiu.says('你是北岸打来的？你们那边怎么回事，三天没响了。开船的病了？'),
  choice({
    '“今晚江上雾大，船要晚一点。”': [
      lied.set(1),
      me.says('今晚江上雾大，船要晚一点。'),
      qiu.says('雾大。'),
      pause(1),
      qiu.says('小姑娘，我坐在阳台上。月亮有脸盆那么大。'),
      me.says('……', awkward),
      qiu.says('哄老太太之前，先看看天气预报。'),
    ],
    '“婆婆，船三月就停了。”': [
      me.says('婆婆，船三月就停了。'),
      qiu.says('我晓得。大桥通车，请我去剪的彩，发了一个保温杯。'),
      qiu.says('盖子漏水。'),
    ],
  }),
  me.says('您……都知道？可是小禾说——'),
  qiu.says('说我糊涂了。'),
  qiu.says('我糊涂一点，她回来得勤一点。你别告诉她。'),
  me.says('……收到。', smiling),
  me.says('那您晚上坐在那儿，等什么呢？'),
  qiu.says('等他那一声呀。'),
  qiu.says('人家每天晚上专门跟你讲一声，你不回，像话吗？'),
  qiu.says('他拉一声，就是讲：最后一班，我来了。我关一下灯，就是讲：收到，给你留着门。'),
  qiu.says('三十一年。落雪也讲，落刀子也讲。我生孩子那天，是我妈替我关的。'),
  choice({
    '“你们见过吗？”': [
      me.says('你们见过吗？'),
      qiu.says('见过他的帽子。白的。船一靠，他擦甲板，擦完就掉头回去。'),
      qiu.says('有一年，帽子给风吹到江里了。我笑了一个礼拜。'),
      me.says('您告诉他了吗？', smiling),
      qiu.says('隔着一条江，怎么告诉？'),
      qiu.says('我把灯关了两下。'),
    ],
    '“他要是再也不响了呢？”': [
      me.says('他要是再也不响了呢？', moved),
      qiu.says('那也要讲一声，讲“我不响了”。'),
      qiu.says('哪有讲话讲到一半，人不见了的。'),
      me.says('……他讲了。没跟您讲，跟我们讲的。', moved),
    ],
  }),
  qiu.says('小姑娘，你半夜打过来，是有话要讲吧。'),
  choice({
    '“是我把他说得不敢响了。”': [
      owned.set(1),
      me.says('是我把他说得不敢响了。', moved),
      qiu.says('你说他什么了？'),
      me.says('说他……像鳄鱼。', awkward),
      pause(2),
      qiu.says('是像。'),
      qiu.says('我忍了三十一年没讲。'),
    ],
    '“我就是……打来问问。”': [
      me.says('我就是……打来问问。', awkward),
      qiu.says('哦，问问。'),
      qiu.says('那你问完了，帮我也问问他：好不好？'),
    ],
  }),
  qiu.says('你要是碰见他，带句话。'),
  me.says('您说。'),
  qiu.says('就说，南岸还没下班。'),
  qiu.says('长途贵，挂了。'),
  sound(hangUp),
  '这是市话。',
  goTo(upstairs),
);

upstairs.tells(
  draft.set(drafts.length),
  openScene(
    telephone.home({
      day: '周六 · 晴',
      time: '21:38',
      app: 'notes',
      title: '备忘录 已自动保存',
      messages: ['对不起（第七版）'],
      ground: NOTES_GROUND,
      through: notes,
      others: {
        book: '封底写着：下一本讲高工的瑜伽垫。',
        post: '江边论坛：灯还亮着。第四晚。',
        weather: '晴。适合上楼。',
        chat: '阿柴：去啊',
        call: '南岸，昨晚 23:52，通话 9 分钟。',
        shop: [shop],
        lights: [lights],
      },
    }),
  ),
  '周六晚上九点四十。我站在602门口。七个版本的“对不起”，我带了一个。',
  sound(knock),
  liang.says('来了。'),
  liang.says('502的小姑娘。是不是我家漏水，漏到你那儿了？', awkward),
  me.says('没有漏水。'),
  liang.says('那是又吵了？我没吹了。三天没吹了。', awkward),
  choice({
    照着念: [
      ...drafts.map(([text, answer], at) =>
        when(draft.is(at + 1), [me.says(text, awkward), liang.says(answer)]),
      ),
      me.says('……梁伯，鳄鱼是我说的。对不起。', moved),
    ],
    不念了: [me.says('梁伯，鳄鱼是我说的。对不起。', moved)],
  }),
  liang.says('我知道。群里有你名字。'),
  when(sorry.is(1), [
    liang.says('你那天半夜讲的，我早上看到了。不会打那么多字，就拍了你一下。', smiling),
    me.says('我还以为您按错了。'),
    liang.says('是按错了。按对了也是拍你。', smiling),
  ]),
  liang.says('鳄鱼。说得蛮像。', smiling),
  liang.says('进来坐。鞋不用脱，地板比你年纪大。'),
  when(crackers.is(1), [
    me.says('我带了苏打饼干。', smiling),
    liang.says('喂鳄鱼的？', smiling),
    '他留下一半，另一半塞回我口袋里。“给写书的那位。”',
  ]),
  background(cabin),
  '他的客厅像一间船舱。椅子不靠墙，靠窗。窗外就是江。',
  illustration(foghorn, `窗台上一只铜${foghornTerm}，包着两条毛巾，喇叭口塞了一只袜子。`),
  me.says('这只袜子是……'),
  liang.says('消音。'),
  liang.says('不塞，像船。塞了，像鳄鱼。'),
  me.says('您为什么每天都吹？'),
  liang.says('停航那天，他们把它拆下来送我。我拿回家，想擦一擦。十一点到了，手自己动的。'),
  liang.says('轻轻一声。我想，吹完就算了。'),
  liang.says('结果，对面有盏灯，关了。', moved),
  liang.says('我想是巧合。第二天又吹。又关了。'),
  liang.says('吹了九十三天，巧合了九十三次。', smiling),
  choice({
    '“她让我带句话：南岸还没下班。”': [
      me.says('她让我带句话。', smiling),
      me.says('南岸还没下班。', smiling),
    ],
    '“她以为您病了。她等了三个晚上。”': [
      me.says('她以为您病了。她穿着卖票的外套，等了三个晚上。', moved),
      liang.says('那件蓝的？'),
      me.says('她还说，南岸没下班。'),
    ],
  }),
  pause(2),
  '他转过身去，把窗台上那块已经很亮的地方又擦了一遍。',
  liang.says('……她叫什么？', moved),
  me.says('您不知道？'),
  liang.says('她叫南岸，我叫北岸。对讲机里就这么叫。'),
  me.says('她姓秋。'),
  met.set(2),
  liang.says('秋。', moved),
  '他把这个字念了一遍，像在试水有多深。',
  when(owned.is(1), [
    me.says('我跟她讲了，我说您像鳄鱼。', awkward),
    liang.says('她怎么讲？'),
    me.says('她说她忍了三十一年。', smiling),
  ]),
  liang.says('可是我在群里讲过了，以后没有了。', awkward),
  '他把手机递过来，屏幕上的字有花生米那么大。',
  liang.says('这一条，怎么收回来？'),
  me.says('超过两分钟，就撤不回来了。', moved),
  liang.says('那怎么办？'),
  '我写了四年提示语。“确定”“取消”“重试”，什么都写过。没有人让我写过这一条。',
  me.says('再发一条。', smiling),
  '他用一根手指，打了二十分钟。',
  // Now that she knows both of them his log can be read, and the card leads there.
  liang.card(true),
  goTo(saturday),
);

saturday.tells(
  clock('周六 22:08'),
  oldLiang.says('各位邻居好。我是602老梁。'),
  oldLiang.says('上次讲，以后没有了。讲早了。'),
  oldLiang.says('今晚十一点，末班船照开。就一声。完毕。'),
  sun.says('？'),
  gao.says('什么船。'),
  kai.says('所以鳄鱼在船上？'),
  chen.says('各位业主，林业局的同志问，鳄鱼今晚还在不在。他们要排班。'),
  between('所有人都在等目击者说话。'),
  choice({
    '“没有鳄鱼。从头到尾都是我。”': [
      rumour.set(0),
      me.says('没有鳄鱼。从头到尾都是我'),
      me.says('周二那句话，我发错群了。我嫌楼上吵，给梁伯起的外号'),
      me.says('对不起，梁伯。对不起，大家。对不起，高工的瑜伽垫'),
      pause(2),
      sun.says('……'),
      sun.says('我喷雾都发货了'),
      kai.says('我在四楼半守了三个晚上'),
      gao.says('所以我的全部推论，都建立在一个错别群上。'),
      sun.says('那老梁天天晚上，到底在叫什么'),
      me.says('他在跟对岸说：最后一班船，开了'),
      me.says('对岸有个卖票的婆婆，听见了就关灯。意思是收到'),
      me.says('她等了三个晚上。灯还亮着'),
      pause(2),
      gao.says('几点。'),
      me.says('十一点'),
      gao.says('我定了闹钟。三个。'),
      sun.says('老梁你吹！！我家老孙打呼比你响多了！！'),
      mother.says('我早就说了 他在说晚安'),
      ...inARush(
        sun.says('接龙！十一点上天台\n1. 孙姐 带瓜子'),
        gao.says('2. 高工 带瑜伽垫，给老梁坐。'),
        kai.says('3. 阿凯 带肩膀，可以扛笛子'),
        mother.says('4. 豆豆 带书'),
      ),
      chen.says('各位业主，天台平时不开放。'),
      pause(1),
      chen.says('我去拿钥匙。'),
      goTo(rooftop),
    ],
    '“在。今晚叫最后一次，请关好门窗。”': [
      rumour.set(5),
      me.says('在。今晚十一点叫最后一次，请大家关好门窗'),
      ...inARush(
        sun.says('最后一次？？它要干什么？？'),
        kai.says('后门我守'),
        gao.says('前门我守。带瑜伽垫。'),
        chen.says('收到。林业局十一点到，带网。'),
      ),
      mother.says('你又骗他'),
      between('我上楼敲了敲602。'),
      between('“梁伯，换个地方吹。走水箱那边，别碰见阿凯。”'),
    ],
    '什么也没说，上楼去敲602': [
      between('“梁伯，我们去江边吹吧。”'),
      between('“也好，”他说，“不吵人家。”'),
      between('他把毛巾又包紧了一点。'),
    ],
  }),
  goTo(newHome),
);

rooftop.tells(
  when(
    seeds.is(1),
    ['天台上站了四十几个人。瓜子本来不够分，加上我那包，刚好。'],
    ['天台上站了四十几个人。瓜子不够分，孙姐按户发。'],
  ),
  '对岸几千盏灯。没有人知道是哪一盏。',
  doudou.says('我知道。那个黄的，旁边有一盆葱。'),
  when(
    finished.is(1),
    [
      doudou.says('书你看完了没有？'),
      me.says('看完了。她吃了四块。', smiling),
      when(
        crackers.is(1),
        ['我把饼干递给她。她数出四块，放回我手里。', doudou.says('这四块是你的。', smiling)],
        [doudou.says('嗯。那后面你都知道了。', smiling)],
      ),
    ],
    [
      doudou.says('书你没看完。我知道的。'),
      me.says('……你怎么知道？', awkward),
      when(
        crackers.is(1),
        ['我摸出口袋里的苏打饼干。', doudou.says('……那你是饿了。', smiling)],
        [doudou.says('看完的人会带饼干来。')],
      ),
    ],
  ),
  '“二十二点五十八分。”高工说。他的三个闹钟，每个差一分钟。',
  liang.says('人太多了。我吹不响。', awkward),
  doudou.says('你就当我们是鱼。'),
  liang.says('……鱼没有这么多瓜子。', smiling),
  noMusic(3),
  '他解开第一条毛巾，又解开第二条。剩下那只袜子。他看看我。',
  choice({
    把袜子拿掉: [
      open.set(1),
      me.says('今天不用消音。', smiling),
      liang.says('那就很响了。'),
      '“响！”孙姐在后面说。',
    ],
    留着袜子: [
      me.says('就照平常那样。她认得的，是这个声音。', smiling),
      liang.says('对。换了声音，她要当是别人了。', smiling),
    ],
  }),
  '二十三点整。三个闹钟响了一个。',
  liang.leaves(),
  doudou.leaves(),
  when(
    open.is(1),
    [
      sound(horn),
      shake(1.2, 4),
      '呜————',
      '全城的狗都醒了。',
      when(earplugs.is(1), ['我口袋里有一副耳塞。我把它留在了口袋里。']),
    ],
    [sound(muffledHorn), '呜——', '还是像鳄鱼。没有人笑。'],
  ),
  '江上什么也没有。可是所有人都看着江，好像它正开过来。',
  '对岸几千盏灯，一盏也没有动。',
  pause(2),
  '“怎么没有关？”豆豆小声说。',
  '“她八十二了，”我说，“从椅子走到开关，要一会儿。”',
  pause(2),
  '我们一起等她走过去。',
  pause(3),
  background(roofAnswered),
  music(river, { fade: 3 }),
  '灭了。',
  liang.says('……', moved),
  '没有人说话。然后我口袋里的手机震了一下。',
  sound(buzz),
  '接着，所有人的口袋都震了一下。',
  goTo(received, { fade: { out: 1, in: 1 } }),
);

received.tells(
  clock('周六 23:01'),
  notice('“301 孙姐”修改群名为“末班船”'),
  notice('“502 一苇”邀请“南岸小禾”加入了群聊'),
  he.says('奶奶把灯关了'),
  he.says('她让我发两个字'),
  he.says('收到'),
  ...inARush(
    sun.says('收到[玫瑰]'),
    kai.says('收到'),
    gao.says('收到。用时五十二秒。'),
    chen.says('收到。各位业主晚安。'),
    mother.says('收到 晚安鳄鱼先生'),
  ),
  he.says('她还问，明天开不开'),
  pause(3),
  notice('“602 老梁”用一根手指，输入了三分钟'),
  oldLiang.says('开。完毕。'),
  when(lied.is(1), [he.says('奶奶还说，让那个看天气预报的姑娘早点睡'), me.says('收到')]),
  sun.says('对了，防鳄喷雾到了，在门卫'),
  gao.says('可以驱蚊。我看了成分。'),
  when(spray.is(1), [me.says('我那瓶呢'), sun.says('你那瓶我替你试了，确实没有鳄鱼')]),
  clock('周日 23:00'),
  me.says('楼上那只鳄鱼又开始嚎了'),
  me.says('今天嚎得特别有感情'),
  sun.says('看到了'),
  sun.says('这次不撤？'),
  choice({
    '“不撤。”': [me.says('不撤'), oldLiang.says('收到。完毕。')],
    '“你先截图。”': [me.says('你先截图'), sun.says('截了[玫瑰]'), oldLiang.says('发我一张。完毕。')],
  }),
);

logbook.tells(
  '第一年，三月一日。晴。末班，乘客九人。鸣笛一声。机器正常。',
  '对岸售票窗的灯关了。大概是下班。',
  '三月二日。雨。乘客四人。鸣笛一声。灯关了。',
  '三月三日。大雾，看不见对岸。鸣笛一声。',
  '雾里有一小块黄的。关了。',
  '第四年，冬。鸣笛一声。灯关得慢。不是她的手。',
  '一个月以后，又快了。一切正常。',
  '第九年，十月。大风，帽子落水。鸣笛一声。',
  '对岸的灯，关了两下。',
  choice({
    '备注：灯泡接触不良。': ['第二天，带了一只新灯泡过江。', '擦完甲板，又带回来了。'],
    '备注：不明。': ['查了信号手册，没有这一条。', '抄在手册最后一页：“关两下，意思是”。后面空着。'],
  }),
  '第三十一年，三月。大桥通车，本船停航。日志到此为止。',
  pause(1),
  '当晚。无船，无乘客。鸣笛一声。',
  '灯关了。',
  '一切正常。',
);

newHome.tells(
  '北岸渡口锁了三个月。售票窗上贴着：大桥已通车，请走桥。',
  '梁伯摸出一把钥匙。“没有人来收，”他说，“我也没有去交。”',
  liang.says('这里不用毛巾。'),
  '他把毛巾一条一条叠好，袜子放进口袋，又把白帽子正了正。',
  me.says('她看不见的。', smiling),
  noMusic(2),
  liang.says('规矩。'),
  pause(1),
  liang.leaves(),
  sound(horn),
  shake(1.2, 4),
  '呜————',
  '江水在桩子底下响。对岸几千盏灯，一盏也没有动。',
  pause(3),
  liang.says('睡了吧。', awkward),
  me.says('再等等。她八十二了，走到开关要一会儿。'),
  pause(3),
  liang.leaves(),
  background(pierAnswered),
  music(river, { fade: 3 }),
  '灭了。',
  liang.says('……收到。', moved),
  sound(twoShort),
  '他站了一会儿，又把笛子举起来，短短地吹了两声。',
  me.says('这是什么意思？'),
  liang.says('没有这个规矩。我刚编的。', smiling),
  liang.says('明天见。', smiling),
  pause(2),
  liang.leaves(),
  background(pier, { entry: 'direct' }),
  '对岸那盏灯，又亮了。',
  background(pierAnswered, { entry: 'direct' }),
  '灭了。',
  background(pier, { entry: 'direct' }),
  '又亮了。',
  background(pierAnswered, { entry: 'direct' }),
  '又灭了。',
  '三十一年，他们第一次多说了一句。',
  '那天夜里，防鳄指挥部在前门抓到一只瑜伽垫。第二天群公告说：鳄鱼已迁往江边，情绪稳定。',
  '我还欠楼里184个人一句实话。我打开群，开始写第八版。',
);
