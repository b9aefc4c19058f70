import { execFile } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join, resolve as resolvePath } from 'node:path';
import { fileURLToPath } from 'node:url';
import { AuthorsLine } from '../works/writer/authorsLine';

const repository = fileURLToPath(new URL('..', import.meta.url));
/** "works/inn.ts(6,33): error TS2322: ..." */
const REMARK = /^(.+)\((\d+),\d+\): error TS\d+: (.+)$/;

export interface Remark {
  at: AuthorsLine;
  text: string;
}

export const spelled = ({ at, text }: Remark) => `${at}: ${text}`;

/** What the types say of a work: a setting that nobody knows, a text for a number. The folder is there for its notes. */
export function typeRemarks(file: string, folder: string): Promise<Remark[]> {
  const project = join(folder, 'types.json');
  const compilerOptions = {
    typeRoots: [join(repository, 'node_modules/@types')],
    // Not every author writes types, or uses all that he has.
    noImplicitAny: false,
    noUnusedLocals: false,
  };
  mkdirSync(folder, { recursive: true });
  // The player's entry declares what its pages have beside the language.
  const include = [file, join(repository, 'src/Main.ts')];
  const settings = { extends: join(repository, 'tsconfig.json'), include, compilerOptions };
  writeFileSync(project, JSON.stringify(settings));
  const compiler = join(repository, 'node_modules/typescript/bin/tsc');
  return new Promise(resolve => {
    // It fails where it finds something; without it nothing is said.
    execFile(process.execPath, [compiler, '-p', project, '--pretty', 'false'], (_error, output) => {
      resolve(
        output.split(/\r?\n/).flatMap(text => {
          const [, path, line, remark] = REMARK.exec(text) ?? [];
          return remark ? [{ at: new AuthorsLine(resolvePath(path), Number(line)), text: remark }] : [];
        }),
      );
    });
  });
}
