import { getWaitingAssets, isExitRequestClaimable } from '@nembra/earn-controller';
import {
  buildEvmCaip19AssetId,
  type CaipChainId,
  entriesOf,
  formatChainIdToDec,
  fromTokenMinimalUnit,
  getChainIdOfAsset,
  type Hex,
  isHex,
  isSameHex,
  isStakingContractAssetId,
  keysOf,
  STAKING_CONTRACT_ADDRESS_BY_CHAINID,
  toEvmCaipChainId,
} from '@nembra/primitives';
import type { AssetsControllerMessenger } from '../messenger';
import { isNativeAsset } from '../NativeAssets';
import { ReadOrder, takeReadNumber } from '../ReadOrder';
import { getAccountsOnChain } from '../requests';
import { mergeDataResponses } from '../responses';
import { decodeWholeNumber } from '../rpc/decode';
import { callAll } from '../rpc/multicall';
import type { AssetInfo, AssetsControllerState, DataRequest, DataResponse } from '../types';
import { fetchWithTimeout } from '../waiting';
import { AbstractDataSource, describeFailure } from './AbstractDataSource';
import type { ChainNodes } from './ChainNodes';
import { toBalances } from './holdings';

export type StakedBalanceDataSourceOptions = {
  messenger: AssetsControllerMessenger;
  nodes: ChainNodes;
  getAssetsState(): AssetsControllerState;
};

/** What an account has asked back, in wei, and the exits that the service lists. */
type Leaving = { wei: bigint; tickets: string };

const CHAIN_TIMEOUT_MS = 15_000;
/** `GET_SHARES` returns the shares of an address, `CONVERT_TO_ASSETS` the value of a number of shares. */
const GET_SHARES = '0xf04da65b';
const CONVERT_TO_ASSETS = '0x07a2d13a';
/** Returns what a claim of an exit pays as the third word, and 0 after the claim. */
const CALCULATE_EXITED_ASSETS = '0x76b58b90';
const STAKED_ETHER: AssetInfo = { type: 'erc20', symbol: 'ETH', name: 'Ethereum', decimals: 18 };

/**
 * Reads the accounts' balances in staking pools from the chain. Only the staking service can list the requests to leave
 * a pool, so they are read for the selected account.
 */
export class StakedBalanceDataSource extends AbstractDataSource {
  readonly #options: StakedBalanceDataSourceOptions;
  readonly #order = new ReadOrder();
  /** The last reading of each account. `unlisted` has left the stake, and the service does not list it yet. */
  readonly #readings = new Map<string, { staked: bigint; tickets: string; unlisted: bigint }>();

  constructor(options: StakedBalanceDataSourceOptions) {
    super({ name: 'StakedBalanceDataSource' });
    this.#options = options;
    this.updateActiveChains(keysOf(STAKING_CONTRACT_ADDRESS_BY_CHAINID).map(toEvmCaipChainId));
    options.messenger.subscribe('TransactionController:transactionConfirmed', ({ chainId }) =>
      this.#pollChains((id) => chainId !== undefined && id === toEvmCaipChainId(chainId)),
    );
    options.messenger.subscribe(
      'EarnController:stateChange',
      () => this.#pollChains(() => true),
      ({ pooled_staking: { isEligible: _, ...chains } }) =>
        JSON.stringify(
          Object.values(chains).map(({ pooledStakes }) =>
            // The expected time changes with each answer.
            pooledStakes?.exitRequests.map(({ withdrawalTimestamp: _, ...request }) => request),
          ),
        ),
    );
  }

  async fetch(request: DataRequest): Promise<DataResponse> {
    const responses = await Promise.all(request.chainIds.map((chainId) => this.#fetchChain(request, chainId)));
    return mergeDataResponses({ updateMode: 'merge' }, ...responses);
  }

  /**
   * Reads the stakes of accounts whose coins are new or have changed beside a stake, so that both are stored in one
   * step. Otherwise, coins that come out of a stake would count twice for a moment.
   */
  async fetchBeside({ assetsBalance }: DataResponse): Promise<DataResponse> {
    const { messenger, getAssetsState } = this.#options;
    const { accounts } = messenger.call('AccountsController:getState').internalAccounts;
    const chainIds = this.getActiveChainsSync();
    const accountsWithSupportedChains = entriesOf(assetsBalance).flatMap(([accountId, incoming]) => {
      const stored = getAssetsState().assetsBalance[accountId] ?? {};
      const isStakedOn = (chainId: CaipChainId) =>
        keysOf(stored).some((id) => getChainIdOfAsset(id) === chainId && isStakingContractAssetId(id));
      const supportedChains = keysOf(incoming)
        .filter((id) => isNativeAsset(id) && stored[id]?.amount !== incoming[id]?.amount)
        .filter((id) => !stored[id] || isStakedOn(getChainIdOfAsset(id)))
        .map(getChainIdOfAsset);
      const account = accounts[accountId];
      return account ? [{ account, supportedChains }] : [];
    });
    const read = await this.fetch({ accountsWithSupportedChains, chainIds, readNumber: takeReadNumber() });
    return { assetsBalance: read.assetsBalance, assetsInfo: read.assetsInfo };
  }

  #pollChains(isMeant: (chainId: CaipChainId) => boolean): void {
    const chainIds = this.getActiveChainsSync().filter(isMeant);
    for (const [subscriptionId, { request }] of this.activeSubscriptions) {
      const covered = chainIds.filter((id) => request.chainIds.includes(id));
      if (covered.length > 0) void this.poll(subscriptionId, { chainIds: covered });
    }
  }

  async #fetchChain(request: DataRequest, chainId: CaipChainId): Promise<DataResponse> {
    const pool = keysOf(STAKING_CONTRACT_ADDRESS_BY_CHAINID).find((id) => toEvmCaipChainId(id) === chainId);
    const address = pool && STAKING_CONTRACT_ADDRESS_BY_CHAINID[pool];
    const accounts = getAccountsOnChain(request, chainId);
    if (!pool || !address || accounts.length === 0) return {};
    const assetId = buildEvmCaip19AssetId(address, pool);
    try {
      const owners = accounts.map((account) => account.address as Hex);
      const read = Promise.all([
        this.#readStakes({ chainId, address, owners }),
        Promise.all(owners.map((owner) => this.#readLeaving({ chainId, address, owner }))),
      ]);
      const [amounts, listed] = await fetchWithTimeout(read, CHAIN_TIMEOUT_MS);
      // A slow read from before an exit would also make the next one count that exit again.
      const [, current] = this.#order.dropOvertaken({}, { ...request, chainIds: [chainId] });
      const { assetsBalance } = this.#options.getAssetsState();
      const readings = accounts.flatMap((account, index) => {
        if (!getAccountsOnChain(current, chainId).includes(account)) return [];
        const staked = amounts[index];
        const leaving = this.#addUnlisted({ chainId, owner: owners[index]!, staked, listed: listed[index] });
        // An account that has never staked gets no entry with a zero balance.
        return staked || leaving || assetsBalance[account.id]?.[assetId] ? [{ account, assetId, staked, leaving }] : [];
      });
      const balances = toBalances(
        readings,
        readings.map(({ staked }) => staked),
        () => STAKED_ETHER,
      );
      for (const { account, leaving: wei } of readings) {
        const balance = balances?.[account.id]?.[assetId];
        const known =
          wei === undefined
            ? assetsBalance[account.id]?.[assetId]?.leaving
            : fromTokenMinimalUnit(wei, STAKED_ETHER.decimals);
        if (balance && Number(known)) balance.leaving = known;
      }
      return { assetsBalance: balances, assetsInfo: { [assetId]: STAKED_ETHER } };
    } catch (error) {
      return { errors: { [chainId]: describeFailure(error) } };
    }
  }

  /**
   * Adds what has left the stake since the service last listed another exit: it can be late, and it does not tell by
   * itself what another phone does. So it is asked again while something leaves.
   */
  #addUnlisted({
    chainId,
    owner,
    staked,
    listed,
  }: {
    chainId: CaipChainId;
    owner: Hex;
    staked: bigint | undefined;
    listed: Leaving | undefined;
  }): bigint | undefined {
    if (staked === undefined || !listed) return undefined;
    const key = `${chainId}:${owner}`;
    const last = this.#readings.get(key);
    const isNews = last?.tickets !== listed.tickets;
    const gone = last && last.staked > staked ? last.staked - staked : 0n;
    const unlisted = last && !isNews ? last.unlisted + gone : 0n;
    this.#readings.set(key, { staked, tickets: listed.tickets, unlisted });
    const leaving = listed.wei + unlisted;
    if (leaving > 0n) {
      const request = { address: owner, chainId: formatChainIdToDec(chainId), resetCache: unlisted > 0n };
      void this.#options.messenger.call('EarnController:refreshPooledStakes', request).catch(() => undefined);
    }
    return leaving;
  }

  /** Undefined if the service or the pool has not told. */
  async #readLeaving({
    chainId,
    address,
    owner,
  }: {
    chainId: CaipChainId;
    address: Hex;
    owner: Hex;
  }): Promise<Leaving | undefined> {
    const { pooled_staking: pools } = this.#options.messenger.call('EarnController:getState');
    const { pooledStakes, exchangeRate = '1' } = pools[formatChainIdToDec(chainId)] ?? {};
    if (!pooledStakes || !isSameHex(pooledStakes.account, owner)) return undefined;
    const { exitRequests } = pooledStakes;
    const waiting = exitRequests
      .filter((request) => !isExitRequestClaimable(request))
      .map((request) => BigInt(getWaitingAssets(request, exchangeRate).toFixed(0)));
    // The service still lists a request for a while after its claim, so the pool is asked what it pays.
    const claims = exitRequests
      .filter(isExitRequestClaimable)
      .map(({ positionTicket, timestamp, exitQueueIndex }) =>
        [owner, positionTicket, timestamp, exitQueueIndex].map((word) => BigInt(word).toString(16).padStart(64, '0')),
      );
    const node = await this.#options.nodes.open(chainId, { atNewestBlock: true });
    const answers = await callAll(
      node,
      claims.map((words) => ({ to: address, data: `${CALCULATE_EXITED_ASSETS}${words.join('')}` as const })),
    );
    const claimable = answers.map((answer) => isHex(answer) && decodeWholeNumber(`0x${answer.slice(130)}`));
    const amounts = [...waiting, ...claimable];
    if (!amounts.every((amount) => typeof amount === 'bigint')) return undefined;
    return {
      wei: amounts.reduce((sum, amount) => sum + amount, 0n),
      tickets: exitRequests.map(({ positionTicket }) => positionTicket).join(),
    };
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
