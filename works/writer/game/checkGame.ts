import { StoryCode } from '../../../codec/StoryCode';
import { Findings } from '../check/Findings';
import { meantName, shownFolder, wrongContent, wrongFilm } from '../check/files';
import { longWait } from '../check/longWait';
import { NO_TEXT } from '../check/notAPart';
import { quoted, Spot } from '../check/Spot';
import { Ways } from '../check/ways';
import { sizeOf } from '../pictures';
import { EventNumbers } from './EventNumbers';
import { BLOCKS, EventSteps, targetOf } from './EventSteps';
import { FRAMES_A_SECOND, type GameEvent } from './event';
import { fileIn, type Game, type GameFiles } from './Game';
import { drawnAs } from './plainSigns';
import type { Control, Screen } from './screens';
import { toEvents } from './script';
import { shownIn, type Typesetter } from './Typesetter';

/** Looks over a whole work in one file before it's published: tells of what is odd, and ends with what can't work. */
export function checkGame(game: Game): void {
  const findings = new Findings(game.name);
  new GameCheck(game, findings).run();
  findings.tell();
}

const LOAD = '1';
const NAMED = '1';

/** Where a screen of the work's own may lead away. */
const WAYS_OUT: ReadonlySet<number> = new Set([
  StoryCode.BACK_TO_STORY,
  StoryCode.LEAVE_SCREEN_FOR_STORY,
  StoryCode.JUMP,
  StoryCode.TITLE,
  StoryCode.OPEN_SCREEN,
]);

const leavesScreen = ({ code, argv }: GameEvent) =>
  WAYS_OUT.has(code) || (code === StoryCode.SAVE_OR_LOAD && argv[0] === LOAD);

const inFolder = (folder: string, ...files: unknown[]) =>
  files.flatMap(file => (typeof file === 'string' && file ? [`${folder}/${file}`] : []));
const ui = (...files: unknown[]) => inFolder('Graphics/UI', ...files);
const other = (...files: unknown[]) => inFolder('Graphics/Other', ...files);

/** The files that an event names, by its code. */
const FILES: Record<number, ((argv: readonly string[]) => string[]) | undefined> = {
  [StoryCode.LINE]: argv => [...inFolder('Graphics/Face', argv[3]), ...boxesOf(argv[16])],
  [StoryCode.CHAT_MESSAGE]: ([, , , type, , , content, , , , , , small]) => {
    if (type === '2') return inFolder('Graphics/chat', content, small);
    return type === '3' ? inFolder('Audio/Voice', content) : [];
  },
  [StoryCode.PICTURE]: argv => (argv[11] === NAMED ? [] : inFolder('Graphics', argv[1])),
  [StoryCode.PRELOAD]: ([files = '']) => files.split('|'),
  [StoryCode.MUSIC]: ([file]) => inFolder('Audio', file),
  [StoryCode.EFFECT]: ([file]) => inFolder('Audio', file),
  [StoryCode.VOICE]: ([file]) => inFolder('Audio', file),
  [StoryCode.AMBIENCE]: ([file]) => inFolder('Audio', file),
  [StoryCode.VIDEO]: ([file]) => inFolder('Graphics', file),
  [StoryCode.ADVANCED_TEXT_CHOICE]: argv => other(argv[5], argv[6]),
  [StoryCode.STYLED_TEXT_CHOICE]: argv => [...other(argv[5], argv[6]), ...ui(argv[10])],
};

/** A line may have boxes of its own: one for the text, one for the name. */
function boxesOf(extra = ''): string[] {
  const fields = extra.split('|').map(field => field.split(','));
  return ui(fields[0]?.[1], fields[4]?.[1]);
}

/** What is written in the work's font. */
function textsOf({ code, argv, captions = [] }: GameEvent): string[] {
  if (code === StoryCode.LINE) return [argv[0], argv[2]];
  return code === StoryCode.SET_STRING ? [argv[1]] : captions.map(({ at }) => argv[at]);
}

/** Spaces, and what belongs to the letter before it. */
const INVISIBLE = /[\p{Z}\p{C}\p{M}]/u;

/** What a file is, by its path and the event that names it. */
function kindOf(path: string, code?: number): 'sound' | 'film' | 'picture' {
  if (path.startsWith('Audio')) return 'sound';
  const isFilm = code === StoryCode.VIDEO || (code === StoryCode.PRELOAD && path.endsWith('.mp4'));
  return isFilm ? 'film' : 'picture';
}

class GameCheck {
  private readonly _files: GameFiles;
  private readonly _typesetter: Typesetter;
  private _spot = new Spot('');

  constructor(
    private readonly _game: Game,
    private readonly _findings: Findings,
  ) {
    this._files = _game.shown;
    this._typesetter = _game.typesetter;
  }

  run(): void {
    const { stories, screens, floating, contacts, goods, menuScreen } = this._game;
    if (stories.length === 0) {
      this._findings.cantWork('It has no story to begin with. The first game.story(...) is the one.');
    }
    const events = new Map([...stories, ...screens, ...floating].map(part => [part, this._eventsOf(part)]));
    for (const list of events.values()) {
      for (const { code, argv } of list) this._lookFor(FILES[code]?.(argv) ?? [], code);
    }
    this._lookFor(this._namedApart());
    this._lookAtLetters([...events.values()].flat());
    const beside = [...screens, ...floating].flatMap(part => events.get(part)!);
    const entrances = new Set([stories[0]?.id, ...beside.map(targetOf)]);
    const opensAnytime =
      menuScreen in screens || contacts.some(({ settings }) => settings.opens !== undefined);
    const parts = stories.map(story => {
      this._spot = new Spot(story.name).from(story);
      const steps = new EventSteps(events.get(story)!, this._lookAt, opensAnytime).steps;
      return { id: story.id, name: story.name, steps, isEntrance: entrances.has(story.id) };
    });
    // What floats can be tapped wherever the story is.
    const mayEndAnywhere = floating.length > 0;
    new Ways(parts, this._findings, mayEndAnywhere).follow();
    const shopping = goods.flatMap(({ settings }) => settings.changes ?? []);
    const numbers = new EventNumbers([...events.values(), shopping].flat());
    for (const screen of screens) this._lookAtScreen(screen, events.get(screen)!, numbers);
  }

  private _lookAtScreen(screen: Screen, events: GameEvent[], numbers: EventNumbers): void {
    const { name, controls } = screen;
    const stay = `${new Spot(name).at(screen).line}Nobody gets out of the screen "${name}"`;
    const waysOut = numbers.possibleOf(events).filter(leavesScreen);
    const outside = controls.filter(this._isOutside).map(({ events = [] }) => events);
    if (!events.some(leavesScreen)) {
      this._findings.cantWork(`${stay}: a button in it has to do backToStory().`);
    } else if (waysOut.length === 0) {
      this._findings.cantWork(`${stay}: the condition under which a button leads out never holds.`);
    } else if (numbers.possibleOf(toEvents(outside)).filter(leavesScreen).length === waysOut.length) {
      this._findings.cantWork(`${stay}: the button that leads out lies beside the screen.`);
    }
  }

  private _isOutside = ({ x, y, style }: Control): boolean => {
    const picture = style && fileIn(this._files, `Graphics/Button/${style.normal}`);
    if (!picture || typeof x !== 'number' || typeof y !== 'number') return false;
    const { width, height } = sizeOf(picture);
    return x >= this._game.width || y >= this._game.height || x + width <= 0 || y + height <= 0;
  };

  /** What stands there by mistake ends the whole list. */
  private _eventsOf(part: { name: string; events: GameEvent[] }): GameEvent[] {
    try {
      return part.events;
    } catch (error) {
      this._findings.cantWork(`${new Spot(part.name).from(part)} ${(error as Error).message}.`);
      return [];
    }
  }

  private _lookAt = (event: GameEvent, options?: number): void => {
    const { code, argv } = event;
    this._spot = this._spot.at(argv);
    if (code === StoryCode.LINE && !this._typesetter.hasRoom(event))
      this._findings.isOdd(
        `${this._spot.line}in "${this._spot.chapter}" the screen has no room for all of ${quoted(argv[2])}.`,
      );
    if (code === StoryCode.LINE) this._spot = this._spot.behind(argv[2]);
    const block = BLOCKS[code];
    if (block?.option && options === 0)
      this._findings.cantWork(`${this._spot} ${block.word}({}) has no options.`);
    const long = code === StoryCode.PAUSE && longWait(Number(argv[0]) / FRAMES_A_SECOND);
    if (long) this._findings.isOdd(`${this._spot} pause(...) ${long}.`);
    if (Number.isNaN(targetOf(event))) {
      this._findings.cantWork(
        `${this._spot} a way leads to something that is no story. Its name alone doesn't lead there: goTo(evening).`,
      );
    }
    if (textsOf(event).some(text => text.includes(NO_TEXT)))
      this._findings.isOdd(`${this._spot} a text has something in it that is none.`);
    this._countOptions(event);
    this._lookAtTitles(event);
  };

  private _lookAtTitles({ argv, captions = [] }: GameEvent): void {
    if (captions.length === 0) return;
    for (const { at } of captions.filter(({ at, style }) => !this._typesetter.fits(argv[at], style))) {
      this._findings.isOdd(
        `${this._spot.line}in "${this._spot.chapter}" the option ${quoted(argv[at])} is too long for its button.`,
      );
    }
  }

  /** Those that stand one below the other, and are always offered. */
  private _countOptions({ captions = [] }: GameEvent): void {
    const stacked = captions.filter(({ style, isConditional }) => !style && !isConditional);
    if (stacked.length === 0) return;
    const most = this._typesetter.mostOptions;
    if (stacked.length <= most) return;
    this._findings.cantWork(
      `${this._spot} choose(...) has ${stacked.length} options, and only ${most} fit on the screen.`,
    );
  }

  private _lookAtLetters(events: readonly GameEvent[]): void {
    const { stories, writes, drawsFont } = this._game;
    const texts = [...stories.map(({ name }) => name), ...events.flatMap(textsOf)].filter(Boolean);
    const missing = [...new Set(texts.flatMap(text => [...shownIn(text).replaceAll('\\n', '')]))].filter(
      letter => !INVISIBLE.test(letter) && !writes(letter),
    );
    if (missing.length === 0) return;
    const letters = quoted(missing.map(drawnAs).join(''));
    this._findings.isOdd(
      drawsFont
        ? `readers see nothing of ${letters}: fonts of works in one file have no such signs.`
        : `readers see nothing of ${letters}: its font lacks them. Draw it anew, or leave out "font: null".`,
    );
  }

  // Files

  private _lookFor(paths: readonly string[], code?: number): void {
    const { name, material } = this._game;
    const where = material ? ` in ${shownFolder(material)}` : '';
    for (const path of paths) {
      const kind = kindOf(path, code);
      const content = fileIn(this._files, path.replaceAll('\\', '/'));
      if (content === undefined) {
        const meant = meantName(path, Object.keys(this._files));
        this._findings.cantWork(`${name} has no ${kind} ${path}${where}${meant ? `. Is it ${meant}?` : ''}`);
      } else if (kind !== 'sound') {
        const wrong = kind === 'film' ? wrongFilm(content) : wrongContent(content);
        if (wrong) this._findings.cantWork(`The ${kind} ${path}${where} ${wrong}.`);
        else if (path.startsWith('Graphics/Face/')) this._lookAtFace(`${path}${where}`, content);
      }
    }
  }

  /** A face stands on the text's box, as large as it is. */
  private _lookAtFace(face: string, content: string | Uint8Array): void {
    const { height } = sizeOf(content);
    const { height: most } = this._game;
    if (height > most)
      this._findings.isOdd(`the face ${face} is ${height} pixels high, and the screen has only ${most}.`);
  }

  /** The files of whatever stands in no story. */
  private _namedApart(): string[] {
    const { look, styles, screens, floating, contacts, pictures, music, goods, animations, shopSettings } =
      this._game;
    const { sounds, title, menu, saves, box, log, settings } = look;
    const controls = [...screens, ...floating].flatMap((part): readonly Control[] => part.controls);
    const { picture, seller, isOld } = shopSettings;
    return [
      ...styles.flatMap(({ normal, pressed }) => inFolder('Graphics/Button', normal, pressed)),
      ...controls.flatMap(control => other(control.picture, control.fill)),
      ...contacts.flatMap(({ settings }) => [
        ...inFolder('Graphics/Face', settings.face),
        ...ui(settings.bubble),
        ...inFolder('Audio/SE', settings.sound),
      ]),
      ...animations.flatMap(({ pictures }) => inFolder('Graphics/Oafs', ...pictures)),
      ...inFolder('Graphics/Background', title.picture, ...pictures.map(({ file }) => file)),
      ...inFolder('Audio/BGM', title.music, ...music.map(({ file }) => file)),
      ...inFolder('Audio/SE', ...Object.values(sounds)),
      ...ui(menu.picture, saves.picture, look.pictures.picture, look.music.picture, log.picture),
      ...ui(box.picture, box.faceFrame.picture, box.name.picture),
      ...ui(settings.picture, settings.bar.picture, settings.bar.fill),
      ...inFolder('Graphics/System', look.pictures.locked),
      ...(goods.length > 0 ? ui(picture, ...goods.map(({ settings }) => settings.picture)) : []),
      ...(goods.length > 0 ? inFolder(isOld ? 'Graphics/Half' : 'Graphics/UI', seller) : []),
    ];
  }
}
