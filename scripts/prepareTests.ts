import { spawnSync } from 'node:child_process';
import { findBrowser } from './findBrowser';
import { runTool } from './runTool';

function run(command: string, ...args: string[]): boolean {
  return spawnSync(command, args, { stdio: 'inherit' }).status === 0;
}

/** Installs a package where this runs as root on Debian or a relative of it. */
function installOnDebian(name: string): boolean {
  const isDebian = process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0;
  return isDebian && run('apt-get', 'update', '-qq') && run('apt-get', 'install', '-y', '-qq', name);
}

function hasChineseFont(): boolean {
  const answer = spawnSync('fc-list', [':lang=zh', 'family'], { encoding: 'utf8' });
  // Systems without fontconfig (macOS, Windows) bring such a font along.
  return answer.error !== undefined || answer.stdout.trim() !== '';
}

/** Gets a browser and a Chinese font where they are missing. Answers what is still missing, in plain words. */
export function prepareTests(): string[] {
  const missing: string[] = [];
  if (!hasChineseFont() && !installOnDebian('fonts-noto-cjk')) {
    missing.push('No font with Chinese characters. Install one, for example "Noto Sans CJK".');
  }
  const chosen = process.env.BROWSER_PATH;
  if (!hasBrowser() && chosen) missing.push(`There is no browser at ${chosen}, which BROWSER_PATH names.`);
  else if (!hasBrowser() && !getBrowser()) {
    missing.push(
      'No browser for the browser tests. Install Chrome, Chromium or Edge, or name one in BROWSER_PATH.',
    );
  }
  return missing;
}

const hasBrowser = (): boolean => findBrowser() !== undefined;

/** The Debian package, else the test driver's own download. */
function getBrowser(): boolean {
  return (
    (installOnDebian('chromium') && hasBrowser()) ||
    (runTool('playwright-core', 'install', 'chromium') && hasBrowser())
  );
}
