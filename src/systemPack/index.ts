/*
 * Hands the story engine one object of plain functions and passes what it calls on to the parts of
 * the package that do the work: mostly the main manager, otherwise the order book, the resource
 * lookup, the platform layer or the shared settings. The object holds no state of its own. Saves
 * and orders pass through it in both directions, and the types that the engine doesn't know are
 * put back on them by casts.
 */
import type { SystemPack } from '../engine/sal/SYSInterface';
import { SystemRES } from './assert/SystemRES';
import { Common, HTTPURL } from './config';
import type { SceneSave } from './mainManager/SceneManager';
import { SysMainManager } from './mainManager/SysMainManager';
import type { OrderRecord } from './purchase/GoodsOrder';
import { OrderBook } from './purchase/OrderBook';
import { SALInterface } from './sal/SALInterface';
import type { StoreSave } from './systemData/DataManager';

/**
 * A function and not a constant: the instance is asked for at each call, so loading this module
 * doesn't touch it yet.
 */
const root = () => SysMainManager.instance;

/** The story engine's only door into the package. */
const systemPack: SystemPack & { cultivate: typeof SysMainManager } = {
  cultivate: SysMainManager,
  sal: functions => SALInterface.init(functions),
  init_system: (...args) => root().initSystem(...args),
  show_scene: (...call) => root().openScene(...call),
  close_scene: id => root().destroyScene(id),
  update: () => root().update(),
  initCDNurl: address => {
    HTTPURL.CDN_URL = address;
  },
  stop_quick: callback => Common.setStopQuickCallBack(callback),
  dispose: () => root().dispose(),
  save: () => root().save(),
  // The cast does nothing at run time, so the engine has to hand back data that has the shape of a
  // `SceneSave`.
  restore: (save, onClosed) => root().restoreScene(save as SceneSave, onClosed),
  reset: () => root().reset(),
  leaveStage: () => root().leaveStage(),
  isActive: () => root().isActive,
  hasHoverButton: () => root().hasHoverButton(),
  setjumpStoryFun: jump => root().setJumpChapterFun(jump),
  setGetResourcePathHandler: (resolve, isSized) =>
    SystemRES.instance.setGetResourcePathHandler(resolve, isSized),
  setCheckUrlLegalHandler: handler => SystemRES.instance.setCheckUrlLegalHandler(handler),
  saveStaticData: data => root().saveStaticData(data as StoreSave),
  getStaticData: () => root().getStaticData(),
  saveOrders: isAutoSave => OrderBook.instance.save(isAutoSave),
  ordersSinceAutoSave: () => OrderBook.instance.sinceAutoSave,
  // The order book is given the main manager's `requests` with the call, here as in
  // `handOutGoods`.
  restoreOrders: orders => OrderBook.instance.restore(orders as OrderRecord[], root().requests),
  handOutGoods: () => OrderBook.instance.handOut(root().requests),
  dipatchChangeRootData: (key, value) => root().dipatchChangeRootData(key, value),
  onResize: () => root().onResize(),
  setUsePixScale: scale => root().setUsePixScale(scale),
};

export default systemPack;
