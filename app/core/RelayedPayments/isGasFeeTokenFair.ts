import { type Hex, toChecksumAddress } from '@nembra/primitives';
import type { GasFeeToken, TransactionMeta } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { NATIVE_DECIMALS } from '~/constants/tokens';
import { selectUSDConversionRateByChainId } from '~/selectors/currencyRateController';
import { selectTokenMarketData } from '~/selectors/tokenRatesController';
import { selectSingleTokenByAddressAndChainId } from '~/selectors/tokensController';
import type { RootState } from '~/store/types';

/**
 * The gas that a relay needs besides the call itself: for the redemption, the upgrade of the account and the transfer
 * of the fee.
 */
const RELAY_GAS = 300_000;
/** A relay bears the risk of a rising gas price, so it may charge more than the current price. */
const HIGHEST_FACTOR = 3;
/** Where the network costs almost nothing, a relay still has expenses. */
const ALWAYS_FAIR_DOLLARS = 2;

/**
 * Compares a fee with the wallet's own estimate and prices. If the wallet has no price for the token, the relay's own
 * rate is used.
 */
export function isGasFeeTokenFair(
  { amount, decimals, rateWei, tokenAddress }: GasFeeToken,
  { chainId, layer1GasFee = '0x0', txParams }: Pick<TransactionMeta, 'chainId' | 'layer1GasFee' | 'txParams'>,
  state: RootState,
): boolean {
  const price = selectTokenMarketData(state)[chainId]?.[toChecksumAddress(tokenAddress) as Hex]?.price;
  const known = selectSingleTokenByAddressAndChainId(state, tokenAddress, chainId);
  const tokens = new BigNumber(amount).shiftedBy(-(known?.decimals ?? decimals));
  const feeWei = price ? tokens.times(price).shiftedBy(NATIVE_DECIMALS) : tokens.times(rateWei);

  const { gas = '0x0', gasPrice = '0x0', maxFeePerGas = gasPrice } = txParams;
  const ownWei = new BigNumber(gas).plus(RELAY_GAS).times(maxFeePerGas).plus(layer1GasFee);
  const coinDollars = selectUSDConversionRateByChainId(state, chainId);
  const smallWei = coinDollars ? new BigNumber(ALWAYS_FAIR_DOLLARS).div(coinDollars).shiftedBy(NATIVE_DECIMALS) : 0;
  return feeWei.lte(BigNumber.max(ownWei.times(HIGHEST_FACTOR), smallWei));
}
