import { upper } from '../../../upper';
import { numberOf } from '../../../utils/expression';
import type { CommandRecord } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';
import { DataOperator } from './DataOperator';
import { readDuration } from './duration';
import { materialSrc } from './materialRef';
import { type Operand, OperandSource } from './operations';
import { settledArguments } from './settledArguments';

/** The operand of a picture; it also says on which image layer. */
export interface ImageOperand extends Operand {
  layer?: number | string;
}

/** A size in percent, as a factor. */
export const asFactor = (percent: number) => percent / 100;

/** An opacity from 0 to 255, as one from 0 to 1. */
export const asOpacity = (value: number) => Math.min(Math.max(value / 255, 0), 1);

/**
 * A command on a picture of an image layer, or on a part of the scene. Who applies it calls `init` first, so that the
 * values of that moment count. The record is saved together with the screen: nothing is written into the script's own.
 */
export abstract class ImageEvent extends BaseEvent {
  /** The image layer, from 1 to 30. */
  layer?: number;
  /** The picture's address. */
  src?: string;

  constructor(
    private readonly _written: CommandRecord,
    core?: BaseCore | null,
  ) {
    super(_written, core);
  }

  /** What is done to the picture, as saves keep it. */
  get data(): CommandRecord {
    return this.argv === this._written.argv ? this._written : { ...this._written, argv: this.argv };
  }

  /**
   * Takes up what the script leaves to story values or to chance, and notes it in the reader's path: that's how the picture
   * stays, whatever becomes of the values.
   */
  settle(): void {
    const { argv } = this._written;
    this.argv = settledArguments(argv);
    if (this.argv !== argv) this.core?.decodeCoreData?.draw(this.sid, argv, this.argv);
  }

  /** Reads the arguments. Nobody waits for a value that a server has to answer. */
  abstract init(): void;

  /** Reads numbers into the fields of their names; those that the script leaves out stay as they are. */
  protected _read(names: readonly (keyof this & string)[], convert = (value: number) => value): void {
    const fields = this as Record<string, unknown>;
    for (const name of names) {
      readNumber(this.argv[name], value => {
        fields[name] = convert(value);
      });
    }
  }

  protected _readPicture(): void {
    const picture: ImageOperand | undefined = this.argv.res_id;
    this.layer = layerOf(picture);
    readPicture(picture, src => {
      this.src = src;
    });
  }
}

/** A command that changes a picture over time, or a part of the scene in place of one. */
export abstract class ImageChange extends ImageEvent {
  /** In milliseconds. */
  time = 0;

  /** 0 a picture of an image layer, 1 the background, 2 to 4 the roles left, centre and right, 5 the foreground, 6 the illustration. */
  get imageType(): number {
    return Number(this.argv.type ?? 0);
  }

  protected _readTime(): void {
    readDuration(this.argv.time, time => {
      this.time = time;
    });
  }
}

export function layerOf(picture?: Pick<ImageOperand, 'layer'>): number | undefined {
  return picture?.layer == null ? undefined : Number(picture.layer);
}

/** Hands over the number behind an operand, or the plain number that stands in its place. */
export function readNumber(
  operand: Operand | number | null | undefined,
  take: (value: number) => void,
): void {
  const check = (value: unknown) => {
    const number = numberOf(value);
    if (!Number.isNaN(number)) take(number);
  };
  if (operand == null) return;
  if (typeof operand === 'object') DataOperator.getDataVar(operand).then(check);
  else check(operand);
}

/** Hands over a picture's address. Texts of the library have it or refer to it; other values are resource keys. */
export function readPicture(operand: Operand | undefined, take: (src: string) => void): void {
  if (!operand) return;
  DataOperator.getDataVar(operand).then(value => {
    const text = String(value ?? '');
    const address = materialSrc(text);
    const isKey = operand.c_type !== OperandSource.LIBRARY_TEXT && address === text;
    take(isKey ? (upper.fileMap?.getSrc(text, 0) ?? '') : address);
  });
}
