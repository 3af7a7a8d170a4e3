import type { Address } from 'viem';
import { encodeFunctionData } from 'viem/utils';
import { readContract } from '../../chain/contracts';
import { VORN_CHAIN_ID } from '../../chain/vornTokens';
import type { Surroundings } from '../backend';

/** A fixed gas limit: an estimate is too low for calls whose work grows with the elapsed time. */
const GAS = 12_000_000n;

type ContractCall = { contract: string; to: Address; functionName: string; args: unknown[] };

/** Calls a contract of the programme from one of its accounts, and waits until the call is mined. */
export async function callContract(
  world: Surroundings,
  from: 'treasury' | 'keeper',
  { contract, to, functionName, args }: ContractCall,
): Promise<void> {
  const { abi } = await readContract(`vorn/${contract}`);
  const data = encodeFunctionData({ abi, functionName, args });
  const hash = await world.sendAs(`vorn-${from}`, { chainId: VORN_CHAIN_ID, to, data, gas: GAS });
  const { status } = await world.chain(VORN_CHAIN_ID).waitForTransactionReceipt({ hash });
  if (status !== 'success') throw new Error(`${functionName} of ${contract} was undone`);
}
