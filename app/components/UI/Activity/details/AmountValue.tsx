import { type ActivityTokenAmount, tokenToFiatNumber } from '@nembra/activity-formatting';
import { Box, FontWeight, getFigureScale, Text, TextColor, type TextProps, TextVariant } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { selectIsNativeFirst } from '~/selectors/settings';
import type { ActivityAmounts } from '../source/useActivityAmounts';

/** A value with a second one in a quieter colour, beside it or, if the line is too short, below it. */
export function ValuePair({ main, aside, asideProps }: { main?: string; aside?: string; asideProps?: TextProps }) {
  return (
    <Box twClassName="shrink flex-row flex-wrap items-baseline justify-end gap-x-2">
      <Text
        fontWeight={FontWeight.Medium}
        maxFontSizeMultiplier={getFigureScale(main ?? aside)}
        twClassName="shrink text-right"
      >
        {main ?? aside}
      </Text>
      {main && aside ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} {...asideProps}>
          {aside}
        </Text>
      ) : null}
    </Box>
  );
}

/** An amount in fiat and in tokens; the user's setting decides which comes first. */
export function AmountPair({ fiat, native }: { fiat?: string; native?: string }) {
  const isNativeFirst = useSelector(selectIsNativeFirst);
  return isNativeFirst ? <ValuePair main={native} aside={fiat} /> : <ValuePair main={fiat} aside={native} />;
}

/** An amount in the user's currency and in its own unit. */
export function AmountValue({
  amounts,
  token,
  isFee = false,
}: {
  amounts: ActivityAmounts;
  token: Omit<ActivityTokenAmount, 'direction'>;
  isFee?: boolean;
}) {
  const fiat = amounts.formatFiat(tokenToFiatNumber(token, amounts.rates));
  const native = isFee ? amounts.formatFee(token) : amounts.formatToken(token);
  return <AmountPair fiat={fiat} native={native ?? token.symbol} />;
}
