import { areAddressesEqual } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { NATIVE_TOKEN_ADDRESS } from '~/constants/tokens';
import { locale, strings } from '~/locales/i18n';
import { formatAmountMaxPrecision, formatSum, roundAmount } from '~/util/amounts';
import { calcTokenAmount } from '~/util/transactions';
import type { TokenAmount } from '../amounts/TransferProvider';
import { useFiatFormatter } from '../amounts/useFiatFormatter';
import { toCoins, useNativeCurrency } from '../amounts/useNativeCurrency';
import { useFeeCalculations } from '../fees/useFeeCalculations';
import { type GasFeeTokenEntry, useSelectedGasFeeToken } from '../fees/useGasFeeToken';
import { useTransactionMetadataOrThrow } from '../request/useTransactionMetadataRequest';
import { ConfirmationRowComponentIDs } from '../testIds';
import { InfoRow } from './InfoRow';
import { CostValue } from './InfoValue';

/** The total cost: the amount plus the estimated fee. */
export function TotalRow({ transfer }: { transfer: TokenAmount }) {
  const { isGasFeeSponsored, selectedGasFeeToken } = useTransactionMetadataOrThrow();
  const feeToken = useSelectedGasFeeToken();
  if (!transfer.amountText || isGasFeeSponsored || (selectedGasFeeToken && !feeToken)) return null;
  return (
    <InfoRow label={strings('confirm.label.total')} testID={ConfirmationRowComponentIDs.TOTAL}>
      {feeToken ? <TotalWithFeeToken transfer={transfer} fee={feeToken} /> : <TotalWithCoins transfer={transfer} />}
    </InfoRow>
  );
}

/** Adds a fee that is paid in a token. Its amount is fixed, so the sum is exact. */
function TotalWithFeeToken({ transfer, fee }: { transfer: TokenAmount; fee: GasFeeTokenEntry }) {
  const formatFiat = useFiatFormatter({ fractionDigits: 2 });
  const { amount, amountText, asset, fiatValue, tokenAddress = NATIVE_TOKEN_ADDRESS } = transfer;
  const sum = calcTokenAmount(amount + BigInt(fee.amount), fee.decimals);
  const native = areAddressesEqual(tokenAddress, fee.tokenAddress)
    ? `${formatSum(locale, sum)} ${asset.displayName}`
    : `${amountText} ${asset.displayName} + ${fee.amountFormatted} ${fee.symbol}`;
  const fiat = fee.fiatValue && fiatValue?.plus(fee.fiatValue);
  return <CostValue fiat={fiat && formatFiat(fiat)} native={native} />;
}

function TotalWithCoins({ transfer }: { transfer: TokenAmount }) {
  const transaction = useTransactionMetadataOrThrow();
  const { estimatedFeeWei, estimatedFeeNative, maxFeeWei } = useFeeCalculations(transaction);
  const { symbol, fiatRate } = useNativeCurrency(transaction.chainId);
  const formatFiat = useFiatFormatter({ fractionDigits: 2 });
  const { amountText, asset, balance, fiatValue, tokenAddress } = transfer;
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
    <CostValue
      fiat={fiat && formatFiat(fiat)}
      native={tokenAddress ? `${amountText} ${asset.displayName} + ${coinsText}` : coinsText}
    />
  );
}
