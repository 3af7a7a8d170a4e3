import { BUILT_IN_CUSTOM_NETWORKS_RPC } from '~/constants/network';
import { PopularList } from './popularNetworks';

/** Endpoints that everybody knows, so that naming one tells nothing about its user. */
export const KNOWN_CUSTOM_ENDPOINTS: readonly { name: string; url: string }[] = [
  ...PopularList.map(({ nickname, rpcUrl }) => ({ name: nickname, url: rpcUrl })),
  ...Object.entries(BUILT_IN_CUSTOM_NETWORKS_RPC).map(([name, url]) => ({ name, url })),
];
