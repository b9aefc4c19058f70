import { Tools } from '../../../systemPack/tool/Tools';
import { environment, type Look } from '../../config/environment';
import { HTTPURL } from '../../config/HTTPURL';
import { PublicWatch } from '../../root/PublicWatch';
import { WindowStatic } from '../../root/WindowStatic';
import { SALInterface } from '../../sal/SALInterface';
import { WHILE_SEEN, Wish } from '../../sal/Wish';
import { upper } from '../../upper';
import { checkFile, type NeededFields } from '../../utils/checkFile';
import { atLeisure } from '../../utils/leisure';
import { askInPassing, asyncRequest } from '../../utils/request';
import type { ChapterExpression } from '../createScript/chapterScript';
import { copyOf } from '../data/storyValues';
import type { EndingDescription } from '../ending/base/endingLayout';
import { NqSceneDataManager } from '../new/components/nq_scene/NqSceneDataManager';
import type { NqSceneParser } from '../new/components/nq_scene/NqSceneParser';
import { ChapterInfoList } from './ChapterInfoList';
import { brokenFile } from './loadFailure';
import { UIData, type UIDescription } from './UIData';

const BOOK = 4;
const MENU_SCENE = 'nq_menu';
export const ENDING_SCENE = 'ending';

/** What a name box changes in the look of a picture book. */
const COLOURED: NeededFields = {
  aside: 'record',
  cg: 'record',
  role: { main_talk: 'record', main_name: 'record' },
};

/** The name box that a picture-book chapter chose, as the tool service describes it. */
interface NameBox {
  font_color: string;
  min_width: number;
  max_width: number;
  pic_src: string;
  font_size: number;
  font_space: number;
  /** Numbers between commas. */
  size_grid_group: string;
  talk_text_area: string;
}

interface NameBoxReply {
  isOk?: boolean;
  data?: NameBox;
}

/** The settings of a picture-book chapter. */
interface BookSettings extends ChapterExpression {
  talk_name?: { id?: number | string };
  aside_color?: string;
  talk_color?: string;
}

/** Fetches the look of a presentation mode for a chapter, which has it from its start on. */
export async function getRequestUi(mode: number, chapterId: string): Promise<void> {
  const look = environment.looks.modes[mode];
  if (!look) throw new Error(`chapterinfo.bin: there is no presentation mode ${mode}`);
  const description = await fetchLook(look);
  if (Number(mode) === BOOK) await chooseNameBox(description, chapterId);
  UIData.keepFor(chapterId, `${mode}_${UIData.play_id}_${UIData.style_id}`, description);
}

/** Fetches the look of the value bar. */
export async function getRequestPlayUI(): Promise<void> {
  const { src, pic } = environment.looks.valueBar;
  UIData.progressUiData = await fetchFile<UIDescription>(HTTPURL.CDN_URL + src, 'json');
  WindowStatic.PLAY_COMMON_UI = HTTPURL.CDN_URL + pic;
}

/** Fetches the look of the menu button and what belongs to it. The menu itself may come later. */
export async function getRequestCommonUI(): Promise<void> {
  const look = fetchLook(environment.looks.system);
  void untilThere(getMenuResource);
  UIData.commonUiData = await look;
}

/** Asks for something until it comes, whatever the answers are. */
export function untilThere(get: () => Promise<void>): Promise<void> {
  return new Promise(resolve => {
    const come = () => {
      wish.come();
      resolve();
    };
    const wish = new Wish(() => void get().then(come, () => wish.lose()), WHILE_SEEN);
    wish.askAgain();
  });
}

/** Fetches the menu's scene, once in a run. The large picture behind it follows when the reader has a first line. */
export async function getMenuResource(): Promise<void> {
  if (NqSceneDataManager.getScene(MENU_SCENE)) return;
  const { menuScene, menuBackground } = environment.looks;
  const scene = await fetchScene(menuScene);
  PublicWatch.instance.observe.notice(PublicWatch.MENU_SCENE_THERE);
  atLeisure(() => PublicWatch.instance.observe.notice('loadAssets', [menuBackground]));
  await loadSheets(scene);
}

/** Fetches the scene of the ending pages, once in a run. */
export async function getEndingUIData(): Promise<void> {
  if (NqSceneDataManager.getScene(ENDING_SCENE)) return;
  await loadSheets(await fetchScene(environment.looks.endingScene));
}

/** Fetches the look of the share card with its atlas: without its buttons nobody would find the way back. */
export async function getShareCardUI(): Promise<void> {
  const { src, pic } = environment.looks.ending;
  const description =
    UIData.endingUiData ?? (await fetchFile<EndingDescription>(HTTPURL.CDN_URL + src, 'json'));
  description.picUrl = HTTPURL.CDN_URL + pic;
  await fetchPicture(description.picUrl);
  UIData.endingUiData = description;
}

function fetchPicture(url: string): Promise<void> {
  return new Promise((resolve, reject) => {
    SALInterface.SAL_preload(upper.resMgr.canvas, [url], (_progress, item) => {
      if (item?.success === false) reject(brokenFile(url));
      else resolve();
    });
  });
}

async function fetchFile<T>(url: string, type: 'json' | 'text'): Promise<T> {
  const [, file] = await asyncRequest(url, 'get', type);
  if (!file) throw brokenFile(url);
  return file;
}

async function fetchLook({ src, pic }: Look): Promise<UIDescription> {
  const url = HTTPURL.CDN_URL + src;
  const look = UIData.looks.get(url) ?? (await fetchFile<UIDescription>(url, 'json'));
  UIData.looks.set(url, look);
  return { ...copyOf(look), pic_src: pic };
}

/** A scene's own addresses begin with "{cdn}", the resource server's. */
async function fetchScene(url: string): Promise<NqSceneParser> {
  const text = await fetchFile<string>(url, 'text');
  return NqSceneDataManager.registScene(Tools.stringToXml(text.replaceAll('{cdn}', HTTPURL.CDN_URL)));
}

function loadSheets(scene: NqSceneParser): Promise<void> {
  return new Promise(resolve => {
    if (upper.sceneRender) upper.sceneRender.loadSource(scene, resolve);
    else resolve();
  });
}

/** Gives a picture book its colours and name box. It's a decoration: without an answer the plain look stays. */
async function chooseNameBox(description: UIDescription, chapterId: string): Promise<void> {
  const chapter = ChapterInfoList.instance.getChapterInfo(chapterId)?.expression as BookSettings | undefined;
  const id = chapter?.talk_name?.id;
  if (!chapter || !id) return;
  const answer = await new Promise<NameBoxReply | undefined>(resolve => {
    askInPassing(`${HTTPURL.GET_TALK_NAME_UI}?id=${id}`, 'get', (_status, reply) => resolve(reply));
  });
  if (!answer?.isOk || !answer.data) return;
  if (checkFile(environment.looks.modes[BOOK]!.src, '', description, COLOURED)) {
    coverTalkName(description, answer.data, chapter);
  }
}

function coverTalkName({ aside, cg, role }: UIDescription, box: NameBox, chapter: BookSettings): void {
  aside.label_color = chapter.aside_color;
  cg.label_color = chapter.aside_color;
  role.main_talk.font_color = chapter.talk_color;
  const { font_color, min_width, max_width, pic_src, font_size, font_space } = box;
  Object.assign(role.main_name, { font_color, min_width, max_width, pic_src, font_size, font_space });
  role.main_name.size_grid_group = numbers(box.size_grid_group);
  role.main_name.talk_text_area = numbers(box.talk_text_area);
}

const numbers = (list: string) => String(list).split(',').map(Number);
