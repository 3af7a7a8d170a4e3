import type { Hex } from '@nembra/primitives';
import { useEffect, useEffectEvent, useState } from 'react';
import { Engine } from '~/core/Engine';
import { AppLogger } from '~/util/logger';

/** Native balances of a device's addresses, by address. Each is requested once. */
export function useAccountsBalance(accounts: readonly { address: string }[]): Record<string, { balance: Hex }> {
  const [balances, setBalances] = useState<Record<string, { balance: Hex }>>({});
  const sync = useEffectEvent(async () => {
    const missing = accounts.map(({ address }) => address).filter((address) => !Object.hasOwn(balances, address));
    if (missing.length === 0) return;
    const found = await Engine.context.AccountTrackerController.syncBalanceWithAddresses(missing);
    setBalances((known) => ({ ...known, ...found }));
  });
  useEffect(() => {
    if (accounts.length === 0) return;
    sync().catch((error) => AppLogger.error(error, "The balances of a device's accounts could not be read"));
  }, [accounts]);
  return balances;
}
