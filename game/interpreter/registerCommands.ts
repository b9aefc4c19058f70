import { StoryCode } from '../../codec/StoryCode';
import { IAdvData } from './commands/IAdvData';
import { IAutoPlay } from './commands/IAutoPlay';
import { IBackGame } from './commands/IBackGame';
import { IBackTitle } from './commands/IBackTitle';
import { IBGMAdd } from './commands/IBGMAdd';
import { IBubbleMode } from './commands/IBubbleMode';
import { IButtonDif } from './commands/IButtonDif';
import { IButtonDifChoose } from './commands/IButtonDifChoose';
import { IButtonDifEnd } from './commands/IButtonDifEnd';
import { ICallMenu } from './commands/ICallMenu';
import { ICallSubStory } from './commands/ICallSubStory';
import { ICGAdd } from './commands/ICGAdd';
import { ICWeather } from './commands/ICWeather';
import { IDFloatButton } from './commands/IDFloatButton';
import { IDisposePic } from './commands/IDisposePic';
import { IDisposeText } from './commands/IDisposeText';
import { IFadeBGM } from './commands/IFadeBGM';
import { IFadeBGS } from './commands/IFadeBGS';
import { IFlash } from './commands/IFlash';
import { IIF } from './commands/IIF';
import { IIFEx } from './commands/IIFEx';
import { IIfChoice } from './commands/IIfChoice';
import { IIfEnd } from './commands/IIfEnd';
import { IJumpStory } from './commands/IJumpStory';
import { ILifeLine } from './commands/ILifeLine';
import { ILoop } from './commands/ILoop';
import { ILoopAboveStart } from './commands/ILoopAboveStart';
import { ILoopBreak } from './commands/ILoopBreak';
import { IMovePic } from './commands/IMovePic';
import { IMustSaveRead } from './commands/IMustSaveRead';
import { INotes } from './commands/INotes';
import { IQuickPlay } from './commands/IQuickPlay';
import { IRotatePic } from './commands/IRotatePic';
import { ISCUIJumpStory } from './commands/ISCUIJumpStory';
import { ISendBubble } from './commands/ISendBubble';
import { IShake } from './commands/IShake';
import { IShowDynamicPic } from './commands/IShowDynamicPic';
import { IShowPic } from './commands/IShowPic';
import { ISkipStory } from './commands/ISkipStory';
import { IStartBGM } from './commands/IStartBGM';
import { IStartBGS } from './commands/IStartBGS';
import { IStartSE } from './commands/IStartSE';
import { IStartVideo } from './commands/IStartVideo';
import { IStartVoice } from './commands/IStartVoice';
import { IStopSE } from './commands/IStopSE';
import { IStopVoice } from './commands/IStopVoice';
import { IString } from './commands/IString';
import { IText } from './commands/IText';
import { ITextChoice } from './commands/ITextChoice';
import { ITextDif } from './commands/ITextDif';
import { ITextDifEX } from './commands/ITextDifEX';
import { ITextDifEX2 } from './commands/ITextDifEX2';
import { ITextEnd } from './commands/ITextEnd';
import { IUpdateUI } from './commands/IUpdateUI';
import { IVar } from './commands/IVar';
import { IVarEx } from './commands/IVarEx';
import { IWait } from './commands/IWait';
import { preLoadPic } from './commands/preLoadPic';
import { type CommandClass, IEventMaker } from './IEventMaker';

const COMMANDS: Record<number, CommandClass> = {
  [StoryCode.LINE]: IText,
  [StoryCode.TEXT_CHOICE]: ITextDif,
  [StoryCode.TEXT_CHOICE_END]: ITextEnd,
  [StoryCode.AUTO_PLAY]: IAutoPlay,
  [StoryCode.QUICK_PLAY]: IQuickPlay,
  [StoryCode.NOTE]: INotes,
  [StoryCode.TEXT_OPTION]: ITextChoice,
  [StoryCode.HIDE_TEXT_BOXES]: IDisposeText,
  [StoryCode.FLOATING_CONTROLS]: IDFloatButton,
  [StoryCode.REFRESH_SCREEN]: IUpdateUI,
  [StoryCode.BACK_TO_STORY]: IBackGame,
  [StoryCode.CONDITION]: IIF,
  [StoryCode.CONDITION_END]: IIfEnd,
  [StoryCode.LOOP]: ILoop,
  [StoryCode.LOOP_END]: ILoopAboveStart,
  [StoryCode.BUTTON_CHOICE]: IButtonDif,
  [StoryCode.BUTTON_CHOICE_END]: IButtonDifEnd,
  [StoryCode.JUMP]: IJumpStory,
  [StoryCode.CHANGE_VALUE]: IVar,
  [StoryCode.TITLE]: IBackTitle,
  [StoryCode.LEAVE_LOOP]: ILoopBreak,
  [StoryCode.PAUSE]: IWait,
  [StoryCode.ELSE]: IIfChoice,
  [StoryCode.BUTTON_OPTION]: IButtonDifChoose,
  [StoryCode.CHANGE_KEPT_VALUE]: IVarEx,
  [StoryCode.OPEN_SCREEN]: ICallMenu,
  [StoryCode.SET_STRING]: IString,
  [StoryCode.CHANGE_ANY_VALUE]: IAdvData,
  [StoryCode.CONDITIONS]: IIFEx,
  [StoryCode.SAVE_OR_LOAD]: IMustSaveRead,
  [StoryCode.LIFE_LINE]: ILifeLine,
  [StoryCode.CHAT]: IBubbleMode,
  [StoryCode.CHAT_MESSAGE]: ISendBubble,
  [StoryCode.CALL_STORY]: ICallSubStory,
  [StoryCode.WEATHER]: ICWeather,
  [StoryCode.SHAKE]: IShake,
  [StoryCode.FLASH]: IFlash,
  [StoryCode.UNLOCK_MUSIC]: IBGMAdd,
  [StoryCode.UNLOCK_PICTURE]: ICGAdd,
  [StoryCode.PICTURE]: IShowPic,
  [StoryCode.CLEAR_LAYER]: IDisposePic,
  [StoryCode.MOVE_LAYER]: IMovePic,
  [StoryCode.TURN_LAYER]: IRotatePic,
  [StoryCode.PRELOAD]: preLoadPic,
  [StoryCode.OLD_ANIMATION]: IShowDynamicPic,
  [StoryCode.MUSIC]: IStartBGM,
  [StoryCode.EFFECT]: IStartSE,
  [StoryCode.VOICE]: IStartVoice,
  [StoryCode.AMBIENCE]: IStartBGS,
  [StoryCode.FADE_MUSIC]: IFadeBGM,
  [StoryCode.STOP_EFFECT]: IStopSE,
  [StoryCode.STOP_VOICE]: IStopVoice,
  [StoryCode.FADE_AMBIENCE]: IFadeBGS,
  [StoryCode.VIDEO]: IStartVideo,
  [StoryCode.ADVANCED_TEXT_CHOICE]: ITextDifEX,
  [StoryCode.STYLED_TEXT_CHOICE]: ITextDifEX2,
  [StoryCode.CUT]: ISkipStory,
  [StoryCode.LEAVE_SCREEN_FOR_STORY]: ISCUIJumpStory,
  [StoryCode.ANIMATION]: IShowDynamicPic,
};

/** Tells the interpreter which class runs which event of a story file. */
export function registerCommands(): void {
  for (const [code, command] of Object.entries(COMMANDS)) IEventMaker.set(Number(code), command);
}
