/** The shapes of a chapter's script file. Commands type the arguments that they read themselves. */

// biome-ignore lint/suspicious/noExplicitAny: each command class knows the arguments of its code
export type CommandArguments = Record<string, any>;

export interface CommandRecord {
  code: number;
  argv: CommandArguments;
  /** The command's name as the authoring tool writes it. */
  cmd_key?: string;
  /** "addtionEvent": the line is empty and only carries the side commands of its node. */
  cmd_type_ver?: string;
  sid?: string;
  pc_desktop_data?: Record<string, unknown>;
}

/** One node: a main command and the side commands around it. */
export interface NodeEntry {
  s_id: string;
  /** The authoring tool's own id of the node. */
  i_id?: string;
  cmd_event?: CommandRecord | null;
  cmd_list?: CommandRecord[] | null;
}

/** An option of a choice, condition or loop; for a loop the one option is its body. */
export interface OptionEntry {
  i_id?: string;
  title?: string;
  sequence_list: NodeEntry[];
  [field: string]: unknown;
}

/** The mode of a chapter, with the settings of that mode. */
export interface ChapterExpression {
  /** 1 chat, 2 half-body, 3 bust, 4 picture book, 5 phone call, 6 article. */
  s_id: number;
  [setting: string]: unknown;
}

export interface ChapterDetail {
  chapter_id: string;
  data_ver?: number;
  /** 0 start, 1 normal, 2 ending, 3 child. */
  chapter_type: number;
  chapter_expression: ChapterExpression;
  chapter_bg_image?: string;
  cmd_sequence_list: NodeEntry[];
  /** Chat only: messages of earlier chapters, oldest first. */
  cmd_sequence_list_history?: NodeEntry[];
}
