import { Host } from '../../host/Host';
import { pageMachine } from '../../host/page/pageMachine';
import { showParts } from './sceneParts';

/** What scene.test.ts looks at: the same parts on a page's canvas, with or without WebGL, or twice as fine. */
const mode = location.hash.slice(1);
const machine = { ...pageMachine(), webgl: mode !== 'canvas', density: mode === 'fine' ? 2 : 1 };
const host = await Host.create(machine);
const canvas = host.api.SAL_getCanvas('scene', false, 300, 240);
showParts(host.api, canvas, machine.createCanvas);
Object.assign(document.body.style, { margin: '0' });
Object.assign(window, { host: host.api, machine, canvas });
setTimeout(() => console.log('ready'), 500);
