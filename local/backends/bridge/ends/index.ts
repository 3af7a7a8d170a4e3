import type { BridgeAsset, QuoteResponseV1 } from '@nembra/bridge-controller';
import type { Hex } from 'viem';
import type { Surroundings } from '../../backend';
import { createEvmEnd } from './createEvmEnd';
import { createSolanaEnd } from './createSolanaEnd';

/** All that the bridge does with chains of one kind. Amounts are in smallest units, chains as the bridge API counts them. */
export type BridgeEnd = {
  hasChain(chainId: number): boolean;
  /** Its deposits can be swaps. */
  swapsByDeposit?: boolean;
  isAddress(text: string): boolean;
  listAssets(chainId: number): Promise<BridgeAsset[]>;
  /** What an account signs so that its money comes in. */
  deposit(order: DepositOrder): Promise<Pick<QuoteResponseV1, 'approval' | 'trade'>>;
  /** Tells of each deposit once it is mined, again after the chain went back. */
  followDeposits(take: (deposit: Deposit) => void | Promise<void>): void;
  /** Pays out, or back, what was deposited under an id, and gives the transaction. The chain lets that happen once. */
  settle(payment: Payment): Promise<string>;
  /** Nothing while it is not mined. */
  readOutcome(sent: { chainId: number; txHash: string }): Promise<'success' | 'reverted' | undefined>;
};

export type DepositOrder = {
  /** Comes back with the deposit. */
  requestId: Hex;
  chainId: number;
  from: string;
  token: string;
  /** What counts as deposited. The fees are taken on top of it. */
  amount: bigint;
  fee: bigint;
  gasFee: bigint;
  /** In the chain's coin, for a token only. */
  carriage: bigint;
  /** What comes back at once, when money is only changed into the chain's other kind. */
  bought?: bigint;
};

export type Deposit = {
  /** The same for one deposit in every world. */
  id: Hex;
  requestId: Hex;
  chainId: number;
  txHash: string;
  depositor: string;
  token: string;
  amount: bigint;
  /** Paid out by the deposit itself. */
  bought?: bigint;
};

export type Payment = { id: Hex; chainId: number; token: string; recipient: string; amount: bigint };

/** One for each kind of chain. */
const KINDS: ((world: Surroundings) => BridgeEnd)[] = [createEvmEnd, createSolanaEnd];

export const listEnds = (world: Surroundings): BridgeEnd[] => KINDS.map((create) => world.use(create));

export const findEnd = (world: Surroundings, chainId: number): BridgeEnd | undefined =>
  listEnds(world).find((end) => end.hasChain(chainId));

export const listAssets = async (world: Surroundings, chainId: number): Promise<BridgeAsset[]> =>
  (await findEnd(world, chainId)?.listAssets(chainId)) ?? [];
