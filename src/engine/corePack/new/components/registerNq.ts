/*
 * Fills the lookup tables through which names in the markup become classes. A tag leads to a
 * widget, a template's skin name to a component, and an entry of componentScript to a script. It
 * also hands over the base class that createNode tests against and the renderer of scenes. All of
 * this happens inside registerNq(), not on import, so call it before the first scene is drawn.
 */
import { upper } from '../../../upper';
import { CoverLayout } from '../layout/CoverLayout';
import { FitLayout } from '../layout/FitLayout';
import { HorizonFloatLayout } from '../layout/HorizonFloatLayout';
import { HorizontalFloatAverageLayout } from '../layout/HorizontalFloatAverageLayout';
import { LayoutScript } from '../layout/LayoutScript';
import { VerticalFloatAverageLayout } from '../layout/VerticalFloatAverageLayout';
import { VerticalFloatLayout } from '../layout/VerticalFloatLayout';
import { BackChoseScript } from '../new_nq_menu/back_chose/BackChoseScript';
import { NqMenuScript } from '../new_nq_menu/menu/NqMenuScript';
import { ReadFileItem } from '../new_nq_menu/read_file/ReadFileItem';
import { ReadFileScript } from '../new_nq_menu/read_file/ReadFileScript';
import { RoleStoryItem } from '../new_nq_menu/role_story/RoleStoryItem';
import { RoleStoryScript } from '../new_nq_menu/role_story/RoleStoryScript';
import { NqSaveFileUI } from '../new_nq_menu/save_file/NqSaveFileUI';
import { SaveFileItem } from '../new_nq_menu/save_file/SaveFileItem';
import { SaveFileScript } from '../new_nq_menu/save_file/SaveFileScript';
import { MenuSettingScript } from '../new_nq_menu/setting/MenuSettingScript';
import { StoryBackItem } from '../new_nq_menu/story_back/StoryBackItem';
import { StoryBackScript } from '../new_nq_menu/story_back/StoryBackScript';
import { TermItem } from '../new_nq_menu/term_list/TermItem';
import { TermListScript } from '../new_nq_menu/term_list/TermListScript';
import { NqButton } from '../new_nq_ui/NqButton';
import { NqInfiniteList } from '../new_nq_ui/NqInfiniteList';
import { NqLabel } from '../new_nq_ui/NqLabel';
import { NqList } from '../new_nq_ui/NqList';
import { NqProgressBar } from '../new_nq_ui/NqProgressBar';
import { NqScene } from '../new_nq_ui/NqScene';
import { NqScrollView } from '../new_nq_ui/NqScrollView';
import { NqSimpleText } from '../new_nq_ui/NqSimpleText';
import { NqSprite } from '../new_nq_ui/NqSprite';
import { NqStoryLabel } from '../new_nq_ui/NqStoryLabel';
import { NqSwitch } from '../new_nq_ui/NqSwitch';
import { NoFinishEndingScript } from '../script/NoFinishEndingScript';
import { OverEndingScript } from '../script/OverEndingScript';
import { Nq, type NqNode } from './Nq';
import { NqComponent } from './NqComponent';
import type { NqScript } from './NqScript';
import { Render } from './Render';
import { ScriptMap } from './ScriptMap';

/**
 * The key is the tag as the markup spells it and needn't resemble the class: SimpleLabel builds an
 * NqSimpleText. Renaming a class here leaves the markup valid; renaming a key doesn't.
 */
const TAGS: Record<string, new () => NqNode> = {
  Sprite: NqSprite,
  Label: NqLabel,
  SimpleLabel: NqSimpleText,
  StoryLabel: NqStoryLabel,
  List: NqList,
  InfiniteList: NqInfiniteList,
  ScrollView: NqScrollView,
  Button: NqButton,
  Switch: NqSwitch,
  ProgressBar: NqProgressBar,
  Scene: NqScene,
};

/**
 * Templates that need a class of their own, by skin name. A page may have both a class here and a
 * script below, as the one for saving has NqSaveFileUI and SaveFileScript.
 */
const COMPONENTS: Record<string, new () => NqSprite> = {
  save_file_view: NqSaveFileUI,
  save_file_item: SaveFileItem,
  read_file_item: ReadFileItem,
  story_back_item: StoryBackItem,
  term_list_item: TermItem,
  role_story_item: RoleStoryItem,
};

/**
 * The type admits only classes that can be built without arguments, so abstract bases such as
 * FloatLayout can't stand here; their concrete subclasses do.
 */
const SCRIPTS: (new () => NqScript)[] = [
  VerticalFloatLayout,
  HorizonFloatLayout,
  HorizontalFloatAverageLayout,
  VerticalFloatAverageLayout,
  LayoutScript,
  CoverLayout,
  FitLayout,
  SaveFileScript,
  ReadFileScript,
  NqMenuScript,
  MenuSettingScript,
  BackChoseScript,
  StoryBackScript,
  TermListScript,
  RoleStoryScript,
  OverEndingScript,
  NoFinishEndingScript,
];

/** Makes scenes of the markup UI drawable. */
export function registerNq(): void {
  for (const [tag, Node] of Object.entries(TAGS)) Nq.tags.set(tag, Node);
  for (const [skinName, Node] of Object.entries(COMPONENTS)) Nq.components.set(skinName, Node);
  // The key is the class's own name at run time, so a build has to keep these names. If
  // SaveFileScript were shortened to a, markup that asks for SaveFileScript would find no entry.
  // Two scripts of one name would leave just the later.
  for (const Script of SCRIPTS) ScriptMap.set(Script.name, Script);
  // Until this is set, createNode returns its nodes early, without calling onCreated() or
  // listening for the stage.
  Nq.Component = NqComponent;
  upper.sceneRender = Render;
}
