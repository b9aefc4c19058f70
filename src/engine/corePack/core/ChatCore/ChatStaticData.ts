const DESIGN_WIDTH = 1080;
const DESIGN_HEIGHT = 1920;

/** The chat's measures: the canvas as the player was started on it, in pixels. They stay for the whole run. */
export class ChatStaticData {
  static W = 0;
  static H = 0;
  /** Design pixels to screen pixels, for ways that follow the screen's width or height alone. */
  static SCALE_X = 0;
  static SCALE_Y = 0;

  /** Takes the size with which a start begins. */
  static reset(): void {
    const { width, height } = windowInfo;
    ChatStaticData.W = width;
    ChatStaticData.H = height;
    ChatStaticData.SCALE_X = width / DESIGN_WIDTH;
    ChatStaticData.SCALE_Y = height / DESIGN_HEIGHT;
  }
}
