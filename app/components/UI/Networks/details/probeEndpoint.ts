import { fetchJson } from '@nembra/controller-host';
import { isNodeProviderUrl, PROJECT_ID_PLACEHOLDER } from '@nembra/network-controller';
import * as v from 'valibot';
import { NODARA_PROJECT_ID } from '~/constants/network';
import { strings } from '~/locales/i18n';
import { buildSettings } from '~/platform/build-settings';
import { AppLogger } from '~/util/logger';
import { formatRpcUrlForDisplay } from '~/util/networks';

const PROBE_TIMEOUT_MS = 10_000;

const AnswerSchema = v.object({ result: v.string() });

/** What an endpoint calls its chain, as it came. Nothing when it does not answer with a text. */
export async function fetchEndpointChainId(rpcUrl: string): Promise<string | undefined> {
  try {
    const answer = await fetchJson(templateNodaraRpc(rpcUrl), {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ jsonrpc: '2.0', id: 1, method: 'eth_chainId', params: [] }),
      timeoutMs: PROBE_TIMEOUT_MS,
    });
    const { result } = v.parse(AnswerSchema, answer);
    if (!isHexNumber(result)) {
      AppLogger.error(new Error('Invalid endpointChainId'), {
        endpointChainId: inFormOf('', result),
        message: 'Failed to convert endpoint chain ID to decimal',
      });
    }
    return result;
  } catch (error) {
    // The platform's own message may hold the whole address, and with it a key.
    const kind = error instanceof Error ? error.name : 'Error';
    AppLogger.error(
      new Error(`${kind} at ${formatRpcUrlForDisplay(rpcUrl)}`),
      'Failed to fetch the chainId from the endpoint.',
    );
    return undefined;
  }
}

/** Nothing when the endpoint serves the expected chain. */
export async function getRpcEndpointChainIdMatchErrorMessage(
  rpcUrl: string,
  chainIdAsTyped: string,
): Promise<string | undefined> {
  const answer = await fetchEndpointChainId(rpcUrl);
  if (answer === undefined) return strings('app_settings.failed_to_fetch_chain_id');
  return describeOtherChain(answer, chainIdAsTyped);
}

/** Nothing when the answer is the typed chain id. */
export function describeOtherChain(answer: string, chainIdAsTyped: string): string | undefined {
  if (isHexNumber(answer) && Number(answer) === Number(chainIdAsTyped)) return undefined;
  const chainIdReturned = inFormOf(chainIdAsTyped, answer);
  return strings('app_settings.endpoint_returned_different_chain_id', { chainIdReturned });
}

/** An endpoint's answer in the form in which the user writes chain ids. */
export function inFormOf(chainIdAsTyped: string, answer: string): string {
  if (!isHexNumber(answer)) return answer.slice(0, 32);
  return chainIdAsTyped.startsWith('0x') ? answer : BigInt(answer).toString();
}

const isHexNumber = (text: string) => /^0x[\da-f]{1,16}$/i.test(text);

/** Only the node provider is ever given the project's key. */
function templateNodaraRpc(url: string): string {
  if (!isNodeProviderUrl(url, buildSettings.nodeUrlForm)) return url;
  return url.replace(PROJECT_ID_PLACEHOLDER, () => encodeURIComponent(NODARA_PROJECT_ID));
}
