import type { Host } from '../Host';
import type { HostApi, MaybeElement } from '../HostApi';
import { ButtonElement } from '../scene/ButtonElement';
import { TextElement } from '../scene/TextElement';
import { type BitmapCharacter, BitmapFont } from '../text/BitmapFont';

export type TextApi = Pick<
  HostApi,
  | 'SALText'
  | 'SAL_setBitmapFont'
  | 'SAL_setTextColor'
  | 'SAL_setTextFont'
  | 'SAL_setTextFontSize'
  | 'SAL_setTextStyle'
  | 'SAL_getTextSize'
>;

/** The text itself, or the caption of a button; nothing for other elements and destroyed ones. */
function textOf(element: MaybeElement): TextElement | null {
  const text = element instanceof ButtonElement ? element.caption : element;
  return text instanceof TextElement && !text.destroyed ? text : null;
}

/** Texts, their fonts and styles. */
export function textApi(host: Host): TextApi {
  const { glyphs, machine, pictures } = host;

  function refreshBitmapTexts(): void {
    for (const text of glyphs.bitmapTexts) text.refresh();
  }

  /** Loads a font's pictures; one that fails leaves its characters out and is told in the log. */
  async function loadPages(font: BitmapFont, urls: readonly string[]): Promise<void> {
    const loads = urls.map(async (url, page) => {
      if (!url) return;
      try {
        font.setPage(page, await pictures.load(url, true));
        // Fonts stay for the whole run.
        pictures.keep(url);
      } catch (error) {
        machine.log(`the font lacks its picture ${url}: ${error}`);
      }
    });
    await Promise.all(loads);
    refreshBitmapTexts();
  }

  return {
    SALText(text, onReady, bitmapFont = false) {
      const element = new TextElement(host, text, bitmapFont);
      if (onReady) {
        machine.clock.setTimeout(() => {
          if (!element.destroyed) onReady();
        }, 0);
      }
      return element;
    },
    SAL_setBitmapFont(_canvas, characters, urls, onLoaded, global = true) {
      const font = new BitmapFont(urls[0] ?? '', characters as readonly BitmapCharacter[]);
      if (global) {
        glyphs.bitmapFont = font;
        refreshBitmapTexts();
      }
      loadPages(font, urls).then(() => onLoaded?.());
      return font;
    },
    SAL_setTextColor: (element, color) => textOf(element)?.setColor(color),
    SAL_setTextFont: (element, font) => textOf(element)?.setFont(font),
    SAL_setTextFontSize: (element, size, lineHeight, letterSpacing) =>
      textOf(element)?.setFontSize(size, lineHeight, letterSpacing),
    SAL_setTextStyle: (element, style) => textOf(element)?.addStyle(style),
    SAL_getTextSize(element) {
      const text = textOf(element);
      return text ? [text.width, text.height] : [0, 0];
    },
  };
}
