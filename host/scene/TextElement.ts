import { Sprite } from 'pixi.js';
import type { Host } from '../Host';
import type { HostColor, HostFont, TextStyle } from '../HostApi';
import { BitmapFont } from '../text/BitmapFont';
import type { Paint } from '../text/GlyphLook';
import type { Glyph, Look, PageGlyph } from '../text/GlyphStore';
import { layoutText, type TextLayout } from '../text/layoutText';
import { DEFAULT_FONT_SIZE, type TextFont } from '../text/TextFont';
import { toCss, toTint } from '../text/textColor';
import { Element } from './Element';

const WHITE: HostColor = { red: 255, green: 255, blue: 255, alpha: 255 };

const STYLE_OUTLINE = 1;
const STYLE_SHADOW = 2;
const STYLE_BOLD = 3;
const STYLE_UNDERLINE = 4;

const NO_TINT = 0xffffff;

/** Pixels, for an outline that tells no width. */
const OUTLINE_WIDTH = 1;

/** All characters of a text once. */
interface Layer {
  glyphOf(character: string): Glyph | null;
  tint: number;
}

/**
 * A text in one font, colour and style: a sprite for each character over the glyphs that all texts share. Its size
 * is that of the lines as they are laid out, known at once; its sprites follow before the next picture.
 */
export class TextElement extends Element {
  override readonly kind = 'text';

  private _text = '';
  private _family = '';
  private _bitmapFont: BitmapFont | null = null;
  private _fontSize = DEFAULT_FONT_SIZE;
  /** Pixels from line to line; 0 leaves it to the font. */
  private _lineHeight = 0;
  private _letterSpacing = 0;
  private _color = WHITE;
  private _bold = false;
  private _underline = false;
  private _outline: Paint['outline'];
  private _shadow: Paint['shadow'];
  /** Pixels after which lines break; 0 for never. */
  private _boxWidth = 0;

  private _layout: TextLayout | null = null;
  private _face: TextFont | BitmapFont | null = null;
  private _glyphs: PageGlyph[] = [];
  private _waits = false;

  /** With `inBitmapFont` the text is set in the bitmap font that the player has installed, or will. */
  constructor(
    private readonly _host: Pick<Host, 'glyphs'>,
    text?: unknown,
    private _inBitmapFont = false,
  ) {
    super();
    if (_inBitmapFont) _host.glyphs.bitmapTexts.add(this);
    this.reset(text);
  }

  get text(): string {
    return this._text;
  }

  get width(): number {
    return this._lines.width;
  }

  get height(): number {
    return this._lines.lineCount * this._linePitch;
  }

  /** The box that the lines are broken for. Its height cuts nothing off. */
  setSize(width: number, _height: number): void {
    this._boxWidth = Math.max(width, 0);
    this.refresh();
  }

  override reset(content: unknown): void {
    const text = content == null ? '' : String(content).replace(/\r\n?/g, '\n');
    if (text === this._text) return;
    this._text = text;
    this.refresh();
  }

  setColor(color: HostColor): void {
    this._color = color;
    this.refresh();
  }

  /** Takes the name of a font family, or a bitmap font. */
  setFont(font: string | HostFont): void {
    this._bitmapFont = font instanceof BitmapFont ? font : null;
    this._inBitmapFont = false;
    if (typeof font === 'string') this._family = font;
    if (this._bitmapFont) this._host.glyphs.bitmapTexts.add(this);
    this.refresh();
  }

  /** Pixels. Without a line height the font's own returns; without a spacing the former one stays. */
  setFontSize(size: number, lineHeight?: number | null, letterSpacing?: number | null): void {
    if (size > 0) this._fontSize = size;
    this._lineHeight = lineHeight && lineHeight > 0 ? lineHeight : 0;
    if (letterSpacing) this._letterSpacing = letterSpacing;
    this.refresh();
  }

  /** Adds an effect to those that the text has. */
  addStyle({ style, width, color, offsetX, offsetY }: TextStyle): void {
    if (style === STYLE_OUTLINE) this._outline = { width: width ?? OUTLINE_WIDTH, color: toCss(color) };
    if (style === STYLE_SHADOW) {
      this._shadow = { blur: width ?? 0, color: toCss(color), offsetX: offsetX ?? 0, offsetY: offsetY ?? 0 };
    }
    if (style === STYLE_BOLD) this._bold = true;
    if (style === STYLE_UNDERLINE) this._underline = true;
    this.refresh();
  }

  /** Has the text laid out when it's next asked for, and its sprites renewed before the next picture. */
  refresh(): void {
    this._layout = null;
    this._face = null;
    this.parent?.forgetSize();
    if (this._waits || (this._text === '' && this.view.children.length === 0)) return;
    this._waits = true;
    this._host.glyphs.await(this);
  }

  /** Fits the sprites to the text; the glyph store calls it before a picture is drawn. */
  draw(): void {
    this._waits = false;
    if (this.destroyed) return;
    const former = this._glyphs;
    this._glyphs = [];
    const pitch = this._linePitch;
    // The room between lines is shared out above and below: characters of different sizes then stand on one line.
    const top = (pitch - this._typeface.height) / 2;
    let count = 0;
    for (const { glyphOf, tint } of this._layers()) {
      for (const { character, x, line } of this._lines.characters) {
        const glyph = glyphOf(character);
        if (!glyph) continue;
        const sprite = this._spriteAt(count++);
        sprite.texture = glyph.texture;
        if (sprite.tint !== tint) sprite.tint = tint;
        sprite.position.set(x + glyph.left, Math.round(line * pitch + top) + glyph.top);
      }
    }
    this._dropSprites(count);
    // Given back last, so that a character that stays is never drawn anew.
    for (const glyph of former) this._host.glyphs.give(glyph);
    if (this._followsSize) this._place();
  }

  protected override _free(): void {
    for (const glyph of this._glyphs) this._host.glyphs.give(glyph);
    this._glyphs = [];
    this._host.glyphs.bitmapTexts.delete(this);
    this._dropSprites(0);
  }

  private get _lines(): TextLayout {
    this._layout ??= layoutText(this._text, this._typeface, this._letterSpacing, this._boxWidth);
    return this._layout;
  }

  private get _linePitch(): number {
    return this._lineHeight || this._typeface.lineHeight;
  }

  private get _typeface(): TextFont | BitmapFont {
    const { glyphs } = this._host;
    this._face ??=
      this._bitmapFont ??
      (this._inBitmapFont ? glyphs.bitmapFont : null) ??
      glyphs.font(this._family, this._fontSize, this._bold);
    return this._face;
  }

  /** Outlines lie behind all letters, so that none cuts into its neighbour; with a bitmap font shadows do, too. */
  private _layers(): Layer[] {
    const { glyphs } = this._host;
    const face = this._typeface;
    const outline = this._outline;
    const shadow = this._shadow;
    if (face instanceof BitmapFont) {
      const letters = { glyphOf: (character: string) => face.glyph(character), tint: toTint(this._color) };
      if (!outline && !shadow) return [letters];
      return [this._painted(glyphs.backing(face, { outline, shadow })), letters];
    }
    const letters = { color: toCss(this._color), underline: this._underline };
    const painted = (paint: Paint) => this._painted(glyphs.look(face, paint, this._letterSpacing));
    if (!outline) return [painted({ ...letters, shadow })];
    return [painted({ ...letters, color: 'transparent', outline, shadow }), painted(letters)];
  }

  private _painted(look: Look): Layer {
    const glyphOf = (character: string) => {
      const glyph = this._host.glyphs.take(look, character);
      if (glyph) this._glyphs.push(glyph);
      return glyph;
    };
    return { glyphOf, tint: NO_TINT };
  }

  private _spriteAt(index: number): Sprite {
    const { view } = this;
    if (index < view.children.length) return view.children[index] as Sprite;
    // On whole pixels, since glyphs are drawn for them.
    return view.addChild(new Sprite({ roundPixels: true }));
  }

  private _dropSprites(from: number): void {
    const { children } = this.view;
    while (children.length > from) children[children.length - 1].destroy();
  }
}
