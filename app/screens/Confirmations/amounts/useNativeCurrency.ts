/*
 * Supplies the symbol, price and text formatters for a network's native coin. The symbol comes
 * from a small override table, then from the network's configuration. The formatters take wei and
 * share one conversion to whole coins, so their figures agree.
 */
import { isCaipChainId } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { NATIVE_DECIMALS } from '~/constants/tokens';
import { useHideFiatForTestnet } from '~/hooks/useHideFiatForTestnet';
import { locale } from '~/locales/i18n';
import { selectConversionRateByChainId } from '~/selectors/currencyRateController';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { formatAmount, formatAmountMaxPrecision } from '~/util/amounts';
import { calcTokenAmount } from '~/util/transactions';
import { useFiatFormatter } from './useFiatFormatter';

/**
 * Keys are CAIP ids with a decimal chain number; a hex id is converted before the lookup.
 */
const SYMBOL_OVERRIDES: Record<string, string> = { 'eip155:4217': 'pathUSD', 'eip155:42431': 'pathUSD' };

export function useNativeCurrencySymbol(chainId?: string): { nativeCurrencySymbol: string } {
  const symbol = useSelector((state: RootState) => {
    if (!chainId) return undefined;
    // For example, '0x1079' becomes 'eip155:4217' and gives pathUSD, whatever the network
    // configuration says.
    const override = SYMBOL_OVERRIDES[isCaipChainId(chainId) ? chainId : `eip155:${Number(chainId)}`];
    return override ?? selectNetworkConfigurationByChainId(state, chainId)?.nativeCurrency;
  });
  // Reached without a chain id, or when the network has no configuration.
  return { nativeCurrencySymbol: symbol ?? 'ETH' };
}

/** Formats amounts of a network's native coin. There is no fiat text without a price, nor on a test network. */
export function useNativeCurrency(chainId = '0x0') {
  const { nativeCurrencySymbol: symbol } = useNativeCurrencySymbol(chainId);
  const rate = useSelector((state: RootState) => selectConversionRateByChainId(state, chainId));
  const isFiatHidden = useHideFiatForTestnet(chainId);
  const formatFiat = useFiatFormatter();
  // A rate of 0 counts as no price, so no amount is shown as worth nothing.
  const fiatRate = rate && !isFiatHidden ? new BigNumber(rate) : undefined;
  return {
    symbol,
    fiatRate,
    toShortText: (wei: bigint) => `${formatAmount(locale, toCoins(wei))} ${symbol}`,
    toExactText: (wei: bigint) => `${formatAmountMaxPrecision(locale, toCoins(wei))} ${symbol}`,
    // Returns undefined without a rate, so callers must handle a missing text.
    toFiatText: (wei: bigint) => fiatRate && formatFiat(fiatRate.times(toCoins(wei))),
  };
}

export const toCoins = (wei: bigint) => calcTokenAmount(wei, NATIVE_DECIMALS);
