import type { ApiPlatformClient, TokenMetadata } from '@nembra/api-platform-client';
import { HttpError, isYoungerThan } from '@nembra/controller-host';
import {
  type CaipAssetType,
  type CaipChainId,
  getChainIdOfAsset,
  type Hex,
  keysOf,
  NATIVE_ASSETS,
  resemblesAddress,
  toBatches,
} from '@nembra/primitives';
import { distinct } from '../collections';
import type { DefaultTrackedAssets } from '../DefaultTrackedAssets';
import { canComeUnasked } from '../isListedToken';
import { log } from '../log';
import { isNativeAsset } from '../NativeAssets';
import { decodeDecimals, decodeLabel } from '../rpc/decode';
import { callAll } from '../rpc/multicall';
import type { AssetInfo } from '../types';
import { fetchWithTimeout } from '../waiting';
import type { ChainNodes } from './ChainNodes';

type Infos = Record<CaipAssetType, AssetInfo>;

export type TokenDirectoryOptions = {
  apiClient: ApiPlatformClient;
  nodes: ChainNodes;
  defaults: DefaultTrackedAssets;
  allowExternalServices(): boolean;
};

const SYMBOL = '0x95d89b41';
const NAME = '0x06fdde03';
const DECIMALS = '0x313ce567';
const INCLUDE = { includeAggregators: true, includeOccurrences: true, includeIconUrl: true, includeName: true };
// For more tokens than this, loading the whole list of their chain is faster.
const MOST_SINGLE_QUESTIONS = 10;
// The ids are part of the request's URL, whose length servers limit.
const MOST_IDS_IN_ONE = 50;
const PATIENCE_MS = 4_000;
// The status codes with which the service answers for an unknown token or chain.
const UNKNOWN_TOKEN = [400, 404, 422];
// Balances arrive every few seconds, and must not cause a request each time while the service is down.
const PAUSE_AFTER_FAILURE_MS = 60_000;

/** Loads the name, symbol and decimals of tokens: from the token service, else from their contracts. */
export class TokenDirectory {
  readonly #options: TokenDirectoryOptions;
  /** The latest request for each token, with the time of its failure, if it failed. */
  readonly #questions = new Map<CaipAssetType, { failedAt?: number }>();

  constructor(options: TokenDirectoryOptions) {
    this.#options = options;
  }

  /** Never throws: an asset without metadata is left out. */
  async describe(assetIds: readonly CaipAssetType[]): Promise<Infos> {
    const infos: Infos = {};
    for (const assetId of assetIds) {
      const info = this.describeAtOnce(assetId);
      if (info) infos[assetId] = info;
    }
    const tokenIds = assetIds.filter((assetId) => !infos[assetId] && getTokenAddress(assetId));
    await Promise.all(
      distinct(tokenIds.map(getChainIdOfAsset)).map(async (chainId) => {
        const missing = () => tokenIds.filter((assetId) => !infos[assetId] && getChainIdOfAsset(assetId) === chainId);
        await this.#askService(chainId, missing(), infos);
        await fetchWithTimeout(this.#askContracts(chainId, missing(), infos), PATIENCE_MS).catch((error) =>
          log('Failed to read tokens from their contracts', { chainId, error }),
        );
      }),
    );
    return { ...infos };
  }

  /**
   * Loads from the service the tokens whose metadata came from elsewhere. Each is requested successfully once per
   * run. Never throws.
   */
  async describeAgain(assetIds: readonly CaipAssetType[]): Promise<Infos> {
    const infos: Infos = {};
    const open = assetIds.filter((id) => this.#isOpen(id) && getTokenAddress(id) && !this.describeAtOnce(id));
    const askOn = (chainId: CaipChainId) =>
      this.#askService(
        chainId,
        open.filter((id) => getChainIdOfAsset(id) === chainId),
        infos,
      );
    await Promise.all(distinct(open.map(getChainIdOfAsset)).map(askOn));
    return infos;
  }

  /**
   * Adds the listings of tokens on non-EVM chains, since their Moxels do not know any lists. Returns those that the
   * service had not answered for in this run. Never throws.
   */
  async addListings(infos: Infos): Promise<Infos> {
    const { apiClient, allowExternalServices } = this.#options;
    const ids = keysOf(infos).filter((id) => canComeUnasked(id) && !getTokenAddress(id) && this.#isOpen(id));
    if (!allowExternalServices()) return {};
    const ask = async (some: CaipAssetType[]) => {
      const told = await this.#ask(some, () => apiClient.token.fetchV3Assets(some));
      if (!told) return [];
      const listings = new Map(told.map((asset) => [asset.assetId.toLowerCase(), asset]));
      return some.map((id): [CaipAssetType, AssetInfo] => {
        const { aggregators, occurrences } = listings.get(id.toLowerCase()) ?? {};
        return [id, { ...infos[id]!, ...(aggregators && { aggregators }), ...(occurrences && { occurrences }) }];
      });
    };
    return Object.fromEntries((await Promise.all(toBatches(ids, MOST_IDS_IN_ONE).map(ask))).flat());
  }

  /** Call it when the metadata are deleted, so that every token is requested again. */
  forgetQuestions(): void {
    this.#questions.clear();
  }

  /** Metadata that need no request: native coins and default tokens. */
  describeAtOnce(assetId: CaipAssetType): AssetInfo | undefined {
    if (!isNativeAsset(assetId)) return this.#options.defaults.getDefaultAssetMetadata(assetId);
    const chainId = getChainIdOfAsset(assetId);
    const known = NATIVE_ASSETS[chainId];
    const symbol = this.#options.nodes.statuses[chainId]?.nativeCurrency ?? known?.symbol;
    if (symbol === undefined) return undefined;
    return {
      type: 'native',
      symbol,
      name: symbol === known?.symbol ? known.name : symbol,
      decimals: known?.decimals ?? 18,
    };
  }

  /** The tokens that the service lists for a chain; none while external services are off. */
  async list(chainId: CaipChainId): Promise<Infos> {
    if (!this.#options.allowExternalServices()) return {};
    return toInfos(chainId, await this.#options.apiClient.token.fetchTokenList(toDecimalChainId(chainId), INCLUDE));
  }

  async #askService(chainId: CaipChainId, assetIds: CaipAssetType[], infos: Infos): Promise<void> {
    const { apiClient, allowExternalServices } = this.#options;
    if (!allowExternalServices()) return;
    const fetchOne = (assetId: CaipAssetType) =>
      apiClient.token
        .fetchV1TokenMetadata(toDecimalChainId(chainId), getTokenAddress(assetId)!, INCLUDE)
        .catch((error) => {
          if (error instanceof HttpError && UNKNOWN_TOKEN.includes(error.httpStatus)) return [];
          throw error;
        });
    const askForEach = () => Promise.all(assetIds.map((assetId) => this.#ask([assetId], () => fetchOne(assetId))));
    const found =
      assetIds.length > MOST_SINGLE_QUESTIONS
        ? ((await this.#ask(assetIds, () => this.list(chainId))) ?? {})
        : toInfos(
            chainId,
            (await askForEach()).flatMap((answer) => answer ?? []),
          );
    for (const assetId of assetIds) {
      if (found[assetId]) infos[assetId] ??= found[assetId];
    }
  }

  #isOpen(assetId: CaipAssetType): boolean {
    const question = this.#questions.get(assetId);
    if (!question) return true;
    return question.failedAt !== undefined && !isYoungerThan(PAUSE_AFTER_FAILURE_MS, question.failedAt);
  }

  /** Returns undefined when no answer came in time. The tokens are then requested again later. Never throws. */
  async #ask<Answer>(assetIds: CaipAssetType[], fetchAnswer: () => Promise<Answer>): Promise<Answer | undefined> {
    const question: { failedAt?: number } = {};
    for (const assetId of assetIds) this.#questions.set(assetId, question);
    try {
      return await fetchWithTimeout(fetchAnswer(), PATIENCE_MS);
    } catch (error) {
      log('The token service could not be asked', error);
      question.failedAt = Date.now();
      return undefined;
    }
  }

  async #askContracts(chainId: CaipChainId, assetIds: CaipAssetType[], infos: Infos): Promise<void> {
    if (assetIds.length === 0) return;
    const node = await this.#options.nodes.open(chainId, { atNewestBlock: true });
    const calls = assetIds.flatMap((assetId) =>
      ([SYMBOL, NAME, DECIMALS] as const).map((data) => ({ to: getTokenAddress(assetId)!, data })),
    );
    const answers = await callAll(node, calls);
    for (const [index, assetId] of assetIds.entries()) {
      const symbol = decodeLabel(answers[3 * index]);
      const decimals = decodeDecimals(answers[3 * index + 2]);
      if (!symbol || decimals === undefined) continue;
      infos[assetId] ??= { type: 'erc20', symbol, name: decodeLabel(answers[3 * index + 1]) ?? symbol, decimals };
    }
  }
}

/** The contract address of an ERC-20 token; undefined for any other asset. */
export function getTokenAddress(assetId: CaipAssetType): Hex | undefined {
  const [, address = ''] = assetId.split('/erc20:');
  return assetId.startsWith('eip155:') && resemblesAddress(address) && !isNativeAsset(assetId) ? address : undefined;
}

function toDecimalChainId(chainId: CaipChainId): string {
  return chainId.slice(chainId.indexOf(':') + 1);
}

function toInfos(chainId: CaipChainId, tokens: TokenMetadata[]): Infos {
  return Object.fromEntries(
    tokens.map(({ address, symbol, name = symbol, decimals, iconUrl, aggregators, occurrences }) => [
      `${chainId}/erc20:${address.toLowerCase()}`,
      { type: 'erc20', symbol, name, decimals, ...(iconUrl && { image: iconUrl }), aggregators, occurrences },
    ]),
  );
}
