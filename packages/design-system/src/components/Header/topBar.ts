/** The bar stands below the phone's status line, or where that would be. */
export const STATUS_LINE = 36;
export const BAR_HEIGHT = 56;

export const barTop = (topInset: number) => Math.max(topInset, STATUS_LINE);
