import { formatPercent as write } from '@nembra/primitives';

/** "3.1%" for a rate in percent. */
export const formatPercent = (percent: number | string, fixed = 1): string =>
  write(Number(percent), { minimumFractionDigits: fixed, maximumFractionDigits: fixed });
