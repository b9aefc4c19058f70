/*
 * Fills the shared `upper` object with the engine's classes and single instances, runs the
 * registrations and finally starts the stage. Modules such as ResMgr reach their partners through
 * `upper` instead of importing them, so a slot has to be filled before the first call that reads
 * it. Some slots hold an object made at once, others a thin wrapper that looks its instance up
 * when used. Static state is reset first and `bringUpStage` comes last, when the rest is in place.
 */
import systemPack from '../systemPack';
import { VideoMgr } from '../video/VideoMgr';
import { bringUpStage } from './corePack/CoreMgrFun';
import { registerArticleCore } from './corePack/core/ArticleCore/registerArticleCore';
import { BustCoreStatic } from './corePack/core/BustCoreView/BustCoreStatic';
import { registerBustCore } from './corePack/core/BustCoreView/registerBustCore';
import { ChatStaticData } from './corePack/core/ChatCore/ChatStaticData';
import { registerChatCore } from './corePack/core/ChatCore/registerChatCore';
import { DataOperator } from './corePack/core/cmdEvent/DataOperator';
import { registerCommands } from './corePack/core/cmdEvent/registerCommands';
import { registerPerformances } from './corePack/core/cmdEvent/registerPerformances';
import { registerValueCommands } from './corePack/core/cmdEvent/registerValueCommands';
import { registerValueBar } from './corePack/core/DataProgressView/registerValueBar';
import { EmotionFactory } from './corePack/core/emotion/EmotionFactory';
import { HalfCoreStatic } from './corePack/core/HalfCoreView/HalfCoreStatic';
import { registerHalfCore } from './corePack/core/HalfCoreView/registerHalfCore';
import { BookUIStatic } from './corePack/core/PictureBookView/BookUIStatic';
import { registerPictureBookCore } from './corePack/core/PictureBookView/registerPictureBookCore';
import { registerPhoneCore } from './corePack/core/phoneModel/registerPhoneCore';
import { ShakeTool } from './corePack/core/Shake/ShakeTool';
import { registerEndings } from './corePack/core/TheEnd/registerEndings';
import { ScriptDataMgr } from './corePack/createScript/ScriptDataMgr';
import { CustomFunc } from './corePack/customMenuUI/func/CustomFunc';
import { RolesCardView } from './corePack/customMenuUI/menuViews/RolesCardView';
import { CommonAlert } from './corePack/customUI/CommonAlert';
import { CustomUIView } from './corePack/customUI/CustomUIView';
import { SLoading } from './corePack/customUI/SLoading';
import { TopLeftLayerTip } from './corePack/customUI/TopLeftLayerTip';
import { ProjectMgr } from './corePack/data/ProjectMgr';
import { ReplayViewData } from './corePack/data/ReplayViewData';
import { SkipReadData } from './corePack/data/SkipReadData';
import { EndingRestoreData } from './corePack/ending/storeBack/EndingRestoreData';
import { LoadWorkFile } from './corePack/file/LoadWorkFile';
import { stageLayers } from './corePack/layer/stageLayers';
import { WaitOperator } from './corePack/layer/WaitOperator';
import { registerNq } from './corePack/new/components/registerNq';
import { RoleStoreRestoreData } from './corePack/roleStore/RoleStoreRestoreData';
import { SaveLoad } from './corePack/SaveLoad/SaveLoad';
import { SceneVisit } from './corePack/SceneVisit';
import { GloablData } from './decodeChapterData/GloablData';
import { registerDecoders } from './decodeChapterData/registerDecoders';
import { PreloadAssets } from './LoadAssets/PreloadAssets';
import { ResMgr } from './LoadAssets/ResMgr';
import { RenderDataMgr } from './renderPreview/RenderDataMgr';
import { AudioMgr } from './root/AudioMgr';
import { PublicWatch } from './root/PublicWatch';
import { TermModel } from './root/TermModel';
import { WindowStatic } from './root/WindowStatic';
import { upper } from './upper';
import { Utils } from './utils/Utils';

/**
 * Brings the engine to life, once the host has said how large its canvas is. Nothing happens when a module is
 * loaded; what must be there before the first start is made here, in this order.
 */
export function bringUp(): void {
  // Static state belongs to the class and would outlast an earlier run, so these resets come
  // before the classes are handed out below.
  WindowStatic.reset();
  HalfCoreStatic.reset();
  BustCoreStatic.reset();
  BookUIStatic.reset();
  ChatStaticData.reset();
  // Some slots, like this one, take the class itself and others a single instance; callers depend
  // on which it is, so the two can't be swapped freely.
  upper.halfCoreStatic = HalfCoreStatic;
  upper.projectMgr = ProjectMgr;
  upper.utils = Utils;
  upper.publicWatch = PublicWatch.instance;
  upper.dataOperator = DataOperator;
  // Reading `instance` makes the manager on first use and returns the same one afterwards. A
  // second `bringUp` therefore publishes the existing object with its counts, protected addresses
  // and system scene.
  upper.resMgr = ResMgr.instance;
  upper.preloadAssets = PreloadAssets.instance;
  upper.skipReadData = SkipReadData.instance;
  upper.replayViewData = ReplayViewData.instance;
  upper.saveLoad = SaveLoad.instance;
  upper.roleStoreRestoreData = RoleStoreRestoreData.instance;
  registerValueCommands();
  registerCommands();
  registerPerformances();
  // ResMgr calls this slot without a check when it loads or gives back sounds, so it must be
  // filled before the first sound is handled.
  upper.audioMgr = AudioMgr.getInstance();
  upper.shakeTool = ShakeTool.getInstance();
  upper.emotionFactory = EmotionFactory;
  // The window needs the stage, so it's made when its list is first asked for.
  upper.termModel = {
    // A getter, so `TermModel.instance` is touched at each read; a plain property would evaluate
    // it here, before the stage is up.
    get lockedTermArr() {
      return TermModel.instance.lockedTermArr;
    },
    restore: terms => TermModel.instance.restore(terms),
  };
  upper.gloablData = GloablData.instance;
  upper.scriptDataMgr = ScriptDataMgr;
  upper.customFunc = CustomFunc.instance;
  upper.videoMgr = VideoMgr.instance;
  upper.endingRestoreData = EndingRestoreData.instance;
  upper.systemPack = systemPack;
  upper.sceneVisit = SceneVisit;
  registerValueBar();
  registerNq();
  // On a first run, `init` can count on the slots filled above, but not on those that this
  // function fills further down, such as `renderDataMgr` or `commonAlert`.
  LoadWorkFile.instance.init();
  upper.renderDataMgr = RenderDataMgr.instance;
  registerDecoders();
  registerEndings();
  // The six registrations from here on correspond to the six kinds in `CoreType`, though not in
  // the order of their numbers.
  registerHalfCore();
  registerPhoneCore();
  registerPictureBookCore();
  registerChatCore();
  registerBustCore();
  registerArticleCore();
  // These three are factories, so no view is built until one is called. With `??=` a factory that
  // is already set stays, whereas the slots of `upper` are overwritten on every run.
  stageLayers.waitOperator ??= () => new WaitOperator();
  stageLayers.loadingView ??= () => new SLoading();
  stageLayers.customUIView ??= () => new CustomUIView();
  upper.commonAlert = CommonAlert;
  // The wrapper puts off `RolesCardView.instance` until a method is called. Callers reach just the
  // methods listed here, so a further one must be added to the wrapper as well.
  upper.rolesCardView = {
    initJSON: () => RolesCardView.instance.initJSON(),
    showCard: (card, done) => RolesCardView.instance.showCard(card, done),
    follow: () => RolesCardView.instance.follow(),
  };
  // Looks the instance up on each call, for the same reason.
  upper.topLeftLayerTip = { setRebackView: isHeld => TopLeftLayerTip.instance.setRebackView(isHeld) };
  // Stays last: a slot or registration placed after this call would not be there yet while the
  // stage is brought up.
  bringUpStage();
}
