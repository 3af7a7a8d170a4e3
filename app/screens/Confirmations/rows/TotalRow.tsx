import { BigNumber } from 'bignumber.js';
import { locale, strings } from '~/locales/i18n';
import { formatAmountMaxPrecision, roundAmount } from '~/util/amounts';
import type { TokenAmount } from '../amounts/TransferProvider';
import { useFiatFormatter } from '../amounts/useFiatFormatter';
import { toCoins, useNativeCurrency } from '../amounts/useNativeCurrency';
import { useFeeCalculations } from '../fees/useFeeCalculations';
import { useTransactionMetadataOrThrow } from '../request/useTransactionMetadataRequest';
import { ConfirmationRowComponentIDs } from '../testIds';
import { InfoRow } from './InfoRow';
import { CostValue } from './InfoValue';

/** The total cost: the amount plus the estimated fee. */
export function TotalRow({ transfer }: { transfer: TokenAmount }) {
  const transaction = useTransactionMetadataOrThrow();
  const { estimatedFeeWei, estimatedFeeNative, maxFeeWei } = useFeeCalculations(transaction);
  const { symbol, fiatRate } = useNativeCurrency(transaction.chainId);
  const formatFiat = useFiatFormatter({ fractionDigits: 2 });
  const { amountText, asset, balance, fiatValue, tokenAddress } = transfer;
  if (!amountText || transaction.isGasFeeSponsored || transaction.selectedGasFeeToken) return null;

  const value = toCoins(BigInt(transaction.txParams.value ?? 0));
  const coins = value.plus(toCoins(estimatedFeeWei));
  // Adds the rounded fee of the fee row, so that the figures on the screen add up. Only where this would exceed the
  // balance, as for a maximum payment, it is capped at the highest possible fee.
  const roundedCoins = value.plus(roundAmount(toCoins(estimatedFeeWei)));
  const isAffordable = !tokenAddress && balance !== undefined && roundedCoins.lte(toCoins(balance));
  const shownCoins = isAffordable ? roundedCoins : BigNumber.min(roundedCoins, value.plus(toCoins(maxFeeWei)));
  const coinsText = value.isZero() ? estimatedFeeNative : `${formatAmountMaxPrecision(locale, shownCoins)} ${symbol}`;
  const tokenFiat = tokenAddress ? fiatValue : new BigNumber(0);
  const fiat = tokenFiat && fiatRate?.times(coins).plus(tokenFiat);
  return (
    <InfoRow label={strings('confirm.label.total')} testID={ConfirmationRowComponentIDs.TOTAL}>
      <CostValue
        fiat={fiat && formatFiat(fiat)}
        native={tokenAddress ? `${amountText} ${asset.displayName} + ${coinsText}` : coinsText}
      />
    </InfoRow>
  );
}
