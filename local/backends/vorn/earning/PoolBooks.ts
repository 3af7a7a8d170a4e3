import { VornPoolRecordKind as Kind, VORN_DAILY_POOL_ABI, type VornDailyPoolRecord } from '@nembra/vorn-protocol';
import type { Address, Hex } from 'viem';
import { VORN_CHAIN_ID, vornPlaces } from '../../../chain/vornTokens';
import type { Surroundings } from '../../backend';
import { callContract } from '../callContract';
import { toTime } from '../programme/Orders';
import { ChainEvents } from './ChainEvents';
import type { LedgerEntry } from './Ledger';

export const BUSINESS_EPOCH = 'local-2026';

const POOLS = { 4: vornPlaces.olderPool, 5: vornPlaces.pool } as const;
type Credit = { wallet: Hex; uWad: bigint; day: number; time: number; pool: Address };

/** The daily pool's accounts: the programme's credits, and the contract's payouts. */
export class PoolBooks {
  readonly #credits: Credit[] = [];

  constructor(readonly world: Surroundings) {}

  get version(): keyof typeof POOLS {
    return this.world.scenarioOf('vorn') === 'older-pool' ? 4 : 5;
  }

  describe() {
    const contractAddress = POOLS[this.version];
    const scope = { businessEpoch: BUSINESS_EPOCH, newBusinessOnly: true };
    return { version: this.version, contractAddress, chainId: VORN_CHAIN_ID, ...scope };
  }

  async accountOf(wallet: Hex) {
    const { balanceUWad, withdrawableVORN } = await this.#snapshotOf(wallet);
    const redemptionEnabled = this.world.scenarioOf('vorn') !== 'paused';
    const rights = { available: true, redemptionEnabled, withdrawalEnabled: true, availabilityReason: '' };
    const amounts = { balanceUWad: String(balanceUWad), withdrawableVORNRaw: String(withdrawableVORN) };
    return { ...this.describe(), wallet, ...amounts, ...rights };
  }

  /** Credits the earnings of a settled day, one entry for each wallet and day. */
  async credit(entries: readonly LedgerEntry[]): Promise<void> {
    const { contractAddress: pool } = this.describe();
    const amounts = new Map<Hex, Map<number, Credit>>();
    for (const { wallet, uWad, day, occurredAt: time } of entries) {
      const days = amounts.get(wallet) ?? new Map<number, Credit>();
      amounts.set(wallet, days);
      const credit = days.get(day) ?? { wallet, uWad: 0n, day, time, pool };
      days.set(day, { ...credit, uWad: credit.uWad + uWad });
    }
    for (const [wallet, days] of amounts) {
      const credits = [...days.values()];
      const args = [wallet, credits.map(({ uWad }) => uWad)];
      await callContract(this.world, 'keeper', { contract: 'VornDailyPool', to: pool, functionName: 'book', args });
      this.#credits.push(...credits);
    }
  }

  /** A wallet's records, the newest first. */
  async recordsOf(wallet: Hex): Promise<VornDailyPoolRecord[]> {
    const { contractAddress: address } = this.describe();
    const credits = this.#credits.filter((credit) => credit.wallet === wallet && credit.pool === address);
    const credited = credits.map(({ uWad, day, time }) => ({
      id: `credit-${day}`,
      kind: Kind.Credit,
      amountUWad: String(uWad),
      occurredAt: toTime(time),
    }));
    const events = await new ChainEvents(this.world, { address, abi: VORN_DAILY_POOL_ABI }).of(wallet);
    const taken = events.map(({ eventName, args, transactionHash: txHash, logIndex, time }) => ({
      id: `${txHash.slice(2, 18)}-${logIndex}`,
      txHash,
      occurredAt: toTime(time),
      vornRaw: String(args.vornAmount),
      ...(eventName === 'Redeemed'
        ? { kind: Kind.Redemption, amountUWad: String(args.amountUWad) }
        : { kind: Kind.Withdrawal }),
    }));
    const all: VornDailyPoolRecord[] = [...taken.reverse(), ...credited.reverse()];
    return all.sort((left, right) => Date.parse(right.occurredAt) - Date.parse(left.occurredAt));
  }

  #snapshotOf(wallet: Hex) {
    const { contractAddress: address } = this.describe();
    const call = { address, abi: VORN_DAILY_POOL_ABI, functionName: 'snapshotOf', args: [wallet, 0n] } as const;
    return this.world.chain(VORN_CHAIN_ID).readContract(call);
  }
}
