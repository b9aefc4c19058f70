import type { OverlaidView } from '../OverlaidView';
import type { RebuiltView } from '../rebuild/rebuildScreen';
import type { TalkViewMgr } from './TalkViewMgr';

/** A scene with speech boxes, as loads and previews see it: that of half-length figures, or of a phone call. */
export interface TalkScene
  extends RebuiltView,
    Pick<OverlaidView, 'backGround' | 'foreGround' | 'diffButtonMgr' | 'current_cg' | 'current_aside'> {
  readonly viewCore: OverlaidView['viewCore'];
  readonly backGround: OverlaidView['backGround'];
  readonly talkViewMgr: TalkViewMgr;
}
