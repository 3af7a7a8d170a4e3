import type { Hex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectPreferences } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { CURRENCY_SYMBOL_BY_CHAIN_ID } from '~/util/networks';
import { useSafeChains } from './useSafeChains';

/**
 * False if a network's native coin has a different symbol than in the public list of chains, or if the list cannot be
 * loaded. Undefined while it is loading.
 */
export function useIsOriginalNativeTokenSymbol(chainId: string, ticker: string | undefined): boolean | undefined {
  const builtIn = CURRENCY_SYMBOL_BY_CHAIN_ID[chainId as Hex];
  const { safeChains, error } = useSafeChains({ isNeeded: !builtIn });
  const isChecked = useSelector(
    (state: RootState) =>
      selectPreferences(state).useSafeChainsListValidation &&
      Object.hasOwn(selectEvmNetworkConfigurationsByChainId(state), chainId),
  );
  if (!isChecked || !ticker) return true;
  if (!builtIn && !safeChains?.length) return error ? false : undefined;
  const known = builtIn ?? safeChains?.find((chain) => chain.chainId === Number(chainId))?.nativeCurrency.symbol;
  return known?.toLowerCase() === ticker.toLowerCase();
}
