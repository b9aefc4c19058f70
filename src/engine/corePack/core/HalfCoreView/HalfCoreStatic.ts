import { WindowStatic } from '../../../root/WindowStatic';
import { RoleList } from '../../file/RoleList';

/** How a role stands on the stage. Each record is shared by all that hold it. */
export interface Pose {
  /** Fractions of the screen. */
  readonly x: number;
  /** Lower in the wide layout, whose portraits write it. */
  y: number;
  readonly opacity: number;
  /** Follows the screen's height. */
  readonly scale: number;
  /** 1: drawn mirrored. */
  readonly mirror: number;
}

const DESIGN_HEIGHT = 1920;
const MIDDLE = 0.5;

const LISTEN_SIZE = 0.8;
const READY_SIZE = 0.9;
const TALKING_SIZE = 1;

const MAIN_ROLE = 0;

function pose(x: number, opacity: number, size: number, mirror: number): Pose {
  return {
    x,
    y: MIDDLE,
    opacity,
    mirror,
    get scale() {
      return size * HalfCoreStatic.K_H;
    },
  };
}

/** Measures of the half-body scene: the screen, and where roles stand while they come, listen and talk. */
export class HalfCoreStatic {
  /** The sides that roles stand on, as lines name them. */
  static readonly TALK_STATUS = { LEFT: 0, CENTER: 1, RIGHT: 2 } as const;

  static readonly DATA_TALK_LEFT_START = pose(0, 0, LISTEN_SIZE, 1);
  static readonly DATA_TALK_LEFT_LISTEN = pose(0.17, 1, LISTEN_SIZE, 1);
  static readonly DATA_TALK_LEFT_READY = pose(0.27, 1, READY_SIZE, 1);
  static readonly DATA_TALK_LEFT_TALKING = pose(0.37, 1, TALKING_SIZE, 1);
  static readonly DATA_TALK_CENTER_START = pose(0.5, 0, LISTEN_SIZE, 0);
  static readonly DATA_TALK_CENTER_LISTEN = pose(0.5, 1, LISTEN_SIZE, 0);
  static readonly DATA_TALK_CENTER_READY = pose(0.5, 1, READY_SIZE, 0);
  static readonly DATA_TALK_CENTER_TALKING = pose(0.5, 1, TALKING_SIZE, 0);
  static readonly DATA_TALK_RIGHT_START = pose(1, 0, LISTEN_SIZE, 0);
  static readonly DATA_TALK_RIGHT_LISTEN = pose(0.83, 1, LISTEN_SIZE, 0);
  static readonly DATA_TALK_RIGHT_READY = pose(0.73, 1, READY_SIZE, 0);
  static readonly DATA_TALK_RIGHT_TALKING = pose(0.63, 1, TALKING_SIZE, 0);

  // Where a posed figure stands, and what it does there
  static readonly TALK_NONE = 'talknone';
  static readonly TALK_LEFT = 'talkleft';
  static readonly TALK_CENTER = 'talkcenter';
  static readonly TALK_RIGHT = 'talkright';
  static readonly TALK_STATUS_NONE = 'talkstatusnone';
  static readonly TALK_STATUS_LISTEN = 'talkstatuslisten';
  static readonly TALK_STATUS_TALKING = 'talkstatustalking';

  /** Notices of a posed figure: it has left; its line may be shown. */
  static readonly DELETE_ROLE = 'deleterole';
  static readonly SHOW_TALK_MSG = 'showtalkmsg';

  /** The size that the screen has taken since the start. */
  private static _resized: { width: number; height: number } | null = null;

  /** In pixels; the shorter side once the screen has been resized. */
  static get SCREEN_WIDTH(): number {
    return HalfCoreStatic._resized?.width ?? WindowStatic.SCREEN_WIDTH;
  }

  /** In pixels. */
  static get SCREEN_HEIGHT(): number {
    return HalfCoreStatic._resized?.height ?? WindowStatic.SCREEN_HEIGHT;
  }

  /** The screen's height against the design's. */
  static get K_H(): number {
    return HalfCoreStatic.SCREEN_HEIGHT / DESIGN_HEIGHT;
  }

  /** Takes a new screen size in pixels; all poses follow. */
  static resetWH(width: number, height: number): void {
    HalfCoreStatic._resized = { width: Math.min(width, height), height };
  }

  /** Puts everything back to where a fresh page begins. */
  static reset(): void {
    HalfCoreStatic._resized = null;
    for (const value of Object.values(HalfCoreStatic)) if (isPose(value)) value.y = MIDDLE;
  }

  /** Whether a role speaks from the main character's box. From the second data format on, its lines say so. */
  static checkIsMain(roleId: string, dataVer?: number): boolean {
    return (dataVer || 1) <= 1 && RoleList.instance.getRole(roleId).role_type === MAIN_ROLE;
  }
}

function isPose(value: unknown): value is Pose {
  return typeof value === 'object' && value !== null && 'opacity' in value;
}
