import { EngineHolder } from '~/core/Engine/holder';
import { openFastStorage } from '~/platform/fast-storage';
import { AppLogger } from '~/util/logger';
import { endTrace, TraceName, TraceOperation, trace } from '~/util/trace';

/** The ids of the recovery phrases whose accounts still have to be searched for. */
const openDueSearches = () => openFastStorage('account-searches');

/**
 * Schedules an account search for a recovery phrase at the next login, unless `discoverAccounts` finishes it earlier.
 */
export function noteAccountSearch(entropySource: string): void {
  openDueSearches().set(entropySource, 'due');
}

/**
 * Adds the accounts that a recovery phrase has already used, and returns their number. A failed search is repeated at
 * the next login.
 */
export async function discoverAccounts(entropySource: string): Promise<number> {
  noteAccountSearch(entropySource);
  const startTime = Date.now();
  await EngineHolder.context.AccountTreeController.syncWithUserStorageAtLeastOnce();
  const wallet = EngineHolder.context.MultichainAccountService.getMultichainAccountWallet({ entropySource });
  const { length: discovered } = await wallet.discoverAccounts();
  const forget = () => openDueSearches().remove(entropySource);
  // The other chains are searched once their Moxels run. By then the phone may be locked, or the app killed.
  if (wallet.searchElsewhere) wallet.searchElsewhere.then((isComplete) => (isComplete ? forget() : undefined));
  else forget();
  if (discovered > 0) {
    trace({ name: TraceName.DiscoverAccounts, op: TraceOperation.AccountDiscover, startTime });
    endTrace({ name: TraceName.DiscoverAccounts, data: { discovered } });
  }
  return discovered;
}

/**
 * Repeats the account searches that a lock, a lost connection or the end of the app interrupted. The wallet must be
 * unlocked. Never fails.
 */
export async function finishAccountSearches(): Promise<void> {
  const { keyrings } = EngineHolder.context.KeyringController.state;
  for (const entropySource of openDueSearches().keys()) {
    if (keyrings.some(({ metadata }) => metadata.id === entropySource)) {
      await discoverAccounts(entropySource).catch((error) => AppLogger.log('Accounts are still to be searched', error));
    } else {
      // This phrase is no longer in the wallet.
      openDueSearches().remove(entropySource);
    }
  }
}
