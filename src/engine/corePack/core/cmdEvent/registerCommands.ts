/*
 * Fills the shared commandRegistry, which leads from a script code to the class that handles it.
 * The classes are handed over as they are, and no instance is made here. Importing the module
 * registers nothing by itself: registerCommands has to be called before these codes can be found.
 * Some of the same codes are also used by performanceCalls, which makes sounds, flashes,
 * foregrounds and role fades for a performance.
 */
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { AddImage } from './AddImage';
import { ChangeBg } from './ChangeBg';
import { ChangeForeground } from './ChangeForeground';
import { commandRegistry } from './commandRegistry';
import { DeleteImage } from './DeleteImage';
import { GradualImage } from './GradualImage';
import { MirrorImage } from './MirrorImage';
import { MoveImage } from './MoveImage';
import { PlayBgmVl } from './PlayBgmVl';
import { PlaySeVl } from './PlaySeVl';
import { PlayVoiceVl } from './PlayVoiceVl';
import { RoleFadeOut } from './RoleFadeOut';
import { RolesCardVI } from './RolesCardVI';
import { RotateImage } from './RotateImage';
import { ScaleImage } from './ScaleImage';
import { SceneSuspensionSwitch } from './SceneSuspensionSwitch';
import { SceneVI } from './SceneVI';
import { ShowAside } from './ShowAside';
import { ShowCG } from './ShowCG';
import { ShowLightning } from './ShowLightning';
import { ShowShake } from './ShowShake';
import { ShowText } from './ShowText';
import { ShowTextDiff } from './ShowTextDiff';
import { ShowTextMiddle } from './ShowTextMiddle';
import { SimpleShow } from './SimpleShow';
import { StrSplit } from './StrSplit';
import { SwitchChapter } from './SwitchChapter';
import { SwitchChapterList } from './SwitchChapterList';
import { SwitchEnd } from './SwitchEnd';
import { VarSuspensionSwitch } from './VarSuspensionSwitch';
import { WaitEvent } from './WaitEvent';
import { WaitOperate } from './WaitOperate';
import { WatchAd } from './WatchAd';

/** The commands that the reader sees, hears or answers, and those that lead to other chapters. */
export function registerCommands(): void {
  // Each set returns the registry, which allows the single chain. The codes differ, so the order
  // of the entries and their groups has no effect; a code entered twice would keep the later
  // class. A new command needs its import and an entry here. Class names don't always follow the
  // codes, as with SceneVI for SHOW_SCENE, so look a handler up by its entry.
  commandRegistry
    .set(ScriptCode.SHOW_TEXT, ShowText)
    .set(ScriptCode.SHOW_TEXT_MIDDLE, ShowTextMiddle)
    .set(ScriptCode.SHOW_ASIDE, ShowAside)
    .set(ScriptCode.SHOW_CG, ShowCG)

    .set(ScriptCode.SHOW_TEXT_DIFF, ShowTextDiff)
    .set(ScriptCode.WAIT_OPERATE, WaitOperate)
    .set(ScriptCode.WATCH_AD, WatchAd)
    .set(ScriptCode.WAIT_EVENT, WaitEvent)

    .set(ScriptCode.SWITCH_CHAPTER, SwitchChapter)
    .set(ScriptCode.SWITCH_END, SwitchEnd)
    .set(ScriptCode.SWITCH_CHAPTER_LIST, SwitchChapterList)

    .set(ScriptCode.PLAY_BGM_VL, PlayBgmVl)
    .set(ScriptCode.PLAY_SE_VL, PlaySeVl)
    .set(ScriptCode.PLAY_VOICE_VL, PlayVoiceVl)

    .set(ScriptCode.CHANGE_BG, ChangeBg)
    .set(ScriptCode.CHANGE_FG, ChangeForeground)
    .set(ScriptCode.SIMPLE_SHOW, SimpleShow)
    .set(ScriptCode.ROLE_FADE_OUT, RoleFadeOut)
    .set(ScriptCode.ROLES_CARD_VIEW, RolesCardVI)
    .set(ScriptCode.SHAKE_VIEW, ShowShake)
    .set(ScriptCode.LIGHTNING_VIEW, ShowLightning)

    .set(ScriptCode.ADD_IMAGE, AddImage)
    .set(ScriptCode.DELETE_IMAGE, DeleteImage)
    .set(ScriptCode.MOVE_IMAGE, MoveImage)
    .set(ScriptCode.GRADUAL_IMAGE, GradualImage)
    .set(ScriptCode.SCALE_IMAGE, ScaleImage)
    .set(ScriptCode.ROTATE_IMAGE, RotateImage)
    .set(ScriptCode.MIRROR_IMAGE, MirrorImage)

    .set(ScriptCode.SHOW_SCENE, SceneVI)
    .set(ScriptCode.SCENE_SUSPENSION_SWITCH, SceneSuspensionSwitch)
    .set(ScriptCode.VAR_SUSPENSION_SWITCH, VarSuspensionSwitch)
    .set(ScriptCode.STR_SPLIT, StrSplit);
}
