import type { Abi, Address, ContractEventName, GetContractEventsReturnType, Hex } from 'viem';
import { VORN_CHAIN_ID } from '../../../chain/vornTokens';
import type { Surroundings } from '../../backend';

/** The events of a contract, the oldest first. */
export class ChainEvents<const ContractAbi extends Abi> {
  readonly #times = new Map<Hex, number>();

  constructor(
    readonly world: Surroundings,
    readonly contract: { address: Address; abi: ContractAbi },
  ) {}

  async of(owner: Hex) {
    const events = await this.#read();
    const own = events.filter((event) => ownerOf(event) === owner.toLowerCase());
    return Promise.all(own.map(async (event) => ({ ...event, time: await this.#timeOf(event.blockHash) })));
  }

  async owners(): Promise<Hex[]> {
    return [...new Set((await this.#read()).map((event) => ownerOf(event) as Hex))];
  }

  async #read() {
    const chain = this.world.chain(VORN_CHAIN_ID);
    const events = await chain.getContractEvents({
      ...(this.contract as { address: Address; abi: Abi }),
      fromBlock: 0n,
      strict: true,
    });
    return events as GetContractEventsReturnType<ContractAbi, ContractEventName<ContractAbi>, true>;
  }

  async #timeOf(blockHash: Hex): Promise<number> {
    const known = this.#times.get(blockHash);
    if (known !== undefined) return known;
    const { timestamp } = await this.world.chain(VORN_CHAIN_ID).getBlock({ blockHash });
    this.#times.set(blockHash, Number(timestamp) * 1000);
    return Number(timestamp) * 1000;
  }
}

const ownerOf = (event: unknown) => (event as { args: { owner: Hex } }).args.owner.toLowerCase();
