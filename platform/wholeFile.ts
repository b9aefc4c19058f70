import { copyFileSync, existsSync, renameSync, rmSync, writeFileSync } from 'node:fs';

/** Writes a file that is never seen half written: it takes its place when all of it is there. */
export function writeWhole(path: string, content: string | Uint8Array): void {
  const draft = `${path}.${process.pid}.new`;
  try {
    writeFileSync(draft, content);
    renameSync(draft, path);
  } catch (error) {
    // On a full disk it would take what little room is left.
    rmSync(draft, { force: true });
    throw error;
  }
}

/** Keeps a copy of what can't be read, for whoever may find something in it, and says where. */
export function keepAside(path: string, fault: unknown): string {
  let aside = `${path}.broken`;
  for (let count = 2; existsSync(aside); count++) aside = `${path}.broken${count}`;
  try {
    copyFileSync(path, aside);
  } catch (error) {
    rmSync(aside, { force: true });
    throw error;
  }
  console.error(`${path} can't be read (${fault}); it is kept as ${aside}`);
  return aside;
}
