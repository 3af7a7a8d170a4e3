import { isSameAddress } from '@nembra/primitives';
import { useIsFocused } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import { type BalanceBreakdownSlice, useFiatNormalizer } from '~/components/UI/Homepage';
import { HOUR, SECOND } from '~/constants/time';
import { getPerpsController, getStreamManagerInstance } from '~/core/Perps';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { usePatience } from '~/hooks/usePatience';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectPerpsEnabledFlag } from '~/selectors/featureFlagController/perps';
import { selectPerpsControllerState } from '~/selectors/perpsController';
import type { RootState } from '~/store/types';
import { whenIdle } from '~/util/whenIdle';
import { usePerpsLineState } from './hooks/usePerpsConnectionState';

/** The value follows the market: drawn at every tick, the home would never rest. */
const PERPS_HOMEPAGE_THROTTLE_MS = 1_000;

const selectTotal = (state: RootState): string | undefined =>
  selectPerpsControllerState(state)?.accountState?.totalBalance;

/** In whole dollars. It changes with what is paid in or out and with what a trade has brought, not with the market. */
function selectCash(state: RootState): number | undefined {
  const account = selectPerpsControllerState(state)?.accountState;
  return account ? Math.round(Number(account.totalBalance) - Number(account.unrealizedPnl)) : undefined;
}

/** What lies at the exchange. Not shown while it is nothing or unknown: the home does not wait for the exchange. */
export function usePerpsSlice(): BalanceBreakdownSlice {
  const isEnabled = useSelector(selectPerpsEnabledFlag);
  // Play money is worth nothing.
  const isTestnet = useSelector((state: RootState) => selectPerpsControllerState(state)?.isTestnet ?? false);
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const { total: live, cash } = useThrottledTotal(address);
  const isEligible = isEnabled && !isTestnet && address !== undefined;
  const last = useAsyncResult(() => (isEligible ? readLastTotal() : Promise.resolve(undefined)), [isEligible, address]);
  const isLive = live !== undefined;
  const hasLine = usePerpsLineState().isLive;
  // Read anew as the hours go by, and whenever money has moved: what is paid in would pass for a gain.
  const { data: earlier } = useQuery({
    queryKey: ['perps', 'totalOfYesterday', address, cash, Math.floor(Date.now() / HOUR)],
    queryFn: () => readTotalOfYesterday(`eip155:1:${address}`),
    // Of who has nothing there, nothing is shown.
    // A line that ends takes along what was being read on it: the next one is asked again.
    enabled: isEligible && Number(live) > 0 && hasLine,
    // One answer that was lost must not hide the gain for an hour. An account that is too new has answered.
    refetchInterval: ({ state: { data, dataUpdateCount, errorUpdateCount } }) =>
      typeof data !== 'number' &&
      (data === 'tooNew' ? HOUR : Math.min(HOUR, 3 * SECOND * 2 ** (dataUpdateCount + errorUpdateCount))),
  });
  const hasMoney = useSelector((state: RootState) => address !== undefined && mayHaveMoney(state, address));
  // Behind another screen nobody sees what the exchange would tell.
  useFollowedAccount(useIsFocused() && isEligible && (hasMoney || Number(live) > 0));
  const isSilent = isEligible && !(hasLine && isLive);
  // Every start takes a moment until the exchange has answered.
  const isAwaited = usePatience(isSilent && `perps ${address}`);
  const isOld = isSilent && !isAwaited;
  const { toUserCurrency } = useFiatNormalizer();

  return useMemo(() => {
    const total = Number(live ?? last.value ?? 0);
    const value = toUserCurrency(total);
    const gained = typeof earlier === 'number' && isLive ? toUserCurrency(total - earlier) : undefined;
    return {
      key: 'perps',
      isVisible: isEligible && total > 0,
      status: !isEligible ? 'ineligible' : value === undefined ? 'error' : 'ready',
      valueFiat: isEligible ? (value ?? 0) : 0,
      isOld,
      ...(gained !== undefined && { delta: { amount: gained } }),
    };
  }, [isEligible, isLive, isOld, live, last.value, earlier, toUserCurrency]);
}

/** Not once it is known that there is nothing. Before the first connection nobody can be asked. */
function mayHaveMoney(state: RootState, address: string): boolean {
  const perps = selectPerpsControllerState(state);
  if (!perps?.initializationAttempts) return false;
  const known = Object.values(perps.cachedUserDataByProvider).filter((entry) => isSameAddress(entry.address, address));
  const isEmpty = known.length > 0 && known.every(({ accountState }) => Number(accountState?.totalBalance) === 0);
  return perps.depositInProgress || !isEmpty;
}

/** Whoever has nothing at the exchange is spared its messages. */
function useFollowedAccount(isWanted: boolean): void {
  useEffect(() => {
    if (isWanted) return getStreamManagerInstance().account.subscribe({ callback: () => {} });
  }, [isWanted]);
}

/** The balance as the exchange tells it, at most once in a while. That of another account is gone at once. */
function useThrottledTotal(address: string | undefined): { total?: string; cash?: number } {
  const total = useSelector(selectTotal);
  const cash = useSelector(selectCash);
  const [shown, setShown] = useState({ address, total, cash, at: 0 });
  useEffect(() => {
    if (shown.address === address && shown.total === total) return;
    const pauseMs = shown.address === address ? shown.at + PERPS_HOMEPAGE_THROTTLE_MS - Date.now() : 0;
    const timer = setTimeout(() => setShown({ address, total, cash, at: Date.now() }), Math.max(0, pauseMs));
    return () => clearTimeout(timer);
  }, [address, total, cash, shown]);
  return shown.address === address ? shown : {};
}

/** What was known when the wallet was last open. */
const readLastTotal = () =>
  new Promise<string | undefined>((resolve) =>
    whenIdle(() =>
      resolve(getPerpsController()?.getCachedUserDataForActiveProvider({ skipTTL: true })?.accountState?.totalBalance),
    ),
  );

/** What today's balance would have been without gains: what was paid in and out since is none. Null when that is not known. */
async function readTotalOfYesterday(accountId: string): Promise<number | 'tooNew' | null> {
  const controller = getPerpsController();
  const { accountValue1dAgo, timestamp } = (await controller?.getHistoricalPortfolio({ accountId })) ?? {};
  // Only an exchange that has answered knows a value, here the newest: none is a day old.
  if (!timestamp && Number(accountValue1dAgo) > 0) return 'tooNew';
  const provider = controller?.getActiveProviderOrNull();
  if (!timestamp || !provider) return null;
  const history = await provider.getUserHistory({
    accountId,
    startTime: timestamp,
    mustBeComplete: true,
    withSent: true,
  });
  const moved = history
    .filter(({ status }) => status !== 'failed')
    .reduce((sum, { type, amount }) => sum + (type === 'deposit' ? Number(amount) : -Number(amount)), 0);
  return Number(accountValue1dAgo) + moved;
}
