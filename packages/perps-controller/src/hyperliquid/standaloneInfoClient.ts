import {
  type ClearinghouseStateResponse,
  type FrontendOpenOrdersResponse,
  HttpTransport,
  InfoClient,
} from '@nktkas/hyperliquid';
import { PERPS_CONSTANTS } from '../constants/perpsConfig';
import { checkAnswers, FETCH_OPTIONS } from './checkAnswers';

/** Reads the exchange without a wallet or a provider. `apiUrl` must belong to the given network. */
export function createStandaloneInfoClient({
  isTestnet,
  apiUrl,
  timeout = PERPS_CONSTANTS.ConnectionTimeoutMs,
}: {
  isTestnet: boolean;
  apiUrl?: string;
  timeout?: number;
}): InfoClient {
  return new InfoClient({
    transport: checkAnswers(new HttpTransport({ isTestnet, timeout, apiUrl, fetchOptions: FETCH_OPTIONS })),
  });
}

/** The answers in the requested order, without those of DEXs that failed. */
export function queryStandaloneClearinghouseStates(
  infoClient: Pick<InfoClient, 'clearinghouseState'>,
  user: string,
  dexs: readonly (string | null | undefined)[],
): Promise<ClearinghouseStateResponse[]> {
  return queryEach(dexs, (dex) => infoClient.clearinghouseState({ user, ...dex }));
}

export function queryStandaloneOpenOrders(
  infoClient: Pick<InfoClient, 'frontendOpenOrders'>,
  user: string,
  dexs: readonly (string | null | undefined)[],
): Promise<FrontendOpenOrdersResponse[]> {
  return queryEach(dexs, (dex) => infoClient.frontendOpenOrders({ user, ...dex }));
}

async function queryEach<Answer>(
  dexs: readonly (string | null | undefined)[],
  query: (dex: { dex?: string }) => Promise<Answer>,
): Promise<Answer[]> {
  const settled = await Promise.allSettled(dexs.map((dex) => query(dex ? { dex } : {})));
  return settled.flatMap((result) => (result.status === 'fulfilled' ? [result.value] : []));
}
