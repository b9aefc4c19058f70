import { pause, when } from '../writer/flow';
import type { Sound } from '../writer/Material';
import { closeScene, type Scene } from '../writer/Scene';
import { sound } from '../writer/scenery';
import type { Part } from '../writer/script';
import type { Work } from '../writer/Work';
import { group, label, picture } from '../writer/widgets';
import { ALL } from './AppScreen';

const ICON = 176;
/** Covers the screen of a tablet; beside it, on wider ones, it's night. */
const WALLPAPER = { x: -400, y: -200, zoom: 1900 / 1200 };
const NIGHT = '#0d1126';
/** The height of the name below it. */
const NAME = 56;
const column = (at: number) => 88 + at * 249;

const APPS = {
  post: { name: '江边', x: column(0), y: 1430 },
  notes: { name: '备忘录', x: column(1), y: 1430 },
  weather: { name: '天气', x: column(2), y: 1430 },
  book: { name: '豆豆的书', x: column(3), y: 1430 },
  chat: { name: '消息', x: column(0), y: 1800 },
  call: { name: '电话', x: column(1), y: 1800 },
  shop: { name: '孙姐优选', x: column(2), y: 1800 },
  lights: { name: '关灯', x: column(3), y: 1800 },
};

export type App = keyof typeof APPS;

export interface Arrival {
  time: string;
  day: string;
  /** Opens the story's next piece. */
  app: App;
  title: string;
  /** One after another; the last one stays. */
  messages: readonly string[];
  /** The colour of what opens. */
  ground: string;
  /** A screen that the reader passes on his way to the story. */
  through?: Part;
  /** What the other apps do: a few words, or more. One without anything isn't there yet. */
  others: Partial<Record<App, string | Part[]>>;
}

/** In frames: how long a short notice stays, and how long something waits before it stirs again. */
const TOLD = 150;
const PATIENCE = 150;

/** Her telephone, on which the story's next piece arrives. */
export class Telephone {
  private readonly _card = this._work.illustration('card.svg');
  private readonly _dock = this._work.illustration('dock.svg');
  private readonly _toast = this._work.illustration('toast.svg');
  private readonly _badge = this._work.illustration('badge.svg');
  private readonly _wallpaper = this._work.illustration('wallpaper.svg');
  private readonly _icons = Object.fromEntries(
    Object.keys(APPS).map(app => [app, this._work.illustration(`icon-${app}.svg`)]),
  );

  constructor(
    private readonly _work: Work,
    private readonly _sounds: Record<'tap' | 'open' | 'buzz', Sound>,
  ) {}

  /** The home screen. It lies there until the reader opens what has come. */
  home({ time, day, app, title, messages, ground, through, others }: Arrival): Scene {
    const { tap, open, buzz } = this._sounds;
    const scene = this._work.scene(`${day} ${time}`);
    const [count, beat, told] = [scene.number(), scene.number(), scene.number()];

    const words = label('', { x: 40, y: 24, w: 860, size: 40, align: 'center' });
    const toast = group({ x: 80, y: 1290, w: 940, h: 104, opacity: 0 }, picture(this._toast), words);
    const tell = (text: string) => [words.write(text), toast.fadeTo(1, 120), told.set(TOLD)];

    // In the wallpaper somebody's lamp is on.
    const lamp = group({ x: 600, y: 950, w: 180, h: 200 }).whenTapped(
      sound(tap),
      ...tell('壁纸是三月拍的。那盏灯，碰巧拍进来了。'),
    );

    const badge = group(
      { x: ICON - 42, y: -18, w: 60, h: 60, opacity: 0 },
      picture(this._badge),
      label(`${count}`, { y: 6, w: 60, size: 34, align: 'center' }),
    );
    const iconOf = (name: App) => {
      const { x, y, name: title } = APPS[name];
      const icon = group(
        { x, y, w: ICON, h: ICON + NAME },
        picture(this._icons[name]),
        label(title, { x: -30, y: ICON + 10, w: ICON + 60, size: 34, align: 'center' }),
        ...(name === app ? [badge] : []),
      );
      return icon.whenTapped(sound(tap), icon.zoomTo(1, 260, { from: 0.88 }));
    };
    const news = iconOf(app);
    const icons = Object.entries(others).map(([name, does]) =>
      iconOf(name as App).whenTapped(...(typeof does === 'string' ? tell(does) : does)),
    );

    const said = label('', { x: 204, y: 98, w: 760, size: 44, ink: '#4d475f' });
    const card = group(
      { x: 50, y: 300, w: 1000, h: 208, opacity: 0, isHidden: true },
      picture(this._card),
      picture(this._icons[app], { x: 30, y: 32, zoom: 0.82 }),
      label(title, { x: 204, y: 34, w: 760, size: 36, ink: '#262140' }),
      said,
    );
    const desk = group(
      { w: 1100, h: 2400 },
      group({ ...ALL, color: NIGHT }),
      picture(this._wallpaper, WALLPAPER),
      lamp,
      label(day, { x: 92, y: 140, size: 46 }),
      label(time, { x: 84, y: 184, size: 190, lineHeight: 1.1 }),
      picture(this._dock, { x: 35, y: 1770 }),
      ...icons,
      news,
      toast,
      card,
    );

    const sheet = group({ ...ALL, color: ground, isHidden: true });
    const { x, y } = APPS[app];
    const about = { x: (x + ICON / 2 - ALL.x) / ALL.w, y: (y + ICON / 2 - ALL.y) / ALL.h };
    const opens = [
      sound(open),
      sheet.show(),
      sheet.zoomTo(1, 340, { from: 0.03, about }),
      pause(0.34),
      desk.hide(),
      ...(through ? [through] : []),
      sheet.fadeTo(0, 220),
      pause(0.22),
      closeScene(),
    ];
    news.whenTapped(...opens);
    card.whenTapped(...opens);

    const [first, ...later] = messages;
    const arrives = (message: string) => [
      sound(buzz),
      count.add(1),
      said.write(message),
      badge.zoomTo(1, 320, { from: 0.4 }),
    ];
    return scene
      .shows(desk, sheet)
      .begins(
        count.set(0),
        pause(0.6),
        ...arrives(first),
        badge.fadeTo(1, 150),
        card.show(),
        card.fadeTo(1, 200),
        card.moveTo({ y: 500 }, 420),
        ...later.flatMap(message => [pause(1.1), ...arrives(message), card.zoomTo(1, 260, { from: 0.96 })]),
      )
      .goesOn(
        beat.add(1),
        when(beat.is(PATIENCE), [beat.set(0), news.zoomTo(1, 420, { from: 1.12 })]),
        when(told.above(0), [told.take(1), when(told.is(0), [toast.fadeTo(0, 300)])]),
      );
  }
}
