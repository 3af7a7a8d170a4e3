import type { CaipChainId } from '@nembra/primitives';
import { useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import { selectSelectedAccountGroupId } from '~/selectors/accountTreeController';
import { type HoldingsStatus, selectHoldingsStatus } from '~/selectors/assets/holdingsStatus';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { usePatience } from './usePatience';

export type Holdings = Pick<HoldingsStatus, 'oldPricesFrom' | 'lacksSomePrice' | 'holdsUnpriced'> & {
  /**
   * loading: nothing is known yet. unknown: no balance is stored, and the networks that may hold assets did not
   * respond. Do not show zeros then: the user would think that the money is gone.
   */
  amounts: 'loading' | 'unknown' | 'known';
  /** True while an account's first balances arrive. A total would then be a part that looks like the whole. */
  isFirstReading: boolean;
  prices: 'loading' | 'unknown' | 'known';
  /** The networks that did not respond. */
  silentChainIds: CaipChainId[];
  /** True if a balance or price of the account could not be refreshed. */
  isOld: boolean;
  /** True if all networks have responded, and the account has no assets on any of them. */
  isEmpty: boolean;
};

/** What a screen can show of the selected account's balances. */
export function useHoldings(): Holdings {
  const status = useSelector(selectHoldingsStatus);
  const isOffline = useSelector(selectIsOffline);
  const asksForPrices = useSelector(selectBasicFunctionalityEnabled);
  const groupId = useSelector(selectSelectedAccountGroupId);
  const awaitsOthers = asksForPrices && status.awaitsOtherChains;
  const isPending = status.unreadChainIds.length > 0 || awaitsOthers;
  const isBlank = status.heldChainIds.length === 0;
  const [blankGroupId, setBlankGroupId] = useState<string | null>();
  const nextId = !isPending ? undefined : isBlank ? groupId : blankGroupId;
  if (nextId !== blankGroupId) setBlankGroupId(nextId);
  const awaitsFirst = isPending && (isBlank || blankGroupId === groupId);
  const awaited = awaitsFirst ? `${groupId} amounts` : status.lacksPrices && asksForPrices && 'prices';
  const isWaiting = usePatience(!isOffline && awaited);
  const isWaitingForOthers = usePatience(!isOffline && awaitsOthers && `${groupId} others`);

  return useMemo(() => {
    const { unreadChainIds, staleChainIds, heldChainIds, hasFreshChain, lacksPrices, holdsAnything } = status;
    const { oldPricesFrom, lacksSomePrice, holdsUnpriced } = status;
    const unreadOthers = asksForPrices && !isWaitingForOthers ? status.neverReadChainIds : [];
    const silentChainIds = [
      ...new Set([...staleChainIds, ...(awaitsFirst && !isWaiting ? unreadChainIds : []), ...unreadOthers]),
    ];
    const isSilent = unreadOthers.length > 0 || (!hasFreshChain && silentChainIds.length > 0);
    const isUnknown = heldChainIds.length === 0 && isSilent;
    const amounts = awaitsFirst && isBlank && isWaiting ? 'loading' : isUnknown ? 'unknown' : 'known';
    return {
      amounts,
      isFirstReading: awaitsFirst && isWaiting,
      prices: lacksPrices ? (isWaiting ? 'loading' : 'unknown') : 'known',
      oldPricesFrom,
      lacksSomePrice,
      holdsUnpriced,
      silentChainIds,
      isOld:
        isOffline || oldPricesFrom !== undefined || staleChainIds.some((chainId) => heldChainIds.includes(chainId)),
      isEmpty: amounts === 'known' && hasFreshChain && !holdsAnything,
    };
  }, [status, isOffline, asksForPrices, awaitsFirst, isBlank, isWaiting, isWaitingForOthers]);
}
