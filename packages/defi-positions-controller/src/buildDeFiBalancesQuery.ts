import {
  type CaipChainId,
  type InternalAccount,
  isEvmAccountType,
  KnownCaipNamespace,
  listNetworksOf,
  SolAccountType,
  toEvmCaipChainId,
} from '@nembra/primitives';

const SOLANA_MAINNET = 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp';

/** The last two are networks that the service knows and the wallet does not offer. */
export const DEFI_SUPPORTED_NETWORKS: readonly CaipChainId[] = [
  ...listNetworksOf('defi').map(({ chainId }) => toEvmCaipChainId(chainId)),
  SOLANA_MAINNET,
  'eip155:999',
  'eip155:5042',
];

export type DeFiBalancesQuery = {
  networks: CaipChainId[];
  /** The account behind each CAIP-10 id that the service is asked about. */
  internalAccountIdByCaip: Record<string, string>;
};

/** Asks for the first account of a group on Ethereum-type networks, on all of them at once, and for its Solana account. */
export function buildDeFiBalancesQuery(
  accounts: readonly Pick<InternalAccount, 'id' | 'address' | 'type'>[],
): DeFiBalancesQuery {
  const evmAccount = accounts.find(({ type }) => isEvmAccountType(type));
  const solanaAccount = accounts.find(({ type }) => type === SolAccountType.DataAccount);
  const networksOf = (namespace: string) => DEFI_SUPPORTED_NETWORKS.filter((id) => id.startsWith(`${namespace}:`));
  return {
    networks: [
      ...(evmAccount ? networksOf(KnownCaipNamespace.Eip155) : []),
      ...(solanaAccount ? networksOf(KnownCaipNamespace.Solana) : []),
    ],
    internalAccountIdByCaip: {
      ...(evmAccount && { [`eip155:0:${evmAccount.address.toLowerCase()}`]: evmAccount.id }),
      ...(solanaAccount && { [`${SOLANA_MAINNET}:${solanaAccount.address}`]: solanaAccount.id }),
    },
  };
}
