import { formatCompactUsd } from '~/util/amounts';

/** How large a trade has to be, in dollars, before the user hears of it. They are stored: add, never change. */
export const TX_AMOUNT_THRESHOLDS = [100, 1_000, 10_000, 100_000] as const;
export const DEFAULT_TX_AMOUNT_LIMIT = 1_000;

export const formatThreshold = (value: number): string => formatCompactUsd(value);
