/*
 * Describes contract reads as values: a builder encodes the target and data of a call and keeps
 * the matching decoder with them. `read` sends one such call, while `readTogether` packs several
 * into a single Multicall3 call and hands each result back to its own decoder. Answers pass
 * through `toData` before they are decoded, so a missing or empty one throws there.
 */
import { type Hex, isHex } from '@nembra/primitives';
import { decodeFunctionResult, encodeFunctionData, erc20Abi, multicall3Abi, parseAbi } from 'viem';
import type { VaultConfig } from '../vaultConfig';

const lensAbi = parseAbi([
  'function balanceOfInAssets(address account, address boringVault, address accountant) view returns (uint256)',
]);
const accountantAbi = parseAbi(['function getRate() view returns (uint256)', 'function base() view returns (address)']);

/** The contract has this address on every chain. */
const MULTICALL3: Hex = '0xcA11bde05977b3631167028862bE2a173976CA11';

/** Sends an `eth_call` to the vault's chain. */
export type ReadChain = (call: { to: Hex; data: Hex }) => Promise<unknown>;

/**
 * `decode` fits only the answer to this `data`, as both are built from the same ABI method.
 */
type Call<Result> = { to: Hex; data: Hex; decode(answer: Hex): Result };

export const toBalanceOf = (token: Hex, owner: Hex): Call<bigint> => {
  const method = { abi: erc20Abi, functionName: 'balanceOf' } as const;
  return {
    to: token,
    data: encodeFunctionData({ ...method, args: [owner] }),
    decode: (data) => decodeFunctionResult({ ...method, data }),
  };
};

export const toBalanceOfInAssets = (
  { accountantAddress, boringVault, lensAddress }: VaultConfig,
  owner: Hex,
): Call<bigint> => {
  const method = { abi: lensAbi, functionName: 'balanceOfInAssets' } as const;
  return {
    to: lensAddress,
    data: encodeFunctionData({ ...method, args: [owner, boringVault, accountantAddress] }),
    decode: (data) => decodeFunctionResult({ ...method, data }),
  };
};

export const toRate = ({ accountantAddress }: VaultConfig): Call<bigint> => {
  const method = { abi: accountantAbi, functionName: 'getRate' } as const;
  const data = encodeFunctionData(method);
  return { to: accountantAddress, data, decode: (answer) => decodeFunctionResult({ ...method, data: answer }) };
};

export const toBase = ({ accountantAddress }: VaultConfig): Call<Hex> => {
  const method = { abi: accountantAbi, functionName: 'base' } as const;
  const data = encodeFunctionData(method);
  return { to: accountantAddress, data, decode: (answer) => decodeFunctionResult({ ...method, data: answer }) };
};

/**
 * The rest pattern strips `decode`, so `readChain` receives just `to` and `data`.
 */
export async function read<Result>(readChain: ReadChain, { decode, ...call }: Call<Result>): Promise<Result> {
  return decode(toData(await readChain(call)));
}

/** Reads several values at the same block. */
export async function readTogether(readChain: ReadChain, calls: readonly Call<bigint>[]): Promise<bigint[]> {
  const method = { abi: multicall3Abi, functionName: 'aggregate3' } as const;
  // With `allowFailure: false`, one reverting call reverts the whole multicall, so no partial list
  // of values can come back.
  const args = [calls.map(({ data, to }) => ({ target: to, allowFailure: false, callData: data }))] as const;
  const answer = await readChain({ to: MULTICALL3, data: encodeFunctionData({ ...method, args }) });
  const results = decodeFunctionResult({ ...method, data: toData(answer) });
  // Multicall3 returns the results in the order of the calls, so the index finds the right
  // decoder. A missing entry becomes undefined, which `toData` refuses.
  return calls.map(({ decode }, index) => decode(toData(results[index]?.returnData)));
}

/**
 * An `eth_call` to an address without code succeeds with '0x', so that counts as no answer too.
 */
function toData(answer: unknown): Hex {
  if (!isHex(answer) || answer === '0x') throw new Error('The vault did not answer');
  return answer;
}
