import { findSourceMap, SourceMap, type SourceMapPayload } from 'node:module';

/** A file, a line and a column as stack traces write them. */
const PLACE = /([^\s()]+):(\d+):(\d+)/g;

/** The maps of the scripts that were built here; each is read when the first error asks for it. */
const maps = new Map<string, () => SourceMap>();

/** Lets stack traces name the files and lines of the source in place of a script that was built from it. */
export function traceToSource(script: string, payload: SourceMapPayload): void {
  if (maps.size === 0) nameSources();
  let map: SourceMap | undefined;
  maps.set(script, () => (map ??= new SourceMap(payload)));
}

function nameSources(): void {
  // Vitest's, which knows the lines of the tests; outside of it there is none, and Node knows them.
  const { prepareStackTrace } = Error;
  Error.prepareStackTrace = (error, frames) => {
    const trace: string = prepareStackTrace?.(error, frames) ?? [error, ...frames].join('\n    at ');
    return trace.replace(PLACE, sourceOf);
  };
}

function sourceOf(place: string, file: string, line: string, column: string): string {
  const map = maps.get(file)?.() ?? findSourceMap(file);
  const entry = map?.findEntry(Number(line) - 1, Number(column) - 1);
  if (!entry || !('originalSource' in entry)) return place;
  return `${entry.originalSource}:${entry.originalLine + 1}:${entry.originalColumn + 1}`;
}
