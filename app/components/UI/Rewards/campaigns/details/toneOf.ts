import { TextColor } from '@nembra/design-system';

/** Returns green for a gain and red for a loss. */
export const toneOf = (change: number | undefined): TextColor =>
  !change ? TextColor.TextDefault : change > 0 ? TextColor.SuccessDefault : TextColor.ErrorDefault;
