/** A screen's size in pixels. */
interface Screen {
  readonly SCREEN_WIDTH: number;
  readonly SCREEN_HEIGHT: number;
}

/** The scale at which a picture just covers the screen; 1 for a picture without a size. */
export function coverScale({ SCREEN_WIDTH, SCREEN_HEIGHT }: Screen, width: number, height: number): number {
  return width > 0 && height > 0 ? Math.max(SCREEN_WIDTH / width, SCREEN_HEIGHT / height) : 1;
}
