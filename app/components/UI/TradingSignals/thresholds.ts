import { formatCompactUsd } from '~/util/amounts';

/**
 * Minimum size of a trade, in dollars, for a notification. These values are stored: add new ones, never change old
 * ones.
 */
export const TX_AMOUNT_THRESHOLDS = [100, 1_000, 10_000, 100_000] as const;
export const DEFAULT_TX_AMOUNT_LIMIT = 1_000;

export const formatThreshold = (value: number): string => formatCompactUsd(value);
