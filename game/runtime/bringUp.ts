import { registerCommands } from '../interpreter/registerCommands';
import { LoadAssets } from '../loading/LoadAssets';
import { SAddictionPrevention } from '../overlays/SAddictionPrevention';
import { OperationFrame } from '../saves/OperationFrame';
import { SBGM } from '../screens/SBGM';
import { SCG } from '../screens/SCG';
import { SCUI } from '../screens/SCUI';
import { SMenu } from '../screens/SMenu';
import { SReplay } from '../screens/SReplay';
import { SSavefile } from '../screens/SSavefile';
import { SStart } from '../screens/SStart';
import { SSystem } from '../screens/SSystem';
import { STitle } from '../screens/STitle';
import { TempSCG } from '../screens/TempSCG';
import { Account } from '../services/Account';
import { CloudProxy } from '../services/CloudProxy';
import { ServerAjax } from '../services/ServerAjax';
import { MallProxy } from '../shop/MallProxy';
import { SGameMall } from '../shop/SGameMall';
import { SGameNewMall } from '../shop/SGameNewMall';
import { CRotate } from '../stage/CRotate';
import { type Runtime, rt } from './globals';
import { higher } from './higher';
import { stopSpeedRead } from './input';
import { SGame } from './SGame';
import { scenes } from './scenes';
import { backToMainMenu, exitGame } from './start';
import { Utils } from './Utils';

/** Puts together what the modules can't import from each other. */
export function bringUp(): void {
  registerCommands();
  Object.assign(higher, { backToMainMenu, exitGame, stopSpeedRead });
  Object.assign(scenes, { LoadAssets, SAddictionPrevention, SGame, SGameMall, SGameNewMall, SStart, STitle });
  Object.assign(scenes, { SBGM, SCG, SCUI, SMenu, SReplay, SSavefile, SSystem, TempSCG });
  onFirstUse('utils', () => new Utils());
  onFirstUse('operationFrame', () => new OperationFrame());
  onFirstUse('account', () => new Account());
  onFirstUse('serverAjax', () => new ServerAjax());
  onFirstUse('crotate', () => new CRotate());
  onFirstUse('mallProxy', () => new MallProxy());
  onFirstUse('cloudProxy', () => new CloudProxy());
}

/** A service lives from the moment when somebody needs it until the next start. */
function onFirstUse<K extends keyof Runtime>(name: K, make: () => Runtime[K]): void {
  let service: Runtime[K] | undefined;
  const get = () => {
    service ??= make();
    return service;
  };
  Object.defineProperty(rt, name, { get, configurable: true, enumerable: true });
}
