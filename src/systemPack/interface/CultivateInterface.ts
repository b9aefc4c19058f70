import type { EventGroup } from '../../engine/corePack/file/systemDocument';
import type { SceneClosed, SceneFlag, SceneParameter, StoryJump } from '../../engine/sal/SYSInterface';
import type { BaseEventManagerT } from '../eventManager/BaseEventManagerT';
import type { UIBaseView } from '../middleWidget/UIBaseView';
import type { SceneInterfaceFunc } from '../SceneInterfaceFunc';
import type { DataModule } from '../systemData/DataModule';
import type { sysDictionary } from '../tool/utils/sysDictionary';

/** Where a scene or showcase stands. AWAKE comes first; saves hold the numbers. */
export const SceneStatusEnum = {
  /** The layout is built, then the init scripts run. */
  INIT: 1000,
  /** There is no layout yet; the scripts before it run. */
  AWAKE: 1001,
  /** The update scripts run every frame. */
  UPDATE: 1002,
} as const;
export type SceneStatus = (typeof SceneStatusEnum)[keyof typeof SceneStatusEnum];

/** The kinds of widgets that saves tell apart. */
export const ComponentTypeEnum = {
  IMGVIEW: 1,
  TEXTVIEW: 2,
  LISTVIEW: 3,
  PROGRESSBAR: 4,
  SHOPWIN: 5,
  INCLUDE: 6,
  BUTTON: 7,
} as const;

/** What an author's scene can lack. */
export const CErrorType = {
  CREATE_NODE_ERROR: 'create_dom_error',
  FUNC_ERROR: 'func_error',
} as const;

/** What a layout or an event says of a widget: values by attribute, most of them texts. */
// biome-ignore lint/suspicious/noExplicitAny: each attribute has a form of its own
export type Attributes = Record<string, any>;

/** How an attribute's value is read. What is shown comes from variables that the attribute follows: nobody has set it. */
export const AttributeKind = { TEXT: 0, NUMBER: 1, SHOWN: 2 } as const;

/** Runs whenever a variable that a list shows has changed. */
export type DataListener = () => void;

/** The scene, or the showcase, that widgets stand in: their way to its variables and scripts. */
export interface WidgetScene {
  readonly isSys?: SceneFlag;
  /** While it comes back from a save: its variables have their values already. */
  readonly isRebuilding: boolean;
  /** A widget was tapped: the event list that it names runs, after those of earlier taps. */
  notice(eventName?: string): void;

  // Variables in attributes

  /** The text with the present values in place of its "#i{key}" parts. */
  replaceI(text: string): string;
  /**
   * Keeps an attribute at what its text says, with values in place of "{{key}}" and "#v{key}". `frozen` is the text with
   * those of "#v{key}" in it, where they aren't to be read anew.
   */
  bindValue(text: string, target: UIBaseView, attribute: string, frozen?: string): void;
  /** The widget's attributes follow nothing any more. */
  contactBinding(target: UIBaseView): void;
  /** What is written meanwhile names variables of this store: a function has its own. */
  writeFrom(store: DataModule, write: () => void): void;
  /** Reads the "#v{key}" parts of a widget's attributes again. */
  refreshVDataById(id: number): void;

  // Variables that lists show. A list stays with the store in which it was bound, which its listener tells.

  registBindObj(key: string, listener: DataListener): void;
  removeBindObj(key: string, listener: DataListener): void;
  getValueFromDataManager(key: string, listener?: DataListener): unknown;
  setValueToDataManager(key: string, value: unknown, listener?: DataListener): void;

  // Widgets by the author's name, by their own number, and by the layout's id

  insertDomByName(name: string, target: UIBaseView): void;
  getTargetByName(name: string): UIBaseView | undefined;
  removeDomByName(name: string): void;
  readonly childItems: sysDictionary<UIBaseView>;
  pushChildItemById(id: number, item: UIBaseView): void;
  removeDomById(id: number): void;
  insertTargetById(id: string | number, target: UIBaseView): void;
  getTargetById(id: string | number): UIBaseView | undefined;
  removeTargetById(id: string | number): void;
}

/** Whose scripts run: an open scene, or a showcase in one, as interpreters, events and stores see it. */
export interface ScriptOwner {
  /** How the scene is opened, which picks the libraries of all that it names. */
  readonly isSys?: SceneFlag;
  readonly isDispose: boolean;
  /** What its author knows it by. */
  readonly title: string;
  /** While it comes back from a save: widgets stand again, but their first scripts don't run. */
  readonly isRebuilding: boolean;
  readonly view: UIBaseView & WidgetScene;
  /** Its own variables. */
  readonly _dataManager: DataModule;
  readonly sceneInterfaceFunc: SceneInterfaceFunc;
  /** The scene itself, or the one that the showcase stands in: what opens and closes scenes acts on it. */
  readonly sceneManager: OpenedScene;
  /** Scenes only: one of its own variables has changed, which may be a parameter that the story follows. */
  syncUpdateRootData?(key: string, value: unknown): void;

  /** Event lists by name and by id. */
  getEvent(name: string): EventGroup | undefined;
  getEventsById(id: string | number): EventGroup | undefined;

  /** Scenes only: the story's key for a variable that the scene shares with it, else the key itself. */
  cheackRootKey?(key: string): string;
}

/** An open scene, for the scripts in it and for whoever has opened it. */
export interface OpenedScene extends ScriptOwner {
  /** 0 opened by the story, 1 a shop, 2 opened by the floating button. */
  readonly sceneType: number;
  readonly closeCallBack: SceneClosed | null;
  /** Who goes on when the scene closes; see `Opener`. */
  opener: number;
  init(): void;
  onUIComplete(callback: () => void): this;

  /** Opens a scene above; nothing comes back when there is none of that code. */
  showScene(
    isSys: SceneFlag,
    index: string | number,
    inData: SceneParameter[],
    outKeys: string[],
    onClosed?: SceneClosed | null,
  ): OpenedScene | undefined;
  closeScene(outKeys?: string[] | null, isFinish?: boolean, isDestory?: boolean): void;
  destroyScene(): void;
  closeAllScene(): void;
  closeLoading(): void;
  /** The waiting show-scene event of a restored script hears through it that the scene which it opened has closed. */
  restoreShowSceneCallback(callback: SceneClosed, script: number): void;
  JumpStory(storyId: number | string, how: StoryJump): boolean;
  alert(data: DebugAlert, callback?: () => void): void;
  showErrAlert(Alert: AlertClass, data: AlertText, callback?: () => void): void;
  /** Runs one of its event lists for a showcase's script, which waits for its end. */
  runPublicEvents(caller: BaseEventManagerT, eventName: string): void;
}

/** A showcase, as scripts around it and its own call across its border. */
export interface ShowcaseOwner extends ScriptOwner {
  /** Runs one of its public event lists for a script, which waits for its end. */
  callPublicEventLib(caller: BaseEventManagerT, id: string | number): void;
  /** The event list of the scene that its placement binds to an id. */
  getInterfaceEventNameById(id: string | number): string | null;
}

/** A variable as the author's message box shows it. */
export interface DebugAlert {
  nameType?: string;
  name?: string;
  key?: string;
  value?: unknown;
}

export interface AlertText {
  title: string;
  tipText: string;
}

/** A dialog of the package's own. */
export type AlertClass = new () => UIBaseView & { init(data: AlertText, callback?: () => void): void };
