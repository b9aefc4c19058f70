// The engine with the objects that tests look at.
import '../../src/Main';

export { environment } from '../../src/engine/config/environment';
export { CoreMgr } from '../../src/engine/corePack/CoreMgr';
export { CoreMgrFun } from '../../src/engine/corePack/CoreMgrFun';
export { CoreObserver } from '../../src/engine/corePack/CoreObserver';
export { VarCompare } from '../../src/engine/corePack/core/cmdEvent/VarCompare';
export { coreRegistry } from '../../src/engine/corePack/core/coreRegistry';
export { recordWithScenes } from '../../src/engine/corePack/coreReports';
export { CustomFunc } from '../../src/engine/corePack/customMenuUI/func/CustomFunc';
export { BakcStoreView } from '../../src/engine/corePack/customMenuUI/menuViews/BackStoreView';
export { ErrorNetworkView } from '../../src/engine/corePack/customUI/ErrorNetworkView';
export { DataStore } from '../../src/engine/corePack/data/DataStore';
export { ProjectMgr } from '../../src/engine/corePack/data/ProjectMgr';
export { ReplayViewData } from '../../src/engine/corePack/data/ReplayViewData';
export { choicePoints } from '../../src/engine/corePack/ending/storeBack/choicePoints';
export { RoleStoreRestoreData } from '../../src/engine/corePack/roleStore/RoleStoreRestoreData';
export { SaveLoad } from '../../src/engine/corePack/SaveLoad/SaveLoad';
export { GloablData } from '../../src/engine/decodeChapterData/GloablData';
export { AudioMgr } from '../../src/engine/root/AudioMgr';
export { PublicWatch } from '../../src/engine/root/PublicWatch';
export { NqCommon } from '../../src/engine/sal/NqCommon';
export { replaceVTX } from '../../src/engine/utils/textCodes';
export { packageSettings } from '../../src/packageSettings';
export { SysMainManager } from '../../src/systemPack/mainManager/SysMainManager';
export { SceneData } from '../../src/systemPack/SceneData';
export { SystemLog } from '../../src/systemPack/tool/SystemLog';
export { PatientCore } from './PatientCore';
