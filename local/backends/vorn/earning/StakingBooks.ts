import { VORN_STAKING_ABI, type VornStakingRecord } from '@nembra/vorn-protocol';
import type { Hex } from 'viem';
import { readContract } from '../../../chain/contracts';
import { VORN_CHAIN_ID, vornPlaces, vornTokens } from '../../../chain/vornTokens';
import type { Surroundings } from '../../backend';
import { callContract } from '../callContract';
import { toTime } from '../programme/Orders';
import { Refusal } from '../refusal';
import { ChainEvents } from './ChainEvents';

export const POOL_ID = 'vorn-1';
const YEAR_SECONDS = 31_536_000n;

const staking = { address: vornPlaces.staking, abi: VORN_STAKING_ABI } as const;

/** Staking records, read from the contract's events and state. */
export class StakingBooks {
  readonly #events: ChainEvents<typeof VORN_STAKING_ABI>;

  constructor(readonly world: Surroundings) {
    this.#events = new ChainEvents(world, staking);
  }

  async listPools() {
    const paused = await this.#chain.readContract({ ...staking, functionName: 'paused' });
    const { address, symbol, decimals } = vornTokens.vorn;
    const asset = { assetId: 'VORN', address, symbol, decimals };
    const pool = {
      poolId: POOL_ID,
      name: 'VORN staking',
      chainId: VORN_CHAIN_ID,
      contractAddress: staking.address,
      stakingAsset: asset,
      rewardAsset: asset,
      rewardModel: 'LINEAR_SHARED_EMISSION',
      autoCompounding: true,
      automationMode: 'OPT_IN_KEEPER',
      autoCompoundServiceStatus: 'RUNNING',
      status: paused ? 'PAUSED' : 'ACTIVE',
      riskDisclosure:
        'Your VORN is held by a contract while it is staked. Its price can fall, the reward changes with how much others stake, and a fault in the contract could cost you your stake.',
    };
    return { items: [pool] };
  }

  async summaryOf(wallet: Hex, poolId: string | undefined) {
    if (poolId !== POOL_ID) throw new Refusal(404, 'NOT_FOUND');
    const { abi } = await readContract('vorn/VornStaking');
    const read = (functionName: string) => this.#chain.readContract({ ...staking, abi, functionName });
    const [[, reward], rate, total, block] = await Promise.all([
      this.#chain.readContract({ ...staking, functionName: 'accountOf', args: [wallet] }),
      read('rewardRate') as Promise<bigint>,
      read('totalStaked') as Promise<bigint>,
      this.#chain.getBlock(),
    ]);
    const blockNumber = Number(block.number);
    return {
      snapshot: { chainId: VORN_CHAIN_ID, blockNumber, asOf: toTime(Number(block.timestamp) * 1000) },
      annualizedRate:
        total === 0n
          ? null
          : {
              kind: 'INDICATIVE_APR',
              basisPoints: String((rate * YEAR_SECONDS * 10_000n) / total),
              asOfBlock: blockNumber,
              isGuaranteed: false,
            },
      claimableRaw: String(reward),
    };
  }

  /** A wallet's records. Each covers the time from the first stake to the complete withdrawal. */
  async recordsOf(wallet: Hex): Promise<VornStakingRecord[]> {
    const records: VornStakingRecord[] = [];
    const add = (record: VornStakingRecord, name: keyof VornStakingRecord, amount: bigint) =>
      Object.assign(record, { [name]: String(BigInt(String(record[name])) + amount) });
    for (const { eventName, args, transactionHash, time } of await this.#events.of(wallet)) {
      const { amount } = args;
      let current = records.at(-1);
      if (eventName === 'Staked' && current?.status !== 'ACTIVE') {
        current = openRecord(transactionHash, time);
        records.push(current);
      }
      if (!current) continue;
      if (eventName === 'RewardPaid') add(current, 'rewardClaimedRaw', amount);
      if (eventName === 'Staked') add(current, 'totalDepositedRaw', amount);
      if (eventName === 'Staked' || eventName === 'Compounded') add(current, 'currentStakedRaw', amount);
      if (eventName !== 'Withdrawn') continue;
      add(current, 'totalWithdrawnRaw', amount);
      add(current, 'currentStakedRaw', -amount);
      if (current.currentStakedRaw === '0') {
        Object.assign(current, { status: 'EXITED', closedAt: toTime(time), closingTxHash: transactionHash });
      }
    }
    const open = records.at(-1);
    if (open?.status === 'ACTIVE') {
      const [, reward] = await this.#chain.readContract({ ...staking, functionName: 'accountOf', args: [wallet] });
      open.pendingRewardRaw = String(reward);
    }
    return records.reverse();
  }

  /** The rewards that were paid out or restaked. */
  async rewardsOf(wallet: Hex) {
    const events = await this.#events.of(wallet);
    return events.filter(({ eventName }) => eventName === 'RewardPaid' || eventName === 'Compounded');
  }

  /** Restakes all due rewards, like the programme's keeper. */
  async runKeeper(): Promise<void> {
    const call = { contract: 'VornStaking', to: staking.address, functionName: 'compoundFor' };
    await callContract(this.world, 'keeper', { ...call, args: [await this.#events.owners()] });
  }

  get #chain() {
    return this.world.chain(VORN_CHAIN_ID);
  }
}

function openRecord(openingTxHash: Hex, time: number): VornStakingRecord {
  return {
    recordId: openingTxHash.slice(2, 18),
    poolId: POOL_ID,
    status: 'ACTIVE',
    openedAt: toTime(time),
    closedAt: null,
    totalDepositedRaw: '0',
    totalWithdrawnRaw: '0',
    rewardClaimedRaw: '0',
    currentStakedRaw: '0',
    pendingRewardRaw: '0',
    openingTxHash,
    closingTxHash: null,
  };
}
