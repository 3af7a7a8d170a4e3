import { type Hex, isSameHex, readAmount } from '@nembra/primitives';
import { encodeFunctionData, erc20Abi } from 'viem';
import { isSupportedLendingChain } from './chains';
import { lendingPoolAbi } from './lendingPoolAbi';

/** A pool on a chain where tokens can be lent. */
export type LendingPool = {
  /** The decimal chain id. */
  chainId: number;
  /** For example "aave". */
  protocol: string;
  pool: Hex;
  tokens: readonly Hex[];
};

/** `none`: the transaction controller estimates the gas. */
export type GasOptions = { gasLimit: 'none' | number };
export type EncodedTransaction = { from: Hex; to: Hex; data: Hex; value: bigint; gasLimit?: number };

type Encode = (amount: string, address: Hex, gasOptions: GasOptions) => Promise<EncodedTransaction>;

/** Encodes the calls for one token in one pool. Amounts are decimal strings in the token's smallest unit. */
export type LendingContract = {
  encodeDepositTransactionData: Encode;
  /** The highest possible amount withdraws everything. */
  encodeWithdrawTransactionData: Encode;
  /** Allows the pool to take exactly this amount of the token. */
  encodeUnderlyingTokenApproveTransactionData: Encode;
};

/** Encodes calls to the lending pools of one chain. It needs no network. */
export class EarnSdk {
  readonly chainId: number;
  readonly contracts: { readonly lending: Readonly<Record<string, Readonly<Record<Hex, LendingContract>>>> };

  /** Throws for a chain without lending. */
  static create({ chainId, lendingPools }: { chainId: number; lendingPools: readonly LendingPool[] }): EarnSdk {
    if (!isSupportedLendingChain(chainId)) throw new Error(`Nothing is lent on chain ${chainId}`);
    return new EarnSdk(chainId, lendingPools);
  }

  private constructor(chainId: number, lendingPools: readonly LendingPool[]) {
    this.chainId = chainId;
    const lending: Record<string, Record<Hex, LendingContract>> = {};
    for (const { protocol, pool, tokens } of lendingPools.filter((place) => place.chainId === chainId)) {
      const contracts = tokens.map((token) => [token, createLendingContract({ pool, token })]);
      lending[protocol] = { ...lending[protocol], ...Object.fromEntries(contracts) };
    }
    this.contracts = { lending };
  }

  /** The market of a token. The case of the address does not matter. */
  findLendingContract(protocol: string, token: string): LendingContract | undefined {
    const markets = Object.hasOwn(this.contracts.lending, protocol) ? this.contracts.lending[protocol] : undefined;
    return Object.entries(markets ?? {}).find(([address]) => isSameHex(address, token))?.[1];
  }
}

function createLendingContract({ pool, token }: { pool: Hex; token: Hex }): LendingContract {
  const toPool = (from: Hex, data: Hex, gasOptions: GasOptions) => encode({ from, to: pool, data }, gasOptions);
  return {
    encodeDepositTransactionData: async (amount, address, gasOptions) => {
      const args = [token, toWhole(amount), address, 0] as const;
      return toPool(address, encodeFunctionData({ abi: lendingPoolAbi, functionName: 'supply', args }), gasOptions);
    },
    encodeWithdrawTransactionData: async (amount, address, gasOptions) => {
      const args = [token, toWhole(amount), address] as const;
      return toPool(address, encodeFunctionData({ abi: lendingPoolAbi, functionName: 'withdraw', args }), gasOptions);
    },
    encodeUnderlyingTokenApproveTransactionData: async (amount, address, gasOptions) => {
      const data = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [pool, toWhole(amount)] });
      return encode({ from: address, to: token, data }, gasOptions);
    },
  };
}

function encode(call: Pick<EncodedTransaction, 'from' | 'to' | 'data'>, { gasLimit }: GasOptions): EncodedTransaction {
  return { ...call, value: 0n, ...(gasLimit !== 'none' && { gasLimit }) };
}

function toWhole(amount: string): bigint {
  const whole = readAmount(amount);
  if (whole === undefined) throw new Error('An amount is a whole number of smallest units');
  return whole;
}
