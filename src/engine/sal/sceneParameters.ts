import type { SceneParameter } from './SYSInterface';

/** What a scene is opened with, by the story or by another scene's script. */
export interface SceneArguments {
  /** 0 or absent: a scene of the work; 1: a shop of the platform; 2: a scene above the story's own buttons. */
  isSys?: number;
  sceneCode: string | number;
  /** For each parameter a variable's key, or the value itself where `paramsInCustom` says so. */
  paramsInKeys?: string[];
  paramsInCustom?: unknown[];
  paramsInItem?: (SceneParameter['paramsInItem'] | null | undefined)[];
  /** Variables that take what the scene hands back; an empty one takes nothing. */
  paramsOutKeys?: string[];
}

const NOT_BOUND = { syncUpdate: 0 };

/** A record for each parameter. `read` knows the variables of whoever opens the scene. */
export function sceneParameters(
  { paramsInKeys, paramsInCustom, paramsInItem }: SceneArguments,
  read: (key: string, isPlainValue: boolean) => Pick<SceneParameter, 'key' | 'value'>,
): SceneParameter[] {
  return (paramsInKeys ?? []).map((key, at) => {
    const isPlainValue = Boolean(paramsInCustom?.[at]);
    const binding = isPlainValue ? undefined : paramsInItem?.[at];
    return { ...read(key, isPlainValue), paramsInItem: binding ?? NOT_BOUND };
  });
}
