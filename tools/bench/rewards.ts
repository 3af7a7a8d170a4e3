import { controlWorld } from 'local-world';
import { testWallets } from 'local-world/wallets';
import type { Measure } from './measure';
import { compareSecondUnlocks } from './sync';

const ACCOUNTS = 100;

/**
 * Measures the way from the password to a remembered home for a member of the rewards whose token is lost while the
 * service is silent, beside a wallet that takes no part.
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
  const others = Array.from({ length: ACCOUNTS - 1 }, (_, index) => `0x${String(index + 1).padStart(40, '0')}`);
  const accounts = [own, ...others].map((address) => {
    const account = `eip155:0:${address}`;
    const perps = { perpsFeeDiscount: null, lastPerpsDiscountRateFetched: null };
    const hasOptedIn = subscriptionId !== null;
    return [account, { account, hasOptedIn, subscriptionId, ...perps, lastFreshOptInStatusCheck: Date.now() }] as const;
  });
  const subscriptions = subscriptionId ? { [subscriptionId]: { id: subscriptionId } } : {};
  const state = { accounts: Object.fromEntries(accounts), activeAccount: accounts[0]![1], subscriptions };
  return { 'persist-RewardsController': JSON.stringify(state) };
}
