import { toHex } from 'viem/utils';
import { readContract } from '../contracts';
import type { FreshChain } from '../FreshChain';
import { startingBalances } from '../startingBalances';
import { AGGREGATOR, BANK, BATCH_EXECUTOR } from '../tokens';

/** Sets up the contracts that every real chain has, and coins for the bank and the test wallets. */
export async function lay(chain: FreshChain): Promise<void> {
  const [aggregator, batchExecutor] = await Promise.all([readContract('Aggregator'), readContract('BatchExecutor')]);
  await Promise.all([
    chain.rpc('anvil_setCode', [AGGREGATOR, aggregator.deployedBytecode]),
    chain.rpc('anvil_setCode', [BATCH_EXECUTOR, batchExecutor.deployedBytecode]),
    ...[...startingBalances].map(([address, wei]) => chain.rpc('anvil_setBalance', [address, toHex(wei)])),
    chain.rpc('anvil_impersonateAccount', [BANK]),
  ]);
}
