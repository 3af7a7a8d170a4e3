import { KNOWN_NETWORKS } from '@nembra/primitives';

export type ChainRecord = { chainId: number; networkId: number; name: string; shortName: string };

/** Well-known chains, to name those for which the user has no network. The short names are those of EIP-3770. */
const CHAINS: readonly ChainRecord[] = KNOWN_NETWORKS.flatMap(({ chainId: hexChainId, name, registry }) => {
  const chainId = Number(hexChainId);
  return registry ? [{ chainId, networkId: chainId, name, ...registry }] : [];
});

const findBy =
  <Field extends keyof ChainRecord>(field: Field) =>
  (value: ChainRecord[Field]) =>
    CHAINS.find((chain) => chain[field] === value);

export const rawChainData = () => CHAINS;
export const getChainById = findBy('chainId');
export const getChainByNetworkId = findBy('networkId');
export const getChainByName = findBy('name');
export const getChainByShortName = findBy('shortName');
