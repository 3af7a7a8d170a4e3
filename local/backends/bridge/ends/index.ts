import type { BridgeAsset, QuoteResponseV1 } from '@nembra/bridge-controller';
import type { Hex } from 'viem';
import type { Surroundings } from '../../backend';
import { createEvmEnd } from './createEvmEnd';
import { createSolanaEnd } from './createSolanaEnd';

/** The bridge's side on one kind of chain. Amounts are in smallest units, chain ids are those of the bridge API. */
export type BridgeEnd = {
  hasChain(chainId: number): boolean;
  /** Whether a deposit can also be a swap within the chain. */
  swapsByDeposit?: boolean;
  isAddress(text: string): boolean;
  listAssets(chainId: number): Promise<BridgeAsset[]>;
  /** The transactions that an account signs to deposit. */
  deposit(order: DepositOrder): Promise<Pick<QuoteResponseV1, 'approval' | 'trade'>>;
  /** Calls `take` for each mined deposit, and again after the chain was reset to an earlier block. */
  followDeposits(take: (deposit: Deposit) => void | Promise<void>): void;
  /** Pays a deposit out or back and returns the transaction. The chain allows that once for each id. */
  settle(payment: Payment): Promise<string>;
  /** Undefined until the transaction is mined. */
  readOutcome(sent: { chainId: number; txHash: string }): Promise<'success' | 'reverted' | undefined>;
};

export type DepositOrder = {
  /** The deposit carries this id. */
  requestId: Hex;
  chainId: number;
  from: string;
  token: string;
  /** The deposited amount. Fees are charged on top. */
  amount: bigint;
  fee: bigint;
  gasFee: bigint;
  /** A fee in the chain's coin, charged for tokens only. */
  carriage: bigint;
  /** For a swap within the chain, the bought amount, which the deposit pays out at once. */
  bought?: bigint;
};

export type Deposit = {
  /** Derived from the deposit: it stays the same when the back ends start anew. */
  id: Hex;
  requestId: Hex;
  chainId: number;
  txHash: string;
  depositor: string;
  token: string;
  amount: bigint;
  /** For a swap within the chain, the amount that the deposit itself paid out. */
  bought?: bigint;
};

export type Payment = { id: Hex; chainId: number; token: string; recipient: string; amount: bigint };

/** One entry for each kind of chain. */
const KINDS: ((world: Surroundings) => BridgeEnd)[] = [createEvmEnd, createSolanaEnd];

export const listEnds = (world: Surroundings): BridgeEnd[] => KINDS.map((create) => world.use(create));

export const findEnd = (world: Surroundings, chainId: number): BridgeEnd | undefined =>
  listEnds(world).find((end) => end.hasChain(chainId));

export const listAssets = async (world: Surroundings, chainId: number): Promise<BridgeAsset[]> =>
  (await findEnd(world, chainId)?.listAssets(chainId)) ?? [];
