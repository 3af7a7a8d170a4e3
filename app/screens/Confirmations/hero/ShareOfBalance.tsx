/*
 * Tells how much of the balance a transfer takes, as a bar and a short sentence. ShareOfBalance
 * draws both, and describeShare picks the sentence from the amount, the balance and the max mode.
 */
import { ProgressRuler, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { getPercentOf } from '~/util/amounts';
import type { TokenAmount } from '../amounts/TransferProvider';
import { useMaxValueMode } from '../ConfirmationContext';

/** The sent share of the user's balance. The bar keeps its space while the balance loads. */
export function ShareOfBalance({ transfer, namesAmount }: { transfer: TokenAmount; namesAmount: boolean }) {
  const tw = useTailwind();
  const { maxValueMode } = useMaxValueMode();
  const { amount, amountText, asset, balance } = transfer;
  if (amountText === undefined) return null;
  const share = balance === undefined ? '' : describeShare({ ...transfer, balance }, maxValueMode);
  // The filter drops an empty share, so while the balance loads the amount stands alone without a
  // trailing dot.
  const text = namesAmount ? [`${amountText} ${asset.displayName}`, share].filter(Boolean).join(' · ') : share;
  const isTooMuch = balance !== undefined && amount > balance;
  // An amount above the balance is held at a full bar in the error tone. Otherwise 25n of 100n
  // gives 0.25.
  return (
    <View style={tw('gap-2')}>
      <ProgressRuler
        progress={isTooMuch ? 1 : Number(amount) / Number(balance)}
        fields={10}
        ticksPerField={6}
        tone={isTooMuch ? 'error' : 'primary'}
        isDecoration
      />
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {text || ' '}
      </Text>
    </View>
  );
}

function describeShare(
  { amount, asset, balance, tokenAddress }: TokenAmount & { balance: bigint },
  maxValueMode: boolean,
): string {
  const symbol = asset.displayName;
  // Zero is tested first, so 0n of an empty balance reads as none, not all. With the two checks
  // below it, this also keeps the percentage from dividing by zero.
  if (amount === 0n) return strings('confirm.share.none', { symbol });
  if (amount > balance) return strings('confirm.share.too_much', { symbol });
  if (amount === balance) return strings('confirm.share.all', { symbol });
  // In max mode, coins fall short of the balance by what is kept for the fee. Tokens go on to the
  // percentage.
  if (maxValueMode && !tokenAddress) return strings('confirm.share.all_but_fee', { symbol });
  const percent = getPercentOf(amount, balance);
  // 5n of 1000n is under one percent and gets its own wording, so a real amount is not shown as 0
  // percent.
  return percent < 1
    ? strings('confirm.share.tiny', { symbol })
    : strings('confirm.share.percent', { percent, symbol });
}
