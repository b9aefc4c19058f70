/** Phones can be held to one side; desktops refuse. */
interface TurningScreen {
  lock?(orientation: 'landscape' | 'portrait'): Promise<void>;
}

export const isFullScreen = () => document.fullscreenElement !== null;

/** The whole page fills the screen, so that the work keeps its proportion; a phone turns to how the work lies. */
export async function setFullScreen(isFull: boolean, isWide: boolean): Promise<void> {
  if (isFull === isFullScreen()) return;
  if (!isFull) {
    await document.exitFullscreen();
    return;
  }
  await document.documentElement.requestFullscreen();
  const { orientation } = screen as { orientation?: TurningScreen };
  await orientation?.lock?.(isWide ? 'landscape' : 'portrait').catch(() => {});
}
