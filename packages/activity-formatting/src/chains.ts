export type ChainRecord = { chainId: number; networkId: number; name: string; shortName: string };

/** Well-known chains, for naming one that the wallet has no network for. The short names are those of EIP-3770. */
const CHAINS: readonly ChainRecord[] = (
  [
    [1, 'Ethereum', 'eth'],
    [10, 'OP Mainnet', 'oeth'],
    [56, 'BNB Chain', 'bnb'],
    [100, 'Gnosis', 'gno'],
    [137, 'Polygon', 'pol'],
    [324, 'zkSync Era', 'zksync'],
    [1329, 'Sei', 'sei'],
    [8453, 'Base', 'base'],
    [42161, 'Arbitrum', 'arb1'],
    [42220, 'Celo', 'celo'],
    [43114, 'Avalanche C-Chain', 'avax'],
    [534352, 'Scroll', 'scr'],
    [11155111, 'Sepolia', 'sep'],
  ] as const
).map(([chainId, name, shortName]) => ({ chainId, networkId: chainId, name, shortName }));

const findBy =
  <Field extends keyof ChainRecord>(field: Field) =>
  (value: ChainRecord[Field]) =>
    CHAINS.find((chain) => chain[field] === value);

export const rawChainData = () => CHAINS;
export const getChainById = findBy('chainId');
export const getChainByNetworkId = findBy('networkId');
export const getChainByName = findBy('name');
export const getChainByShortName = findBy('shortName');
