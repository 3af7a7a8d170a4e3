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

/** The service supports two further networks, which the wallet does not offer. */
export const DEFI_SUPPORTED_NETWORKS: readonly CaipChainId[] = [
  ...listNetworksOf('defi').map(({ chainId }) => toEvmCaipChainId(chainId)),
  SOLANA_MAINNET,
  'eip155:999',
  'eip155:5042',
];

export type DeFiBalancesQuery = {
  networks: CaipChainId[];
  /** The account for each requested CAIP-10 id. */
  internalAccountIdByCaip: Record<string, string>;
};

/** Requests a group's first EVM account, on all EVM networks at once, and its Solana account. */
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
