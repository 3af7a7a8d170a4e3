import { type CaipChainId, type InternalAccount, isStakingContractAssetId, keysOf } from '@nembra/primitives';
import { log } from '../log';
import { getAccountsOnChain } from '../requests';
import { mergeDataResponses } from '../responses';
import { readBalances, siftBalances } from '../rpc/multicall';
import type { AssetsControllerState, DataResponse } from '../types';
import { fetchWithTimeout } from '../waiting';
import type { ChainNodes } from './ChainNodes';
import { toAssetIdsByAccount, toBalances, toQuestion } from './holdings';
import type { Middleware } from './middleware';
import { getTokenAddress, type TokenDirectory } from './TokenDirectory';

export type DetectionOptions = {
  nodes: ChainNodes;
  directory: TokenDirectory;
  getAssetsState(): AssetsControllerState;
  tokenDetectionEnabled(): boolean;
};

const TIMEOUT_MS = 15_000;
/**
 * With more candidates, those with a zero balance are filtered out first: on a chain without an aggregator each would
 * be a request.
 */
const MOST_SINGLE_CALLS = 100;

/**
 * If a request asks for it, searches the nodes for listed tokens that the accounts are not known to hold. Never
 * throws.
 */
export class DetectionMiddleware {
  readonly #options: DetectionOptions;

  constructor(options: DetectionOptions) {
    this.#options = options;
  }

  readonly assetsMiddleware: Middleware = async (context, next) => {
    const { request, response } = context;
    if (!request.withDetection || !this.#options.tokenDetectionEnabled()) return next(context);
    for (const chainId of request.chainIds) {
      try {
        const detection = this.#detect(chainId, getAccountsOnChain(request, chainId));
        mergeDataResponses(response, await fetchWithTimeout(detection, TIMEOUT_MS));
      } catch (error) {
        log('Failed to detect tokens', { chainId, error });
      }
    }
    return next(context);
  };

  async #detect(chainId: CaipChainId, accounts: InternalAccount[]): Promise<DataResponse> {
    const { directory, nodes, getAssetsState } = this.#options;
    const listed = await directory.list(chainId);
    const { assetsBalance, assetsInfo: stored } = getAssetsState();
    const candidates = accounts.flatMap((account) =>
      keysOf(listed)
        .filter((assetId) => !assetsBalance[account.id]?.[assetId] && getTokenAddress(assetId))
        .filter((assetId) => !isStakingContractAssetId(assetId))
        .map((assetId) => ({ account, assetId })),
    );
    const node = await nodes.open(chainId);
    const mayBeHeld =
      candidates.length > MOST_SINGLE_CALLS ? await siftBalances(node, candidates.map(toQuestion)) : undefined;
    const likely = candidates.filter((_, index) => mayBeHeld?.[index] ?? true);
    const amounts = await readBalances(node, likely.map(toQuestion));
    const found = likely.filter((_, index) => amounts[index]);
    if (found.length === 0) return {};
    log('Detected new tokens', { count: found.length });
    const assetsInfo = Object.fromEntries(found.map(({ assetId }) => [assetId, stored[assetId] ?? listed[assetId]!]));
    return {
      assetsInfo,
      assetsBalance: toBalances(found, amounts.filter(Boolean), (id) => assetsInfo[id]),
      detectedAssets: toAssetIdsByAccount(found),
    };
  }
}
