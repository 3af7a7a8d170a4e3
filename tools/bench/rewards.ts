/*
 * Compares two wallets that differ only in their stored rewards state: one whose accounts have
 * joined and one whose accounts have not. Both get the same silent service and a visit that ends
 * at once, so the difference in time comes from the membership. The timing itself is left to
 * `compareSecondUnlocks`.
 */
import { controlWorld } from 'local-world';
import { testWallets } from 'local-world/wallets';
import type { Measure } from './measure';
import { compareSecondUnlocks } from './sync';

const ACCOUNTS = 100;

/**
 * Compares the time from the password to a stored home for a rewards member and for a wallet outside the programme.
 * The member's token is lost, and the service does not answer.
 */
export async function measureRewards(): Promise<Measure[]> {
  const compared = await compareSecondUnlocks(({ worldUrl, files }) => {
    const control = controlWorld(worldUrl);
    const visit = async () => undefined;
    const prepare = () => control.setScenario('rewards', 'silent');
    return {
      on: { files: { ...files, ...describeAccounts('member') }, prepare, visit },
      off: { files: { ...files, ...describeAccounts(null) }, prepare, visit },
    };
  });
  return [{ name: `unlock with ${ACCOUNTS} accounts in silent rewards`, unit: 'ms', ...compared, aim: 1.1 }];
}

function describeAccounts(subscriptionId: string | null): Record<string, string> {
  const [own] = testWallets.manyAccounts.addresses;
  // Adds 99 made-up addresses to the wallet's own. Index 0 becomes 0x, 39 zeros and a 1.
  const others = Array.from({ length: ACCOUNTS - 1 }, (_, index) => `0x${String(index + 1).padStart(40, '0')}`);
  const accounts = [own, ...others].map((address) => {
    const account = `eip155:0:${address}`;
    const perps = { perpsFeeDiscount: null, lastPerpsDiscountRateFetched: null };
    const hasOptedIn = subscriptionId !== null;
    return [account, { account, hasOptedIn, subscriptionId, ...perps, lastFreshOptInStatusCheck: Date.now() }] as const;
  });
  // A member gets a subscription record that holds nothing but its id. Without an id the record
  // stays empty.
  const subscriptions = subscriptionId ? { [subscriptionId]: { id: subscriptionId } } : {};
  // The wallet's own address comes first, so the list is never empty and `accounts[0]` is its
  // entry.
  const state = { accounts: Object.fromEntries(accounts), activeAccount: accounts[0]![1], subscriptions };
  return { 'persist-RewardsController': JSON.stringify(state) };
}
