import { EngineHolder } from '~/core/Engine/holder';
import { endTrace, TraceName, TraceOperation, trace } from '~/util/trace';

/** Adds the accounts that a recovery phrase has already used, and gives their number. */
export async function discoverAccounts(entropySource: string): Promise<number> {
  const startTime = Date.now();
  await EngineHolder.context.AccountTreeController.syncWithUserStorageAtLeastOnce();
  const wallet = EngineHolder.context.MultichainAccountService.getMultichainAccountWallet({ entropySource });
  const { length: discovered } = await wallet.discoverAccounts();
  if (discovered > 0) {
    trace({ name: TraceName.DiscoverAccounts, op: TraceOperation.AccountDiscover, startTime });
    endTrace({ name: TraceName.DiscoverAccounts, data: { discovered } });
  }
  return discovered;
}
