import { TextColor } from '@nembra/design-system';

/** A gain is green, a loss is red. */
export const toneOf = (change: number | undefined): TextColor =>
  !change ? TextColor.TextDefault : change > 0 ? TextColor.SuccessDefault : TextColor.ErrorDefault;
