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
  100: IText,
  101: ITextDif,
  102: ITextEnd,
  103: IAutoPlay,
  104: IQuickPlay,
  107: INotes,
  108: ITextChoice,
  109: IDisposeText,
  112: IDFloatButton,
  150: IUpdateUI,
  151: IBackGame,
  200: IIF,
  201: IIfEnd,
  202: ILoop,
  203: ILoopAboveStart,
  204: IButtonDif,
  205: IButtonDifEnd,
  206: IJumpStory,
  207: IVar,
  208: IBackTitle,
  209: ILoopBreak,
  210: IWait,
  211: IIfChoice,
  212: IButtonDifChoose,
  213: IVarEx,
  214: ICallMenu,
  215: IString,
  216: IAdvData,
  217: IIFEx,
  218: IMustSaveRead,
  219: ILifeLine,
  220: IBubbleMode,
  221: ISendBubble,
  251: ICallSubStory,
  301: ICWeather,
  302: IShake,
  303: IFlash,
  307: IBGMAdd,
  308: ICGAdd,
  400: IShowPic,
  401: IDisposePic,
  402: IMovePic,
  404: IRotatePic,
  405: preLoadPic,
  406: IShowDynamicPic,
  501: IStartBGM,
  502: IStartSE,
  503: IStartVoice,
  504: IStartBGS,
  505: IFadeBGM,
  506: IStopSE,
  507: IStopVoice,
  508: IFadeBGS,
  600: IStartVideo,
  1010: ITextDifEX,
  1011: ITextDifEX2,
  2062: ISkipStory,
  2063: ISCUIJumpStory,
  4062: IShowDynamicPic,
};

/** Tells the interpreter which class runs which event of a story file. */
export function registerCommands(): void {
  for (const [code, command] of Object.entries(COMMANDS)) IEventMaker.set(Number(code), command);
}
