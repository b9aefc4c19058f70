/**
 * Figures on the stage: in the middle of the picture is the middle of the screen, and speakers are drawn so large that
 * 1440 pixels fill its height. Listeners are smaller; the rest of the height keeps their lower edge off the screen.
 */
export const FIGURE_WIDTH = 810;
export const FIGURE_HEIGHT = 1800;
