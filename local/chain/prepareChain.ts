import { encodeDeployData, encodeFunctionData, parseUnits, toHex } from 'viem/utils';
import { testWallets } from '../wallets';
import { readContract } from './contracts';
import { rpc } from './rpc';
import { MAIN_CHAIN_ID, startingBalances } from './startingState';
import { AGGREGATOR, BANK, BATCH_EXECUTOR, tokens } from './tokens';
import { VORN_CHAIN_ID, vornTokens } from './vornTokens';

/**
 * Puts on a fresh chain what a real one has, and gives the test wallets something to spend. Each transaction is waited
 * for: a plain send is answered before its block, and the chain would open without its last token.
 */
export async function prepareChain({ url, chainId }: { url: string; chainId: number }): Promise<void> {
  const [funded] = testWallets.funded.addresses;
  const [aggregator, batchExecutor] = await Promise.all([readContract('Aggregator'), readContract('BatchExecutor')]);
  await Promise.all([
    rpc(url, 'anvil_setCode', [AGGREGATOR, aggregator.deployedBytecode]),
    rpc(url, 'anvil_setCode', [BATCH_EXECUTOR, batchExecutor.deployedBytecode]),
    ...[...startingBalances].map(([address, wei]) => rpc(url, 'anvil_setBalance', [address, toHex(wei)])),
    rpc(url, 'anvil_impersonateAccount', [BANK]),
  ]);
  if (chainId === VORN_CHAIN_ID) await createTokens(url, Object.values(vornTokens));
  if (chainId !== MAIN_CHAIN_ID) return;

  await createTokens(url, Object.values(tokens));
  const { abi } = await readContract('Token');
  for (const { address, decimals } of Object.values(tokens)) {
    const data = encodeFunctionData({ abi, functionName: 'mint', args: [funded, parseUnits('2500', decimals)] });
    await rpc(url, 'eth_sendTransactionSync', [{ from: BANK, to: address, data }]);
  }
}

async function createTokens(url: string, list: { name: string; symbol: string; decimals: number }[]): Promise<void> {
  const { abi, bytecode } = await readContract('Token');
  for (const { name, symbol, decimals } of list) {
    const data = encodeDeployData({ abi, bytecode, args: [name, symbol, decimals] });
    await rpc(url, 'eth_sendTransactionSync', [{ from: BANK, data }]);
  }
}
