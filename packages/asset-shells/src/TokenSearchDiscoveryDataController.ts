import type { ApiPlatformClient, MarketData, TokenMetadata } from '@nembra/api-platform-client';
import { BaseController, HttpError } from '@nembra/controller-host';
import { buildEvmCaip19AssetId, type Hex, isSameHex } from '@nembra/primitives';
import type { ShellMessenger } from './types';

export type TokenDisplayData = { chainId: Hex; address: string; currency: string } & (
  | { found: true; token: TokenMetadata; price: MarketData | null }
  | { found: false }
);

export type TokenSearchDiscoveryDataControllerState = {
  /** The latest first. */
  tokenDisplayData: TokenDisplayData[];
};

const name = 'TokenSearchDiscoveryDataController';
const MOST_ENTRIES = 10;

const metadata = {
  tokenDisplayData: { persist: false, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true },
};

export class TokenSearchDiscoveryDataController extends BaseController<
  typeof name,
  TokenSearchDiscoveryDataControllerState,
  ShellMessenger<typeof name>
> {
  readonly #apiClient: ApiPlatformClient;

  constructor({ messenger, apiClient }: { messenger: ShellMessenger<typeof name>; apiClient: ApiPlatformClient }) {
    super({ name, metadata, messenger, state: { tokenDisplayData: [] } });
    this.#apiClient = apiClient;
  }

  /** Loads a token's name and price. Throws if the service can't be reached; an unknown token is no error. */
  async fetchTokenDisplayData(chainId: Hex, address: string): Promise<void> {
    const currency = this.messenger.call('AssetsController:getState').selectedCurrency;
    const assetId = buildEvmCaip19AssetId(address, chainId);
    const [token, prices] = await Promise.all([
      this.#apiClient.token.fetchV1TokenMetadata(Number(chainId), address).catch((error) => {
        if (!(error instanceof HttpError && error.httpStatus === 404)) throw error;
      }),
      this.#apiClient.prices.fetchV3SpotPrices([assetId], { currency }).catch(() => undefined),
    ]);
    const place = { chainId, address, currency };
    const entry: TokenDisplayData = token
      ? { ...place, found: true, token, price: prices?.[assetId] ?? null }
      : { ...place, found: false };
    const others = this.state.tokenDisplayData.filter(
      (known) => known.chainId !== chainId || known.currency !== currency || !isSameHex(known.address, address),
    );
    this.update(() => ({ tokenDisplayData: [entry, ...others].slice(0, MOST_ENTRIES) }));
  }
}
