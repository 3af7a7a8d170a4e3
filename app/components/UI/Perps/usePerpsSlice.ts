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

/** The balance changes with the market, and rendering every change would keep the home busy. */
const PERPS_HOMEPAGE_THROTTLE_MS = 1_000;
/** By what part of the balance the account's value at the exchange may exceed it, since the market moves meanwhile. */
const OTHER_HOLDINGS = 0.05;

const selectTotal = (state: RootState): string | undefined =>
  selectPerpsControllerState(state)?.accountState?.totalBalance;

/**
 * The balance without unrealized profit, in whole dollars. It changes with deposits, withdrawals and closed trades, but
 * not with the market.
 */
function selectCash(state: RootState): number | undefined {
  const account = selectPerpsControllerState(state)?.accountState;
  return account ? Math.round(Number(account.totalBalance) - Number(account.unrealizedPnl)) : undefined;
}

/**
 * The perps balance on the wallet's home. Hidden while it is zero or unknown, so that the home does not wait for the
 * exchange.
 */
export function usePerpsSlice(): BalanceBreakdownSlice {
  const isEnabled = useSelector(selectPerpsEnabledFlag);
  // Testnet money has no value.
  const isTestnet = useSelector((state: RootState) => selectPerpsControllerState(state)?.isTestnet ?? false);
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const { total: live, cash } = useThrottledTotal(address);
  const isEligible = isEnabled && !isTestnet && address !== undefined;
  const last = useAsyncResult(() => (isEligible ? readLastTotal() : Promise.resolve(undefined)), [isEligible, address]);
  const isLive = live !== undefined;
  const hasLine = usePerpsLineState().isLive;
  // Read again every hour and whenever the cash changes, or a deposit would look like a gain.
  const { data: earlier } = useQuery({
    queryKey: ['perps', 'totalOfYesterday', address, cash, Math.floor(Date.now() / HOUR)],
    queryFn: () => readTotalOfYesterday(`eip155:1:${address}`),
    // Only for accounts with a balance, and while connected: a request is lost with its connection, and the next one
    // asks again.
    enabled: isEligible && Number(live) > 0 && hasLine,
    // A lost answer is requested again soon, so that it does not hide the gain for an hour. For an account without a
    // comparable value, an hour is enough.
    refetchInterval: ({ state: { data, dataUpdateCount, errorUpdateCount } }) =>
      typeof data !== 'number' &&
      (data === 'incomparable' ? HOUR : Math.min(HOUR, 3 * SECOND * 2 ** (dataUpdateCount + errorUpdateCount))),
  });
  const hasMoney = useSelector((state: RootState) => address !== undefined && mayHaveMoney(state, address));
  // The balance is only followed while this screen is visible.
  useFollowedAccount(useIsFocused() && isEligible && (hasMoney || Number(live) > 0));
  const isSilent = isEligible && !(hasLine && isLive);
  // After each start, the exchange needs a moment to answer.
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

/** False once the account is known to be empty, and before the first connection. */
function mayHaveMoney(state: RootState, address: string): boolean {
  const perps = selectPerpsControllerState(state);
  if (!perps?.initializationAttempts) return false;
  const known = Object.values(perps.cachedUserDataByProvider).filter((entry) => isSameAddress(entry.address, address));
  const isEmpty = known.length > 0 && known.every(({ accountState }) => Number(accountState?.totalBalance) === 0);
  return perps.depositInProgress || !isEmpty;
}

/** Accounts without money at the exchange are not subscribed to. */
function useFollowedAccount(isWanted: boolean): void {
  useEffect(() => {
    if (isWanted) return getStreamManagerInstance().account.subscribe({ callback: () => {} });
  }, [isWanted]);
}

/** The balance of the selected account, throttled. After an account switch the old one is removed at once. */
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

/** The balance from the wallet's last session. */
const readLastTotal = () =>
  new Promise<string | undefined>((resolve) =>
    whenIdle(() =>
      resolve(getPerpsController()?.getCachedUserDataForActiveProvider({ skipTTL: true })?.accountState?.totalBalance),
    ),
  );

/**
 * Yesterday's balance plus later deposits and minus withdrawals, so that the difference from today's balance is the
 * gain. Null if it is not known.
 */
async function readTotalOfYesterday(accountId: string): Promise<number | 'incomparable' | null> {
  const controller = getPerpsController();
  const { accountValue1dAgo, timestamp, accountValue } =
    (await controller?.getHistoricalPortfolio({ accountId })) ?? {};
  // For an account without a value from a day ago, an exchange that has answered returns its latest value.
  if (!timestamp && Number(accountValue1dAgo) > 0) return 'incomparable';
  // Yesterday's value then includes coins or vaults that the balance does not, and would look like a loss.
  const total = Number(controller?.state.accountState?.totalBalance);
  if (Number(accountValue) > total * (1 + OTHER_HOLDINGS)) return 'incomparable';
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
