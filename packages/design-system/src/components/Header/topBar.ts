/** The minimum distance between the screen's top edge and the bar, even without a status bar. */
export const STATUS_LINE = 36;
export const BAR_HEIGHT = 56;

export const barTop = (topInset: number) => Math.max(topInset, STATUS_LINE);
