import { BUILT_IN_CUSTOM_NETWORKS_RPC } from '~/constants/network';
import { PopularList } from './popularNetworks';

/** Public endpoints, which can be named in reports without revealing anything about the user. */
export const KNOWN_CUSTOM_ENDPOINTS: readonly { name: string; url: string }[] = [
  ...PopularList.map(({ nickname, rpcUrl }) => ({ name: nickname, url: rpcUrl })),
  ...Object.entries(BUILT_IN_CUSTOM_NETWORKS_RPC).map(([name, url]) => ({ name, url })),
];
