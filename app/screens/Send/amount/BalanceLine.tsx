import {
  maskOf,
  ProgressRuler,
  SensitiveTextLength,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity, fromTokenMinimalUnit } from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { locale, strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { SendAmountSelectorsIDs } from '../testIds';
import type { Funds } from './readEntry';

type BalanceLineProps = { funds: Funds; units: bigint; symbol: string; toFiatText(value: string): string | undefined };

/** What there is to send, and how much of it the amount takes. */
export function BalanceLine({ funds: { balance, decimals }, units, symbol, toFiatText }: BalanceLineProps) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const value = balance === undefined ? undefined : fromTokenMinimalUnit(balance, decimals);
  const amount = isHidden ? maskOf(SensitiveTextLength.Short) : value && formatTokenQuantity(value, locale);
  const fiat = value && !isHidden ? toFiatText(value) : undefined;
  const isTooMuch = balance !== undefined && units > balance;

  return (
    <View style={tw('gap-2 pb-2')}>
      <View style={tw('flex-row justify-between gap-4')}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('send.balance')}
        </Text>
        <Text variant={TextVariant.BodySm} testID={SendAmountSelectorsIDs.BALANCE} twClassName="shrink text-right">
          {`${amount ?? '—'} ${symbol}`}
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {fiat ? ` ${fiat}` : ''}
          </Text>
        </Text>
      </View>
      <ProgressRuler
        progress={isTooMuch ? 1 : Number(units) / Number(balance)}
        ticksPerField={16}
        tone={isTooMuch ? 'error' : 'primary'}
        isDecoration
      />
    </View>
  );
}
