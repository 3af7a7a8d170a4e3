import { type Hex, isSameHex } from '@nembra/primitives';
import { skipToken, useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { selectAccountsByChainId } from '~/selectors/accountTrackerController';
import type { RootState } from '~/store/types';
import { askAboutAccount } from './askAboutAccount';

const REFRESH_MS = 10_000;

/**
 * An account's balance of the native coin. It is read from the node while the component is mounted: the tracked
 * balance, used until then, may predate the last payment, and a disabled network has none.
 */
export function useAccountNativeBalance(
  chainId: Hex | undefined,
  address: string | undefined,
): { balanceWeiInHex: Hex; isKnown: boolean; isLoading: boolean } {
  const tracked = useSelector((state: RootState) => {
    const accounts = Object.entries((chainId && selectAccountsByChainId(state)[chainId]) ?? {});
    return accounts.find(([account]) => isSameHex(account, address))?.[1].balance as Hex | undefined;
  });
  const { data, isLoading } = useQuery({
    queryKey: ['nativeBalance', chainId, address?.toLowerCase()],
    queryFn: chainId && address ? () => askAboutAccount(chainId, 'eth_getBalance', address) : skipToken,
    refetchInterval: REFRESH_MS,
    retry: false,
    gcTime: 0,
  });
  const balance = data ?? tracked;
  return { balanceWeiInHex: balance ?? '0x0', isKnown: balance !== undefined, isLoading };
}
