import type { PathMask } from '../../../../host/HostApi';

/** Drawing commands, named after those of a 2D canvas; angles in degrees. */
type Commands = [command: string, ...values: unknown[]][];

/** A reveal along an arc from the top: shape (0 a circle), direction (clockwise above 0), angle and line width. */
export type ArcReveal = readonly [shape: number, direction: number, angle: number, lineWidth: number];

const TOP = -90;
const WHITE = '#ffffff';

/** The line of a circle or a box, as much of it as an arc has swept. */
export function arcReveal(width: number, height: number, information: ArcReveal): PathMask {
  const [shape, direction, angle, lineWidth] = information;
  const end = (TOP + (direction > 0 ? angle : -angle)) % 360;
  const [x, y, half] = [width / 2, height / 2, lineWidth / 2];
  const swept: Commands =
    shape === 0
      ? [['arc', x, y, Math.max(width, height) / 2, TOP, end, false]]
      : [
          ['moveTo', x, y],
          ['arc', x, y, Math.hypot(x, y) + half, TOP, end, false],
          ['strokeStyle', 'rgba(255,255,255,0)'],
          ['stroke'],
          ['clip'],
          ['beginPath'],
          ['rect', half, half, width - lineWidth, height - lineWidth],
        ];
  return {
    type: 'path',
    paths: [
      ['setSize', width, height],
      ['save'],
      ['clearRect'],
      ['beginPath'],
      ...swept,
      ['lineWidth', lineWidth],
      ['strokeStyle', WHITE],
      ['stroke'],
      ['closePath'],
      ['restore'],
    ],
  };
}

/** What a figure is made of; each kind reads its own members. Pixels and degrees. */
export interface FigureData {
  x?: number;
  y?: number;
  width?: number;
  height?: number;
  radius?: number;
  startAngle?: number;
  endAngle?: number;
  length?: number;
  isVertical?: boolean;
  lineJoin?: string;
  miterLimit?: number;
  lineCap?: string;
  lineWidth?: number;
  color?: string;
  isStroke?: boolean;
}

interface Figure {
  commands: Commands;
  width: number;
  height: number;
}

const NO_FIGURE: Figure = { commands: [], width: 0, height: 0 };

/** By type: a disc or sector, a rectangle, a line. */
const FIGURES: readonly ((data: FigureData) => Figure)[] = [
  ({ x = 0, y = 0, radius = 0, startAngle, endAngle, lineWidth = 0 }) => ({
    commands: [
      ['moveTo', x, y],
      ['arc', x, y, radius, startAngle, endAngle],
    ],
    width: x + radius + lineWidth,
    height: y + radius + lineWidth,
  }),
  ({ x = 0, y = 0, width = 0, height = 0, lineWidth = 0 }) => ({
    commands: [['rect', x, y, width, height]],
    width: x + width + lineWidth,
    height: y + height + lineWidth,
  }),
  line,
];
const LINE = FIGURES.indexOf(line);

function line({ length = 0, isVertical, lineJoin, miterLimit, lineCap, lineWidth }: FigureData): Figure {
  const thickness = lineWidth || 1;
  // Caps stand out at both ends.
  const cap = lineCap ? thickness : 0;
  const commands: Commands = [];
  if (lineJoin) commands.push(['lineJoin', lineJoin]);
  if (miterLimit) commands.push(['miterLimit', miterLimit]);
  if (lineCap) commands.push(['lineCap', lineCap]);
  if (isVertical) {
    commands.push(['moveTo', thickness / 2, cap / 2], ['lineTo', thickness / 2, length]);
    return { commands, width: thickness, height: length + cap };
  }
  commands.push(['moveTo', cap / 2, thickness / 2], ['lineTo', length, thickness / 2]);
  return { commands, width: length + cap, height: thickness };
}

/** A figure with its size. */
export function figure(type: number, data: FigureData): { shape: PathMask; width: number; height: number } {
  const { commands, width, height } = FIGURES[type]?.(data) ?? NO_FIGURE;
  const { color = '#fff', lineWidth } = data;
  const isStroked = data.isStroke || type === LINE;
  const paint: Commands = isStroked
    ? [['strokeStyle', color], ...(lineWidth ? ([['lineWidth', lineWidth]] as Commands) : []), ['stroke']]
    : [['fillStyle', color], ['fill']];
  return {
    shape: { type: 'path', paths: [['beginPath'], ...commands, ...paint, ['closePath']] },
    width,
    height,
  };
}
