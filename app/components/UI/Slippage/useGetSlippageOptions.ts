import { formatPercent } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import type { SlippageOption } from './slippageConfig';

type Choices = {
  allowCustomSlippage: boolean;
  slippageOptions: readonly (number | string)[];
  slippage: string | undefined;
  onDefaultOptionPress(option: number | string): () => void;
  onCustomOptionPress?: () => void;
};

/** The options of the slippage buttons. The last one opens the custom value. */
export function useGetSlippageOptions({
  allowCustomSlippage,
  slippageOptions,
  slippage,
  onDefaultOptionPress,
  onCustomOptionPress,
}: Choices): SlippageOption[] {
  const options = slippageOptions.map((option) => ({
    id: String(option),
    label: labelOf(option),
    onPress: onDefaultOptionPress(option),
    selected: String(option) === slippage,
  }));
  if (!allowCustomSlippage || !onCustomOptionPress) return options;
  const selected = Boolean(slippage) && !options.some((option) => option.selected);
  return [
    ...options,
    { id: 'custom-slippage', label: strings('bridge.custom'), onPress: onCustomOptionPress, selected },
  ];
}

function labelOf(option: number | string): string {
  const text = String(option);
  return Number.isNaN(Number.parseFloat(text))
    ? text.charAt(0).toUpperCase() + text.slice(1).toLowerCase()
    : formatPercent(Number.parseFloat(text), { maximumFractionDigits: 5 });
}
