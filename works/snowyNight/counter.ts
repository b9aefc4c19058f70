import { pause, when } from '../writer/flow';
import type { Sound } from '../writer/Material';
import { closeScene, type Scene } from '../writer/Scene';
import { sound } from '../writer/scenery';
import type { Part } from '../writer/script';
import type { NumberValue } from '../writer/values';
import type { Work } from '../writer/Work';
import { group, label, picture } from '../writer/widgets';

/** The pigeonholes, by what stands on them. */
const HOLES = ['下山', '退回', '本局'] as const;

interface Letter {
  to: string;
  /** Smaller, below the address. */
  remark: string;
  hasNoStamp?: boolean;
  belongs: (typeof HOLES)[number];
  /** What the clock says to the right hole, and to all others. */
  right: string;
  wrong: string;
}

const LETTERS: readonly Letter[] = [
  {
    to: '山脚　铁匠铺 收',
    remark: '马掌订单。急。',
    belongs: '下山',
    right: '开春第一班车。\n马会等的。',
    wrong: '铁匠铺在山脚。\n它一直在山脚。',
  },
  {
    to: '村口　雪人先生 收',
    remark: '去年冬天寄出',
    belongs: '退回',
    right: '收件人化了。\n退回。',
    wrong: '他去年三月\n就化了。',
  },
  {
    to: '河对岸　放羊的 收',
    remark: '羊也可以拆',
    belongs: '下山',
    right: '羊识字。\n放羊的未必。',
    wrong: '河在山下。\n羊也在山下。',
  },
  {
    to: '夏天 收',
    remark: '寄信人：一件毛衣',
    belongs: '退回',
    right: '夏天不在家。\n六月再投。',
    wrong: '本局查过。\n夏天不住这儿。',
  },
  {
    to: '座钟先生 亲启',
    remark: '布里斯托尔寄来',
    belongs: '本局',
    right: '……这是\n私人信件。',
    wrong: '放下。\n那是本钟的信。',
  },
  {
    to: '雪夜邮局 收',
    remark: '没有贴邮票',
    hasNoStamp: true,
    belongs: '本局',
    right: '里面只有一句话：\n“窗户该擦了。”',
    wrong: '它就写着\n本局的名字。',
  },
];

/** Where a letter lies, and where it waits for its turn. */
const TABLE = { x: 155, y: 950 };
const AWAY = -900;
const CORNER = { x: 0, y: 0 };
const holeAt = (at: number) => 60 + at * 335;

/** Letters that want to be sorted; `slips` counts those that went into a wrong hole first. */
export function sortingCounter(
  work: Work,
  clock: { calm: string; proud: string; cross: string },
  stamp: Sound,
  slips: NumberValue,
): Scene {
  const scene = work.scene('封账');
  const [paper, refused] = [work.sound('paper.mp3'), work.sound('refused.mp3')];
  /** Which letter lies there, the hole that it was given to (both from 1), and whether the reader may choose. */
  const [current, chosen, isOpen] = [scene.number(), scene.number(), scene.number()];
  const left = scene.number();
  /** The choice that is being answered; the next one may come meanwhile. */
  const [given, isRight] = [scene.number(), scene.number()];

  const address = label('', { x: 60, y: 230, w: 690, size: 62, ink: '#33202a' });
  const remark = label('', { x: 60, y: 340, w: 690, size: 42, ink: '#8a6a4a' });
  const postage = picture(work.illustration('postage.svg'), { x: 557, y: 33 });
  const letter = group(
    { x: AWAY, y: TABLE.y, w: 800, h: 500, gesture: 'drag' },
    picture(work.illustration('envelope.svg')),
    postage,
    address,
    remark,
  );

  const moods = Object.fromEntries(
    Object.entries(clock).map(([mood, file]) => [
      mood,
      picture(work.illustration(file), { x: 570, y: 1230, zoom: 0.75, isHidden: mood !== 'calm' }),
    ]),
  );
  const words = label('', { x: 46, y: 50, w: 460, size: 50, ink: '#33202a' });
  const speech = group(
    { x: 50, y: 1680, w: 560, h: 240, opacity: 0 },
    picture(work.illustration('speech.svg')),
    words,
  );
  const says = (text: string, mood: keyof typeof clock): Part[] => [
    ...Object.entries(moods).map(([name, face]) => (name === mood ? face.show() : face.hide())),
    words.write(text),
    speech.fadeTo(1, 120),
    speech.zoomTo(1, 240, { from: 0.94 }),
  ];

  const face = work.illustration('hole.svg');
  const holes = HOLES.map((name, at) => {
    const hole = group(
      { x: holeAt(at), y: 330, w: 310, h: 410, gesture: 'drop' },
      picture(face),
      label(name, { x: 52, y: 326, w: 206, size: 42, ink: '#4d3128', align: 'center' }),
    );
    return hole.whenTapped(
      hole.zoomTo(1, 220, { from: 0.95 }),
      when(isOpen.is(1), [chosen.set(at + 1), sound(paper)]),
    );
  });

  const comes = [
    ...LETTERS.map(({ to, remark: below, hasNoStamp }, at) =>
      when(current.is(at + 1), [
        address.write(to),
        remark.write(below),
        hasNoStamp ? postage.hide() : postage.show(),
      ]),
    ),
    letter.fadeTo(1, 0),
    letter.zoomTo(1, 0, { about: CORNER }),
    letter.moveTo({ x: AWAY, y: TABLE.y }, 0),
    pause(0.05),
    sound(paper),
    letter.moveTo(TABLE, 420),
    pause(0.3),
    chosen.set(0),
    isOpen.set(1),
  ];
  const flies = HOLES.map((_name, at) =>
    when(given.is(at + 1), [letter.moveTo({ x: holeAt(at) + 65, y: 470 }, 300)]),
  );
  return scene
    .shows(
      picture(work.illustration('counter.svg'), { x: -400, y: -200, zoom: 1.5834 }),
      label('封账', { x: 64, y: 130, size: 76 }),
      label(`还有 ${left} 封`, { x: 640, y: 158, w: 400, size: 44, ink: '#e6b878', align: 'right' }),
      ...holes,
      ...Object.values(moods),
      speech,
      letter,
    )
    .begins(current.set(1), left.set(LETTERS.length), ...says('一封一封来。\n该放哪一格？', 'calm'), ...comes)
    .goesOn(
      when(chosen.above(0), [
        given.set(chosen),
        chosen.set(0),
        isRight.set(0),
        ...LETTERS.map(({ belongs, right, wrong }, at) =>
          when(current.is(at + 1), [
            when(
              given.is(HOLES.indexOf(belongs) + 1),
              [isRight.set(1), ...says(right, 'proud')],
              [slips.add(1), ...says(wrong, 'cross')],
            ),
          ]),
        ),
        when(
          isRight.is(1),
          [
            isOpen.set(0),
            ...flies,
            letter.zoomTo(0.22, 300, { about: CORNER }),
            pause(0.3),
            sound(stamp),
            letter.fadeTo(0, 120),
            current.add(1),
            left.take(1),
            pause(0.5),
            when(left.above(0), comes, [pause(0.9), closeScene()]),
          ],
          [
            sound(refused),
            letter.moveTo({ x: TABLE.x - 34, y: TABLE.y }, 70),
            pause(0.07),
            letter.moveTo({ x: TABLE.x + 24, y: TABLE.y }, 80),
            pause(0.08),
            letter.moveTo(TABLE, 160),
          ],
        ),
      ]),
    );
}
