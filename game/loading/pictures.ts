import { StoryCode } from '../../codec/StoryCode';
import { DAnimation } from '../data/DAnimation';
import type { DCustomUIItem } from '../data/DCustomUIData';
import { DoafData } from '../data/DoafData';
import type { DButtonIndex, DFileName } from '../data/DRecords';
import type { StoryEvent } from '../data/DStory';
import { hasFileItem } from '../runtime/files';
import { rt } from '../runtime/globals';
import { int } from '../runtime/int';
import { convertMD5ToCDNPath, paths } from '../runtime/ResPaths';
import type { SaveFrame } from '../saves/FrameInfo';
import { picturesIn } from '../saves/savedPictures';

/** Addresses and work paths of pictures; those that the work lacks are left out later. */
export type Pictures = string[];

const inFolder = (folder: string, ...names: (DFileName | string | undefined)[]): Pictures =>
  names.flatMap(name => (String(name ?? '') ? [`Graphics/${folder}/${name}`] : []));

const ui = (...names: (DFileName | string | undefined)[]) => inFolder('UI', ...names);

function styleOf(index: number): Pictures {
  const style = rt.tv.data.System.Buttons[index];
  return style ? inFolder('Button', style.image1, style.image2) : [];
}

/** Of the styles of some buttons. */
function ofButtons(...buttons: (Pick<DButtonIndex, 'index'> | undefined)[]): Pictures {
  return buttons.flatMap(button => (button ? styleOf(button.index) : []));
}

// What the story shows

/** Pictures of an event, by the code of its command. */
const OF_EVENT: Record<number, ((argv: readonly string[]) => Pictures) | undefined> = {
  [StoryCode.LINE]: ([, , , face, ...rest]) => [...inFolder('Face', face), ...ofBoxes(rest[12])],
  [StoryCode.FLOATING_CONTROLS]: ([show]) => (int(show) === 1 ? ofFloatingControls() : []),
  [StoryCode.BUTTON_CHOICE]: argv => argv.flatMap(option => styleOf(int(option))),
  [StoryCode.LIFE_LINE]: argv => ui(argv[4]),
  [StoryCode.CHAT_MESSAGE]: argv => ofBubble(argv),
  [StoryCode.PICTURE]: ([, picture, ...rest]) => (rest[9] === '1' ? [] : [`Graphics/${picture}`]),
  [StoryCode.OLD_ANIMATION]: ([, file]) => ofOldAnimation(file),
  [StoryCode.ADVANCED_TEXT_CHOICE]: argv => inFolder('Other', argv[5], argv[6]),
  [StoryCode.STYLED_TEXT_CHOICE]: ofStyledChoice,
  [StoryCode.ANIMATION]: ([, file]) => ofAnimation(`Graphics/${file}`),
};

export function ofEvent({ Code, Argv }: StoryEvent): Pictures {
  return OF_EVENT[Code]?.(Argv) ?? [];
}

/** The work path of the sound effect that comes with an event; empty without one. */
export function effectOf({ Code, Argv }: StoryEvent): string {
  if (Code === StoryCode.EFFECT && Argv[0]) return `Audio/${Argv[0]}`;
  const sound =
    Code === StoryCode.CHAT_MESSAGE && rt.tv.data.chatCharacter.GetChatCharacterByID(Argv[11])?.cgPath;
  return sound ? `Audio/SE/${sound}` : '';
}

/** A line may have boxes of its own: fields of the message box, and of the one for the name. */
function ofBoxes(extra: string | undefined): Pictures {
  const parts = (extra ?? '').split('|').map(part => part.split(','));
  return [parts[0], parts[4]].flatMap(part => (part && int(part[0]) === 1 ? ui(part[1]) : []));
}

function ofStyledChoice(argv: readonly string[]): Pictures {
  const background = argv[9] === '1' ? ui(argv[10]) : [];
  if (argv[14] !== '1') return background;
  const options = argv.filter((_, at) => at >= 17 && (at - 17) % 3 === 0);
  const offered = options.slice(0, Math.max(0, int(argv[0]) || 0));
  return [...background, ...offered.flatMap(style => (style ? styleOf(int(style)) : []))];
}

function ofBubble(argv: readonly string[]): Pictures {
  const character = rt.tv.data.chatCharacter.GetChatCharacterByID(argv[11]);
  const thumbnail = int(argv[3]) === 2 ? inFolder('chat', argv[12]) : [];
  return [...inFolder('face', character?.facePath), ...ui(character?.bgPath), ...thumbnail];
}

function ofAnimation(path: string): Pictures {
  const animation = rt.tv.oaf2Data.get(path.toLowerCase());
  if (!(animation instanceof DAnimation)) return [];
  return [animation.bgpath, ...inFolder('Oafs', ...animation.picList)];
}

function ofOldAnimation(file: string): Pictures {
  const animation = rt.tv.oaf2Data.get(`graphics/${file}x`.toLowerCase());
  if (!(animation instanceof DoafData)) return [];
  return [animation.bg, ...animation.imageList].flatMap(md5 => (md5 ? [convertMD5ToCDNPath(md5)] : []));
}

/** The number of the string that names the picture of an event, if one does. */
export function stringNamedBy({ Code, Argv }: StoryEvent): string | undefined {
  return Code === StoryCode.PICTURE && Argv[11] === '1' ? Argv[12] : undefined;
}

/** Strings that the story sets are taken as they're written. */
export function ofStrings(strings: ReadonlySet<string>, events: readonly StoryEvent[]): Pictures {
  const set = events.filter(({ Code, Argv }) => Code === StoryCode.SET_STRING && strings.has(Argv[0]));
  return set.flatMap(({ Argv }) => inFolder('Other', Argv[1]));
}

function ofFloatingControls(): Pictures {
  const { string } = rt.tv.system;
  return rt.tv.data.DFloatButton.flatMap(group =>
    group.DFloatItem.flatMap(item => {
      if (item.type === 3) return inFolder('Other', item.image, item.imageForBar);
      const picture = item.isUserString ? string.getVar(item.indexOfStr) : item.image;
      return item.type === 0 ? inFolder('Other', picture) : [];
    }),
  );
}

/** Of the moment that a save brings back; none of a save that is broken. */
export function ofSave({ Canvas, OAF2 }: SaveFrame): Pictures {
  try {
    const layers = picturesIn(Canvas).flatMap(({ path }) => (hasFileItem(path) ? path : []));
    const animations = OAF2 ? OAF2.OafDataList.flatMap(({ oaf2Path }) => ofAnimation(oaf2Path)) : [];
    const floating = Canvas.FloatStatusNew?.includes(1) ? ofFloatingControls() : [];
    return [...layers, ...animations, ...floating];
  } catch {
    return [];
  }
}

// What screens show

export function ofCustomScreen(index: number): Pictures {
  const screen = rt.tv.data.System.Cuis?.[index];
  if (!screen) return [];
  screen.loadEventData();
  return screen.controls.flatMap(ofControl);
}

function ofControl(control: DCustomUIItem): Pictures {
  const { type, index, isUserIndex, isUserString, image1, image2, stringIndex } = control;
  const { vars, string } = rt.tv.system;
  switch (type) {
    case 0: {
      const style = isUserIndex ? vars.getVar(index) - 1 : index;
      return styleOf(style === -1 ? rt.tv.data.System.Buttons.length - 1 : style);
    }
    case 2:
      return isUserIndex ? inFolder('Other', rt.utils.madeString(image1)) : [];
    case 3:
      return inFolder('Other', isUserString ? string.getVar(stringIndex) : image1);
    case 4:
      return inFolder('Other', image1, image2);
    default:
      return [];
  }
}

/** Screens of the player, by the name under which they ask for their pictures. */
const OF_SCREEN: Record<string, (() => Pictures) | undefined> = {
  STitle: () => {
    const { titleImagle, buttons } = rt.tv.data.System.Title;
    return [...inFolder('Background', titleImagle), ...ofButtons(...buttons)];
  },
  SMenu: () => {
    const { backImage, buttons } = rt.tv.data.System.GameMenu;
    return [...ui(backImage), ...ofButtons(...buttons)];
  },
  SReplay: () => {
    const { backimage, closeButton } = rt.tv.data.System.Replay;
    return [...ui(backimage), ...ofButtons(closeButton)];
  },
  SSavefile: () => {
    const { SaveData, Title } = rt.tv.data.System;
    const title = inFolder('Background', Title.titleImagle);
    return [
      rt.gameCover,
      ...title,
      ...ui(SaveData.backimage),
      ...ofButtons(SaveData.closeButton, SaveData.backButton),
    ];
  },
  SSystem: ofSettings,
  SBGM: () => {
    const { backimage, closeButton, selectButton } = rt.tv.data.System.BGM;
    return [...ui(backimage), ...ofButtons(closeButton, selectButton)];
  },
  SCG: () => {
    const { backimage, closeButton, backButton } = rt.tv.data.System.CG;
    return [...ui(backimage), ...ofButtons(closeButton, backButton)];
  },
  NewMall: () => ofShop(rt.tv.gameNewMall),
  Mall: () => ofShop(rt.tv.gameMallBin),
};

export function ofScreen(name: string): Pictures {
  return OF_SCREEN[name]?.() ?? [];
}

function ofSettings(): Pictures {
  const setting = rt.tv.data.System.Setting;
  const hasBars = setting.ShowBGM || setting.ShowSE || setting.ShowVoice;
  return [
    ...ui(setting.backimage),
    ...(hasBars ? ui(setting.barNone, setting.barMove) : []),
    ...ofButtons(setting.closeButton, setting.TitleButton),
    ...(setting.SHowAuto ? ofButtons(setting.AutoOn, setting.AutoOff) : []),
    ...(setting.ShowFull ? ofButtons(setting.fullButton, setting.winButton) : []),
  ];
}

function ofShop(shop: { pictures: Pictures; buttons: DButtonIndex[] } | null): Pictures {
  return shop ? [paths.autoSaveMaskPath, ...shop.pictures, ...ofButtons(...shop.buttons)] : [];
}

/** What the stage needs for its first line. */
export function ofStage(): Pictures {
  const { MessageBox } = rt.tv.data.System;
  const { Talk, Name, ChoiceButtonIndex } = MessageBox;
  const frame = MessageBox.faceInMessageBox ? ui(Talk.FaceBorderImage) : [];
  const advert = ['bg', 'icon', 'cancel', 'confirm', 'play'].map(name => `graphics/ad/${name}.png`);
  return [...ui(Talk.backimage, Name.backimage), ...frame, ...styleOf(ChoiceButtonIndex), ...advert];
}
