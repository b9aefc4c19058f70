/** Backgrounds and illustrations of this size fill the screen; what is larger can be panned over. */
export const PICTURE_WIDTH = 1200;
export const PICTURE_HEIGHT = 1800;

/**
 * Figures on the stage: in the middle of the picture is the middle of the screen, and speakers are drawn so large that
 * 1440 pixels fill its height. Listeners are smaller; the rest of the height keeps their lower edge off the screen.
 */
export const FIGURE_WIDTH = 810;
export const FIGURE_HEIGHT = 1800;

/** The main character in her box: twice the size in which she is shown. */
export const PORTRAIT_WIDTH = 456;
export const PORTRAIT_HEIGHT = 660;
/** The lower corners are those of the frame behind it. */
const CORNER = 52;
export const PORTRAIT_OUTLINE = `M0 0H${PORTRAIT_WIDTH}V${PORTRAIT_HEIGHT - CORNER}q0 ${CORNER}-${CORNER} ${CORNER}H${CORNER}q-${CORNER} 0-${CORNER}-${CORNER}z`;
