/*
 * Chooses the one or two texts by which a list shows an endpoint.
 */
import { RpcEndpointType } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { formatRpcUrlForDisplay } from '~/util/networks';
import type { FormEndpoint } from './networkForm';

/** The texts of an endpoint's row, without any API key. */
export function describeEndpoint({ type, name, url }: FormEndpoint): { title: string; description?: string } {
  const address = formatRpcUrlForDisplay(url);
  const title = type === RpcEndpointType.Nodara ? strings('networks.default_rpc') : name;
  // An endpoint without a title shows its address once, instead of repeating it below.
  return title ? { title, description: address } : { title: address };
}
