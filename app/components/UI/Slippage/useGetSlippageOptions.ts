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

/** What the buttons offer; the last one leads to a value of one's own. */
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
