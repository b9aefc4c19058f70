import { Chance } from '../stories/Chance';
import type { Phrase, Story, StoryChapter } from '../stories/Story';

/** How many moments a story and a list in it have, and how deep lists lie within lists. */
const MOST_MOMENTS = 6;
const MOST_INSIDE = 3;
const DEEPEST = 2;

/** What the stories of such a work are told with, by the names that their phrases use. */
const CAST: Record<string, string> = {
  oil: 'game.number()',
  rounds: 'game.number()',
  evenings: 'game.keptNumber()',
  name: 'game.text()',
  door: "game.buttonStyle('door', 'door.svg')",
  waves: `game.animation('waves', {
  width: 100, height: 40,
  actions: { roll: [[{ picture: 'wave-1.svg' }], [{ picture: 'wave-2.svg', x: 2 }], null], rise: [[{ picture: 'wave-2.svg', y: -8, opacity: 128, mirror: true }]] },
})`,
  captain: "game.contact('Captain', { face: 'keeper.svg', bubble: 'plain-box.svg' })",
  room: "game.screen('Room').shows(numberOf(oil, { x: 200, y: 90 }), button(door.at(500, 200), oil.add(1)), button(game.look.saves.close, backToStory()))",
  gauge:
    "game.floats('Gauge', { x: 20, y: 20 }, [pictureOf('lamp.svg', { x: 0, y: 0 }), numberOf(oil, { x: 130, y: 40 })], open(room))",
  bay: 'new Layer(1)',
  lamp: 'new Layer(3)',
  sea: 'new Layer(4)',
  flag: 'new Layer(6)',
  chat: 'new Chat(8)',
};

const PLACES = ['evening', 'night', 'morning'];
const DETOURS = ['cellar', 'attic'];

/** Writes works that come as one story file; the same one for the same seed. */
export class GameAuthor extends Chance {
  /** What a reader takes of each choice. */
  readonly options: string[] = [];
  private _titles = 0;

  write(): Story {
    const places = PLACES.slice(0, 1 + this.below(PLACES.length));
    const detours = DETOURS.slice(0, this.below(DETOURS.length + 1));
    const chapters = [...places, ...detours].map((name, at): StoryChapter => {
      const isDetour = at >= places.length;
      // A detour may lead into the next one, never back.
      const parts = this._passage(isDetour ? detours.slice(at - places.length + 1) : detours);
      return {
        name,
        declaration: `game.story('${name}')`,
        parts: isDetour ? parts : [...parts, this._wayOn(places[at + 1])],
      };
    });
    return { seed: this.seed, cast: CAST, chapters, pictureDelay: this.once(3) ? 300 : 0 };
  }

  private _wayOn(next?: string): Phrase {
    if (!next) return [`toTitle(${this.oneOf([0, 0.5])})`];
    return [this.once(3) ? `cutTo(${next})` : `goTo(${next}, { fade: ${this.oneOf([0, 0.4])} })`];
  }

  private _passage(detours: readonly string[], depth = 0): Phrase[] {
    const count = 1 + this.below(depth === 0 ? MOST_MOMENTS : MOST_INSIDE);
    return Array.from({ length: count }, () => this._part(detours, depth)).flat();
  }

  private _part(detours: readonly string[], depth: number): Phrase[] {
    const inside = () => this._passage(detours, depth + 1);
    const beside = Array.from({ length: this.below(3) }, () => [this._happening()]);
    const line = this.once(8) ? this._conversation() : [this._line()];
    if (detours.length > 0 && this.once(6)) return [...beside, line, [`visit(${this.oneOf(detours)})`]];
    if (depth >= DEEPEST || !this.once(3)) return [...beside, line];
    switch (this.below(4)) {
      case 0:
        return [[`when(oil.atLeast(${this.below(5)}), `, inside(), ', ', inside(), ')']];
      case 1:
        return [['rounds.set(0)'], ['repeatWhile(rounds.below(2), ', [['rounds.add(1)'], ...inside()], ')']];
      case 2:
        return [['chooseButton([door.at(300, 300), ', inside(), '], [door.at(800, 300), ', inside(), '])']];
      default:
        return [this._choice(inside)];
    }
  }

  private _choice(inside: () => Phrase[]): Phrase {
    const titles = [`(${++this._titles}a)`, `(${this._titles}b)`];
    this.options.push(this.oneOf(titles));
    const settings = this.once(3) ? `, { at: { x: 300, y: 200 }, seconds: 60, late: 'Too late.' }` : '';
    return [`choose({ '${titles[0]}': `, inside(), `, '${titles[1]}': `, inside(), ` }${settings})`];
  }

  private _line(): string {
    const text = this.newText();
    return this.oneOf([
      text,
      `${text} + oil`,
      `says('Keeper', ${text}, { face: 'keeper.svg' })`,
      `says('Keeper', ${text} + name, { staysIn: 'second' })`,
      `says('Mira', ${text} + '\\\\w[10] and so on', { staysIn: 'third', face: 'keeper.svg', faceSide: 'right' })`,
      `says('Mira', ${text} + '\\\\=and so on')`,
      'open(room, 0.2)',
    ]);
  }

  /** A chat lies over the story for some lines. */
  private _conversation(): Phrase {
    const says = Array.from({ length: 1 + this.below(3) }, () => `chat.says(captain, ${this.newText()})`);
    const after = this.once(2) ? [this._line()] : [];
    return [
      `[${['chat.open({ x: 340, y: 60, width: 600, height: 500 })', ...says, ...after, `chat.close(${this.once(2)})`].join(', ')}]`,
    ];
  }

  private _happening(): string {
    const seconds = this.oneOf([0, 0.3, 0.8]);
    const place = `{ x: ${this.below(9) * 100}, y: ${this.below(5) * 100} }`;
    return this.oneOf([
      `oil.${this.oneOf(['add', 'take'])}(${1 + this.below(3)})`,
      'evenings.add(1)',
      `name.set('${this.oneOf(['Mira', 'Tom'])}')`,
      "bay.show('Background/bay.svg')",
      `lamp.show('Other/lamp.svg', ${place})`,
      `lamp.moveTo(${place}, ${seconds})`,
      'lamp.hide()',
      `flag.show('Other/flag.svg', { x: 900, y: 120, mirror: true, scale: [150, 80] })`,
      `flag.turnTo(${this.oneOf([30, -20])}, ${seconds}, { x: 0, y: 50 })`,
      `sea.play(waves, { roll: 'again', rise: 'speaking' }, { x: 100, y: 600, speaker: 'Keeper' })`,
      'sea.hide()',
      "music('sea.mp3', { fade: 1 })",
      'noMusic(1)',
      "ambience('rain.mp3')",
      'noAmbience()',
      "sound('bell.mp3')",
      "voice('keeper.mp3')",
      this.once(2) ? 'shake(0.2)' : 'flash(0.2)',
      `snow(${this.oneOf([0, 2])})`,
      'pause(0.3)',
      'hideTextBox()',
      this.once(3) ? 'hideFloating()' : 'showFloating(gauge)',
      "saveTo('auto')",
      "comment('x')",
    ]);
  }
}
