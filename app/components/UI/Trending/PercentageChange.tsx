import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { formatPercent } from '@nembra/primitives';

/** Formats a change as "+1.25%". Hidden when the change is unknown. */
export function PercentageChange({
  value,
  variant = TextVariant.BodySm,
}: {
  value: number | null | undefined;
  variant?: TextVariant;
}) {
  const isKnown = typeof value === 'number' && !Number.isNaN(value);
  const isGain = isKnown && value >= 0;
  return (
    <Text variant={variant} color={isGain ? TextColor.SuccessDefault : TextColor.ErrorDefault}>
      {isKnown ? `${isGain ? '+' : ''}${formatPercent(value, { minimumFractionDigits: 2 })}` : ''}
    </Text>
  );
}
