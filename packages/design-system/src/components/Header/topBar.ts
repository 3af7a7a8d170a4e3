/** The height of the phone's status bar, which is kept free above the bar. */
export const STATUS_LINE = 36;
export const BAR_HEIGHT = 56;

export const barTop = (topInset: number) => Math.max(topInset, STATUS_LINE);
