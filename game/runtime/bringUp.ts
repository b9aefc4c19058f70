/*
 * Fills three shared objects at run time, so that code reaches functions, screens and services
 * through them instead of importing their modules. One call copies the functions into `higher` and
 * the screen classes into `scenes`, then gives `rt` a getter for each service. Reading such a
 * property makes the service if need be and hands out the same one until the next call.
 */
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
import { rt, type Services } from './globals';
import { type Higher, higher } from './higher';
import { stopSpeedRead } from './input';
import { SGame } from './SGame';
import { scenes } from './scenes';
import { backToMainMenu, exitGame } from './start';
import { Utils } from './Utils';

const functions: Higher = { backToMainMenu, exitGame, stopSpeedRead };

const screens: typeof scenes = {
  LoadAssets,
  SAddictionPrevention,
  SBGM,
  SCG,
  SCUI,
  SGame,
  SGameMall,
  SGameNewMall,
  SMenu,
  SReplay,
  SSavefile,
  SStart,
  SSystem,
  STitle,
  TempSCG,
};

/**
 * The mapped type demands a maker for each key of `Services`: a service that is added there and
 * forgotten here doesn't compile.
 */
const services: { [K in keyof Services]: () => Services[K] } = {
  utils: () => new Utils(),
  operationFrame: () => new OperationFrame(),
  account: () => new Account(),
  serverAjax: () => new ServerAjax(),
  crotate: () => new CRotate(),
  mallProxy: () => new MallProxy(),
  cloudProxy: () => new CloudProxy(),
};

/** Puts together what the modules can't import from each other. */
export function bringUp(): void {
  registerCommands();
  Object.assign(higher, functions);
  Object.assign(scenes, screens);
  for (const [name, make] of Object.entries(services)) onFirstUse(name, make);
}

/** A service lives from the moment when somebody needs it until the next start. */
function onFirstUse(name: string, make: () => unknown): void {
  let service: unknown;
  const get = () => {
    // A constructor that throws leaves `service` undefined, so the next read tries again.
    service ??= make();
    return service;
  };
  // `configurable` lets a later call define the name again with an empty `service`; without it the
  // second definition would throw a TypeError. There is no setter, so assigning to `rt.utils`
  // throws in a module.
  Object.defineProperty(rt, name, { get, configurable: true, enumerable: true });
}
