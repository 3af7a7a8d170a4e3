import { BigNumber } from 'bignumber.js';
import { locale, strings } from '~/locales/i18n';
import { DEFAULT_PRECISION, formatAmountMaxPrecision } from '~/util/amounts';
import type { TokenAmount } from '../amounts/TransferProvider';
import { useFiatFormatter } from '../amounts/useFiatFormatter';
import { toCoins, useNativeCurrency } from '../amounts/useNativeCurrency';
import { useFeeCalculations } from '../fees/useFeeCalculations';
import { useTransactionMetadataOrThrow } from '../request/useTransactionMetadataRequest';
import { ConfirmationRowComponentIDs } from '../testIds';
import { InfoRow } from './InfoRow';
import { InfoValue } from './InfoValue';

/** All that leaves: the amount and the estimated fee. */
export function TotalRow({ transfer }: { transfer: TokenAmount }) {
  const transaction = useTransactionMetadataOrThrow();
  const { estimatedFeeWei } = useFeeCalculations(transaction);
  const { symbol, fiatRate } = useNativeCurrency(transaction.chainId);
  const formatFiat = useFiatFormatter();
  const { amountText, asset, fiatValue, tokenAddress } = transfer;
  if (!amountText || transaction.isGasFeeSponsored || transaction.selectedGasFeeToken) return null;

  const coins = toCoins(BigInt(transaction.txParams.value ?? 0) + estimatedFeeWei);
  // Rounded up, so that it never reads as less than the amount above it.
  const coinsText = `${formatAmountMaxPrecision(locale, coins.decimalPlaces(DEFAULT_PRECISION, BigNumber.ROUND_UP))} ${symbol}`;
  const tokenFiat = tokenAddress ? fiatValue : new BigNumber(0);
  const fiat = tokenFiat && fiatRate?.times(coins).plus(tokenFiat);
  return (
    <InfoRow label={strings('confirm.label.total')} testID={ConfirmationRowComponentIDs.TOTAL}>
      <InfoValue
        primary={fiat && formatFiat(fiat)}
        secondary={tokenAddress ? `${amountText} ${asset.displayName} + ${coinsText}` : coinsText}
      />
    </InfoRow>
  );
}
