/** The quote decides the slippage. */
export const AUTO_SLIPPAGE_VALUE = 'auto';

export const DEFAULT_SLIPPAGE_OPTIONS: readonly (number | string)[] = [AUTO_SLIPPAGE_VALUE, 0.5, 2];

type Threshold = { value: number; inclusive: boolean };

/** All in percent. */
export type SlippageConfig = {
  min_amount: number;
  max_amount: number;
  lower_allowed_slippage_threshold?: Threshold;
  upper_allowed_slippage_threshold?: Threshold;
};

/** Limits for a custom slippage. With no slippage at all, almost every trade would fail in the next block. */
export const slippageConfig: SlippageConfig = {
  min_amount: 0,
  max_amount: 50,
  lower_allowed_slippage_threshold: { value: 0, inclusive: true },
};

/** Above this the sheet shows a warning. */
export const HIGH_SLIPPAGE = 5;

export type SlippageOption = { id: string; label: string; onPress: () => void; selected: boolean };
