/** An event of the scenes' own language, as scripts hold it. */
export interface ScriptRecord<Arguments = EventArguments> {
  cmd_event: {
    code: number;
    /** The command's name, such as "set_var". */
    cmd_key?: string;
    argv: Arguments;
    /** 1 when the event is switched off. */
    invalid?: unknown;
  };
  s_id?: unknown;
  i_id?: unknown;
}

/** The arguments by which events lead to other events; each event describes its own beside its class. */
export interface EventArguments {
  /** The branches of a condition: what happens when it holds, and when not. */
  data?: { sequence_list?: ScriptRecord[] }[];
  /** The body of a loop. */
  scripts?: ScriptRecord[];
  sceneCode?: string | number;
  functionIndex?: string | number;
  attributeValue?: unknown;
  /** The event list to be called. */
  id?: string | number;
  [name: string]: unknown;
}

/** What scenes and showcases run by themselves. */
export interface LifeScripts {
  /** Before there is a layout. */
  scripts_before_ui?: ScriptRecord[];
  /** Once the layout is complete. */
  scripts_init?: ScriptRecord[];
  /** Again and again, once a frame. */
  scripts_update?: ScriptRecord[];
  /** Showcases only: when their inputs have changed. */
  scripts_follow_parameters?: ScriptRecord[];
}

/** A list of events with a name: the member that `eventsName` names holds the events. */
export interface EventGroup {
  id?: string | number;
  /** Absent in older works, where every member but `id`, `type` and `params` is a list of its own. */
  eventsName?: string;
  [member: string]: unknown;
}

/** How authors call the variables of a scene, a showcase or a function: by kind and slot. */
export type VariableNames = Partial<
  Record<'int' | 'string' | 'list' | 'obj', Record<string, { alias?: string }>>
>;

export interface SceneEntry {
  /** The code by which a scene is opened; a number and its text are the same. */
  index: string | number;
  scene_code: {
    ui: {
      /** The layout: Base64 of percent-encoded markup. */
      content: string;
      /** The colour of the screen beside the scene. */
      theme?: { backgroundColor?: string };
    };
    scripts?: LifeScripts;
    event_lib?: EventGroup[];
    params?: {
      /** The scene's variables that take what it is opened with, by position. */
      in_key?: string[];
      in?: { type?: string; default_value?: string }[];
      /** The variables that it hands back when it closes. */
      out_key?: string[];
    };
    variables_area?: VariableNames;
    /** With `model` 1 the scene below stands still meanwhile. */
    property?: { resolution?: string; model?: number };
  };
}

export interface FunctionEntry {
  func_index: string | number;
  alias?: string;
  params?: { in_key?: string[]; out_key?: string[] };
  scripts?: ScriptRecord[];
  variables_area?: VariableNames;
}

/** A layout with a life of its own, which scenes and lists place as often as they like. */
export interface ShowcaseEntry {
  alias: string;
  /** Its layout, in the form of a scene's. */
  content: string;
  scripts?: LifeScripts;
  event_lib?: EventGroup[];
  variables_area?: VariableNames;
  params_1?: { in_key?: string[] };
}

export interface LayoutLibrary {
  include_layout?: ShowcaseEntry[];
}

/** A table of constants. Each level carries its payload in `data`. */
export interface ConstantLibrary {
  data: ConstantRow[];
}

export interface ConstantRow {
  ID?: unknown;
  /** The fields, by name or in a list. */
  data: Record<string, { data: unknown }>;
}

/** What a work holds for the system package: libraries of its own scenes, and of the system's. */
export interface SystemPackageData {
  w_index?: number;
  project_id?: string;
  /** An empty object where there is no data at all. */
  constant_lib: ConstantLibrary[] | Record<string, never>;
  scene_lib: SceneEntry[];
  xml_lib: LayoutLibrary;
  function_lib: FunctionEntry[];
  sys_constant_lib: ConstantLibrary[];
  sys_scene_lib: SceneEntry[];
  sys_xml_lib: LayoutLibrary;
  sys_function_lib: FunctionEntry[];
}
