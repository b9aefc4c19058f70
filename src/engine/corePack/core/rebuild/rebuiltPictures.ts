import { ScriptCode } from '../../../../../codec/ScriptCode';
import { LSprite } from '../../../root/LSprite';
import type { CommandRecord } from '../../createScript/chapterScript';
import { makeEvent } from '../../createScript/makeEvent';
import { copyOf } from '../../data/storyValues';
import { OperandSource } from '../cmdEvent/operations';
import type { CommandHandlers } from '../ViewManager';

const DELETE_ALL: CommandRecord = { code: ScriptCode.DELETE_IMAGE, argv: { imageArr: [], type: 'all' } };

const HANDLERS = {
  [ScriptCode.ADD_IMAGE]: 'add_image',
  [ScriptCode.DELETE_IMAGE]: 'delete_image',
  [ScriptCode.MOVE_IMAGE]: 'move_image',
  [ScriptCode.GRADUAL_IMAGE]: 'gradual_image',
  [ScriptCode.SCALE_IMAGE]: 'scale_image',
  [ScriptCode.ROTATE_IMAGE]: 'rotate_image',
  [ScriptCode.MIRROR_IMAGE]: 'mirror_image',
} as const;

/** A view that takes image commands. */
type LayerView = Required<Pick<CommandHandlers, (typeof HANDLERS)[keyof typeof HANDLERS]>>;

/** A view whose own pictures the story's image commands change, too. */
export interface PictureView extends LayerView {
  /** The pictures that image commands of a type are about. */
  partsOf(type: number): LSprite[];
}

/** Each new picture forgets what was done to the one before: the changes wait until all are there. */
export async function changePicturesOnceLoaded(
  view: PictureView,
  records: readonly CommandRecord[],
): Promise<void> {
  const types = new Set(records.map(({ argv }) => Number(argv.type)));
  const changed = [...types].flatMap(type => view.partsOf(type));
  await Promise.all(changed.map(hasLoaded));
  changePictures(view, records);
}

/** Does at once what the image commands of a script have done over time. */
export function changePictures(view: LayerView, records: readonly CommandRecord[]): void {
  for (const record of [DELETE_ALL, ...copyOf(records)]) {
    const { time } = record.argv;
    if (time) Object.assign(time, { c_type: OperandSource.WHOLE_NUMBER, c_value: 0 });
    const handler = HANDLERS[record.code as keyof typeof HANDLERS];
    if (handler) view[handler](makeEvent(record, null, '') as never);
  }
}

function hasLoaded(picture: LSprite): Promise<void> | undefined {
  if (!picture.src || picture.loadComplete) return undefined;
  return new Promise(resolve => {
    for (const end of [LSprite.LOAD_COMPLETE, LSprite.LOAD_ERROR])
      picture.addEventListener(end, () => resolve());
  });
}
