import { Host } from '../../host/Host';
import type { Device } from '../../host/Machine';
import { pageMachine } from '../../host/page/pageMachine';
import { pageDevice } from '../pageDevice';
import { byId } from './byId';

/** Runs the functions of testMX.js on a host in this page, and shows what the host and the app are told. */

/** Canvas pixels: works are drawn for this screen. */
const SCREEN = { width: 1080, height: 1920 };

const told = byId('log');
const tell = (line: string) => told.append(`${line}\n`);

const device: Device = {
  ...pageDevice,
  message: (type, data) => {
    tell(`${type} ${JSON.stringify(data)}`);
    return pageDevice.message?.(type, data);
  },
};
const host = await Host.create({ ...pageMachine({ parent: byId('screen'), device }), log: tell });
host.install();

const functions = globalThis as unknown as Record<string, (width: number, height: number) => void>;
for (const button of document.querySelectorAll('button')) {
  button.addEventListener('click', () => {
    for (const canvas of [...host.canvases]) canvas.destroy();
    told.textContent = '';
    functions[button.textContent](SCREEN.width, SCREEN.height);
  });
  button.disabled = false;
}
