import { ScriptCode } from '../../../../codec/ScriptCode';
import { type Operand, OperandSource } from '../../corePack/core/cmdEvent/operations';
import type { CommandRecord } from '../../corePack/createScript/chapterScript';
import { numberOf } from '../../utils/expression';

const BY_DISTANCE = 1;
const ANCHOR = [0, 0];
const MIDDLE = [0.5, 0.5];

/** A change on which earlier ones bear, and which places had been settled by then. */
interface Later {
  command: CommandRecord;
  x: boolean;
  y: boolean;
}

/**
 * The changes of one picture, taken from the last one back: those that later ones have made up for don't show any more,
 * and several moves by a distance are one.
 */
export class PictureChanges {
  private readonly _settled = new Set<'opacity' | 'mirror' | 'angle' | 'x' | 'y'>();
  private _scale?: Later;
  private _distance?: Later;

  /** Answers what is to be kept of the change before those taken so far; null when it doesn't show any more. */
  take(command: CommandRecord): CommandRecord | null {
    const { code, argv } = command;
    switch (code) {
      case ScriptCode.MOVE_IMAGE:
        return this._move(command);
      case ScriptCode.SCALE_IMAGE:
        return this._scaled(command);
      case ScriptCode.GRADUAL_IMAGE:
        return this._settle('opacity', argv.startAlpha ?? argv.targetAlpha) ? command : null;
      case ScriptCode.ROTATE_IMAGE:
        return this._settle('angle', argv.startAngle ?? argv.targetAngle) ? command : null;
      case ScriptCode.MIRROR_IMAGE:
        return this._settle('mirror', argv.mirror) ? command : null;
    }
    return command;
  }

  /** Whether a value still shows; if so, no earlier one does. */
  private _settle(what: 'opacity' | 'mirror' | 'angle' | 'x' | 'y', value: unknown): boolean {
    if (value == null || this._settled.has(what)) return false;
    this._settled.add(what);
    return true;
  }

  private _move(command: CommandRecord): CommandRecord | null {
    const { targetPos, startX, startY, targetX, targetY } = command.argv;
    const here = this._note(command);
    const bears = (!here.x && (startX ?? targetX) != null) || (!here.y && (startY ?? targetY) != null);
    if (!bears) return null;
    const isByDistance = Number(targetPos) === BY_DISTANCE;
    this._settle('x', isByDistance ? startX : (startX ?? targetX));
    this._settle('y', isByDistance ? startY : (startY ?? targetY));
    if (!isByDistance || startX != null || startY != null) return command;
    const [x, y] = [targetX, targetY].map(numberAsWritten);
    if (Number.isNaN(x + y)) return command;
    if (this._distance && isSamePlace(this._distance, here)) {
      const { argv } = this._distance.command;
      Object.assign(argv, { targetX: argv.targetX + x, targetY: argv.targetY + y });
      return null;
    }
    here.command = { ...command, argv: { ...command.argv, targetX: x, targetY: y } };
    this._distance = here;
    return here.command;
  }

  /** A picture moves as it's scaled about a point, by what its size changes: the size before the last scale matters. */
  private _scaled(command: CommandRecord): CommandRecord | null {
    const here = this._note(command);
    const later = this._scale;
    if (later && isWhole(later.command)) {
      const hasMoved = !later.x || !later.y;
      const isOnTheWay = isWhole(command) && isSamePlace(later, here) && hasSameCenter(later, here);
      if (!hasMoved || isOnTheWay) return null;
    }
    this._scale = here;
    return command;
  }

  private _note(command: CommandRecord): Later {
    return { command, x: this._settled.has('x'), y: this._settled.has('y') };
  }
}

function isSamePlace(one: Later, other: Later): boolean {
  return one.x === other.x && one.y === other.y;
}

/** Whether it says all about the size, and moves the picture by the difference alone, wherever it begins to grow. */
function isWhole({ argv }: CommandRecord): boolean {
  const { startScaleX, startScaleY, targetScaleX, targetScaleY, scaleCenter = ANCHOR } = argv;
  const hasStart = startScaleX != null || startScaleY != null;
  const keepsCenter = [ANCHOR, MIDDLE].some(center => String(center) === String(scaleCenter));
  return targetScaleX != null && targetScaleY != null && (!hasStart || keepsCenter);
}

function hasSameCenter(one: Later, other: Later): boolean {
  return String(one.command.argv.scaleCenter) === String(other.command.argv.scaleCenter);
}

/** What an operand says by itself; not a number when it's a value of the story, or chance. */
function numberAsWritten(operand: Operand | number | null | undefined): number {
  if (operand == null) return 0;
  if (typeof operand === 'number') return operand;
  const isWritten = operand.c_type === OperandSource.FIXED || operand.c_type === OperandSource.WHOLE_NUMBER;
  return isWritten ? numberOf(operand.c_value) : Number.NaN;
}
