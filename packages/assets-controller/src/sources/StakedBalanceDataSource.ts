import {
  buildEvmCaip19AssetId,
  type CaipChainId,
  type Hex,
  keysOf,
  STAKING_CONTRACT_ADDRESS_BY_CHAINID,
  toEvmCaipChainId,
} from '@nembra/primitives';
import type { AssetsControllerMessenger } from '../messenger';
import { getAccountsOnChain } from '../requests';
import { mergeDataResponses } from '../responses';
import { decodeWholeNumber } from '../rpc/decode';
import { callAll } from '../rpc/multicall';
import type { AssetInfo, AssetsControllerState, DataRequest, DataResponse } from '../types';
import { fetchWithTimeout } from '../waiting';
import { AbstractDataSource, describeFailure } from './AbstractDataSource';
import type { ChainNodes } from './ChainNodes';
import { type Holding, toBalances } from './holdings';

export type StakedBalanceDataSourceOptions = {
  messenger: AssetsControllerMessenger;
  nodes: ChainNodes;
  getAssetsState(): AssetsControllerState;
};

const CHAIN_TIMEOUT_MS = 15_000;
/** `GET_SHARES` returns the shares of an address, `CONVERT_TO_ASSETS` the value of a number of shares. */
const GET_SHARES = '0xf04da65b';
const CONVERT_TO_ASSETS = '0x07a2d13a';
const STAKED_ETHER: AssetInfo = { type: 'erc20', symbol: 'ETH', name: 'Ethereum', decimals: 18 };

/** Reads the accounts' balances in staking pools from the chain. */
export class StakedBalanceDataSource extends AbstractDataSource {
  readonly #options: StakedBalanceDataSourceOptions;

  constructor(options: StakedBalanceDataSourceOptions) {
    super({ name: 'StakedBalanceDataSource', pollInterval: 30_000 });
    this.#options = options;
    this.updateActiveChains(keysOf(STAKING_CONTRACT_ADDRESS_BY_CHAINID).map(toEvmCaipChainId));
    options.messenger.subscribe('TransactionController:transactionConfirmed', ({ chainId }) => {
      const chainIds = this.getActiveChainsSync().filter((id) => chainId && id === toEvmCaipChainId(chainId));
      for (const [subscriptionId, { request }] of this.activeSubscriptions) {
        const covered = chainIds.filter((id) => request.chainIds.includes(id));
        if (covered.length > 0) void this.poll(subscriptionId, { chainIds: covered });
      }
    });
  }

  async fetch(request: DataRequest): Promise<DataResponse> {
    const responses = await Promise.all(request.chainIds.map((chainId) => this.#fetchChain(request, chainId)));
    return mergeDataResponses({ updateMode: 'merge' }, ...responses);
  }

  async #fetchChain(request: DataRequest, chainId: CaipChainId): Promise<DataResponse> {
    const pool = keysOf(STAKING_CONTRACT_ADDRESS_BY_CHAINID).find((id) => toEvmCaipChainId(id) === chainId);
    const address = pool && STAKING_CONTRACT_ADDRESS_BY_CHAINID[pool];
    const accounts = getAccountsOnChain(request, chainId);
    if (!pool || !address || accounts.length === 0) return {};
    const assetId = buildEvmCaip19AssetId(address, pool);
    try {
      const owners = accounts.map((account) => account.address as Hex);
      const read = this.#readStakes({ chainId, address, owners });
      const amounts = await fetchWithTimeout(read, CHAIN_TIMEOUT_MS);
      const { assetsBalance } = this.#options.getAssetsState();
      // An account that has never staked gets no entry with a zero balance.
      const holdings = accounts.map((account): Holding => ({ account, assetId }));
      const isNews = (index: number) => Boolean(amounts[index]) || assetsBalance[accounts[index]!.id]?.[assetId];
      const balances = toBalances(
        holdings.filter((_, index) => isNews(index)),
        amounts.filter((_, index) => isNews(index)),
        () => STAKED_ETHER,
      );
      return { assetsBalance: balances, assetsInfo: { [assetId]: STAKED_ETHER } };
    } catch (error) {
      return { errors: { [chainId]: describeFailure(error) } };
    }
  }

  async #readStakes({
    chainId,
    address,
    owners,
  }: {
    chainId: CaipChainId;
    address: Hex;
    owners: Hex[];
  }): Promise<(bigint | undefined)[]> {
    const node = await this.#options.nodes.open(chainId, { atNewestBlock: true });
    const ask = async (method: Hex, words: string[]) =>
      (
        await callAll(
          node,
          words.map((word) => ({ to: address, data: `${method}${word.padStart(64, '0')}` as const })),
        )
      ).map(decodeWholeNumber);
    const shares = await ask(
      GET_SHARES,
      owners.map((owner) => owner.slice(2).toLowerCase()),
    );
    if (!shares.some(Boolean)) return shares;
    const assets = await ask(
      CONVERT_TO_ASSETS,
      shares.map((count = 0n) => count.toString(16)),
    );
    return shares.map((count, index) => (count === 0n ? 0n : count && assets[index]));
  }
}
