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

/** Returns an endpoint's chain id exactly as answered; undefined if the answer is not a text. */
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
    // The original message may contain the full address with an API key.
    const kind = error instanceof Error ? error.name : 'Error';
    AppLogger.error(
      new Error(`${kind} at ${formatRpcUrlForDisplay(rpcUrl)}`),
      'Failed to fetch the chainId from the endpoint.',
    );
    return undefined;
  }
}

/** Returns an error text, or undefined if the endpoint serves the expected chain. */
export async function getRpcEndpointChainIdMatchErrorMessage(
  rpcUrl: string,
  chainIdAsTyped: string,
): Promise<string | undefined> {
  const answer = await fetchEndpointChainId(rpcUrl);
  if (answer === undefined) return strings('app_settings.failed_to_fetch_chain_id');
  return describeOtherChain(answer, chainIdAsTyped);
}

/** Returns an error text, or undefined if the answer equals the typed chain id. */
export function describeOtherChain(answer: string, chainIdAsTyped: string): string | undefined {
  if (isHexNumber(answer) && Number(answer) === Number(chainIdAsTyped)) return undefined;
  const chainIdReturned = inFormOf(chainIdAsTyped, answer);
  return strings('app_settings.endpoint_returned_different_chain_id', { chainIdReturned });
}

/** Converts an endpoint's answer to the format (decimal or hex) in which the user typed the chain id. */
export function inFormOf(chainIdAsTyped: string, answer: string): string {
  if (!isHexNumber(answer)) return answer.slice(0, 32);
  return chainIdAsTyped.startsWith('0x') ? answer : BigInt(answer).toString();
}

const isHexNumber = (text: string) => /^0x[\da-f]{1,16}$/i.test(text);

/** The project's key is only sent to the node provider. */
function templateNodaraRpc(url: string): string {
  if (!isNodeProviderUrl(url, buildSettings.nodeUrlForm)) return url;
  return url.replace(PROJECT_ID_PLACEHOLDER, () => encodeURIComponent(NODARA_PROJECT_ID));
}
