import { maskOf, SensitiveTextLength } from '@nembra/design-system';
import { formatTokenQuantity, fromTokenMinimalUnit } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { BalanceRuler } from '~/components/UI/AmountEntry';
import { locale, strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { SendAmountSelectorsIDs } from '../testIds';
import type { Funds } from './readEntry';

type BalanceLineProps = { funds: Funds; units: bigint; symbol: string; toFiatText(value: string): string | undefined };

/** The available balance, and the share of it that the amount uses. */
export function BalanceLine({ funds: { balance, decimals }, units, symbol, toFiatText }: BalanceLineProps) {
  const isHidden = useSelector(selectPrivacyMode);
  const value = balance === undefined ? undefined : fromTokenMinimalUnit(balance, decimals);
  const amount = isHidden ? maskOf(SensitiveTextLength.Short) : value && formatTokenQuantity(value, locale);
  const fiat = value && !isHidden ? toFiatText(value) : undefined;

  return (
    <BalanceRuler
      label={strings('send.balance')}
      value={`${amount ?? '—'} ${symbol}`}
      worth={fiat}
      units={units}
      balance={balance}
      testID={SendAmountSelectorsIDs.BALANCE}
    />
  );
}
