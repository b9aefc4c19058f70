import { breakLines } from '../breakLines';
import { letterWidths } from './font';
import type { GameLook } from './look';
import { LIT, type PlainDrawings, RAISED } from './PlainDrawings';
import type { Area, ButtonPlace } from './records';

const FONT = 'Noto Sans CJK SC';
/** Of an entry with a picture and a line beside it; the shorter side of the game has 720. */
const NARROWEST = 520;

/** Sizes of the work's name, for one line and for more. */
const NAME_SIZES = [84, 56];

/** The name of a work in the middle of its room, in as many lines as it needs. */
function nameIn({ px }: PlainDrawings, name: string, x: number, y: number, room: number) {
  const linesOf = (size: number) => {
    const widthOf = letterWidths(`${size}px "${FONT}"`, size);
    return breakLines(name, room, text => [...text].reduce((width, letter) => width + widthOf(letter), 0));
  };
  const [large, small] = NAME_SIZES.map(px);
  const size = linesOf(large).length > 1 ? small : large;
  const lines = linesOf(size);
  return lines.map((text, at) => ({ text, x, y: y + (at - (lines.length - 1) / 2) * size * 1.3, size }));
}

/** A calm look for works that bring none. */
export function plainLook(drawings: PlainDrawings, name: string): GameLook {
  const { width, height, px, drawing, style } = drawings;
  const isWide = width > height;

  const option = style('plain-option', { width: px(600), height: px(84) });

  // Buttons in a column, one below the other
  const label = { width: px(240), height: px(84) };
  const STEP = px(96);
  const column = (x: number, y: number, texts: Record<string, string>): ButtonPlace[] =>
    Object.entries(texts).map(([name, text], at) => style(`plain-${name}`, label, text).at(x, y + at * STEP));
  const middle = Math.round((width - label.width) / 2);
  const columnTop = Math.round((height - 6 * STEP) / 2);

  const { close, shade } = drawings;
  const page = { picture: shade, close };

  const edge = px(48);
  const top = px(120);
  const area: Area = { x: edge, y: top, width: width - 2 * edge, height: height - top - edge };
  /** Rows of entries that fill an area. */
  const gridIn = (space: Area, entry: string) => {
    const columns = Math.max(1, Math.floor(space.width / px(NARROWEST)));
    const across = Math.floor((space.width + px(24)) / columns);
    return {
      area: space,
      columns,
      step: { x: across, y: px(156) },
      entry: style(entry, { width: across - px(24), height: px(132) }),
    };
  };
  const grid = { ...page, ...gridIn(area, 'plain-entry') };
  const thumbnail = { width: Math.round((px(108) * width) / height), height: px(108) };
  // At the right edge players have tabs of their own there.
  const besideTabs = width - px(104);

  const boxHeight = px(190);
  const bar = { width: px(480), height: px(40), radius: px(20) };
  const barAt = (row: number) => ({ x: Math.round((width - bar.width) / 2), y: top + row * px(90) });
  const below = barAt(3).y;
  const barNames = ['音乐', '音效', '语音'].map((text, row) => {
    const { x, y } = barAt(row);
    return { text, x: x - px(60), y: y + bar.height / 2, size: px(28) };
  });

  return {
    font: { name: FONT, size: px(30) },
    talkColour: [246, 239, 224],
    uiColour: [246, 239, 224],
    textEffect: 'none',
    sounds: { click: '', enter: '', cancel: '', error: '' },
    hasMenuButton: true,
    option,
    title: {
      isSkipped: false,
      showsLogo: false,
      picture: drawing('Background', 'plain-title', {
        width,
        height,
        fill: '#202a46',
        captions: isWide
          ? nameIn(drawings, name, width * 0.36, height * 0.3, width * 0.62)
          : nameIn(drawings, name, width / 2, height * 0.3, width * 0.9),
      }),
      music: '',
      buttons: column(
        isWide ? width - label.width - px(96) : middle,
        isWide ? columnTop : height - 7 * STEP,
        {
          new: '开始阅读',
          load: '读取存档',
          pictures: '图鉴',
          music: '音乐',
          settings: '设置',
          exit: '退出',
        },
      ),
    },
    menu: {
      picture: shade,
      buttons: column(middle, columnTop, {
        save: '存档',
        read: '读档',
        log: '回顾',
        auto: '自动播放',
        system: '设置',
        back: '返回',
      }),
    },
    pictures: {
      ...grid,
      text: null,
      thumbnail: { x: px(12), y: px(12) },
      nameWidth: grid.step.x - px(24) - thumbnail.width - px(24),
      locked: drawing('System', 'plain-locked', { ...thumbnail, text: '？' }),
    },
    music: { ...grid, text: null, name: { x: px(28), y: px(48) }, locked: '？？？' },
    saves: {
      picture: shade,
      close: close.style.at(besideTabs - px(84), close.y),
      ...gridIn({ ...area, width: besideTabs - edge }, 'plain-slot'),
      slots: 10,
      name: { x: px(220), y: px(24) },
      date: { x: px(220), y: px(74) },
      thumbnail: { x: px(12), y: px(12) },
      thumbnailSize: Math.floor((100 * px(108)) / height),
      pages: null,
    },
    box: {
      face: 'half-body',
      picture: drawing('UI', 'plain-box', {
        width: width - 2 * px(32),
        height: boxHeight,
        radius: px(20),
        opacity: 0.86,
      }),
      place: { x: px(32), y: px(24) },
      text: { x: px(36), y: px(22) },
      faceFrame: { x: px(16), y: px(16), picture: '' },
      name: {
        x: px(28),
        y: px(-52),
        picture: drawings.namePlate(),
        text: { x: px(16), y: px(12) },
        isCentred: true,
      },
    },
    log: { ...page, area },
    settings: {
      picture: drawing('UI', 'plain-settings', { width, height, opacity: 0.9, captions: barNames }),
      close,
      bar: {
        picture: drawing('UI', 'plain-bar', { ...bar, fill: RAISED }),
        fill: drawing('UI', 'plain-bar-fill', { ...bar, fill: LIT }),
      },
      musicBar: barAt(0),
      soundBar: barAt(1),
      voiceBar: barAt(2),
      title: style('plain-to-title', label, '回到标题').at(middle, below + STEP),
      autoPlay: {
        on: style('plain-auto-on', label, '自动播放').at(middle - px(130), below),
        off: style('plain-auto-off', label, '手动播放').at(middle + px(130), below),
      },
      fullScreen: null,
    },
  };
}
