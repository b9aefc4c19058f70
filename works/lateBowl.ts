/*
 * Tells a branching story about a noodle stall over one evening, with a second evening for those
 * who know about one seat. All of it is set up while the module loads: guests, numbers, pictures
 * and empty stories are made first, then each story is filled with a list of parts to be played
 * later. Control passes from story to story through goTo, and what the reader serves and answers
 * is held in numbers that later parts ask about. Plain numbers serve the evening at hand, the kept
 * ones carry results over to the next. Every ending leads into the closing story, where the shop
 * can be visited.
 */
import { counter } from './lateBowl/counter';
import { darkness, getDark, light, takeCardAway, titleCard } from './lateBowl/curtain';
import { Guest } from './lateBowl/Guest';
import { dress } from './lateBowl/look';
import { inTheGroup, messages, neighbours, photograph } from './lateBowl/neighbours';
import { Street } from './lateBowl/Street';
import {
  anyOf,
  choose,
  chooseButton,
  goTo,
  leaveLoop,
  onlyIf,
  pause,
  repeatForever,
  toTitle,
  when,
} from './writer/game/flow';
import { Game } from './writer/game/Game';
import { says, speaker } from './writer/game/lines';
import { backToStory, button, hideTextBox, open, pictureOf } from './writer/game/screens';
import type { GamePart } from './writer/game/script';
import { ambience, music, noAmbience, noMusic, sound, unlockMusic, unlockPicture } from './writer/game/stage';

/** The last hour of a night market, and a bowl for somebody who never comes. */
export const lateBowl = new Game('收摊之前', {
  index: 3,
  guid: 'late-bowl',
  material: new URL('./lateBowl/material/', import.meta.url),
  // It lies with the pictures: not every machine has one with all these letters.
  font: null,
  colours: { dark: '#181432', raised: '#412d57', lit: '#f2a055', text: '#fff1da' },
  shop: { picture: 'shop.webp' },
});
const game = lateBowl;
dress(game);

// Who is there

const driver = new Guest(game, '老段', 'driver', { moods: ['smiling', 'moved', 'startled'] });
/**
 * Guest makes its actions from this list and adds the nameless mood itself, so a mood used in
 * says() or comes() has to be named here and needs its own pictures for body, eyes and mouth: hurt
 * looks for girl-hurt.webp, girl-hurt-eyes.webp and girl-hurt-mouth.webp.
 */
const girl = new Guest(game, '姑娘', 'girl', { moods: ['hurt', 'laughing', 'warm'] });
const inspector = new Guest(game, '周督察', 'inspector', { moods: ['awkward', 'smiling', 'moved'] });
/**
 * Her nose lies lower than the default of 174. Guest counts eyes and mouth from it, so her eyes
 * land at 153, 175 (217 - 64, 213 - 38) and her mouth at 177, 241.
 */
const granny = new Guest(game, '阿婆', 'granny', { moods: ['laughing', 'moved'], nose: { x: 217, y: 213 } });
const liang = speaker('老梁');
const youngGranny = speaker('阿婆');

/** Her face stands beside her words, and her name beside her face. */
const ahe = (text: string, mood = ''): GamePart =>
  speaker('阿禾', { box: { nameAt: { x: 292, y: 492 } } })(text, { face: `ahe${mood && `-${mood}`}.webp` });

const { granny: grannyAtHome, k, hua, liang: liangOnline, ahe: me } = neighbours(game);

// What it remembers

const { make, has, hasGarlic } = counter(game);

/** What the neighbours say to those who can't pay. Who has heard it can say it. */
const knowsWords = game.number();
/** Her guests and what became of them. */
const sentHome = game.number();
/**
 * Becomes 1 when the girl gets something she would have to pay for. It keeps her case closed and
 * changes the note on the seat in nobodyCame.
 */
const isProud = game.number();
const washesUp = game.number();
/** Without a cello. */
const hasPlayed = game.number();

/** Evenings that have come to an end, and what they leave behind. */
const evenings = game.keptNumber();
/**
 * Set by two endings, somebodyCame and ownTaste. From then on the story opens with a choice
 * between the two evenings.
 */
const knowsSeat = game.keptNumber();
const knowsSometimes = game.keptNumber();
/**
 * Overwritten at the end of each evening that goes through ends(), so it tells how the last one
 * went: if the driver stays next time, it falls back to 0.
 */
const driverIsHome = game.keptNumber();
/**
 * Unlike driverIsHome it's never set back: once she has eaten, later evenings remember it.
 */
const girlHasEaten = game.keptNumber();

// Grandmother's notebook sells three things

const blocks = game.number();
const bunch = game.number();
/**
 * Twins of the plain numbers that the shop sets. takesStock copies each pair both ways: bought
 * just now (1, 0) becomes (1, 1), a fresh start after an earlier purchase (0, 1) becomes (1, 1)
 * too, and (0, 0) stays.
 */
const keptBlocks = game.keptNumber();
const keptBunch = game.keptNumber();
const keptGarlic = game.keptNumber();

// Changes only the plain number; takesStock has to run afterwards for the purchase to last. This
// one alters a few messages at the beginning of an evening.
game.sells('给老K的一把葱', {
  price: 1,
  text: '阿婆说不借。她没说不卖。',
  picture: 'goods-bunch.webp',
  changes: [bunch.set(1)],
});
game.sells('一坛糖蒜', {
  price: 3,
  text: '阿婆腌的。摆上案板，客人会自己伸手。',
  picture: 'goods-garlic.webp',
  changes: [hasGarlic.set(1)],
});
game.sells('番外：垫凳子', {
  price: 5,
  text: '十五年前的一个晚上。锤子是跟老梁借的。',
  picture: 'goods-blocks.webp',
  changes: [blocks.set(1)],
});

/** What was bought once is there on every evening. */
const takesStock: GamePart = [
  [blocks, keptBlocks] as const,
  [bunch, keptBunch] as const,
  [hasGarlic, keptGarlic] as const,
].map(([now, kept]) => [when(now.is(1), kept.set(1)), when(kept.is(1), now.set(1))]);

// The album

const album = {
  seat: game.galleryPicture('最里面的位子', 'last-seat.webp', '十一点三刻，一碗，不放葱。'),
  case: game.galleryPicture('琴盒', 'open-case.webp', '盒子人家没要。'),
  dishes: game.galleryPicture('欠碗十二只', 'dishes.webp', '洗洁精换牌子了。'),
  two: game.galleryPicture('不放葱', 'two-at-last.webp', '筷子筒里还有一双。'),
  mint: game.galleryPicture('汤钱', 'mint.webp', '加汤不要钱的。'),
  taste: game.galleryPicture('高一截', 'own-taste.webp', '谁的口味，这么怪。'),
  passing: game.galleryPicture('路过', 'passing-by.webp', '六楼，没有电梯。'),
  blocks: game.galleryPicture('四块木头', 'blocks.webp', '今天才矮的。'),
};
const pieces = {
  awning: game.galleryMusic('雨棚底下', 'awning.mp3'),
  seat: game.galleryMusic('最里面的位子', 'last-seat.mp3'),
  cello: game.galleryMusic('琴不在里面', 'cello.mp3'),
};

// Its stories

const evening = game.story('十一点零五');
/**
 * The stories are all made before the first is told, because they refer to each other in both
 * directions: closing goes to extra, and extra comes back to closing.
 */
const anything = game.story('随便');
const nothingOnIt = game.story('什么都别放');
const lastGuests = game.story('例行检查');
const quarterTo = game.story('十一点三刻');
const somebodyCame = game.story('不放葱');
const nobodyCame = game.story('有时候来');
const ownTaste = game.story('高一截');
const dryEvening = game.story('雨停的那晚');
const extra = game.story('垫凳子');
const closing = game.story('收摊');

// Grandmother's rules hang from the awning, behind the clock

const rules = game.screen('rules');
const hangUp = game.buttonStyle('rules', 'rules.webp');
rules.shows(pictureOf('shade.webp', { x: 0, y: 0 }), button(hangUp.at(360, 70), backToStory(0.2)));
const street = new Street(game, open(rules, 0.2));

/** Words that stand alone in the middle of the screen. */
const inTheDark = (text: string) =>
  says('', text, { withoutBox: true, rolls: { seconds: 0.9, from: ['middle', 352], to: ['middle', 330] } });

/** Options stand beside whoever waits for an answer. */
const answer = (options: Parameters<typeof choose>[0]) => choose(options, { at: { x: 790, y: 176 } });

/** Below words in the middle. */
const chooseBelow = (options: Parameters<typeof choose>[0]) => choose(options, { at: { x: 420, y: 428 } });

/**
 * Starts a track and unlocks its piece in one go. The two are given separately, so the file named
 * in the call has to match the one in pieces.
 */
const begins = (track: string, piece: number) => [music(track, { fade: 1 }), unlockMusic(piece)];

// The numbers of one evening are reset here, since the reader can start over. The shop's numbers
// are left out, or this evening would lose what was bought. What is left in the pot decides the
// last messages of somebodyCame. The choice of evening stands before the rain begins, so the dry
// one starts without it; the empty option simply lets this story run on.
evening.tells(
  darkness(),
  takesStock,
  [knowsWords, sentHome, isProud, washesUp, hasPlayed].map(value => value.set(0)),
  street.pot.set(5),
  begins('awning.mp3', pieces.awning),
  when(knowsSeat.is(1), [
    inTheDark('过哪一晚？'),
    chooseBelow({ 下雨的那晚: [], 雨停的那晚: goTo(dryEvening) }),
  ]),
  ambience('rain.mp3', { volume: 55, fade: 2 }),
  inTheDark('阿婆摔了一跤。'),
  inTheDark('她说不严重。'),
  inTheDark('严重的是，今晚我看摊。'),
  hideTextBox(),
  street.opens('23:05', '2305'),
  light(),
  street.showsSign(),
  pause(0.6),
  inTheGroup(
    [grannyAtHome, '阿禾在吗'],
    [grannyAtHome, '我在用嘴打字'],
    [hua, '阿婆脚怎么样了'],
    [grannyAtHome, '没事 肿得像个馒头 句号'],
    [k, '阿婆，句号不用念出来'],
    [grannyAtHome, '知道了 感叹号'],
    [grannyAtHome, '阿禾 三件事'],
    [grannyAtHome, '一 汤不能滚'],
    [grannyAtHome, '二 葱不借给老K'],
    [k, '？'],
    [grannyAtHome, '三 十一点三刻 最里面那个位子 下一碗面 不放葱'],
    [grannyAtHome, '别问'],
    [hua, '别问'],
    [liangOnline, '别问'],
    when(evenings.atLeast(1), messages([hua, '这话怎么这么耳熟'])),
    [me, '我没问'],
    when(
      bunch.is(1),
      messages([k, '谁放了一把葱在我摊上'], [k, '我哭了'], [grannyAtHome, '谁卖给他的 问号']),
      messages([k, '阿婆，葱真的一根都不借？'], [grannyAtHome, '逗号']),
    ),
  ),
  '老K送来一份炒饭，说是赔罪，没说赔什么罪。',
  '我把葱挑出来，在饭盒盖上排成一排。',
  ahe('二十三根。他不是没葱吗？', 'cross'),
  goTo(anything),
);

// The taxi driver

/** Whoever has a jar on the counter hears about it. */
function whenGarlic(part: GamePart): GamePart {
  return when(has.garlic.is(1), part);
}

/**
 * Has to agree with the branches in the driver's story: only with egg or chili does he mention his
 * daughter. With neither, the narrator can't know about her, and a neighbour tells the group
 * instead.
 */
const driverHasTold = anyOf(has.egg.is(1), has.chili.is(1));

/**
 * A mood of '' brings back his nameless look, while a line without a mood keeps the last one. So
 * he goes on smiling through the mosquito net and turns plain at the light bulb.
 */
const driverFindsEgg: GamePart = [
  street.emptiesBowl('-egg'),
  '他吃得很快。面没了，汤也没了。',
  '蛋还在。',
  '他把蛋夹到碗边上。靠左，空凳子那一边。',
  driver.says('……往常早没了。'),
  ahe('什么没了？'),
  driver.says('蛋。我闺女，专偷蛋。', 'smiling'),
  driver.says('三天前送她去上大学。九百公里。'),
  driver.says('蚊帐她嫌土。我给挂上了。'),
  ahe('那您怎么不回家？'),
  driver.says('家里灯泡坏了。', ''),
  ahe('换一个啊。'),
  driver.says('是她那屋的。'),
];

/**
 * Played only when there is no egg, for the egg is asked about first: a bowl with both leads to
 * driverFindsEgg.
 */
const driverFindsChili: GamePart = [
  '他吃得满头是汗。毛巾先擦额头，再擦眼睛。',
  driver.says('你们家辣子，够劲。', 'moved'),
  ahe('我就放了半勺。', 'worried'),
  driver.says('够劲。'),
  street.emptiesBowl(),
  '扣着的手机亮了一下，又亮了一下。',
  driver.says('我闺女。刚上大学，九百公里。', ''),
  driver.says('天天问我到家没有。我说到了。'),
  ahe('那您到了吗？'),
  driver.says('……家里灯泡坏了。她那屋的。'),
];

const driverFindsNothing: GamePart = [
  street.emptiesBowl(),
  '三分钟，一碗面。',
  '吃完他拿筷子在汤里找了一圈。没找着。',
  ahe('少什么吗？', 'worried'),
  driver.says('没有。挺好。'),
  driver.says('家里灯泡坏了。我坐会儿再走。'),
];

/**
 * sentHome is read by the first message in nothingOnIt and by ends(), which keeps it for the dry
 * evening. Whoever sends him home doesn't hear the words that open somebodyCame from him, but the
 * inspector can still teach them.
 */
const driverGoesHome: GamePart = [
  sentHome.set(1),
  driver.says('他不是烤鱿鱼的？', 'startled'),
  inTheGroup(
    [me, '老K 你卖灯泡吗'],
    [k, '我卖鱿鱼'],
    [me, '段师傅家里灯泡坏了'],
    when(
      driverHasTold,
      messages([me, '他闺女那屋的']),
      messages([hua, '是他闺女那屋吧 刚送去上大学'], [hua, '九百公里呢']),
    ),
    [k, '……'],
    [k, '几瓦的'],
    [hua, '他把自己摊上那个拧下来了'],
    [k, '反正我要收了'],
  ),
  driver.says('……行。那我回去换上。', 'smiling'),
  '他两只手捧着灯泡走进雨里，像捧着一个蛋。',
  driver.leaves(),
];

/**
 * One of two places that set knowsWords, without which the girl can't be won over in
 * bowlIsOffered().
 */
const driverStays: GamePart = [
  knowsWords.set(1),
  driver.says('……行。', 'smiling'),
  street.serves(),
  '第二碗，他吃得慢。',
  street.emptiesBowl(),
  driver.says('我头一晚出车，一单没拉着。兜里四块钱。', ''),
  driver.says('坐最里面那个位子。不敢点。'),
  driver.says('你阿婆端了碗面过来。她说——'),
  driver.says('“这碗是给别人留的。人没来，你帮我吃了吧。”'),
  ahe('……然后呢？', 'startled'),
  driver.says('然后我就吃了。我还想，谁这么没福气。', 'smiling'),
  '他走的时候，车往左拐。他家在右边。',
  driver.leaves(),
];

// The bowl is made before has is asked about what's in it. Both answers come together again
// afterwards, so the clock and the jump to the next story stand once, behind the choice.
anything.tells(
  sound('car.mp3'),
  driver.comes(),
  driver.says('还有吗？'),
  ahe('有。吃什么？'),
  driver.says('随便。快点就行。'),
  '他放下车钥匙，把手机扣过来放好，又解毛巾。',
  '不像要快点的样子。',
  driver.says('阿婆呢？'),
  ahe('脚崴了。'),
  driver.says('哦。那我改天。'),
  '他没动。',
  inTheGroup(
    [k, '段师傅是不是在阿禾那儿'],
    [k, '三天没回家了'],
    [liangOnline, '你怎么知道'],
    [k, '他拿我的鱿鱼当早饭'],
    [hua, '吵架了吧'],
    [hua, '也不像 他老婆刚来买绿豆汤'],
    [hua, '要了三碗 想了想 退了一碗'],
    [k, '退的那碗给我'],
    [grannyAtHome, '让人家吃面 句号'],
  ),
  make('随便。\n快点就行。', '说随便的人，\n心里都有一碗。\n\n老段：从前两个\n人来，点两个\n蛋，吃一个。'),
  street.serves(),
  whenGarlic(driver.says('哟，糖蒜。阿婆舍得了？', 'smiling')),
  when(has.egg.is(1), driverFindsEgg, when(has.chili.is(1), driverFindsChili, driverFindsNothing)),
  answer({
    '“灯泡，老K那儿有。”': driverGoesHome,
    '“再来一碗？”': driverStays,
  }),
  street.turnsTo('23:20', '2320'),
  goTo(nothingOnIt),
);

// The girl with the cello case

/** What costs money, by the list on the post. */
const hasExtras = anyOf(has.egg.is(1), has.greens.is(1), has.garlic.is(1));

/**
 * Reached through hasExtras, so at least one of egg, greens and garlic is there. That's why garlic
 * is the last case without a test of its own. With several, the picture follows the first in this
 * order: egg and garlic leave the egg.
 */
const girlIsProud: GamePart = [
  isProud.set(1),
  girl.says('我没点这个。', 'hurt'),
  ahe('送的。', 'smiling'),
  '她看了一眼墙上的价目。',
  sound('coins.mp3'),
  '又摸出两块钱，摆在八块旁边。摸了很久。',
  girl.says('写着呢。加的，两块。'),
  when(
    has.egg.is(1),
    street.emptiesBowl('-egg'),
    when(has.greens.is(1), street.emptiesBowl('-greens'), street.emptiesBowl('-garlic')),
  ),
  '面她吃了。加的，她没动。',
];

/**
 * Chili, vinegar and scallion don't count as extras, so a bowl with them leads here as well.
 */
const girlIsAtEase: GamePart = [
  '她先喝汤。喝了很久，才抬头。',
  street.emptiesBowl(),
  girl.says('汤……可以加吗？', 'warm'),
  ahe('不要钱。墙上写着。'),
  girl.says('我看见了。我怕是以前写的。'),
];

/**
 * Played only if isProud is 0. The sign goes away before the full picture and comes back after
 * wakesUp(), in the same order as in inspectorWashesUp(); without the last step the stall would
 * stay without its sign.
 */
const caseIsOpened: GamePart = [
  girl.says('没有。', ''),
  girl.says('琴不在里面。', 'laughing'),
  street.hidesSign(),
  street.recalls('open-case'),
  unlockPicture(album.case),
  '一床被子，一双拖鞋，一把琴弓，一盆薄荷。',
  girl.says('琴下午卖了。盒子人家没要。'),
  ahe('怎么不要？'),
  girl.says('说有味儿。'),
  girl.says('正好装被子。'),
  hideTextBox(),
  street.wakesUp(),
  street.showsSign(),
  ahe('这是去哪儿？'),
  girl.says('回家。头班车五点四十。', 'warm'),
  girl.says('我妈以为我明天考试。', ''),
];

/**
 * hasPlayed only changes one line in somebodyCame, where she hums the same last note; it opens no
 * path.
 */
const girlPlays: GamePart = [
  hasPlayed.set(1),
  girl.says('会。', ''),
  '她的左手在台面上按了一段。没有声音。',
  '雨很大，刚好。',
  girl.says('最后那个音，我老是偏高。', 'warm'),
  ahe('没听出来。'),
  girl.says('谢谢。', 'laughing'),
];

const girlHasMoreSoup: GamePart = [
  street.poursSoup(),
  '我给她加汤。她说谢谢。',
  '又加了一次。第三次，她把手盖在碗上。',
  girl.says('再喝就走不动了。', 'warm'),
  ahe('那就坐着。'),
  girl.says('……头班车五点四十。'),
];

// The first message depends on the driver's story: if the bulb went home with him, the neighbour's
// stall is dark. All three answers lead on to the same next story, so none of them can cut the
// evening short.
nothingOnIt.tells(
  inTheGroup(
    when(sentHome.is(1), messages([k, '我这儿黑灯瞎火的 收了']), messages([k, '没人 收了'])),
    [liangOnline, '有个姑娘往里走 背个大箱子'],
    [hua, '那是琴'],
    [k, '也可能是冲锋枪'],
    [hua, '你少看点电视'],
    [liangOnline, '没打伞 我说借她一把'],
    [liangOnline, '她说不用 马上就到'],
    [hua, '到哪儿'],
    [liangOnline, '没说'],
  ),
  girl.comes(),
  girl.says('我躲会儿雨。'),
  ahe('坐吧。'),
  girl.says('不用，我站着。'),
  '雨往里飘。她往里站了一步。又一步。',
  girl.says('……最便宜的是什么？'),
  ahe('清汤面，八块。'),
  sound('coins.mp3'),
  '她数硬币。数了两遍。',
  girl.says('就这个。什么都别放。'),
  '她把琴盒放到旁边凳子上。一只手拎上去的。',
  make('清汤面。\n什么都别放。', '钱没带够的人，\n怕荷包蛋。'),
  street.serves(),
  when(hasExtras, girlIsProud, girlIsAtEase),
  answer({
    '“琴没淋湿吧？”': when(
      isProud.is(1),
      [girl.says('没有。', ''), '她把琴盒往自己那边挪了挪。'],
      caseIsOpened,
    ),
    '“会拉《送别》吗？”': girlPlays,
    '（给她加汤）': girlHasMoreSoup,
  }),
  girl.says('雨小了。我走了。', ''),
  '雨没小。',
  girl.leaves(),
  street.turnsTo('23:35', '2335'),
  goTo(lastGuests),
);

// The inspector

lastGuests.tells(
  inTheGroup(
    [liangOnline, '那姑娘没走远 在老K棚子底下'],
    [k, '我那棚子漏的'],
    [liangOnline, '她坐在漏的那边'],
    [hua, '穿制服的往里走了！'],
    [k, '阿禾 快把煤气罐藏起来'],
    [hua, '阿禾那是电磁炉'],
    [k, '那把老梁藏起来'],
    [liangOnline, '我有证'],
  ),
  inspector.comes(),
  inspector.says('例行检查。'),
  '他掏出卷尺，量灶台到棚布。',
  inspector.says('一米二。合格。灭火器，合格。'),
  inspector.says('营业执照，陈秀兰。人呢？'),
  ahe('脚崴了，在家。', 'worried'),
  sound('pen.mp3'),
  '他在板子上写。',
  inspector.says('哪只脚？'),
  ahe('啊？', 'startled'),
  inspector.says('表上要填。'),
  ahe('……左脚。'),
  inspector.says('左脚。肿不肿？', 'awkward'),
  ahe('这也要填？', 'cross'),
  inspector.says('要填。'),
  '我瞄了一眼他的板子。上面画着一只脚。',
  ahe('您吃面吗？'),
  inspector.says('不吃。规定。', ''),
  '他不走。他看我身后那一池子碗。',
  make('不吃。\n规定。', '小周：\n酸菜坛子上的\n石头，他搬的。\n\n欠碗十一只。'),
  street.serves(),
  when(
    has.greens.is(1),
    [
      inspector.says('这酸菜……还拿石头压着？', 'awkward'),
      ahe('您怎么知道是石头？'),
      inspector.says('都拿石头。', ''),
    ],
    [inspector.says('说了不吃。'), '他咽了一下。'],
  ),
  whenGarlic(inspector.says('糖蒜我收一瓣。取样。', 'awkward')),
  answer({
    '“请您吃。”': [
      inspector.says('这叫吃请。要写检查。', ''),
      inspector.says('我检查写得不好。', 'awkward'),
      when(has.greens.is(1), ['他夹走一根酸菜。', inspector.says('这是抽检。')], '面在我们中间，慢慢坨了。'),
    ],
    '“八块。”': [
      sound('coins.mp3'),
      '他摸出十块。',
      inspector.says('不用找了。', ''),
      inspector.says('不行，要找。规定。', 'awkward'),
      ahe('找您两块。', 'smiling'),
      street.emptiesBowl(),
      inspector.says('在这儿吃了两年。头一回给钱。', 'moved'),
      washesUp.set(1),
    ],
    '“这碗下坏了，没人要。”': [
      '他看了我很久。',
      inspector.says('这话谁教你的？', ''),
      ahe('没人教。'),
      inspector.says('你阿婆说得比你好。', 'smiling'),
      inspector.says('“这碗是给别人留的。人没来，你帮我吃了吧。”'),
      street.emptiesBowl(),
      inspector.says('那年我十六。信了两年。', 'moved'),
      [knowsWords, washesUp].map(value => value.set(1)),
    ],
  }),
  when(washesUp.is(1), inspectorWashesUp()),
  '临走，他从兜里摸出一瓶药酒。',
  inspector.says('没收的。放着也是放着。', 'awkward'),
  ahe('没收谁的？'),
  inspector.says('左脚。一天两次。', ''),
  inspector.leaves(),
  goTo(quarterTo),
);

/**
 * A function and not a constant, because lastGuests calls it further up while the module loads,
 * and function declarations can be used before their place. The same holds for bowlIsOffered(),
 * visitShop() and leaves(). What it uses in turn, such as the album and the street, has to be made
 * before that call.
 */
function inspectorWashesUp(): GamePart {
  return [
    hideTextBox(),
    street.hidesSign(),
    sound('wash.mp3'),
    street.recalls('dishes'),
    unlockPicture(album.dishes),
    '他把帽子摘了，扣在保温桶上。袖子卷到胳膊肘。',
    inspector.says('洗洁精换牌子了。'),
    ahe('您在这儿洗过碗？'),
    inspector.says('两年。打了十一只。'),
    sound('shards.mp3', { volume: 100 }),
    '啪。',
    inspector.says('……十二只。'),
    hideTextBox(),
    street.wakesUp(),
    street.showsSign(),
  ];
}

// The bowl

quarterTo.tells(
  noMusic(2),
  street.turnsTo('23:45', '2350'),
  '十一点三刻。整条街就剩我这一盏灯。',
  make('最里面的位子。\n一碗。\n不放葱。', '醋多一勺。\n蛋黄要流的。\n\n别问。'),
  when(has.scallion.is(1), ['手快，放了葱。', '我又一根一根挑出来，在碗边上排好。']),
  street.pot.take(1),
  begins('last-seat.mp3', pieces.seat),
  hideTextBox(),
  street.hidesSign(),
  street.recalls('last-seat'),
  unlockPicture(album.seat),
  sound('bowl.mp3'),
  '面放好了。位子是空的。',
  '从我记事起，天天一碗。放到收摊，凉透，倒掉。',
  '小时候我问过，给谁的。',
  '阿婆说，给一个不来的人。',
  '我就没再问。',
  '我六岁那年，有人去买瓶水，让我坐在这儿等。',
  '她吃不吃葱，我不记得了。',
  hideTextBox(),
  street.wakesUp(),
  when(knowsSometimes.is(1), '阿婆说过，有时候来的。'),
  '对面老K的棚子底下，还坐着一个人。漏的那边。',
  hideTextBox(),
  chooseButton(
    [game.buttonStyle('to-girl', 'to-girl.webp', 'to-girl-pressed.webp').at(130, 150), bowlIsOffered()],
    [
      game.buttonStyle('to-nobody', 'to-nobody.webp', 'to-nobody-pressed.webp').at(480, 150),
      goTo(nobodyCame),
    ],
    [game.buttonStyle('to-me', 'to-me.webp', 'to-me-pressed.webp').at(830, 150), goTo(ownTaste)],
  ),
);

/**
 * Each answer ends in a goTo, so nothing after the choice would be played. Two lead to nobodyCame;
 * the third needs knowsWords at 1, from the driver's second bowl or the inspector's spoilt one,
 * and is the only way to somebodyCame.
 */
function bowlIsOffered(): GamePart {
  return [
    '我朝对面招手。她回头看了看，身后没有人。',
    hideTextBox(),
    street.turnsTo('23:50', '0000'),
    girl.comes(),
    girl.says('我吃过了。谢谢。'),
    '碗在我手里，很烫。我得说点什么。',
    answer({
      '“送你的。”': [
        girl.says('真的不用。', 'hurt'),
        '她走回对面，坐到更漏的那头。',
        girl.leaves(),
        goTo(nobodyCame),
      ],
      '“再不吃就凉了。”': [girl.says('那你快吃。', 'warm'), '她是真心的。', girl.leaves(), goTo(nobodyCame)],
      '“这碗是给别人留的……”': onlyIf(
        knowsWords.is(1),
        ahe('这碗是给别人留的。人没来，你帮我吃了吧。'),
        '雨下了一会儿。',
        girl.says('那个人，真不来了？', ''),
        ahe('不来了。'),
        girl.says('……那倒了可惜。', 'warm'),
        goTo(somebodyCame),
      ),
    }),
  ];
}

// How it ends

const closes = (number: number): GamePart => [
  hideTextBox(),
  street.hidesSign(),
  getDark(),
  titleCard(number),
  goTo(closing),
];

/**
 * Both values are set before closes(), whose last step jumps to closing. The dry evening calls
 * closes() directly and must: evening has already reset sentHome to 0 by then, so ends() would
 * forget that the driver got home.
 */
const ends = (number: number): GamePart => [evenings.add(1), driverIsHome.set(sentHome), closes(number)];

// Reached with the girl already at the counter. The pot chooses between two endings of the chat:
// with 1 or more there's a second bowl, with 0 a second pair of chopsticks. The picture that
// follows is the same in both cases.
somebodyCame.tells(
  hideTextBox(),
  noMusic(1),
  street.recalls('somebody-came'),
  begins('cello.mp3', pieces.cello),
  [girlHasEaten, knowsSeat].map(value => value.set(1)),
  '她坐到最里面。琴盒靠着柱子。',
  when(hasPlayed.is(1), '吃到一半，她哼了一句。最后那个音，还是偏高。', '她先喝汤。喝了很久。'),
  inTheGroup(
    [grannyAtHome, '阿禾 那碗面呢'],
    [me, '有人吃了'],
    [grannyAtHome, '好'],
    [me, '阿婆'],
    [me, '你到底在等谁'],
    [grannyAtHome, '谁也没等 句号'],
    [grannyAtHome, '那年有个小囡 坐在那里 坐到收摊'],
    [grannyAtHome, '给她面 她不要 说不能吃别人的'],
    [grannyAtHome, '我说这碗是给别人留的 人没来 你帮我吃了吧'],
    [grannyAtHome, '她就吃了'],
    [grannyAtHome, '葱一根一根挑出来 在碗边上排队'],
    [grannyAtHome, '第二天我就不放了 句号'],
    // Nobody writes anything.
    pause(2.4),
    [k, '阿婆'],
    [k, '你们发在群里了'],
    [hua, '你别说话'],
    [liangOnline, '我没哭 是棚子漏'],
    when(
      street.pot.atLeast(1),
      messages([grannyAtHome, '阿禾 锅里还有一碗'], [grannyAtHome, '没人来了 你帮我吃了吧']),
      messages([grannyAtHome, '锅里还有吗'], [me, '没了'], [grannyAtHome, '筷子筒里还有一双']),
    ),
  ),
  street.recallsNext('two-at-last'),
  unlockPicture(album.two),
  girl.says('你不吃葱？'),
  ahe('嗯。从小不吃。', 'moved'),
  girl.says('那个人，口味跟你一样。'),
  ends(1),
);

// Reached by the button for nobody or by either of the two failed answers. The change to morning
// happens in the dark: music and rain end, the new picture is placed, and only then does light()
// return. The note depends on isProud, for then the extras were already paid. knowsSeat isn't set
// here, so this ending alone doesn't open the dry evening.
nobodyCame.tells(
  hideTextBox(),
  street.turnsTo('00:00', '0000'),
  '十二点。面坨了。',
  '我把它倒了。',
  inTheGroup(
    [grannyAtHome, '收了吗'],
    [me, '收了'],
    [grannyAtHome, '那碗呢'],
    [me, '倒了'],
    [grannyAtHome, '哦'],
    [grannyAtHome, '没人来啊'],
    [me, '你不是说那个人不来吗'],
    [grannyAtHome, '有时候来的 句号'],
  ),
  knowsSometimes.set(1),
  street.hidesSign(),
  sound('switch.mp3'),
  darkness(),
  [noMusic(2), noAmbience(2)],
  pause(2),
  street.recalls('mint'),
  unlockPicture(album.mint),
  music('awning.mp3', { fade: 2 }),
  light(2),
  '第二天早上，雨停了。',
  '最里面的位子上，有一盆薄荷。',
  when(isProud.is(1), '底下压着张纸条：“加的钱付过了。这是汤钱。”', '底下压着张纸条：“汤钱。”'),
  ahe('……加汤不要钱的。'),
  ends(2),
);

// The two conditions in a list have to hold together, unlike those in anyOf: with an egg but no
// vinegar the second branch plays. This ending sets knowsSeat but not girlHasEaten, so the dry
// evening can open without the girl's photograph.
ownTaste.tells(
  hideTextBox(),
  street.recalls('own-taste'),
  unlockPicture(album.taste),
  knowsSeat.set(1),
  '我在最里面坐下。膝盖磕在板子上。',
  ahe('这凳子怎么高一截？', 'cross'),
  '四条腿底下，钉着四块木头。钉子都锈了。',
  when(
    [has.egg.is(1), has.vinegar.is(1)],
    ['我吃了一口。醋多一勺，蛋黄是流的，没放葱。', ahe('谁的口味，这么怪。', 'cross'), '我又吃了一口。'],
    [
      '我吃了一口。淡。我加了一勺醋，又煎了个蛋，蛋黄流的那种。',
      ahe('这才像话。', 'smiling'),
      '阿婆的本子摊在旁边：“醋多一勺。蛋黄要流的。”',
    ],
  ),
  noMusic(1),
  pause(1),
  '……',
  begins('cello.mp3', pieces.cello),
  inTheGroup(
    [me, '阿婆'],
    [me, '最里面的凳子 谁垫的'],
    [liangOnline, '我垫的 十五年了 结实吧'],
    [hua, '老梁！！'],
    [k, '不是说好谁都不讲的吗'],
    [liangOnline, '……棚子漏 没看清'],
    [grannyAtHome, '六岁的人 够不着碗 句号'],
    [grannyAtHome, '淡不淡'],
  ),
  ahe('不淡。', 'moved'),
  '对面的棚子底下，已经没有人了。',
  ends(3),
);

// The next evening, for those who know the seat

dryEvening.tells(
  inTheDark('第二天晚上，没有雨。'),
  hideTextBox(),
  street.pot.set(2),
  street.opens('23:30', 'clear', true),
  light(),
  street.showsSign(),
  pause(0.6),
  inTheGroup(
    [grannyAtHome, '阿禾 今天脚好一点了 像个花卷'],
    [me, '你躺好'],
    when(
      driverIsHome.is(1),
      messages([k, '段师傅还了我一个灯泡'], [k, '还搭了一斤橘子'], [k, '他说家里亮得睡不着']),
      messages([hua, '段师傅还在我这儿坐着'], [k, '第四天了'], [hua, '他在看租房 九百公里外的']),
    ),
    when(
      girlHasEaten.is(1),
      messages([liangOnline, '昨天那姑娘到家了 发来一张照片'], photograph(liangOnline, 'home.webp'), [
        hua,
        '猫占了琴盒',
      ]),
      messages(
        [liangOnline, '昨天那姑娘 坐头班车走的'],
        [liangOnline, '让我带句话 汤好喝'],
        [hua, '你早上五点在车站干嘛'],
        [liangOnline, '修伞'],
      ),
    ),
    [k, '阿婆 今天葱借不借'],
    [k, '阿婆？'],
    [hua, '阿婆不说话了'],
  ),
  hideTextBox(),
  street.turnsTo('23:45', 'clear'),
  sound('car.mp3', { volume: 30 }),
  granny.comes(),
  ahe('阿婆？你的脚——', 'startled'),
  granny.says('路过。'),
  '我们家住六楼，没有电梯。',
  ahe('吃了没有？'),
  granny.says('吃过了。'),
  '她看了一眼锅。',
  repeatForever(
    answer({
      '“给您下一碗？”': [granny.says('不饿。糟蹋粮食。', ''), '她又看了一眼锅。'],
      '“那您早点回去。”': [granny.says('歇一下。', ''), '她站着歇。'],
      '“这碗是给别人留的……”': leaveLoop(),
    }),
  ),
  street.serves(),
  '我下了一碗面，放到最里面的位子上。',
  ahe('这碗是给别人留的。'),
  granny.says('谁啊。', ''),
  ahe('一个小囡。长大了，不来了。'),
  hideTextBox(),
  pause(1),
  granny.says('……那倒了可惜。', 'moved'),
  ahe('您帮我吃了吧。', 'smiling'),
  hideTextBox(),
  street.hidesSign(),
  noMusic(1),
  street.recalls('passing-by'),
  begins('cello.mp3', pieces.cello),
  unlockPicture(album.passing),
  '她吃得很慢。汤也喝了。',
  granny.says('汤滚过了。'),
  ahe('就一下。', 'cross'),
  granny.says('淡了。'),
  ahe('阿婆。', 'cross'),
  granny.says('好吃。'),
  pause(0.6),
  granny.says('句号。'),
  closes(4),
);

// What the notebook sells

extra.tells(
  noMusic(1),
  takeCardAway(),
  begins('last-seat.mp3', pieces.seat),
  // Some evenings end without it.
  ambience('rain.mp3', { volume: 55, fade: 2 }),
  inTheDark('十五年前。'),
  hideTextBox(),
  street.recalls('first-bowl'),
  light(),
  '有个小囡坐在最里面，够不着碗。',
  hideTextBox(),
  street.recallsNext('first-night'),
  '收摊以后。',
  liang('秀兰姐，她睡着了？'),
  youngGranny('嗯。锤子借我。'),
  liang('好好的凳子，钉它干什么？'),
  youngGranny('矮了。'),
  liang('矮了十年了。'),
  youngGranny('今天才矮的。'),
  hideTextBox(),
  sound('hammer.mp3'),
  pause(1.6),
  liang('明天……会有人来接吧？'),
  youngGranny('不知道。'),
  '她坐上去，晃了晃。不晃。',
  youngGranny('先垫上。'),
  hideTextBox(),
  noAmbience(1),
  street.recallsNext('blocks'),
  unlockPicture(album.blocks),
  '第二天，够着了。',
  closes(5),
);

// takesStock runs on each pass, and visitShop() comes back to this story. So a purchase is kept at
// once, and if it was the extra story, the longer list of options appears right after the shop.
closing.tells(
  darkness(),
  takesStock,
  when(
    blocks.is(1),
    chooseBelow({
      翻翻阿婆的本子: visitShop(),
      '读《垫凳子》': goTo(extra),
      回到街口: leaves(),
    }),
    chooseBelow({ 翻翻阿婆的本子: visitShop(), 回到街口: leaves() }),
  ),
);

/**
 * Jumps to the start of closing and doesn't just go on, since the stock and the options have to be
 * asked anew.
 */
function visitShop(): GamePart {
  return [open('shop', 0.3), goTo(closing)];
}

function leaves(): GamePart {
  return [noMusic(1), noAmbience(1), toTitle(1)];
}
