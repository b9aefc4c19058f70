/*
 * Lists member names that are called or looked up from outside, and lets the compiler check that
 * their owners still have them. `outsideNames` holds, under a key, strings of names parted by
 * spaces; `Owners` gives the type to search under the same key. The types at the end split the
 * strings, take away what the owner has, and turn each name left over into a message that does not
 * compile. The imports are types only, so nothing of the engine is loaded, and only a type check
 * finds a loss. A new list needs an entry in both places.
 */
import type { LoadAssets } from '../game/loading/LoadAssets';
import type { PlayerEntries } from '../game/Main';
import type { CoreMgr } from '../src/engine/corePack/CoreMgr';
import type { ArticleView } from '../src/engine/corePack/core/ArticleCore/ArticleView';
import type { BaseCmdMgr } from '../src/engine/corePack/core/BaseCmdMgr';
import type { BaseCore } from '../src/engine/corePack/core/BaseCore';
import type { BustlCore } from '../src/engine/corePack/core/BustCoreView/BustlCore';
import type { BustUIMgr } from '../src/engine/corePack/core/BustCoreView/BustUIMgr';
import type { ChatCore } from '../src/engine/corePack/core/ChatCore/ChatCore';
import type { ChatCoreMgr } from '../src/engine/corePack/core/ChatCore/ChatCoreMgr';
import type { AddImage } from '../src/engine/corePack/core/cmdEvent/AddImage';
import type { Addiction } from '../src/engine/corePack/core/cmdEvent/Addiction';
import type { BandEvent } from '../src/engine/corePack/core/cmdEvent/BandEvent';
import type { BaseEvent } from '../src/engine/corePack/core/cmdEvent/BaseEvent';
import type { BranchEvent } from '../src/engine/corePack/core/cmdEvent/BranchEvent';
import type { BreakEvent } from '../src/engine/corePack/core/cmdEvent/BreakEvent';
import type { CallFunction } from '../src/engine/corePack/core/cmdEvent/CallFunction';
import type { ChangeBg } from '../src/engine/corePack/core/cmdEvent/ChangeBg';
import type { ChangeForeground } from '../src/engine/corePack/core/cmdEvent/ChangeForeground';
import type { ClearList } from '../src/engine/corePack/core/cmdEvent/ClearList';
import type { CompareAll } from '../src/engine/corePack/core/cmdEvent/CompareAll';
import type { CompareIf } from '../src/engine/corePack/core/cmdEvent/CompareIf';
import type { CompareItem } from '../src/engine/corePack/core/cmdEvent/CompareItem';
import type { Condition } from '../src/engine/corePack/core/cmdEvent/Condition';
import type { EventConfig } from '../src/engine/corePack/core/cmdEvent/chatEntrance';
import type { DataOperator } from '../src/engine/corePack/core/cmdEvent/DataOperator';
import type { DeleteImage } from '../src/engine/corePack/core/cmdEvent/DeleteImage';
import type { ExSpriteEvent } from '../src/engine/corePack/core/cmdEvent/ExSpriteEvent';
import type { GradualImage } from '../src/engine/corePack/core/cmdEvent/GradualImage';
import type { ImageChange, ImageEvent } from '../src/engine/corePack/core/cmdEvent/ImageEvent';
import type { ListInsert } from '../src/engine/corePack/core/cmdEvent/ListInsert';
import type { ListLen } from '../src/engine/corePack/core/cmdEvent/ListLen';
import type { ListPop } from '../src/engine/corePack/core/cmdEvent/ListPop';
import type { ListPush } from '../src/engine/corePack/core/cmdEvent/ListPush';
import type { MirrorImage } from '../src/engine/corePack/core/cmdEvent/MirrorImage';
import type { MoveImage } from '../src/engine/corePack/core/cmdEvent/MoveImage';
import type { PlayBgmVl } from '../src/engine/corePack/core/cmdEvent/PlayBgmVl';
import type { PlaySeVl } from '../src/engine/corePack/core/cmdEvent/PlaySeVl';
import type { PlayVoiceVl } from '../src/engine/corePack/core/cmdEvent/PlayVoiceVl';
import type { RoleFadeOut } from '../src/engine/corePack/core/cmdEvent/RoleFadeOut';
import type { RolesCardVI } from '../src/engine/corePack/core/cmdEvent/RolesCardVI';
import type { RotateImage } from '../src/engine/corePack/core/cmdEvent/RotateImage';
import type { ScaleImage } from '../src/engine/corePack/core/cmdEvent/ScaleImage';
import type { SceneSuspensionSwitch } from '../src/engine/corePack/core/cmdEvent/SceneSuspensionSwitch';
import type { SetList } from '../src/engine/corePack/core/cmdEvent/SetList';
import type { SetMoney } from '../src/engine/corePack/core/cmdEvent/SetMoney';
import type { SetObj } from '../src/engine/corePack/core/cmdEvent/SetObj';
import type { SetString } from '../src/engine/corePack/core/cmdEvent/SetString';
import type { SetVar } from '../src/engine/corePack/core/cmdEvent/SetVar';
import type { ShowCG } from '../src/engine/corePack/core/cmdEvent/ShowCG';
import type { ShowLightning } from '../src/engine/corePack/core/cmdEvent/ShowLightning';
import type { ShowShake } from '../src/engine/corePack/core/cmdEvent/ShowShake';
import type { ShowText } from '../src/engine/corePack/core/cmdEvent/ShowText';
import type { ShowTextDiff } from '../src/engine/corePack/core/cmdEvent/ShowTextDiff';
import type { ShowTextMiddle } from '../src/engine/corePack/core/cmdEvent/ShowTextMiddle';
import type { SimpleShow } from '../src/engine/corePack/core/cmdEvent/SimpleShow';
import type { SoundEvent } from '../src/engine/corePack/core/cmdEvent/SoundEvent';
import type { StrSplit } from '../src/engine/corePack/core/cmdEvent/StrSplit';
import type { SwitchChapter } from '../src/engine/corePack/core/cmdEvent/SwitchChapter';
import type { SwitchChapterList } from '../src/engine/corePack/core/cmdEvent/SwitchChapterList';
import type { UrlConfig } from '../src/engine/corePack/core/cmdEvent/UrlConfig';
import type { VarCompare } from '../src/engine/corePack/core/cmdEvent/VarCompare';
import type { VarSuspensionSwitch } from '../src/engine/corePack/core/cmdEvent/VarSuspensionSwitch';
import type { VoicedEvent } from '../src/engine/corePack/core/cmdEvent/VoicedEvent';
import type { WaitEvent } from '../src/engine/corePack/core/cmdEvent/WaitEvent';
import type { WaitOperate } from '../src/engine/corePack/core/cmdEvent/WaitOperate';
import type { WatchAd } from '../src/engine/corePack/core/cmdEvent/WatchAd';
import type { WhileEvent } from '../src/engine/corePack/core/cmdEvent/WhileEvent';
import type { HalfCoreView } from '../src/engine/corePack/core/HalfCoreView/HalfCoreView';
import type { ModeView } from '../src/engine/corePack/core/ModeView';
import type { OverlaidView } from '../src/engine/corePack/core/OverlaidView';
import type { PictureBookCore } from '../src/engine/corePack/core/PictureBookView/PictureBookCore';
import type { PictureBookView } from '../src/engine/corePack/core/PictureBookView/PictureBookView';
import type { PhoneView } from '../src/engine/corePack/core/phoneModel/view/PhoneView';
import type { CmdSquecence } from '../src/engine/corePack/createScript/CmdSquecence';
import type { CustomUIView } from '../src/engine/corePack/customUI/CustomUIView';
import type { ClickLayer } from '../src/engine/corePack/layer/ClickLayer';
import type { DebugLayer } from '../src/engine/corePack/layer/DebugLayer';
import type { ImageLayer } from '../src/engine/corePack/layer/ImageLayer';
import type { TopLayer } from '../src/engine/corePack/layer/TopLayer';
import type { WaitOperator } from '../src/engine/corePack/layer/WaitOperator';
import type { NqButton } from '../src/engine/corePack/new/new_nq_ui/NqButton';
import type { NqInfiniteList } from '../src/engine/corePack/new/new_nq_ui/NqInfiniteList';
import type { NqInfiniteScroller } from '../src/engine/corePack/new/new_nq_ui/NqInfiniteScroller';
import type { NqLabel } from '../src/engine/corePack/new/new_nq_ui/NqLabel';
import type { NqList } from '../src/engine/corePack/new/new_nq_ui/NqList';
import type { NqProgressBar } from '../src/engine/corePack/new/new_nq_ui/NqProgressBar';
import type { NqScene } from '../src/engine/corePack/new/new_nq_ui/NqScene';
import type { NqScrollView } from '../src/engine/corePack/new/new_nq_ui/NqScrollView';
import type { NqSimpleText } from '../src/engine/corePack/new/new_nq_ui/NqSimpleText';
import type { NqSprite } from '../src/engine/corePack/new/new_nq_ui/NqSprite';
import type { NqStoryLabel } from '../src/engine/corePack/new/new_nq_ui/NqStoryLabel';
import type { NqSwitch } from '../src/engine/corePack/new/new_nq_ui/NqSwitch';
import type { TwoPictures } from '../src/engine/corePack/new/new_nq_ui/TwoPictures';
import type { StageFall } from '../src/engine/corePack/StageFall';
import type { LAdaptText } from '../src/engine/root/LAdaptText';
import type { LBaseText } from '../src/engine/root/LBaseText';
import type { LButton } from '../src/engine/root/LButton';
import type { LCanvas } from '../src/engine/root/LCanvas';
import type { LCustomText } from '../src/engine/root/LCustomText';
import type { LDisplayObject } from '../src/engine/root/LDisplayObject';
import type { LEventListener } from '../src/engine/root/LEventListener';
import type { LList } from '../src/engine/root/LList';
import type { LListItem } from '../src/engine/root/LListItem';
import type { LMeasuredText } from '../src/engine/root/LMeasuredText';
import type { LMovingNode } from '../src/engine/root/LMovingNode';
import type { LProgressBar } from '../src/engine/root/LProgressBar';
import type { LSprite } from '../src/engine/root/LSprite';
import type { LText } from '../src/engine/root/LText';
import type { LTextFlow } from '../src/engine/root/LTextFlow';
import type { ZZTween } from '../src/engine/root/ZZTween';
import type { NqCommon } from '../src/engine/sal/NqCommon';
import type { Utils } from '../src/engine/utils/Utils';
import type { AppBridge } from '../src/preview/AppBridge';
import type { MessageBridge } from '../src/preview/MessageBridge';
import type { PageButton } from '../src/preview/PageButton';
import type { PlatAndroid } from '../src/preview/PlatAndroid';
import type { PlatformBridge } from '../src/preview/PlatformBridge';
import type { PlatH5 } from '../src/preview/PlatH5';
import type { PlatIos } from '../src/preview/PlatIos';
import type { PlatMgr } from '../src/preview/PlatMgr';
import type { ToolAndriod } from '../src/preview/ToolAndriod';
import type { ToolH5 } from '../src/preview/ToolH5';
import type { TooliOS } from '../src/preview/TooliOS';
import type { ToolKuaiYingYong } from '../src/preview/ToolKuaiYingYong';
import type { ToolMgr } from '../src/preview/ToolMgr';
import type { VButton } from '../src/preview/VButton';
import type { Button } from '../src/systemPack/middleWidget/Button';
import type { CultivateDisplayObject } from '../src/systemPack/middleWidget/CultivateDisplayObject';
import type { EventListener } from '../src/systemPack/middleWidget/EventListener';
import type { List } from '../src/systemPack/middleWidget/list/List';
import type { ListView } from '../src/systemPack/middleWidget/list/ListView';
import type { CImgView } from '../src/systemPack/middleWidget/picture/CImgView';
import type { ImgView } from '../src/systemPack/middleWidget/picture/ImgView';
import type { ProgressBar } from '../src/systemPack/middleWidget/progress/ProgressBar';
import type { Rect } from '../src/systemPack/middleWidget/Rect';
import type { CheckedGroup } from '../src/systemPack/middleWidget/radio/CheckedGroup';
import type { CheckedImgView } from '../src/systemPack/middleWidget/radio/CheckedImgView';
import type { PickyContainer } from '../src/systemPack/middleWidget/radio/PickyContainer';
import type { RadioGroup } from '../src/systemPack/middleWidget/radio/RadioGroup';
import type { RadioImgView } from '../src/systemPack/middleWidget/radio/RadioImgView';
import type { ScrollView } from '../src/systemPack/middleWidget/ScrollView';
import type { CIconText } from '../src/systemPack/middleWidget/text/CIconText';
import type { CMoneyText } from '../src/systemPack/middleWidget/text/CMoneyText';
import type { RichTextView } from '../src/systemPack/middleWidget/text/RichTextView';
import type { TextView } from '../src/systemPack/middleWidget/text/TextView';
import type { UIBaseView } from '../src/systemPack/middleWidget/UIBaseView';

/**
 * Names that belong to others: apps, hosts, pages and published works call them or look them up, whether anybody here does or
 * not. They keep their spelling. Whoever changes one hears of it from the compiler, below.
 */
const outsideNames = {
  // What apps find on `windowInfo`
  NqCommon_statics: [
    'observer isRealView isRealPreview model recordMode isSpecialShowShowUI readingFile isBackStoreView',
    'isUseFadeScenceAni isShowBlackGround isShowDiffProp isChangeDiffText isEndingRestore cmd48JSON',
    'isMPlat isLowPhone pixMgr volume musicVolume effectVolume voiceVolume bLike bShare bFavor bFollow',
    'bCoreStatus bAutoPlayStory stopQuick isQuickSkip isSkipRead stopSid quickFrame disableQuick',
    'isStoreBack isPlayAnim isShowSceneButton muteMusic muteEffect muteVoice setVolume setMusicVolume',
    'setEffectVolume setVoiceVolume setAutoPlayStory setDiffProp setRealView setFocus getFps setPix',
    'getPix clearStatus dispose savePreview readPreview replayPreview moneyPreview setPreview',
    'setQuickSkipStart drawCircleEnd setQuickSkipEnd setLike setShare setFavor setFollow setCoreStatus',
    'endingShareCallBack endingCommentCallBack openReward actLike openShare actFavor openEndingShare',
    'endingComment openShareEndingView actFollow toLogin notifyLogin toPay watchAd Addiction',
    'callRegisterOnlyInterface callLoginOnlyInterface nowtime',
  ],
  Utils: [
    'MD5 base64Encode baseDecode _utf8_decode createId networkMgr sendLogData isLogin checkLogin alert',
    'getHashString USE_PIXS scale isCompressData getIsCompressImage setIsCompressImage get_use_pix',
    'get_scale refreshScale redirectRequestURL replaceVTX fetchCurculate replaceCurculate filterVTX',
    'filterAllVTX filterTerm replaceEffectText getStrRealLength get16To10Color getFontReHeight',
    'deleteEmptyValue releashProp',
  ],
  CoreMgr: [
    'MLCanvas comCanvas gameView cultivateLayer loadingView customUIView stageFall topLayer',
    'debugViewLayer coreDir nextCoreId startCmdSid startSelectIndex status timeOut core systemUI',
    'initCanvas update checkGameViewUpdate onFocus addChildToTopLayer getTopLayer addTopChild',
    'videoModelOpenCustomView startRun runCmqId setCurrentCore disposeLastCore disposeAllCore',
    'waitJumpChpaterId initAutoEndChapter checkAutoFinish initCultivate alertNotFountImage',
    'cleanAllSaveData rebackTitle errorRestoreCmd errorRestoreChapter destroy',
  ],
  CoreMgr_statics: ['instance'],
  // The nodes of the stage
  LEventListener: [
    'addEventListener hasEventListener removeEventListener removeListenerByType dispatch',
    'disposeEventListener removeAllListener',
  ],
  LEventListener_statics: ['CLICK DOWN UP MOVE OUT ENTER_FREAM'],
  ZZTween: ['moveTo fadeTo scaleTo rotationTo moveInnerTo'],
  LDisplayObject: [
    '$id tweenId childList container containerWidth containerHeight resizeWidthHeight x innerX innerY',
    'setY getY y mirror setVisible getVisible visible zIndex setAnchor dom rotation isRestoring parent',
    'scaleX scaleY allScaleX allScaleY scale myScaleX myScaleY setScale curWidth curHeight width height',
    'alpha setOffset offsetX offsetY isUseInnerDiff setPos relayX relayY node addChild removeAllChild',
    'removeChild getFadeToAct fadeTo getMoveToAct getGloableScale moveTo getScaleToAct scaleTo',
    'scaleAnimation scaleXYTo getGroup getSequence runActGroup runActSequence getAct scaleRespectiveTo',
    'runCallBackByTime disposeChild disposeContainer disposeItem getScreenX getScreenY dispose',
    'bubblingTDown localToGlobal findParentPos reDrawXYScale allParentScaleX allParentScaleY left right',
    'top bottom middleTB middleLR getRange',
  ],
  LDisplayObject_statics: ['$id USE_DIFF_SCALE'],
  LSprite: [
    'relayWdith relayHeight clearSlowNetwork initSlowNetwork mouseThrough drawGraphic setParaClip',
    'drawCircle drawBorderRadiusRect drawOneLine drawRect setMask setAtlas resetSprite click down',
    'initClipAnimation runAnimation resetGrid src atlas sprite spWidth spHeight updateGridTo',
    'updateGridToEnd updateGridToDispose sizeGridTo rotate rotateAnimation rotateTo stopAllAction',
    'stopRotateAnimation updateRotateAni sizeGrid cancelSizeGrid anchorY anchorX getSizeGrid',
    'setSizeGridArray loadComplete noticeLoadComplete clip mouseEnable mirrorType setTextureColor',
    'clearTextureColor maskfilledPercentage shadowMode destroySprite paintEffect convertColor',
    'setSpriteScale',
  ],
  LSprite_statics: ['LOAD_COMPLETE LOAD_ERROR'],
  LButton: [
    'upSprite downSprite isChoose clickChangeBg mouseThrough initBefore setInitBeforeCallBack',
    'setRunCallBack disposeBefore setDesposeBeforeCallBack isLoadAll sizeGrid setUpSrc setDownSrc',
    'mouseDown mouseUp click cheakUp cheakDown selected isSwitch',
  ],
  LButton_statics: ['LOAD_COMPLETE'],
  LList: [
    'contentWidth contentHeight itemSpacing isNeedOptimize isJumping items padding scrollView addItem',
    'addItemByIndex drawItems refresh removeIndexToLast resize setBottom setTop moveToIndex getBottomY',
    'getBottomX getIndexX getIndexY realyHeight realyWidth srcollViewY isUpdateScroll isVertical',
    'isJumpIndex isDrag ShowItemChangeCallBack initEventListener removeEventSelfListener mouseUp',
    'updateItem',
  ],
  LListItem: ['itemWidth itemHeight isAddChild itemSpace'],
  LProgressBar: [
    'progressBg progressSkin progressBar maxWith maxHeight isBar barDown barUp mouseOut barMove setSkin',
    'sizeGridProgress value isLoadAll',
  ],
  LProgressBar_statics: ['RES_LOAD_COMPLETE DRAW_BAR PROGRESS_ALL'],
  LMovingNode: ['resetMoveToXY stopMove'],
  LTextFlow: [
    'lineNum text breakAll fontSpace lineHeight maxWidth maxHeight fontSize textSize fontFamily',
    'fontWeight fontStyle oneLineDisableAlign screenWidth screenHeight disableEffect isAnalysed',
    'textLine entryNumArray hasTerm needHide textWidth textHeight clearDrawText matchEffectText',
    'filterEscapeStr checkEmptyEffect anasylseText nextLine initTextPosY updateAlignWay',
  ],
  LTextFlow_statics: ['fontFamily'],
  LMeasuredText: ['measureTextWidth subStr measureTextWH getCalcultedText measureWordNum convertEffectText'],
  LBaseText: [
    'showAllCallBack showAllCaller textWait textColor setConfig setOutLine setShadow setWH',
    'isCalculateFontNum isStory showHeight termList draw createTextField initEntryArr drawTextField',
    'drawUnderline drawLastEntryImage convertColor updateCallBack initEntryClick dispatchSkipEvent',
    'clearSkipTimeout waitFinish clearWait showStory showBookMark dealShowHeight cleanAllText',
  ],
  LBaseText_statics: ['SKIP_BLOCK'],
  LAdaptText: [
    'drawText showAllText finishCurrentTalk isRenderNextTalk mergeCommonText checkCommonProperties',
  ],
  LCustomText: [
    'fontSpeed viewPortTextHeight viewPortY startRunText showAllText finishCurrentTalk isRenderNextTalk',
  ],
  LCustomText_statics: ['TOP_POS UN_TOP_POS'],
  LText: [
    'text isCalculateFontNum textColor textSize setTextInfo lineHeight setTextMaxWidth setOutLine',
    'textField setAmit textAnimation stopAni',
  ],
  LCanvas: ['canvas update'],
  ImageLayer: [
    'id bgTopContainer roleTopContainer fgTopContainer uiTopContainer addImage deleteImage moveImage',
    'gradualImage scaleImage rotateImage mirrorImage getContainer convertLayer eventCmd addCommonImage',
    'deleteCommonImage dispose',
  ],
  ImageLayer_statics: [
    'ADDIMAGE DELETEIMAGE MOVEIMAGE GRADUALIMAGE SCALEIMAGE ROTATEIMAGE MIRRORIMAGE move_sprite',
    'gradualImageBySprite scale_image rotate_image mirror_image',
  ],
  TopLayer: ['effectType registClickEffect handleClick handleTouchDown disableTouch activeTouch showAnim'],
  ClickLayer: ['init tstart tend endQuick'],
  DebugLayer: ['showDebugger changeTouchState startRunTime showCurrentText refresh refreshCur addTextNum'],
  WaitOperator: ['startRun stopRun setCondition showTips clearGifs'],
  StageFall: ['mask fadeInSence fadeOutSence fadeSence'],
  CustomUIView: [
    'initMenu initURL initProgress isShowMenu updateStatus initMenuView initMenuButton showMenuView',
    'refreshMenubtn setmenuBtnVisible initSceneButton isShowSceneButton clearSceneButtonData',
    'setBottomBtnVisible changeJumpEndChapterTipStatus showCommonAlert createWorkNumber',
  ],
  // The core and its views
  BaseCore: [
    'coreType coreId data_ver chapterType chapter_expression scriptMaker decodeCoreData imageLayer',
    'buttonDataStore currentSid isDispose isRestoring isAutoEndChapterFinish isSendAutoSave',
    'nIndependent decodeChapterArr initBackgroundVo initAnalysisActuator checkLikeParentPlot',
    'refreshDataByChapterId firstId isStory isHidden isAllowClick cmdMgr chapterId sqList linkDic',
    'canvas current_sq current_cmd current_sid current_sq_finish onRealViewInit decodeData',
    'makeSquecenceListEx startRun update updateCmd nextCmd runCmdSq resetEventState popWhileStack',
    'videoModeRunCmdSq checkVideoIsNeedRecode runEvent startCmq runCmdListAsync runBefore setCurrentSq',
    'stopUpdateSq startUpdateSq stopRun setFinish chapterFinish refresh noticeAutoSave initSkipData',
    'dispose checkIsCoreEvent getCmd getLinkSId getNextSId getChildFirstSId getChildFirstCmd getNextCmd',
    'checkMebayIntoJumpchapterTips runExeCoreCallBack saveWhileStack restoreWhileStack restore',
    'refreshCurCmd restoreSid restoreBySidAndEvtCode restoreDiffSid restore_scene runLastSwitchEvt',
  ],
  BaseCmdMgr: [
    'status voiceTimeOut compareAll run active stopRun update dispose save restore restoreRealData',
    'getCapture play_se_vl change_fg role_fade_out lightning_view fade_message show_scene',
    'switch_chapter jumpChapter switch_chapter_list runSwitchChapterList showTheEnd insertJumpFun',
    'systemJumpStory',
  ],
  CmdSquecence: [
    's_id cmd_squecen before core after current_cmd current_index isUpdate exeCoreCallBack isExeCoreCB',
    'initEvent creatBeforeEvent createAfterChapterList run update nextCmd setNextCmd updateCmd',
    'setSeqFinish finish runRead createListRun getBeforeCmd getAfterCmd isCoreDiff isWhileEvent',
    'isBreakEvent getIsAddtionEvent getIsJump getAfterChapterList getEventByCode childSq cmdArr assets',
    'clone restore runBefore clearRestoreEvent clearCmdArr cmdMgr dispose',
  ],
  CmdSquecence_statics: ['cmdStack cmdAfterStack'],
  ModeView: ['exSpriteMgr viewCore shake_view ex_sprite getCapture update renderRestore restoreRealData'],
  OverlaidView: [
    'termIntroductionList diffButtonMgr current_cg current_aside uiData show_cg show_aside fade_message',
    'change_bg change_fg',
  ],
  ChatCore: [
    'viewMgr historyCmdMgr historyDataStore checkHasHistory decodeHistory initHistory filterCmd',
    'makeHistorySqList restoreHistory restoreRealViewHistory setLastHistoryCmd restoreRunOneCmd',
    'restoreDataStore',
  ],
  ChatCore_statics: ['historyText'],
  ChatCoreMgr: [
    'list chatCoreTalking show_text show_text_middle show_text_diff clear_diff addHistory',
    'removeHistoryIdentifter notifyListBack setListSpringOff handleChatTitleCallback save restore',
    'renderRestore',
  ],
  HalfCoreView: [
    'observer talkViewMgr show_text show_text_diff clear_diff role_fade_out half_move_to getRole save',
    'restore renderRestore',
  ],
  BustlCore: ['initShowBgMove'],
  BustUIMgr: ['show_text show_text_diff role_fade_out save restore renderRestore'],
  PictureBookCore: ['resetChose'],
  PictureBookView: [
    'bookList uiData diffButtonMgr canvasClick show_text show_cg show_aside show_text_diff clear_diff',
    'change_bg change_fg save restore renderRestore',
  ],
  PictureBookView_statics: ['PICSRC'],
  PhoneView: [
    'closeBtn otherHead talkViewMgr initPosition init show_text show_text_diff clear_diff save restore',
    'renderRestore',
  ],
  ArticleView: [
    'end viewCore diffButtonMgr isRead show_text show_aside show_cg change_bg show_text_diff set_var',
    'switch_chapter switch_chapter_list save restore renderRestore restoreRealData update',
  ],
  // Its commands
  AddImage: ['x y scaleX scaleY alpha clipArr mirror'],
  Addiction: ['init'],
  BandEvent: ['isNullText text_pos hide_text_bg'],
  BaseEvent: [
    'code argv core skipTime isRead completeCallBack completeCallBacks callBackArr values assets config',
    'restoreFinish addCompleteCallBack removeCompleteCallBack removeAllCompleteCallBack',
    'setCompleteCallBack setShowComplete getShowComplete showComplete pushAssets clearAssets getSrc',
    'setFinish getFinish finish sid initData setIsRead noticeAutoSave autoSkip addFinishCallBack',
    'exeFinishCallBack save resetEvent dispose update',
  ],
  BranchEvent: ['selectIndex observer'],
  BreakEvent: ['init'],
  CallFunction: ['init'],
  ChangeBg: [
    'bgSrc status animationFadeIn animationFadeOut animationTween twExeTime waitTimeOut delayed resId',
    'often_index init getMoveType getDoubleTweenData',
  ],
  ChangeForeground: ['fgSrc status resId animationTime'],
  ClearList: ['init'],
  CompareAll: ['finishLen selectIndex items observer'],
  CompareIf: ['data varCompare init jumpIf jumpElse'],
  CompareItem: ['finish result conditionArr update'],
  Condition: ['finish result'],
  DataOperator_statics: ['getDataType getDataVar handleRequest searchByKey syncRequest'],
  DeleteImage: ['imageArr type'],
  ExSpriteEvent: [
    'scripts runIndex isContinue if_result_ok ex_sprite_var exSpMgr resume cmdMgr start wait',
    'event_finish',
  ],
  GradualImage: ['startAlpha targetAlpha'],
  ImageEvent: ['layer src data init'],
  ImageChange: ['time imageType'],
  ListInsert: ['init'],
  ListLen: ['init'],
  ListPop: ['init'],
  ListPush: ['init'],
  MirrorImage: ['mirror'],
  MoveImage: ['startX startY targetX targetY type'],
  PlayBgmVl: ['bgm_url track_id'],
  PlaySeVl: ['sound_url track_id'],
  PlayVoiceVl: ['voice_url vol play_finish res_id track_id'],
  RoleFadeOut: ['status isChapterAni show_ani'],
  RolesCardVI: ['roleInfo'],
  RotateImage: ['rotateCenter startAngle targetAngle'],
  ScaleImage: ['scaleCenter startScaleX startScaleY targetScaleX targetScaleY'],
  SceneSuspensionSwitch: ['status'],
  SetList: ['init'],
  SetMoney: ['init'],
  SetObj: ['init'],
  SetString: ['init'],
  SetVar: ['init'],
  ShowCG: ['cgPic cg_id animation_timein animation_timeout'],
  ShowLightning: ['time color isWait'],
  ShowShake: ['time isLoop isStop isWait rate maxDis direct type targetImgs getShakeTarget'],
  ShowText: [
    'isNullShow isHistory status imageId rolePic expressPic roleImageName bubbleSrc emoijAnimType',
    'roleId text_pos isBlack pic_express_id hasEmoij bubbleExpIndex moodId defaultHeadSrc checkIsMain',
  ],
  ShowText_statics: ['getDefaultHeadUrl'],
  ShowTextDiff: ['data isSwitchChapter isSaveDiffRestore selectedCallBack changeTitle'],
  ShowTextMiddle: ['isHistory bgImgId'],
  SimpleShow: [
    'exSpriteEvents preloadAsset createPhotoAnimation createPlaneWindowAnimation',
    'createPlaneWindowAnimationScripts createPacedWindowAnimation createPacedWindowAnimationScripts',
  ],
  SoundEvent: ['vol time res_id status'],
  StrSplit: ['init'],
  SwitchChapter: ['isIndependent fadeInTime fadeOutTime parent chapterId'],
  SwitchChapterList: [
    'data selectIndex fadeInTime fadeOutTime conditionItem isFreeSelect showEndChapterTip effectType',
    'isPlotIndependent checkTipEndChapter getFadeInTimeByCoreType getFadeOutTimeByCoreType',
  ],
  UrlConfig_statics: ['of'],
  VarCompare: ['result init'],
  VarSuspensionSwitch: ['status'],
  VoicedEvent: [
    'text voiceEvent voiceEventFinish tempFinsh isSendQuick observer filterSpecialText',
    'autoSpeedTextLength isUseBlackDefault show_black isChapterAni show_ani isQuick',
  ],
  WaitEvent: ['init'],
  WaitOperate: ['data init'],
  WaitOperate_statics: ['CLICK HOLD_DOWN SLIDE DOUBLE_SCALE PAINT CONTACT_AREA TEXT_ENTRY VOICE_ENTRY'],
  WatchAd: ['data init jumpIf jumpElse'],
  WhileEvent: ['data varCompare init runWhile checkLoop saveStack restoreLoopTime'],
  EventConfig_statics: ['HISTORY_CFG'],
  // What apps and pages call of the bridges
  AppBridge: ['getLikeFav'],
  MessageBridge: ['setWorkInfo setUserInfo setFollow setVolume'],
  PageButton: ['element click x y'],
  PlatAndroid: ['ready'],
  PlatH5: ['ready'],
  PlatIos: ['ready'],
  PlatMgr: ['ready readyComplete'],
  PlatMgr_statics: ['ANDROID IOS H5'],
  PlatformBridge: ['ready initTest setLike setFavor'],
  ToolAndriod: [
    'openAndriodFun openAndriodFunCallBack jumpAndroidController initLoginCallBack loginCallBack',
    'toPayCallBack openEndingShare openEndingComment',
  ],
  ToolH5: ['sendMsg reciveMsg setFocus'],
  ToolH5_statics: ['createFun'],
  ToolKuaiYingYong: [
    'sendMsg reciveMsg actLikeCallBack actFavorCallBack engineReadyCallBack toLoginCallBack',
    'toPayCallBack',
  ],
  ToolKuaiYingYong_statics: ['createFun'],
  ToolMgr: ['plat app_ver ready'],
  ToolMgr_statics: [
    'ANDROID IOS XIAOCHENGXU M PC KUAIYINGYONG PEL_PREVIEW APP_VERSION GetPlat',
    'GetPlatTypeAndChannelType',
  ],
  TooliOS: [
    'openiOSFun openiOSFunCallBack jumpiOSController openEndingComment openEndingShare refreshTokenData',
    'loginCallBack toPayCallBack',
  ],
  VButton: ['click x y'],
  // What layouts and scripts name of the widgets
  EventListener: [
    'addEventListener once hasEventListener removeEventListener removeListenerByType dispatch dispose',
    'disposeEventListener removeAllListener',
  ],
  EventListener_statics: ['RESIZE'],
  CultivateDisplayObject: [
    '$id isDispose $resize childList node isRefreshAutoWH x y setPos parent visible zIndex alpha rotate',
    'scaleX scaleY scale setScale width height changeNode refreshDisplayObjectWH resizeWidthHeight',
    'setWH mirror setAnchor localToGlobal findParentPos touchEable mouseThrough touchDown touchUp',
    'touchMove touchCancel click removeClick removeAllEvent removeTouchDown removeTouchMove',
    'removeTouchUp removeTouchCancel addChild removeChild removeAllChild dispatchWith parentInvalid',
    'update',
  ],
  UIBaseView: [
    '$type $dataComponent $isInit hasBindValue setDataSource getDataSource setDataComponent',
    'addComponent getComponent layoutUpdate scene clickEvents $handleClick zoom backgroundColor z',
    'background alias id interceptEvent left right top bottom horizontal vertical needDraw w h',
    'changeRectColor setBgRadius addToStage complete customLayout refreshLayout registToScene hex2Rgb',
    '$initAttribute beforeInitAttribute onInitAttribute setAttr setAttributes hasBindValueFun reDraw',
  ],
  UIBaseView_statics: ['LOAD_COMPLETE CHANGE_DATA DEPEND_DATA_CHANGE'],
  Button: [
    'src text fontSize fontColor alignHorizontal alignVertical scale9Grid textRange check9Grid',
    'refreshBtnImgView',
  ],
  Rect: ['radius node drawRect drawBorderRadiusRect setRotate clear dispose'],
  ScrollView: [
    '$touchStatus content orientation moveX moveY moveToX moveToY moveToTop moveToBottom',
    'needRefreshToBottom resetStatus clearTween',
  ],
  List: [
    'content renderTarget setRender orientation gridNum rowSpace columnSpace numItems setViewPortWH',
    'changeCell $createItem startRunRender getAllItem setSelectIndex renderNow',
  ],
  ListView: [
    'childItem childItems bindSelectKey bindSelectType checkModel selectPic interfaceEvents bindEvents',
    'listViewData itemCount renderShopWind checkLimit selectedItem selectItem setSelectItem',
    'clearSelectItems getSelectIndex getSaveData restore',
  ],
  CImgView: ['imgView'],
  ImgView: [
    'focused pressed normalColor focusedColor pressedColor se upSrc imageWidth imageHeight',
    'rotateCenterX rotateCenterY src normal hotArea hotarea zoomX zoomY mirrorType scale9Grid',
    'overspread alignHorizontal alignVertical checkURLLegal getLogicPluginPath changeSrc',
    'refreshSpriteScale noticeLoadComplete status changeStatus sizeGrid setScale9Grid cancelScale9Grid',
    'rotateAni stopRotateTween getTextureInfo r_x r_y r_w r_h isRectShown setRectClip setAtlas',
    'drawShape drawGraphic setMask',
  ],
  ProgressBar: [
    'bgImg progressContainer progressImg isComplete corners sourceType progress_padding progress',
    'direction total max current getMode resetInfo refreshProgress',
  ],
  CheckedGroup: ['select'],
  CheckedImgView: ['select'],
  PickyContainer: ['items'],
  RadioGroup: ['selectTarget focusSelect'],
  RadioImgView: ['select'],
  CIconText: ['imgView textView space src text fontSize fontColor maxLines'],
  CMoneyText: ['typesetting iconTextSpacing'],
  RichTextView: ['scrollbarsWidth scrollbarsColor scrollbarsAlways cheakIsMove'],
  TextView: [
    'text alignment enableReg fontSize fontColor fontSpace lineHeight lineHeightType rowSpace',
    'rowSpaceType paragraphHeight indentation alignHorizontal alignVertical composeType maxLines',
    'maxWidth maxHeight outLineColor outLineWidth setShadow changeNeedAnalyseStatus textWidth',
    'textHeight measureTextWidth showAllText',
  ],
  // The same of the menu
  NqButton: ['$createLabel textDiffY text fontSize fontColor'],
  NqInfiniteList: [
    'content scroller itemWidth itemHeight setRenderTarget setRender itemName numItems rowSpace',
    'changeCell startRunRender moveToBottom removeContentChild moveYCallback setChildrenWH',
  ],
  NqInfiniteScroller: ['moveYCallback'],
  NqLabel: ['mode'],
  NqList: ['itemWidth itemHeight itemName updateRender updateView'],
  NqProgressBar: ['init onCreated currentNum topSrc bottomSrc cursorSrc changeProgress'],
  NqScene: ['curPageInfo cachePageDic handleChangeScene closeAll'],
  NqScrollView: ['content disableSlide moveToBottom moveToTop orientation resetScrollerViewWH'],
  NqSimpleText: ['text maxWidth maxHeight setTextMaxWH fontColor fontSize lineHeight showStory showBookMark'],
  NqSprite: [
    'isLoadComplete showPageEvt $sceneName componentScript componentData onclick $addItemById',
    'getItemDic drawAtlas ninePartNum onSizeGrid paraClip maskColor setParaClip callLater',
  ],
  NqStoryLabel: ['text maxWidth maxHeight fontColor fontSize lineHeight showStory showBookMark'],
  NqSwitch: ['mode'],
  TwoPictures: ['downSource upSource btnStatus $changeBtnStatus'],
  // The loader of works in one file
  LoadAssets: [
    'kind bloadAssets curLoadScene update endScene isNeedLoad SCUINeedLoadTask customPreload',
    'popupVersionWarning dispose',
  ],
  // What pages and apps call of the player of works in one file
  PlayerEntries: [
    'start exitGame stopSpeedRead OnKeyDown OnKeyUp SCUIExternalGoBack clientRefreshFlower',
    'refreshFlower setExitGameCallback setUserInfo setWindowLine showPaySendUI WebAudioControl',
    'WebFontSpeedControl WebUserChangeData WebUserLoginIn WebUserLoginOut',
  ],
} as const;

/** Whose names they are. */
interface Owners {
  /**
   * Takes `typeof` although the key has no `_statics`. The ending is only a label for readers: the
   * type on the right decides whether names are sought on the class itself or on its instances.
   */
  Utils: typeof Utils;
  /**
   * All names of this list are sought on the class itself. One of them, `Addiction`, is a member
   * here and has nothing to do with the key of the same name further down.
   */
  NqCommon_statics: typeof NqCommon;
  /**
   * `keyof` an instance type holds public members only. Making `core` or `status` private or
   * protected is therefore reported just like deleting it.
   */
  CoreMgr: CoreMgr;
  /**
   * `keyof typeof` also holds `prototype`, which does no harm: the check runs from the listed
   * names to the class, and members that are not listed are never reported.
   */
  CoreMgr_statics: typeof CoreMgr;
  /**
   * Inherited members count as present, so a method may move up into a base class without an error
   * here.
   */
  LEventListener: LEventListener;
  /**
   * `ENTER_FREAM` has to match letter for letter; any other spelling in the class is a lost name.
   */
  LEventListener_statics: typeof LEventListener;
  /**
   * Without `moveInnerTo` the message would be `ZZTween has lost moveInnerTo`; the other four
   * names of the string would still be found and stay silent.
   */
  ZZTween: ZZTween;
  /**
   * Some things are listed in several forms, such as `setVisible`, `getVisible` and `visible`.
   * Each form is a name of its own, so none can be dropped in favour of another.
   */
  LDisplayObject: LDisplayObject;
  /**
   * `$id` stands in this list and in that of the instances. The two are separate members, and one
   * does not stand in for the other.
   */
  LDisplayObject_statics: typeof LDisplayObject;
  /**
   * The list asks for `relayWdith` beside `relayHeight`. Both are kept exactly so, because those
   * who look them up use these strings.
   */
  LSprite: LSprite;
  /**
   * Only the names are compared. Giving `LOAD_ERROR` another value compiles, though whoever
   * compares with the old value would notice.
   */
  LSprite_statics: typeof LSprite;
  /**
   * `click`, `mouseThrough` and `sizeGrid` are listed for `LSprite` too. Each owner is searched
   * separately, so a name gone from both gives two messages.
   */
  LButton: LButton;
  /**
   * Satisfied by a static of the class itself or by one inherited from a base class, since
   * `typeof` a class includes both.
   */
  LButton_statics: typeof LButton;
  /**
   * Case counts: `ShowItemChangeCallBack` begins with a capital, unlike its neighbours, and
   * `showItemChangeCallBack` would not satisfy the list.
   */
  LList: LList;
  LListItem: LListItem;
  /**
   * `maxWith` and `maxHeight` belong together in the list in just these spellings.
   */
  LProgressBar: LProgressBar;
  /**
   * Constants turned into members of instances would be lost here, because this type sees the
   * class and not its objects.
   */
  LProgressBar_statics: typeof LProgressBar;
  /**
   * Asks only for what is added to the wider lists above; `moveTo`, for one, is already held by
   * that of `LDisplayObject`.
   */
  LMovingNode: LMovingNode;
  /**
   * Fields, accessors and methods look the same to `keyof`. `text` may change from a field into a
   * getter and setter unnoticed, as long as the name stays.
   */
  LTextFlow: LTextFlow;
  /**
   * The same name, `fontFamily`, is also listed for the instances, so it has to exist on both
   * sides.
   */
  LTextFlow_statics: typeof LTextFlow;
  LMeasuredText: LMeasuredText;
  /**
   * A change of parameters is not seen here: `setShadow` with other arguments still has its name.
   * Callers outside have to be thought of separately.
   */
  LBaseText: LBaseText;
  LBaseText_statics: typeof LBaseText;
  /**
   * `showAllText`, `finishCurrentTalk` and `isRenderNextTalk` are asked of `LCustomText` as well.
   * Whoever renames them together gets three messages for each of the two classes.
   */
  LAdaptText: LAdaptText;
  LCustomText: LCustomText;
  /**
   * `UN_TOP_POS` contains `TOP_POS`, but names are compared whole, so having one does not cover
   * the other.
   */
  LCustomText_statics: typeof LCustomText;
  LText: LText;
  /**
   * The shortest way to see the check at work: the list has `canvas` and `update`, and a class
   * left with `canvas` alone gives `LCanvas has lost update`.
   */
  LCanvas: LCanvas;
  /**
   * The methods for instances are written like `moveImage`. The statics in the next entry have
   * similar names in other spellings, and a method there does not answer for one here.
   */
  ImageLayer: ImageLayer;
  /**
   * Holds two kinds of names, such as `MOVEIMAGE` and `move_sprite`. Neither may be folded into
   * the instance method `moveImage`.
   */
  ImageLayer_statics: typeof ImageLayer;
  TopLayer: TopLayer;
  ClickLayer: ClickLayer;
  /**
   * `refresh` and `refreshCur` are two entries; merging them into one method loses the other name.
   */
  DebugLayer: DebugLayer;
  WaitOperator: WaitOperator;
  StageFall: StageFall;
  /**
   * Capitals are uneven and must stay so: the list asks for `setmenuBtnVisible` and
   * `refreshMenubtn`, but for `setBottomBtnVisible`.
   */
  CustomUIView: CustomUIView;
  /**
   * `currentSid` and `current_sid` are both in the list. They are different members, so tidying
   * one away in favour of the other breaks it.
   */
  BaseCore: BaseCore;
  /**
   * Names with underscores, such as `play_se_vl` and `switch_chapter`, stand beside `jumpChapter`.
   * A change to one style throughout would lose every name it touches.
   */
  BaseCmdMgr: BaseCmdMgr;
  /**
   * The key repeats the class's own spelling and has to equal the key of the list, since the key
   * joins the two.
   */
  CmdSquecence: CmdSquecence;
  /**
   * `cmdStack` and `cmdAfterStack` are sought on the class, so they stay shared by all sequences
   * instead of becoming fields of each.
   */
  CmdSquecence_statics: typeof CmdSquecence;
  ModeView: ModeView;
  /**
   * `change_fg` and `fade_message` are also asked of `BaseCmdMgr`. The lists do not know of each
   * other, so a rename has to be made in each.
   */
  OverlaidView: OverlaidView;
  ChatCore: ChatCore;
  /**
   * `historyText` is asked of the class, while the history methods of the list above are asked of
   * its instances.
   */
  ChatCore_statics: typeof ChatCore;
  /**
   * `show_text`, `show_text_diff`, `save`, `restore` and `renderRestore` recur in six of these
   * lists, down to `ArticleView`. Renaming one of them everywhere brings six messages, one for
   * each owner.
   */
  ChatCoreMgr: ChatCoreMgr;
  HalfCoreView: HalfCoreView;
  /**
   * A list of one name is enough: what the class has besides is free to change as far as this
   * check goes.
   */
  BustlCore: BustlCore;
  BustUIMgr: BustUIMgr;
  /**
   * `resetChose` is the exact word sought; `resetChoose` in the class would be another name.
   */
  PictureBookCore: PictureBookCore;
  PictureBookView: PictureBookView;
  /**
   * A constant that moves out of the class into its module is lost, even if the code here still
   * finds it.
   */
  PictureBookView_statics: typeof PictureBookView;
  PhoneView: PhoneView;
  /**
   * Asks for `switch_chapter` and `switch_chapter_list` beside the `show_` methods, names that the
   * list of `BaseCmdMgr` holds too.
   */
  ArticleView: ArticleView;
  AddImage: AddImage;
  /**
   * A single word has no space to split at, so it becomes the whole union: just `init`.
   */
  Addiction: Addiction;
  BandEvent: BandEvent;
  /**
   * Holds `initData` but not `init`, which many of the commands below are asked for themselves.
   * The two must not be taken for one another.
   */
  BaseEvent: BaseEvent;
  /**
   * `selectIndex` and `observer` are also asked of `CompareAll`, so a common rename touches both
   * lists.
   */
  BranchEvent: BranchEvent;
  BreakEvent: BreakEvent;
  CallFunction: CallFunction;
  /**
   * `animationFadeIn` and `animationFadeOut` are written in one piece here, while `ShowCG` has
   * `animation_timein` and `animation_timeout`.
   */
  ChangeBg: ChangeBg;
  ChangeForeground: ChangeForeground;
  ClearList: ClearList;
  CompareAll: CompareAll;
  /**
   * `jumpIf` and `jumpElse` are shared with `WatchAd`; whoever changes how the two ways are named
   * has both to look after.
   */
  CompareIf: CompareIf;
  /**
   * Asks for `finish` and `result` like `Condition`, and for two names more.
   */
  CompareItem: CompareItem;
  Condition: Condition;
  /**
   * There is no list for instances, only this one. Turning `searchByKey` into an ordinary method
   * would therefore count as a loss.
   */
  DataOperator_statics: typeof DataOperator;
  DeleteImage: DeleteImage;
  /**
   * `event_finish` and `if_result_ok` stand among names without underscores. Each is sought as
   * written.
   */
  ExSpriteEvent: ExSpriteEvent;
  /**
   * The image commands name their ends in pairs: `startAlpha` and `targetAlpha` here, `startAngle`
   * and `targetAngle` for `RotateImage`. Losing one of a pair is reported alone.
   */
  GradualImage: GradualImage;
  /**
   * Comes from the same module as `ImageChange`, yet each has its own list.
   */
  ImageEvent: ImageEvent;
  ImageChange: ImageChange;
  ListInsert: ListInsert;
  ListLen: ListLen;
  ListPop: ListPop;
  ListPush: ListPush;
  MirrorImage: MirrorImage;
  MoveImage: MoveImage;
  /**
   * This and the next two share `track_id`, but the address is `bgm_url` here, `sound_url` and
   * then `voice_url` there.
   */
  PlayBgmVl: PlayBgmVl;
  PlaySeVl: PlaySeVl;
  PlayVoiceVl: PlayVoiceVl;
  /**
   * `isChapterAni` and `show_ani` are asked of `VoicedEvent` too.
   */
  RoleFadeOut: RoleFadeOut;
  /**
   * Ends in a capital I, whereas the three sound commands above end in a small l. They look alike
   * in many fonts, and a key with the wrong one finds no list.
   */
  RolesCardVI: RolesCardVI;
  RotateImage: RotateImage;
  ScaleImage: ScaleImage;
  /**
   * Has the same single name, `status`, as `VarSuspensionSwitch`; the message tells them apart
   * because it begins with the key.
   */
  SceneSuspensionSwitch: SceneSuspensionSwitch;
  SetList: SetList;
  SetMoney: SetMoney;
  SetObj: SetObj;
  SetString: SetString;
  SetVar: SetVar;
  ShowCG: ShowCG;
  /**
   * `time` and `isWait` are also in the list of `ShowShake`.
   */
  ShowLightning: ShowLightning;
  ShowShake: ShowShake;
  /**
   * Asks for `isNullShow`, not the `isNullText` of `BandEvent`, and for `hasEmoij` in this
   * spelling.
   */
  ShowText: ShowText;
  ShowText_statics: typeof ShowText;
  ShowTextDiff: ShowTextDiff;
  ShowTextMiddle: ShowTextMiddle;
  /**
   * `createPlaneWindowAnimation` and `createPlaneWindowAnimationScripts` are both needed: the
   * longer name does not satisfy the shorter.
   */
  SimpleShow: SimpleShow;
  SoundEvent: SoundEvent;
  StrSplit: StrSplit;
  /**
   * `fadeInTime` and `fadeOutTime` are asked of `SwitchChapterList` as well.
   */
  SwitchChapter: SwitchChapter;
  SwitchChapterList: SwitchChapterList;
  /**
   * The only name is the static `of`, so instances are not looked at.
   */
  UrlConfig_statics: typeof UrlConfig;
  VarCompare: VarCompare;
  VarSuspensionSwitch: VarSuspensionSwitch;
  /**
   * `tempFinsh` stands beside `voiceEventFinish`, and both are sought as they are.
   */
  VoicedEvent: VoicedEvent;
  WaitEvent: WaitEvent;
  WaitOperate: WaitOperate;
  /**
   * Eight constants. Removing a gesture that no code here uses is still an error, because works
   * may name it.
   */
  WaitOperate_statics: typeof WaitOperate;
  WatchAd: WatchAd;
  /**
   * Shares `data`, `varCompare` and `init` with `CompareIf`; the rest concerns the loop alone.
   */
  WhileEvent: WhileEvent;
  /**
   * Imported from the module `chatEntrance`, not from one of its own name. Moving it elsewhere
   * only changes the import.
   */
  EventConfig_statics: typeof EventConfig;
  AppBridge: AppBridge;
  /**
   * `setFollow` and `setVolume` are also statics of `NqCommon`. Here they must be on the instance,
   * so those do not count.
   */
  MessageBridge: MessageBridge;
  PageButton: PageButton;
  /**
   * Each of the three platforms is asked for `ready` by itself, though `PlatformBridge` has it in
   * its list as well. A platform that hid it would be named.
   */
  PlatAndroid: PlatAndroid;
  PlatH5: PlatH5;
  PlatIos: PlatIos;
  PlatMgr: PlatMgr;
  /**
   * Has `H5`, which the constants of `ToolMgr` do not list; `ANDROID` and `IOS` are asked of both.
   */
  PlatMgr_statics: typeof PlatMgr;
  PlatformBridge: PlatformBridge;
  /**
   * The list has `openAndriodFun` and also `jumpAndroidController`. A replacement of one spelling
   * by the other across the code loses names whichever way it goes.
   */
  ToolAndriod: ToolAndriod;
  /**
   * `sendMsg` and `reciveMsg` are asked of `ToolKuaiYingYong` too, so a respelling needs both
   * classes and both lists.
   */
  ToolH5: ToolH5;
  ToolH5_statics: typeof ToolH5;
  ToolKuaiYingYong: ToolKuaiYingYong;
  /**
   * Wants `createFun` on the class, as `ToolH5_statics` does.
   */
  ToolKuaiYingYong_statics: typeof ToolKuaiYingYong;
  ToolMgr: ToolMgr;
  ToolMgr_statics: typeof ToolMgr;
  /**
   * Shares `openEndingShare`, `openEndingComment`, `loginCallBack` and `toPayCallBack` with
   * `ToolAndriod`; only the names that carry the system differ in kind.
   */
  TooliOS: TooliOS;
  VButton: VButton;
  /**
   * The import hides the DOM's own type of this name. Without it this entry could mean the
   * browser's interface, which has none of these methods. The list is that of `LEventListener`
   * with `once` and `dispose` added.
   */
  EventListener: EventListener;
  EventListener_statics: typeof EventListener;
  /**
   * `touchEable` is one of the names that layouts and scripts may hold as text, where no compiler
   * follows a rename.
   */
  CultivateDisplayObject: CultivateDisplayObject;
  /**
   * The `$` is part of a name: strings are split at spaces only, so `$handleClick` stays one word
   * and is not satisfied by `handleClick`.
   */
  UIBaseView: UIBaseView;
  UIBaseView_statics: typeof UIBaseView;
  Button: Button;
  Rect: Rect;
  /**
   * `moveToTop`, `moveToBottom`, `content` and `orientation` are asked of `NqScrollView` too,
   * which has its own entry.
   */
  ScrollView: ScrollView;
  /**
   * Not to be confused with `LList` or `NqList`: `numItems` is asked for here and `items` of
   * `LList`.
   */
  List: List;
  ListView: ListView;
  CImgView: CImgView;
  /**
   * Both `hotArea` and `hotarea` are listed. They differ only in case and are two members, so
   * neither can be removed as a double.
   */
  ImgView: ImgView;
  ProgressBar: ProgressBar;
  CheckedGroup: CheckedGroup;
  CheckedImgView: CheckedImgView;
  /**
   * The class needs a type argument. `never` fits whatever bound the parameter has, and which
   * items it holds does not matter to a search for the name `items`.
   */
  PickyContainer: PickyContainer<never>;
  /**
   * Asks for `selectTarget` and `focusSelect`, while `CheckedGroup` is asked for `select`.
   */
  RadioGroup: RadioGroup;
  RadioImgView: RadioImgView;
  CIconText: CIconText;
  /**
   * Lists two names and not those of `CIconText`, which are checked in the entry above.
   */
  CMoneyText: CMoneyText;
  RichTextView: RichTextView;
  /**
   * `outLineColor` and `outLineWidth` have a capital L, and so they have to stay.
   */
  TextView: TextView;
  NqButton: NqButton;
  /**
   * `moveYCallback` is asked of this class and of `NqInfiniteScroller`, so the two have to keep it
   * together.
   */
  NqInfiniteList: NqInfiniteList;
  NqInfiniteScroller: NqInfiniteScroller;
  NqLabel: NqLabel;
  NqList: NqList;
  NqProgressBar: NqProgressBar;
  NqScene: NqScene;
  NqScrollView: NqScrollView;
  /**
   * Its list is that of `NqStoryLabel` with `setTextMaxWH` added.
   */
  NqSimpleText: NqSimpleText;
  /**
   * `callLater` and `setParaClip` are checked with the rest, though a script that calls them may
   * exist only inside a published work.
   */
  NqSprite: NqSprite;
  NqStoryLabel: NqStoryLabel;
  NqSwitch: NqSwitch;
  /**
   * `btnStatus` and `$changeBtnStatus` are separate words; the second does not cover the first.
   */
  TwoPictures: TwoPictures;
  /**
   * `bloadAssets` and `SCUINeedLoadTask` are kept in this spelling and case.
   */
  LoadAssets: LoadAssets;
  /**
   * Some names begin with a capital, such as `OnKeyDown`, and others do not, such as `start`.
   * Pages call them as they are written, so no common style may be laid over them.
   */
  PlayerEntries: PlayerEntries;
}

/**
 * Splits at the first space and carries the words along in `Found`: `canvas update` puts `canvas`
 * aside, then `update` has no space left and joins it, giving `'canvas' | 'update'`. A union of
 * strings is split member by member. Words must be parted by exactly one space, with none at the
 * ends: a spare one yields an empty name, which no owner has. Because the call of itself is the
 * last step, long strings do not nest deeply.
 */
type Words<Text extends string, Found = never> = Text extends `${infer Word} ${infer Rest}`
  ? Words<Rest, Found | Word>
  : Found | Text;

/**
 * `[number]` joins the strings of a list into one union, so it does not matter where a list is
 * broken into lines. This needs the `as const` above; otherwise the strings would be plain
 * `string` and no names could be read from them. An entry of `Owners` without a list fails already
 * here.
 */
type NamesOf<Owner extends keyof Owners> = Words<(typeof outsideNames)[Owner][number]>;

/**
 * `Exclude` leaves the listed names that the owner lacks. If none is left it gives `never`, and a
 * template with `never` in it is `never` too, so complete owners vanish from the union taken at
 * the end. Two names lost by one owner become two messages.
 */
type Lost = {
  [Owner in keyof Owners]: `${Owner} has lost ${Exclude<NamesOf<Owner>, keyof Owners[Owner]>}`;
}[keyof Owners];

/**
 * Nothing but `never` meets this bound. Any message in `Names` is a string and breaks it, and the
 * compiler then quotes the string in its error.
 */
type Nothing<Names extends never> = Names;

/** An error here names what others would miss. */
export type Missed = Nothing<Lost>;
