import { choice, goTo, leaveLoop, onlyIf, pause, repeat, repeatForever, when } from './writer/flow';
import { background, foreground, noForeground, shake, sound } from './writer/scenery';
import { Work } from './writer/Work';

/** A winter night in the highest post office of the mountains. */
export const snowyNight = new Work('雪夜邮局', { material: new URL('./snowyNight/', import.meta.url) });
const work = snowyNight;

const hut = work.background('hut.svg');
const office = work.background('office.svg');
const spruces = work.background('spruces.svg');
const spring = work.background('spring.svg');
const snowfall = work.foreground('snowfall.svg');
const lullaby = work.music('lullaby.wav');
const knock = work.sound('knock.wav');
const bell = work.sound('bell.wav');

const xiaoman = work.role('小满', {
  stands: 'main',
  picture: work.figure('xiaoman.svg'),
  description: '替外公看一个冬天的邮局。',
});
const fox = work.role('狐狸', {
  stands: 'left',
  picture: work.figure('fox.svg', 'fox-happy.svg'),
  description: '来取信的。',
});
const clock = work.role('座钟先生', {
  stands: 'right',
  picture: work.figure('clock.svg'),
  description: '一八八七年生于布里斯托，至今不肯说中文。',
});

const trust = work.number('信任');
const wood = work.number('木柴');
const warmth = work.number('炉火');
const hour = work.number('钟点');
const letter = work.number('信');
/** How often this reader has spent the night here. */
const nights = work.keptNumber('来过的夜晚');
const morel = work.term('羊肚菌', '春天最先冒头的蘑菇。山里人说，哪棵树下长了它，哪棵树就有人惦记。');

/** What the letter is to the reader of the story. */
const UNREAD = 0;
const READ = 1;
const SOFTENED = 2;

const door = work.chapter('敲门的人', { background: hut, music: lullaby });
const stove = work.chapter('炉边', { background: office, music: lullaby });
const reading = work.child('第三棵云杉', { background: spruces });
const reply = work.ending('春天的回信', {
  background: spring,
  music: lullaby,
  needs: [letter.isNot(UNREAD), trust.atLeast(2)],
  synopsis: '四月，邮局收到一只没有贴邮票的包裹。',
});
const footprints = work.ending('雪上的脚印', {
  background: hut,
  synopsis: '雪停了。有人从这里出发，去了有光的地方。',
});

door.tells(
  nights.add(1),
  wood.set(3),
  warmth.set(2),
  hour.set(9),
  foreground(snowfall),
  '雪下了三天。第三天傍晚，最后一班邮车在山口掉了头。',
  '邮局里只剩下我、一只铁炉子，和外公那台脾气很大的座钟。',
  background(office),
  noForeground(),
  clock.says('Good evening, miss. It is nine o’clock, and nobody is coming.'),
  xiaoman.says('你每天晚上都这么说。'),
  clock.says('And every evening I am right.'),
  '柜台上还躺着一封信。信封磨得发毛，收件人那一栏写着：',
  '“第三棵云杉下，住着的那一位。”',
  xiaoman.says('这算什么地址……'),
  sound(knock),
  shake(0.4, 3),
  '咚、咚、咚。',
  clock.says('Impossible.'),

  repeatForever([
    choice({
      开门: [leaveLoop()],
      从窗缝里看一眼: [
        '窗外白茫茫一片，没有人影。窗台底下倒是竖着两只尖尖的耳朵，耳朵上积了雪。',
        sound(knock),
        '咚、咚。比刚才客气了一点。',
      ],
      '“邮局打烊了！”': [
        '门外安静了一会儿。',
        fox.says('……牌子上写的是九点半打烊。'),
        clock.says('He has a point, miss.'),
      ],
    }),
  ]),

  '门一开，雪先进来，然后是一只狐狸。他在垫子上仔细擦了四只脚。',
  when(
    nights.above(1),
    [fox.says('晚上好。我们是不是见过？'), xiaoman.says('也许是在别的雪夜里。')],
    [fox.says('晚上好。我来取信。')],
  ),
  xiaoman.says('你的信？'),
  fox.says('第三棵云杉下，住着的那一位。就是我。'),

  choice({
    请他到炉边坐: [
      trust.add(1),
      xiaoman.says('先烤烤火吧。信不会跑。'),
      fox.says('您说得对。信从来不跑，跑的都是我。', { mood: 1 }),
    ],
    '“取信要看证件。”': [
      fox.says('证件。'),
      '他想了想，把右前爪按进印泥，又端端正正地按在登记簿上。',
      xiaoman.says('……手续齐全。'),
    ],
  }),

  sound(bell),
  '风把山路埋了起来。今晚谁也走不了了。',
  goTo(stove),
);

stove.tells(
  '炉子里还有火，墙角还有几块柴。离天亮很远。',
  fox.says('有件事不好意思讲。我认得我的名字，别的字，一个也不认得。'),
  '他把信推过来一点，又推回去一点。',

  repeat(3, [
    hour.add(1),
    sound(bell),
    clock.says(`It is ${hour} o’clock. The stove would like some attention.`),
    `炉火还剩 ${warmth} 分，木柴还剩 ${wood} 块。`,
    choice({
      添一块柴: onlyIf(wood.atLeast(1), [
        wood.take(1),
        warmth.add(2),
        '火苗往上一蹿，狐狸的影子在墙上长成了一只熊。',
        fox.says('看，我小时候的理想。', { mood: 1 }),
      ]),
      给他念信: onlyIf(letter.is(UNREAD), [xiaoman.says('那我念给你听。'), goTo(reading)]),
      听他讲山里的事: [
        trust.add(1),
        fox.says('雪其实有声音。落在松针上是“沙”，落在狐狸鼻子上是“嗒”。'),
        when(trust.atLeast(2), [
          fox.says('落在一个人的帽子上，什么声音也没有。所以他每次来，我都要等他走近了才知道。'),
          xiaoman.says('他是谁？'),
          fox.says('每年冬天，往第三棵云杉下放面包的那个人。'),
        ]),
      ],
    }),
    warmth.take(1),
    when(warmth.atMost(0), [
      '炉火矮了下去，屋角结出一小片霜。',
      fox.says('借您的脚边坐一坐。我的尾巴很暖和。'),
      trust.add(1),
      warmth.set(1),
    ]),
  ]),

  '后来，风停了。',
  clock.says('I am told it is morning. I shall pretend I was awake.'),
  goTo([reply, footprints], { fade: { out: 1, in: 2 }, showsTip: true }),
);

reading.tells(
  '信纸只有一页，字写得很大，像是怕人看不清。',
  '“老朋友：今年我的膝盖不肯上山了。”',
  '“第三棵云杉下的面包，怕是要断了。你别在那里等，雪大。”',
  xiaoman.says('（这是……外公的字。）'),
  '“If you are cold, go to the post office. Someone will open the door.”',
  '最后一行写得很轻：“我大概，不会再来了。”',
  choice({
    照着念完: [
      letter.set(READ),
      trust.add(1),
      '狐狸很久没有说话。炉子里“啪”地响了一声。',
      fox.says('谢谢您没有跳过去。'),
    ],
    '把最后一行念成“春天再见”': [
      letter.set(SOFTENED),
      xiaoman.says('“……春天再见。”'),
      fox.says('他写“春天”的时候，笔画是不是很少？'),
      xiaoman.says('嗯……很少。'),
      fox.says('那就好。', { mood: 1 }),
    ],
  }),
);

reply.tells(
  '四月，邮车重新开上了山。车上有一封外公的信，车下有一只没有贴邮票的包裹。',
  `包裹是云杉皮包的，里面是一捧${morel}，还带着泥。`,
  '封口上按着一只端端正正的爪印。',
  clock.says('No stamp. No address. Highly irregular.'),
  xiaoman.says('收件人写得很清楚呀。'),
  pause(1),
  when(
    letter.is(SOFTENED),
    ['爪印旁边多了两个歪歪扭扭的字，一看就是刚学会的：', '“春天。”'],
    ['爪印旁边画着一扇门。门是开着的。'],
  ),
  '我给外公回了信。信里说：膝盖的事不用急，面包的事，有我。',
);

footprints.tells(
  '天亮时，炉边的垫子空了，还是温的。',
  '登记簿上多了一只爪印，算是签收。',
  when(
    letter.is(UNREAD),
    ['信也不见了。他到底还是带着一封不认得的信走了。'],
    ['信留在柜台上，折得整整齐齐，像是托我保管。'],
  ),
  '门外一行脚印，穿过雪地，停在第三棵云杉下面，又折回来，在邮局窗前绕了半圈。',
  xiaoman.says('……下回直接敲门就好。'),
  clock.says('Half past nine, sir. The sign is quite clear.'),
  '我往第三棵云杉走去，口袋里揣着一块面包。',
);
