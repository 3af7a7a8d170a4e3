import type { SlippageConfig } from './slippageConfig';

/** Whether the entered slippage is outside the limits. The sheet handles text that is not a number. */
export function useShouldDisableCustomSlippageConfirm({
  inputAmount,
  slippageConfig: { min_amount, max_amount, lower_allowed_slippage_threshold, upper_allowed_slippage_threshold },
}: {
  inputAmount: string;
  slippageConfig: SlippageConfig;
}): boolean {
  const value = Number(inputAmount);
  const [lower, upper] = [lower_allowed_slippage_threshold, upper_allowed_slippage_threshold];
  return (
    value > max_amount ||
    value < min_amount ||
    (upper !== undefined && (value > upper.value || (upper.inclusive && value === upper.value))) ||
    (lower !== undefined && (value < lower.value || (lower.inclusive && value === lower.value)))
  );
}
