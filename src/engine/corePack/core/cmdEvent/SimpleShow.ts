/*
 * Turns a numbered preset into events that carry script lines. The constructor queues the preset's
 * pictures as assets; initData later writes the script into exSpriteEvents, ready to be played.
 * Three numbers are written here, others come from classes in presetRegistry, and _play wraps
 * finished lines into one event. For the plane window and the walk, the author's values become
 * whole numbers or text before they reach a line.
 */
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { NPromise } from '../../../utils/NPromise';
import type { CommandRecord } from '../../createScript/chapterScript';
import { makeEvent } from '../../createScript/makeEvent';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';
import type { ExSpriteEvent } from './ExSpriteEvent';
import { planeWindowScript } from './planeWindow';
import { type PresetFile, presetFile } from './presetFiles';
import { type PresetValues, presetRegistry } from './presetRegistry';
import { scriptLine as line } from './scriptLine';

const PHOTO = 0;
const PLANE_WINDOW = 1;
const PACING = 2;

/** The pictures of each preset; sounds aren't fetched ahead. */
const PICTURES: Record<number, readonly PresetFile[] | undefined> = {
  [PHOTO]: ['photo'],
  [PLANE_WINDOW]: [
    'windowDay',
    'windowDusk',
    'windowNight',
    'groundDay',
    'groundDusk',
    'groundNight',
    'skyDay',
    'skyDusk',
    'skyNight',
  ],
  3: ['crowWingsUp', 'crowWingsDown'],
  4: [
    'sun',
    'moon',
    'dayCloud1',
    'dayCloud2',
    'dayCloud3',
    'nightCloud1',
    'nightCloud2',
    'nightCloud3',
    'backdrop',
  ],
  5: ['whiteLine', 'blackScreen', 'blackBar'],
};

/** A ready-made performance, picked by its number. It's written out as the lines of a performance, and played so. */
export class SimpleShow extends BaseEvent {
  /** What is to be played. */
  exSpriteEvents: ExSpriteEvent[] = [];

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    // Follows super because the preset's number is read from argv, which must be in place by then.
    this.preloadAsset();
  }

  preloadAsset(): void {
    for (const file of PICTURES[this._index] ?? []) this.pushAssets(presetFile(file));
  }

  /** Writes the performance. An unknown number gives none. */
  override initData(): NPromise<void> {
    // A loop writes it anew in each round: what was played is done with.
    this.exSpriteEvents = this._createEvents(this.argv.animation_detail?.values ?? {});
    // The events are in place before the caller gets this promise.
    return new NPromise(resolve => resolve());
  }

  createPhotoAnimation(): ExSpriteEvent[] {
    // click_continue stands before the second change_fg, so the photo stays until the reader taps.
    return this._play([
      line('fade_message'),
      line('wait', 300),
      line('change_fg', 1, presetFile('photo')),
      line('lightning_view'),
      line('play_se', 1, presetFile('shutter')),
      line('wait', 500),
      line('click_continue'),
      line('change_fg', 0, ''),
      line('event_finish'),
    ]);
  }

  createPlaneWindowAnimation(values: PresetValues): ExSpriteEvent[] {
    return this._play(
      this.createPlaneWindowAnimationScripts(
        partOfTime(values.start_time_hour, 23),
        partOfTime(values.start_time_min, 59),
        String(values.start_pos ?? ''),
        partOfTime(values.end_time_hour, 23),
        partOfTime(values.end_time_min, 59),
        String(values.end_pos ?? ''),
      ),
    );
  }

  /**
   * Takes the numbers as they are: a caller other than createPlaneWindowAnimation must itself keep
   * hours within 0 to 23 and minutes within 0 to 59.
   */
  createPlaneWindowAnimationScripts(
    startHour: number,
    startMin: number,
    startPos: string,
    endHour: number,
    endMin: number,
    endPos: string,
  ): string[] {
    return planeWindowScript({ startHour, startMin, startPos, endHour, endMin, endPos });
  }

  createPacedWindowAnimation(values: PresetValues): ExSpriteEvent[] {
    const { move_pos, move_local, move_count, move_style } = values;
    return this._play(this.createPacedWindowAnimationScripts(move_pos, move_local, move_count, move_style));
  }

  /** A role walks up and down. */
  createPacedWindowAnimationScripts(...walk: (string | number | undefined)[]): string[] {
    // The arguments '2', 1, "3,'x'" and undefined are written as 2, 1, 3 and 0. wholeNumber takes
    // one parameter, so the index that map passes along is ignored and can't act as a radix.
    return [
      line('fade_message'),
      line('half_core_move', ...walk.map(wholeNumber)),
      line('click_continue'),
      line('event_finish'),
    ];
  }

  /**
   * A missing animation_detail gives NaN, which matches no case below and has no pictures.
   */
  private get _index(): number {
    return Number(this.argv.animation_detail?.index);
  }

  private _createEvents(values: PresetValues): ExSpriteEvent[] {
    switch (this._index) {
      case PHOTO:
        return this.createPhotoAnimation();
      case PLANE_WINDOW:
        return this.createPlaneWindowAnimation(values);
      case PACING:
        return this.createPacedWindowAnimation(values);
    }
    // The registry is asked last, so a class registered under 0, 1 or 2 is never used here.
    const Preset = presetRegistry.get(this._index);
    return Preset ? new Preset().createEvent(this.core, values) : [];
  }

  private _play(scripts: string[]): ExSpriteEvent[] {
    return [
      makeEvent({ code: ScriptCode.EX_SPRITE, argv: { scripts } }, this.core, this.sid) as ExSpriteEvent,
    ];
  }
}

function wholeNumber(value: unknown): number {
  // parseInt reads up to the first character that doesn't fit. A value that doesn't start with a
  // number gives NaN, which || turns into 0.
  return Number.parseInt(String(value), 10) || 0;
}

/** An hour or minute that the clock can reach, or the flight would never end. */
function partOfTime(value: unknown, last: number): number {
  // With a last of 23, '77' gives 23, while '-5' and 'x' give 0.
  return Math.min(Math.max(wholeNumber(value), 0), last);
}
