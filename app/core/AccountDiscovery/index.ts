import { EngineHolder } from '~/core/Engine/holder';
import { openFastStorage } from '~/platform/fast-storage';
import { AppLogger } from '~/util/logger';
import { endTrace, TraceName, TraceOperation, trace } from '~/util/trace';

/** The recovery phrases, by their ids, whose accounts have yet to be searched. */
const openDueSearches = () => openFastStorage('account-searches');

/** Has the accounts of a recovery phrase searched at the next login, if `discoverAccounts` has not done it by then. */
export function noteAccountSearch(entropySource: string): void {
  openDueSearches().set(entropySource, 'due');
}

/** Adds the accounts that a recovery phrase has already used, and gives their number. After a failure the next login tries again. */
export async function discoverAccounts(entropySource: string): Promise<number> {
  noteAccountSearch(entropySource);
  const startTime = Date.now();
  await EngineHolder.context.AccountTreeController.syncWithUserStorageAtLeastOnce();
  const wallet = EngineHolder.context.MultichainAccountService.getMultichainAccountWallet({ entropySource });
  const { length: discovered } = await wallet.discoverAccounts();
  const forget = () => openDueSearches().remove(entropySource);
  // The other chains are searched once they run. By then the phone may be locked, or the app killed.
  if (wallet.searchElsewhere) wallet.searchElsewhere.then((isComplete) => (isComplete ? forget() : undefined));
  else forget();
  if (discovered > 0) {
    trace({ name: TraceName.DiscoverAccounts, op: TraceOperation.AccountDiscover, startTime });
    endTrace({ name: TraceName.DiscoverAccounts, data: { discovered } });
  }
  return discovered;
}

/** Makes up for the searches that a lock, a lost line or the end of the app has cut off. For an open wallet; never fails. */
export async function finishAccountSearches(): Promise<void> {
  const { keyrings } = EngineHolder.context.KeyringController.state;
  for (const entropySource of openDueSearches().keys()) {
    if (keyrings.some(({ metadata }) => metadata.id === entropySource)) {
      await discoverAccounts(entropySource).catch((error) => AppLogger.log('Accounts are still to be searched', error));
    } else {
      // The phrase has left the wallet.
      openDueSearches().remove(entropySource);
    }
  }
}
