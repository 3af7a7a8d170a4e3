import { RpcEndpointType } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { formatRpcUrlForDisplay } from '~/util/networks';
import type { FormEndpoint } from './networkForm';

/** The lines of an endpoint's row; neither shows a key. */
export function describeEndpoint({ type, name, url }: FormEndpoint): { title: string; description?: string } {
  const address = formatRpcUrlForDisplay(url);
  const title = type === RpcEndpointType.Nodara ? strings('networks.default_rpc') : name;
  return title ? { title, description: address } : { title: address };
}
