import { OBitmap } from '../display/OBitmap';
import type { ODisplayObject } from '../display/ODisplayObject';
import { ONButton } from '../display/ONButton';
import { Configuration } from '../runtime/Config';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { higher } from '../runtime/higher';
import { host } from '../runtime/host';
import { pauseGame, playGame } from '../runtime/input';
import { inThisRun } from '../runtime/inThisRun';
import { paths } from '../runtime/ResPaths';
import { sceneOf, scenes } from '../runtime/scenes';

const MENU_DEPTH = 5500;
const PLATFORM_DEPTH = 5502;
const EXIT_SCALE = 0.45;
/** The shorter side of the largest works for which the buttons were drawn: beyond it they grow. */
const SHORT_SIDE = 720;

/** The buttons in the upper right corner: the work's menu, the platform's, and the way out where the host has none. */
export class StageMenu {
  readonly menu: ONButton;
  /** Neither works on an author's disk nor those of a timed release have it. */
  readonly pelMenu: ONButton | null = null;
  readonly exitMenu: OBitmap | null = null;
  /** They are meant to be seen. */
  menuShow = false;
  /** The menu was asked for, and the story hasn't gone on since. */
  isCMClose = false;

  constructor() {
    const isLocal = Boolean(rt.localProjectPath);
    const hasPlatform = !isLocal && !rt.timerPublish;
    const isLarge = GloableData.getInstance().isMobile() || rt.gGameWidth <= rt.gGameHeight || rt.isM;
    const menu = new ONButton(paths.menuPath, paths.menuPathFocus);
    menu.addClick(() => this.clickMenu());
    if (hasPlatform && isLarge) place(menu, 80, 24, MENU_DEPTH);
    else place(menu, isLocal ? 80 : 60, 28, MENU_DEPTH);
    this.menu = menu;
    if (hasPlatform) {
      this.pelMenu = new ONButton(paths.logoPath, paths.logoPathFocus);
      this.pelMenu.addClick(() => this._openPlatformMenu());
      if (isLarge) place(this.pelMenu, 80, 120, PLATFORM_DEPTH);
      else place(this.pelMenu, 60, 98, PLATFORM_DEPTH);
    }
    if (Configuration.isWX) {
      this.exitMenu = new OBitmap(paths.exitIconURL);
      this.exitMenu.addEvent('click', leave);
      place(this.exitMenu, 74, 159, PLATFORM_DEPTH, EXIT_SCALE);
    }
  }

  /** They come back as soon as a story runs. */
  update(): void {
    const isRunning = rt.tv.storyList.currentStory?.isFinish() === false;
    if (!this.menuShow && isRunning && sceneOf(rt.tv.scene, 'SGame')) this.menuIsShow(true);
    if (!this.isCMClose) return;
    this.menu.setMouseEnable(true);
    this.isCMClose = false;
  }

  menuIsShow(show: boolean): void {
    this.menuShow = show;
    this.menu.setVisible(show && rt.tv.data.System.ShowSystemMenu);
    if (Configuration.isH5) this.pelMenu?.setVisible(show);
    this.exitMenu?.setVisible(show);
  }

  clickMenu(): void {
    if (this.isCMClose || rt.isLeaving) return;
    this.isCMClose = true;
    this.menu.setMouseEnable(false);
    const { Cuis, MenuIndex } = rt.tv.data.System;
    const hasOwn = Cuis?.[MenuIndex]?.isEmpty === false;
    rt.tv.scene = hasOwn ? new scenes.SCUI(MenuIndex) : new scenes.SMenu();
  }

  private _openPlatformMenu(): void {
    if (Configuration.isWX) {
      leave();
      return;
    }
    pauseGame();
    const goOn = inThisRun(() => {
      rt.account.refreshUserData();
      playGame();
    });
    host.SAL_openMenu(goOn);
  }

  dispose(): void {
    this.menu.dispose();
    this.pelMenu?.dispose();
    this.exitMenu?.dispose();
  }
}

/** Hidden at first; its place counts from the right edge. */
function place(button: ODisplayObject, right: number, y: number, depth: number, size = 1): void {
  const { gGameWidth: width, gGameHeight: height } = rt;
  const scale = Math.max(1, Math.min(width, height) / SHORT_SIDE);
  button.parent = rt.g;
  button.setIndex(depth);
  button.setScale(size * scale, size * scale);
  button.setPosition(width - right * scale, y * scale);
  button.setVisible(false);
}

function leave(): void {
  higher.exitGame();
  host.SAL_exit();
  rt.exitGameCallback?.();
}
