import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { ONButton } from '../display/ONButton';
import { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';

const LEVEL = 110_000;
const LINES = ['您的APP版本过低，可能会导致无法', '在线看，为避免影响正常体验，', '请更新APP后再试~'];
const BOX = { width: 360, height: 260 };
const BUTTON = { width: 145, height: 46 };

/** Tells the reader that his app is too old. */
export function showVersionNotice(): void {
  const { gGameWidth: width, gGameHeight: height } = rt;
  const notice = new OContainer(width, height);
  notice.parent = rt.g;
  notice.setIndex(LEVEL);
  const mask = new OBitmap(paths.autoSaveMaskPath);
  notice.addChild(mask);
  mask.setSize(width, height);
  mask.setBlockTouch(true);
  const box = new OBitmap(paths.autoSaveBgPath);
  notice.addChild(box);
  box.setSizeGrid([10, 10, 52, 10], BOX.width, BOX.height);
  box.setPosition((width - BOX.width) / 2, (height - BOX.height) / 2);
  let y = height / 2 - 52;
  for (const line of LINES) {
    const text = new OText(line);
    text.setColor(host.SALColor(0, 0, 0, 255));
    text.setPosition((width - text.textWidth) / 2, y);
    notice.addChild(text);
    y += Math.round(text.textHeight * 1.2);
  }
  const button = new ONButton(paths.autoSaveJxPath, paths.autoSaveJxPath, '好的');
  button.setTextSize(18);
  button.setTextColor(host.SALColor(255, 255, 255, 255));
  button.setPosition((width - BUTTON.width) / 2, (height + BOX.height) / 2 - BUTTON.height - 20);
  button.addClick(() => notice.dispose());
  notice.addChild(button);
}
