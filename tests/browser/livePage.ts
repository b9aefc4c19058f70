import { Host } from '../../host/Host';
import { pageMachine } from '../../host/page/pageMachine';
import { packageSettings } from '../../src/packageSettings';
import { findText, visibleTexts } from '../kit/visibleTexts';

/** What preview.test.ts looks at: the player as an editor embeds it, in the live preview. */
packageSettings.pageType = 'realview';
packageSettings.startData = { plat: 'h5', project_id: '1' };
const host = await Host.create(pageMachine());
host.install();
await import('../../src/Main');
windowInfo.document = document;
windowInfo.parent = window.parent;
Object.assign(window, {
  texts: () => visibleTexts(host.canvases).map(({ text }) => text),
  find: (text: string) => findText(visibleTexts(host.canvases), text),
});
startRun(270, 480, 'h5');
