import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { formatPercent } from '@nembra/primitives';

/** "+1.25%". Nothing where no change is known. */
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
