import { embeddingOrigin, type WindowMessage } from '../../../preview/embedding';

/** An order of the editor's page. */
export interface EditorCommand {
  funcName?: string;
  data?: unknown;
}

/** The order in a message: a JSON text, or a record in its `data`. Only the editor's page gives orders. */
export function editorCommand({ origin, data }: WindowMessage): EditorCommand | null | undefined {
  if (!origin || origin !== embeddingOrigin()) return undefined;
  try {
    return typeof data === 'string' ? JSON.parse(data) : (data as { data?: EditorCommand } | null)?.data;
  } catch {
    return undefined;
  }
}
