/**
 * A fresh engine behind the player's own entry, with the objects that tests look at. Its modules are not those that
 * a test imports itself.
 */
export async function loadEngine() {
  // Benchmarks run without the test runner, and each has a process for its one engine.
  if (process.env.VITEST) (await import('vitest')).vi.resetModules();
  await import('../../src/Main');
  const [
    { environment },
    { packageSettings },
    { CoreMgr },
    { CoreMgrFun },
    { CoreObserver },
    { coreRegistry },
    { DataStore },
    { ReplayViewData },
    { SaveLoad },
    { RoleStoreRestoreData },
    { NqCommon },
    { PublicWatch },
    { AudioMgr },
    { replaceVTX },
    { VarCompare },
    { PatientCore },
  ] = await Promise.all([
    import('../../src/engine/config/environment'),
    import('../../src/packageSettings'),
    import('../../src/engine/corePack/CoreMgr'),
    import('../../src/engine/corePack/CoreMgrFun'),
    import('../../src/engine/corePack/CoreObserver'),
    import('../../src/engine/corePack/core/coreRegistry'),
    import('../../src/engine/corePack/data/DataStore'),
    import('../../src/engine/corePack/data/ReplayViewData'),
    import('../../src/engine/corePack/SaveLoad/SaveLoad'),
    import('../../src/engine/corePack/roleStore/RoleStoreRestoreData'),
    import('../../src/engine/sal/NqCommon'),
    import('../../src/engine/root/PublicWatch'),
    import('../../src/engine/root/AudioMgr'),
    import('../../src/engine/utils/textCodes'),
    import('../../src/engine/corePack/core/cmdEvent/VarCompare'),
    import('./PatientCore'),
  ]);
  return {
    environment,
    packageSettings,
    CoreMgr,
    CoreMgrFun,
    CoreObserver,
    coreRegistry,
    DataStore,
    ReplayViewData,
    SaveLoad,
    RoleStoreRestoreData,
    NqCommon,
    PublicWatch,
    AudioMgr,
    replaceVTX,
    VarCompare,
    PatientCore,
  };
}

export type Engine = Awaited<ReturnType<typeof loadEngine>>;
