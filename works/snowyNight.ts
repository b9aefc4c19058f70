/*
 * Tells an interactive story of one night in a post office, with several chapters and two endings.
 * Loading the module registers pictures, sounds, roles, numbers and chapters on one work, and the
 * chapters get their contents at the end, when everything they mention exists. The night runs from
 * the door to the stove, makes a detour through the letter and comes back, then goes to one of the
 * endings. Choices leave their mark in numbers, which later chapters read to pick their lines.
 * Trust and the fate of the letter together decide the ending.
 */
import { sortingCounter } from './snowyNight/counter';
import { frozenWindow } from './snowyNight/window';
import { choice, goTo, leaveLoop, pause, repeat, repeatForever, waitFor, when } from './writer/flow';
import {
  background,
  foreground,
  illustration,
  LayerPicture,
  music,
  noForeground,
  noMusic,
  openScene,
  shake,
  sound,
  title,
} from './writer/scenery';
import { Work } from './writer/Work';

/** A winter night in the highest post office of the mountains. */
export const snowyNight = new Work('雪夜邮局', { material: new URL('./snowyNight/', import.meta.url) });
/**
 * The same object as the exported one, so whatever is registered on it below belongs to the
 * export.
 */
const work = snowyNight;

// What it looks and sounds like

const sky = work.background('sky.svg');
const hut = work.background('hut.svg');
const office = work.background('office.svg');
const closedDoor = work.background('door.svg');
const openDoor = work.background('door-open.svg');
const spruces = work.background('spruces.svg');
const firstLight = work.background('dawn.svg');
const table = work.background('table.svg');
const sealedLetter = work.background('letter.svg');
const openLetter = work.background('letter-open.svg');
const spring = work.background('spring.svg');
const springNight = work.background('spring-night.svg');
const snowfall = work.foreground('snowfall.svg');

/**
 * Has the same file name as sealedLetter, but is made as an illustration, which is shown with a
 * caption instead of taking the place of the background.
 */
const envelope = work.illustration('letter.svg');
const friends = work.illustration('friends.svg');
const ledger = work.illustration('ledger.svg');
const parcel = work.illustration('parcel.svg');
/**
 * Unlike the backgrounds it is shown, moved and hidden by steps of its own. It has to be hidden
 * before the scene returns to the office, or it would stay over the room.
 */
const pushedLetter = new LayerPicture(work.illustration('pushed-letter.svg'), 15);

/** The grandfather's: it belongs to the house, and to his letter. */
const lullaby = work.music('lullaby.mp3');
const hearth = work.music('hearth.mp3');
const morning = work.music('morning.mp3');
const knock = work.sound('knock.mp3');
const softKnock = work.sound('soft-knock.mp3');
const bell = work.sound('bell.mp3');
const ring = work.sound('telephone.mp3');
const wind = work.sound('wind.mp3');
const wings = work.sound('wings.mp3');
const stamp = work.sound('stamp.mp3');
const rustle = work.sound('paper.mp3');

// Who is there, and the moods that they have

const xiaoman = work.role('小满', {
  stands: 'main',
  picture: work.figure(
    'xiaoman.svg',
    'xiaoman-smiling.svg',
    'xiaoman-cross.svg',
    'xiaoman-moved.svg',
    'xiaoman-smiling.svg',
    'xiaoman-surprised.svg',
  ),
  description: '替外公看一个冬天的邮局。',
});
/**
 * A mood is the position of a picture in the role's figure list, counted from 0, so 1 is
 * xiaoman-smiling.svg. Reordering a list means changing the constants below it.
 */
const smiling = { mood: 1 };
const stubborn = { mood: 2 };
const moved = { mood: 3 };
/**
 * The surprised picture stands sixth, because the smiling one is listed twice. Without that repeat
 * this would have to be 4.
 */
const puzzled = { mood: 5 };

const fox = work.role('狐狸', {
  stands: 'left',
  picture: work.figure('fox.svg', 'fox-happy.svg', 'fox-sad.svg', 'fox-surprised.svg', 'fox-sleepy.svg'),
  description: '来取信的。',
});
/**
 * Counted in the fox's own list. The same number means another face for another role, so these
 * constants fit only the role above them.
 */
const happy = { mood: 1 };
const sad = { mood: 2 };
const surprised = { mood: 3 };
const sleepy = { mood: 4 };

const clock = work.role('座钟先生', {
  stands: 'right',
  picture: work.figure('clock.svg', 'clock-proud.svg', 'clock-cross.svg', 'clock-startled.svg'),
  description: '一八八七年生于布里斯托尔。从不迟到，偶尔慢九分钟。',
});
const proud = { mood: 1 };
const cross = { mood: 2 };
const startled = { mood: 3 };

const owl = work.role('灰羽督察', {
  stands: 'right',
  picture: work.figure('owl.svg', 'owl-amazed.svg', 'owl-moved.svg'),
  description: '夜班邮路的督察，专收没人领的信。',
});
const amazed = { mood: 1 };
const touched = { mood: 2 };

// What it remembers

/** How much the fox trusts her; until he has come there is nobody to do so. */
const trust = work.barNumber('信任', {
  left: '今晚的来客',
  sections: [
    { name: '无人', to: 0, colour: '#465481' },
    { name: '生人', to: 2, colour: '#7f93c4' },
    { name: '客人', to: 4, colour: '#d98f3b' },
    { name: '朋友', to: 7, colour: '#c8605c' },
  ],
  gauge: 'name',
});
/**
 * One piece for the whole night: stove sets it to 1, and burning it sets it to 0, after which the
 * choice only gets an answer.
 */
const wood = work.number('木柴');
/**
 * Starts at 2 and loses 1 in each round by the stove. Without the wood it goes 2, 1, 0, and the
 * frost comes in the second round. Wood in the first round gives 2 + 2 - 1 = 3, in the second 1 +
 * 2 - 1 = 2, and either way the fire lasts all three rounds.
 */
const warmth = work.number('炉火');
const rounds = work.number('过了几轮');
const letter = work.number('信');
/**
 * Becomes 1 when the reader lets the clock's nine minutes pass without a word. Near midnight it
 * decides whether the clock denies being slow or suddenly agrees that it is.
 */
const tact = work.number('体面');
const peeked = work.number('看过窗外');
const refused = work.number('说过打烊');
/**
 * Handed to the sorting counter as it is made. The door chapter sets it to 0 before that scene
 * opens, and the owl reads it much later: at 0 one witness is enough, otherwise two must sign.
 */
const slips = work.number('放错的信');
const tea = work.number('茶');
const tale = work.number('故事');
const lesson = work.number('认字');
const inspected = work.number('督察来过');
/** How often this reader has spent the night here. */
const nights = work.keptNumber('来过的夜晚');

/** Where the letter lies that he pushes over the table, and how far he dares. */
const PUSHED = { x: 130, back: -720, forth: -460 };

/** What has become of the letter. */
const UNREAD = 0;
const READ = 1;
/**
 * Has to stay above UNREAD, as READ does: the fox's story opens for any value greater than that,
 * however the letter was read out.
 */
const SHORTENED = 2;

/**
 * Used inside a template string, so the term turns into text right there in the clock's line.
 */
const deadLetter = work.term(
  '死信',
  '送不到、也退不回去的信。它们最后都去同一间仓库。据说那里的架子，比这座山还高。',
);
const morel = work.term('羊肚菌', '春天最先冒头的蘑菇。山里人说，哪棵树下长了它，哪棵树就有人惦记。');

// What the reader has in his hands

const counter = sortingCounter(
  work,
  { calm: 'clock.svg', proud: 'clock-proud.svg', cross: 'clock-cross.svg' },
  stamp,
  slips,
);
/**
 * Made once here, like the counter, and opened as a scene by the door chapter between two lines of
 * text.
 */
const frost = frozenWindow(work);

// Its chapters

const look = { sideFadeOutAnimation: true };
/**
 * The chapters are created empty and told further down, because they refer to each other: the door
 * leads to the stove, the stove to the letter and the endings, and the fox's story to the first
 * winter.
 */
const door = work.chapter('敲门的人', { background: sky, music: lullaby, look });
const stove = work.chapter('炉边', { background: hut, music: hearth, look });
/**
 * A child of the story rather than a chapter in line: when it ends, the stove chapter goes on with
 * the step after the jump.
 */
const reading = work.child('第三棵云杉', { background: office, look });
const firstWinter = work.chapter('第一个冬天', { background: sky, music: lullaby, look });
/**
 * The letter must be read in full, and trust must reach 5. With the full letter, trust is at least
 * 4 at the end: 1 for opening the door, 2 from the rounds by the stove and 1 for the letter. One
 * more is enough, from the seat by the fire, a third round without the wood, or the lamp. A
 * shortened letter shuts this ending even at trust 6.
 */
const reply = work.ending('春天的回信', {
  kind: 'good',
  background: spring,
  music: morning,
  look,
  needs: [letter.is(READ), trust.atLeast(5)],
  synopsis: '四月，邮局收到一只没有贴邮票的包裹。',
});
/**
 * Has no needs, so it can take every night that doesn't qualify for the reply.
 */
const footprints = work.ending('雪上的脚印', {
  kind: 'good',
  background: firstLight,
  music: morning,
  look,
  synopsis: '雪停了。有人从这里出发，留下半片面包。',
});

clock.hasStory(
  '总得有一台',
  '一八八七年，布里斯托尔那家铺子里挂满了钟。每一台都很准，准得谁也不用看谁。\n' +
    '只有本钟慢九分钟。\n' +
    '老板修了三回，最后把螺丝刀放下了。他说：算了。总得有一台，让人赶得上。\n' +
    '以上由本钟口述。记录的人笑了两次，不予追究。',
);
// The chapter it points to becomes available once the letter chapter has set a value; reading it
// in full and skipping the two lines both count.
fox.hasStory(
  '大的那一半',
  '每年冬天，第三棵云杉底下都有一片面包，掰成两半。\n' +
    '一个说，我吃过了。另一个也说，我吃过了。\n' +
    '这样过了九个冬天，两个都没有饿着。',
  { chapter: firstWinter, opensWhen: letter.above(UNREAD) },
);
// Waits for the number that the stove chapter sets to 1 just before the owl introduces himself.
owl.hasStory(
  '第一百零四条',
  '夜班邮路的规章一共一百零三条，灰羽督察全会背。\n' +
    '第一百零四条是他自己添的，写在帽子里面，从来没有给别人看过：\n' +
    '遇见亮着灯的窗，准许多看一眼。',
  { opensWhen: inspected.is(1) },
);

// Starts a new night. The numbers set here must be cleared before the first choice, or answers
// from an earlier night would show up again; nights is kept and only counts up, so it is 1 on a
// first visit and the fox's other greeting needs 2 or more. At the door only opening leaves the
// loop, while peeking and refusing have a long answer once and a short one afterwards. Trust is
// set to 1 as the door opens, not added to, so a replay starts from the same point; the seat by
// the fire can make it 2.
door.tells(
  nights.add(1),
  tact.set(0),
  peeked.set(0),
  refused.set(0),
  slips.set(0),
  inspected.set(0),
  letter.set(UNREAD),
  background(sky, { entry: 'direct', move: { to: 'down', seconds: 12 } }),
  title('雪夜邮局', '一  敲门的人'),
  '雪下了三天。',
  '第三天傍晚，最后一班邮车在山口掉了头。司机按了两声喇叭，意思是：今年不来了。',
  background(hut, { entry: 'dissolve' }),
  foreground(snowfall),
  '山顶的邮局里，剩下一只铁炉子、一台脾气很大的座钟，和我。',

  background(office),
  noForeground(),
  '外公的膝盖不肯上山，这个冬天由我替他看店。今天是第四十二天。',
  '四十二天里，一共来过三个人。一个问路，一个借打气筒，还有一个是我自己，出去倒了趟垃圾。',
  sound(bell),
  clock.says('晚上九点整。本钟宣布：今晚不会有人来。'),
  xiaoman.says('您每天晚上都这么说。'),
  clock.says('并且每天晚上都说对了。', proud),
  '我看了看手表。九点零九分。',
  choice({
    '“您慢了九分钟。”': [
      clock.says('慢？年轻人，是你们那边的时间太急。', cross),
      xiaoman.says('……您说得对。', stubborn),
    ],
    什么也没说: [
      tact.set(1),
      '一台一百四十岁的钟，有权利慢九分钟。',
      clock.says('你今晚很有礼貌。本钟记下了。', proud),
    ],
  }),

  clock.leaves(),
  '今晚封账，架子上的信要一封一封对过去。',
  openScene(counter),
  '信上说得对。窗户是该擦了。',
  openScene(frost),
  '我把抹布晾好，回到柜台。最后剩下这一封。',
  illustration(envelope, '没有姓名，没有门牌。只画着三棵云杉，第三棵套了个红圈。'),
  xiaoman.says('这算什么地址……', puzzled),
  clock.says(`规矩你知道。年底没人领的，算${deadLetter}。午夜一到，夜班邮差就来收走。`),
  xiaoman.says('说不定今晚就有人来领呢。'),
  clock.says('今晚不会有人来。本钟已经宣布过了。', cross),

  clock.leaves(),
  sound(ring),
  '电话响了。线路里全是雪。',
  '“吃饭了吗？”外公问。',
  xiaoman.says('吃了。'),
  '“柴够吗？”',
  xiaoman.says('够。'),
  '“一个人，怕不怕？”',
  choice({
    '“不怕。”': ['我答得很快。太快了。', '电话那头“嗯”了一声，听起来一个字也不信。'],
    '“……有一点。”': [
      '电话那头沙沙地响了一会儿。',
      '“我头一年去的时候，也有一点。”外公说，“后来就好了。后来有了第三棵——”',
    ],
  }),
  '然后线就断了。',
  clock.says('雪压的。春天会修好。'),

  noMusic(3),
  '其实还有一件事，我没有跟外公讲。',
  '这四十二天，每天早上推开门，雪地里都有一圈脚印。绕着邮局走一圈，在我窗下停一停，再走回树林。',
  '刚才擦窗的时候，又看见了。',
  clock.says('是风。'),
  xiaoman.thinks('可是风没有脚。', stubborn),
  '所以我晚上不关灯。不是怕黑，是为了看清楚账本。',

  sound(knock),
  shake(0.5, 4),
  '咚、咚、咚。',
  clock.says('不可能。', startled),
  clock.leaves(),

  background(closedDoor, { entry: 'right' }),
  '门把手动了一下，又放弃了。好像那一头的人够不着。',
  repeatForever([
    choice({
      开门: [leaveLoop()],
      从窗缝里看一眼: when(
        peeked.is(0),
        [
          peeked.set(1),
          '窗外白茫茫一片，没有人影。窗台底下倒是竖着两只尖尖的耳朵，耳朵上积了雪。',
          sound(softKnock),
          '咚、咚。比刚才客气了一点。',
        ],
        ['耳朵还在。上面的雪又厚了一点。'],
      ),
      '“邮局打烊了！”': when(
        refused.is(0),
        [
          refused.set(1),
          '门外安静了一会儿。',
          '“牌子上写的是九点半。”门外有个声音说，非常客气。',
          clock.says('现在是九点十五。他说得有道理。'),
          xiaoman.says('您到底站在哪一边？', stubborn),
          clock.says('本钟站在墙边。', proud),
          clock.leaves(),
        ],
        ['“那我等到开门。”门外那个声音说，还是非常客气。'],
      ),
    }),
  ]),

  background(openDoor, { entry: 'direct' }),
  foreground(snowfall),
  sound(wind),
  trust.set(1),
  '门一开，雪先进来，然后是一只狐狸。他在垫子上仔细擦了四只脚。',
  when(
    nights.above(1),
    [fox.says('晚上好。我们是不是见过？'), xiaoman.says('也许是在别的雪夜里。')],
    [fox.says('晚上好。外面雪大，我就不说外面雪大了。')],
  ),
  fox.card(),
  fox.says('我来取信。'),
  xiaoman.says('你的信？', puzzled),

  background(office, { entry: 'left' }),
  noForeground(),
  music(hearth, { fade: 2 }),
  fox.says('画着三棵树的那封。第三棵底下，住着我。'),
  clock.says('本局不接待四条腿的顾客。', cross),
  xiaoman.says('您自己就有四条腿。'),
  clock.says('……那是底座。', startled),
  clock.says('姓名？'),
  fox.says('狐狸。'),
  clock.says('本钟问的是名字，不是种类。', cross),
  fox.says('山里只有我一只。一叫，就知道是叫我。'),
  xiaoman.says('那倒很方便。'),
  fox.says('也很安静。', sad),
  choice({
    请他到炉边坐: [
      trust.add(1),
      xiaoman.says('先烤烤火吧。信不会跑。', smiling),
      fox.says('您说得对。信从来不跑，跑的都是我。', happy),
    ],
    '“取信要看证件。”': [
      fox.says('证件。', surprised),
      '他想了想，转过身去，把尾巴举给我看。',
      fox.says('全山只有这一条。'),
      xiaoman.says('……手续先欠着。'),
    ],
  }),

  sound(wind),
  '风雪把山路埋了起来。今晚谁也走不了了。',
  goTo(stove, { fade: { out: 1, in: 1 } }),
);

// Clears the numbers used by the fire, but not trust, which comes from the door. Each of the three
// rounds ends when something new is done: only those branches leave the inner loop, while a
// repeated choice gets an answer and asks again. With four things to do and three rounds,
// something new is always left, so no round can get stuck. The wood adds no trust and can be burnt
// only once, so the rounds add 2 or 3. After the letter, the owl's scene reads tact and slips. In
// the last jump the reply stands before the ending without needs.
stove.tells(
  wood.set(1),
  warmth.set(2),
  rounds.set(0),
  tea.set(0),
  tale.set(0),
  lesson.set(0),
  foreground(snowfall),
  title('炉边', '二'),
  '夜深了。整座山，只剩一扇亮着的窗。',
  background(office),
  noForeground(),
  '炉子里有火，墙角还有一块柴。我切了一片面包，放在炉子上烤。离午夜还有两个多钟头。',
  fox.says('有件事，不好意思讲。', sad),
  fox.says('我认得树。字，一个也不认得。', sad),
  fox.leaves(),
  background(table, { entry: 'direct' }),
  pushedLetter.show(PUSHED.x, PUSHED.back),
  pushedLetter.moveTo(PUSHED.x, PUSHED.forth, 0.9),
  '他把信推过来一点。',
  pushedLetter.moveTo(PUSHED.x, PUSHED.back, 0.9),
  '又推回去一点。',
  pushedLetter.hide(),
  background(office, { entry: 'direct' }),
  xiaoman.says('那我念给你听？'),
  fox.says('不急。它等了我一个冬天，我也可以等它一片面包。'),

  repeat(3, [
    rounds.add(1),
    sound(bell),
    when(rounds.is(1), [clock.says('十点整。炉子需要有人关心一下。')]),
    when(rounds.is(2), [clock.says('十点半。炉子还在等人关心。')]),
    when(rounds.is(3), [clock.says('十一点整。本钟不再提炉子的事了。', cross)]),
    // What is done already takes none of the night, and has an answer, too.
    repeatForever([
      choice({
        添上最后一块柴: when(
          wood.is(1),
          [
            wood.set(0),
            warmth.add(2),
            shake(0.3, 2),
            '火苗一蹿，狐狸的影子在墙上长成了熊。',
            fox.says('看，我小时候的理想。', happy),
            clock.says('本钟小时候的理想是怀表。后来长个子了。'),
            leaveLoop(),
          ],
          ['墙角只剩一点木屑。', fox.says('够了。熊也要睡觉的。', sleepy)],
        ),
        煮一壶茶: when(
          tea.is(0),
          [
            tea.set(1),
            trust.add(1),
            '我把雪装进壶里。水开之前，谁也没说话。',
            pause(2),
            '壶盖跳了一下。',
            fox.says('我喜欢这种时候。什么都还没有发生，但是已经很暖和了。', sleepy),
            xiaoman.says('小心烫。', smiling),
            fox.says('我的舌头是外面那种温度。正好。'),
            leaveLoop(),
          ],
          ['壶里还有大半壶。', fox.says('再喝，我走路就要有水声了。', happy)],
        ),
        听他讲山里的事: when(
          tale.is(0),
          [
            tale.set(1),
            trust.add(1),
            fox.says('雪其实有声音。落在松针上是“沙”，落在狐狸鼻子上是“嗒”。'),
            fox.says('落在一个人的帽子上，什么声音也没有。所以他每次来，我都要等他走近了才知道。', happy),
            xiaoman.says('他是谁？'),
            fox.says('每年冬天，到第三棵云杉下放面包的那个人。'),
            fox.says('他总说自己吃过了。每年都说自己吃过了。', sad),
            leaveLoop(),
          ],
          [fox.says('山里的事不多。剩下的，都是雪。')],
        ),
        教他认一个字: when(
          lesson.is(0),
          [
            lesson.set(1),
            trust.add(1),
            '我在账本的空白处写了一个“山”。',
            fox.says('三座。中间那座高。'),
            xiaoman.says('对。这就念“山”。', smiling),
            fox.says('就这样？原来你们写字，也是照着画的。', surprised),
            '他用爪尖跟着描了一遍。描得很慢，像在雪地里走路。',
            leaveLoop(),
          ],
          [fox.says('今晚先认一座山。再多，我怕记混了路。', happy)],
        ),
      }),
    ]),
    warmth.take(1),
    when(warmth.is(0), [
      '炉火矮了下去，窗角结出一小片霜。',
      fox.says('借您的脚边坐一坐。我的尾巴很暖和。'),
      '他说的是实话。',
    ]),
  ]),

  '面包烤好了。我分了他一半。他没有马上吃，先闻了很久。',
  fox.says('这个味道，我认识。', surprised),
  xiaoman.says('面包不都是这个味道吗？'),
  fox.says('不是。这个，盐放多了。'),
  xiaoman.says('外公教我的。他说，怕冷的人都爱吃咸一点。', smiling),
  '狐狸看看面包，又看看我，什么也没有说。',
  fox.says('现在，念吧。'),
  goTo(reading),

  // Back from the letter
  sound(bell),
  '座钟的分针往十二那边挪了一格。',
  clock.says('各位，快到午夜了。', startled),
  sound(wings),
  shake(0.4, 3),
  '气窗“砰”地开了。一只猫头鹰落在柜台上，抖了抖雪。帽子一点没歪。',
  inspected.set(1),
  owl.card(),
  owl.says('夜班邮路，灰羽。来收死信。'),
  owl.says('一封。画着三棵树。查无此人。'),
  xiaoman.says('查有此狐。他就坐在这儿。', stubborn),
  fox.says('晚上好。', surprised),
  owl.says('规章第七条：午夜之前，收件人签收，见证人作证。缺一样，信归我。'),
  owl.says('现在离午夜还有——'),
  noMusic(2),
  '大家一起抬头，看座钟。',
  clock.says('……', startled),
  pause(2),
  '分针抖了一下，停住了。',
  when(
    tact.is(1),
    [
      clock.says('本钟宣布：十一点五十一分。', proud),
      owl.says('……你慢了九分钟。', amazed),
      clock.says('本钟从不慢。是诸位太急。', proud),
    ],
    [
      clock.says('今晚有人说过，本钟慢了九分钟。', cross),
      xiaoman.says('您不是说……', puzzled),
      clock.says('本钟现在同意她。十一点五十一分。', proud),
    ],
  ),
  '九分钟。足够一只狐狸学会签名。',
  sound(stamp),
  illustration(ledger, '他的右前爪蘸上印泥，端正地按了下去。'),
  owl.says('见证人？'),
  clock.says('本钟在此地住了一百四十年，还没搬过家。', proud),
  when(
    slips.is(0),
    [owl.says('架子我看过了。一封都没有放错。这样的邮局，一位见证就够。', amazed)],
    [
      owl.says('架子我看过了。有信走过弯路。这样的邮局，见证要两位。'),
      '我也按了一个手印，按在爪印旁边。',
      owl.says('……算数。', amazed),
    ],
  ),
  '猫头鹰收起那枚“查无此人”的章，在邮袋里翻了很久，翻出另一枚。那一枚看起来很久没有用过了。',
  sound(stamp),
  shake(0.3, 5),
  '“已送达”。',
  music(hearth, { fade: 3 }),
  owl.says('三十年了。头一回空着袋子回去。', touched),
  xiaoman.says('喝口茶再走？', smiling),
  owl.says('规章没有说可以。', amazed),
  owl.says('……规章也没有说不可以。', touched),
  '他用两只翅膀捧着杯子，坐得笔直。',
  choice({
    '“仓库里都有些什么信？”': [
      owl.says('有一封寄给“明天的我”。每天去送，每天查无此人。'),
      fox.says('他总是刚搬走。'),
      owl.says('还有一封寄给一个孩子。地址没有错。是孩子长大了。'),
      xiaoman.says('那封信呢？', moved),
      owl.says('我留着。万一他想起来。', touched),
    ],
    '“一个人飞夜路，不怕吗？”': [
      owl.says('督察不怕。'),
      '他喝了一口茶。',
      owl.says('督察会把歌哼得响一点。', touched),
      clock.says('本钟听见过。调子不准。'),
    ],
  }),
  '临走的时候，他在气窗上停了停。',
  owl.says('冬天的夜里，整条邮路只有一盏灯亮着。我每晚照着它转弯。'),
  owl.says('别关。', touched),
  sound(wings),
  owl.leaves(),
  fox.leaves(),

  background(hut, { entry: 'dissolve' }),
  '雪小了。离天亮还有一会儿，谁也没有睡。',
  background(office, { entry: 'dissolve' }),
  fox.says('您为什么愿意来？这里的冬天，只有冬天。'),
  choice({
    '“因为外公的膝盖。”': [
      fox.says('那是膝盖的理由。您的呢？'),
      xiaoman.says('……我再想想。', puzzled),
      fox.says('不急。冬天很长，够想的。', sleepy),
    ],
    '“想试试一个人行不行。”': [
      fox.says('行吗？'),
      xiaoman.says('行。就是，山有点大。', moved),
      fox.says('山是这样的。来个人，它就小一点。', happy),
    ],
  }),

  sound(bell),
  clock.says('本钟听说天快亮了。本钟假装一直醒着。'),
  noMusic(6),
  fox.says('我该走了。'),
  choice({
    '“路上小心。”': [fox.says('路上很小心。路上只有我。', happy)],
    '“灯我给你留着。”': [
      trust.add(1),
      xiaoman.says('不是怕黑。', stubborn),
      fox.says('嗯。是为了看清楚账本。', happy),
      '他怎么会知道这句话？我只在窗边，小声跟自己讲过。',
    ],
  }),
  goTo([reply, footprints], { fade: { out: 1, in: 2 }, showsTip: true }),
);

// Runs in the middle of the stove chapter, after the third round, and returns there. Swiping
// either way opens the letter. Both choices set the letter's number, so it is never UNREAD when
// the owl arrives, but only the full reading adds trust. A new branch would have to set it as
// well, since the fox's story and both endings depend on it. Both branches also stop the lullaby,
// so the stove chapter goes on in silence until its own music comes back with the stamp.
reading.tells(
  fox.says('您来拆。我的爪子一碰，它就变成好几封了。'),
  fox.leaves(),
  background(sealedLetter),
  noMusic(3),
  '封口糊得很紧，像是怕信在路上着凉。',
  waitFor({ type: 'swipe', to: 'right' }, { type: 'swipe', to: 'left', hintAfter: -1 }),
  sound(rustle),
  background(openLetter),
  '信纸只有一页。字很大，像是怕人看不清。',
  music(lullaby, { fade: 2 }),
  xiaoman.thinks('这是……外公的字。', puzzled),
  background(spruces),
  '“老朋友：今年我的膝盖不肯上山了。”',
  '“第三棵云杉下的面包，怕是要断了。你别在那里等，雪大。”',
  illustration(friends, '“咱们在那儿分过九个冬天的面包。你每次都把大的那半留给我，以为我没看见。”'),
  background(office),
  fox.says('他看见了。', surprised),
  xiaoman.says('还有一段。“今年看店的，是我外孙女。有件事，她肯定不会跟你讲——”'),
  '我念到这里，停住了。下面还有两行字，写得很用力。',
  '“她怕黑。你要是看见邮局的灯整夜亮着，劳驾，去她窗下走一走。”',
  '“她听见脚步声，就知道山里不只她一个。”',
  choice({
    照着念完: [
      letter.set(READ),
      trust.add(1),
      '我照着念完了，一个字也没有跳。',
      '狐狸很久没说话。炉子里“啪”地一响。',
      xiaoman.says('……那些脚印，是你的？', moved),
      fox.says('我看见您的灯一直亮着。'),
      fox.says('我想，不睡觉的人，大概需要谁路过一下。'),
      xiaoman.says('可是那时候，你还没有收到信。', moved),
      noMusic(3),
      fox.says('是啊。所以我来，是想问问我做得对不对。', happy),
    ],
    跳过这两行: [
      letter.set(SHORTENED),
      xiaoman.says('“……她很能干。”', stubborn),
      fox.says('就这些？'),
      xiaoman.says('就这些。', stubborn),
      fox.says('纸上好像还有两行。'),
      xiaoman.says('是邮编。', stubborn),
      fox.says('哦。邮编。', sleepy),
      noMusic(3),
      '他没有再问。火光把信纸照得透亮。那两行字，连不认字的也看得出来，写得很用力。',
    ],
  }),
);

// No jump leads here; it is reached through the fox's story. It sets none of the numbers, and its
// choice changes only the next lines, so it can be read without touching trust or the ending of a
// night. Since the letter opens it, it can show the shared bread and the man who is afraid of the
// dark without giving them away too early.
firstWinter.tells(
  foreground(snowfall),
  title('第一个冬天', '狐狸的故事'),
  '那一年雪来得很早。兔子走得更早。',
  '狐狸坐在第三棵云杉底下，听雪。',
  fox.says('沙。'),
  fox.says('沙。', sleepy),
  fox.says('嗒。', surprised),
  '后来有一小会儿，什么声音也没有。雪落在帽子上，是没有声音的。',
  background(spruces, { entry: 'dissolve' }),
  '等狐狸抬起头，那个人已经走近了。他在树下坐下来，从篮子里拿出一片面包。',
  '“吃饭了吗？”那个人问。',
  '山里从来没有谁问过狐狸这个。',
  choice({
    '“吃了。”': [
      '狐狸答得很快。太快了。肚子也这么觉得，咕地响了一声。',
      '“我也吃过了，”那个人说，“是带多了。”',
    ],
    什么也没说: ['“我吃过了，”那个人说，“是带多了。”', '他的肚子咕地响了一声。狐狸假装在听雪。'],
  }),
  '面包掰开了，一半大，一半小。谁也没有先伸手。',
  '狐狸用鼻子把大的那半推过去一点。',
  '那个人正在低头系鞋带。系了很久。',
  '等他系好，狐狸已经把小的那半吃完了。',
  fox.says('咸的。', surprised),
  '“怕冷的人都爱吃咸一点。”那个人说，“山里就你一只？”',
  fox.says('就我一只。'),
  '“邮局里也就我一个。头一年，晚上有点怕黑。”他把帽子往下压了压，“你别告诉别人。”',
  fox.says('告诉谁呢？'),
  '那个人笑了。帽子上的雪掉下来一块。',
  pause(1),
  background(hut, { entry: 'dissolve' }),
  '那天夜里，狐狸睡不着，出去走了走。走着走着，就走到了邮局窗下。',
  '灯还亮着。他绕着屋子走了一圈，故意踩得很响。',
  '过了一会儿，灯灭了。',
  fox.says('晚安。', happy),
);

// Needs lesson because a night can end here without it: the door, the seat, tea, tale and the full
// letter make 1 + 1 + 1 + 1 + 1 = 5, with the wood in the third round. Then the parcel bears a
// little house instead of the character that the fox learnt to copy. The letter needs no such
// test, as this ending requires it to be read in full.
reply.tells(
  '四月，邮车重新开上了山。车上坐着外公，和他新买的拐杖。',
  '“晚了三个月零三天。”座钟在屋里说。',
  '门口台阶上，放着一只没有贴邮票的包裹。',
  illustration(parcel, `云杉皮包的。里面一捧${morel}，还带着泥。`),
  '“没有邮票，没有地址，”座钟说，“很不像话。”',
  xiaoman.says('收件人写得很清楚呀。', smiling),
  when(
    lesson.is(1),
    ['封口上写着一个字，一看就是照着画的：三座山，中间那座高。', '高的那座底下，画了一点黄。是一扇窗。'],
    ['封口上画着一间小房子，窗户涂了一点黄。'],
  ),
  '外公看了很久，说，他画得比我好。',
  pause(1),
  background(springNight),
  '那天晚上，灯照旧亮着，给猫头鹰转弯用。我背过身去，睡着了。',
  '半夜有脚步声，绕着邮局走了一圈，在我窗下停了一停。',
  xiaoman.says('晚安。', smiling),
  sound(softKnock),
  '咚、咚。很客气。',
);

// Must fit both fates of the letter. After a full reading a night comes here when trust stopped at
// 4: no seat by the fire, the wood in one of the rounds, and no promise about the lamp. After a
// shortened one it comes here whatever the trust, and the two unread lines leave with the fox.
// Since the letter chapter has always set one of the two values, the second branch stands for
// SHORTENED.
footprints.tells(
  '天亮时，炉边的垫子空了，还是温的。',
  when(
    letter.is(READ),
    ['信留在柜台上，叠得整齐，像是托我保管。'],
    ['信他带走了。没念的那两行，也跟着走了。'],
  ),
  '门外一行脚印，绕着邮局走了一圈，在我窗下停了停，走回树林。',
  '窗台上多了半片面包。是昨晚烤的那片，大的那一半。',
  xiaoman.thinks('他大概会说，自己吃过了。', moved),
  '“下回请他九点半以前来，”座钟在屋里说，“牌子上写得很清楚。”',
  xiaoman.says('下回，直接敲门就好。', smiling),
  '那天晚上我照旧点着灯。只是把它挪到了窗边，好让走夜路的看见。',
);
