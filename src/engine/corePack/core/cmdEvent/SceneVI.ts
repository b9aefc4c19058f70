/*
 * Collects what a system scene needs while the command is built, as one asset with the scene's
 * number and the pictures of its constants, and asks for an autosave when the scene is finished.
 */
import type { CommandRecord } from '../../createScript/chapterScript';
import { CultivateData } from '../../file/CultivateData';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';

/** Opens a scene of the system package; the story goes on when it closes. */
export class SceneVI extends BaseEvent {
  constructor(
    readonly data: CommandRecord,
    core?: BaseCore | null,
  ) {
    super(data, core);
    const keys: unknown = this.argv.paramsInKeys;
    const constants = (Array.isArray(keys) ? keys : []).filter(key => String(key).includes('constant_lib'));
    const paramsInRes = constants.length > 0 ? CultivateData.instance.getResFromConst(constants) : [];
    this.pushAssets({ id: String(this.argv.sceneCode), paramsInRes }, 'scene');
  }

  /**
   * Needed beside the setter: overriding only one half of an accessor pair hides the other, and
   * finish would read as undefined.
   */
  override get finish(): boolean {
    return super.finish;
  }

  override set finish(finished: boolean) {
    super.finish = finished;
    if (finished) this.noticeAutoSave();
  }
}
