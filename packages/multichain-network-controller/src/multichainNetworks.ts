/*
 * Builds the table of non-EVM networks once, when the module loads, and derives the test network
 * ids and the decimal places from it. The part of a chain id before the colon selects both coin
 * type and decimals, so a test network shares them with its main network.
 */
import { BtcScope, type CaipChainId, SolScope, TrxScope, XlmScope } from '@nembra/primitives';
import type { MultichainNetworkConfiguration } from './types';

/**
 * Must stay above the table: the functions below are hoisted, but this constant is read while the
 * table is being built.
 */
const COIN_TYPE = { bip122: 0, solana: 501, tron: 195, stellar: 148 };

/** Every non-EVM network that the wallet knows. */
export const AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS: Readonly<
  Record<CaipChainId, MultichainNetworkConfiguration>
> = Object.fromEntries(
  [
    network(BtcScope.Mainnet, 'Bitcoin'),
    testNetwork(BtcScope.Testnet, 'Bitcoin Testnet'),
    testNetwork(BtcScope.Testnet4, 'Bitcoin Testnet4'),
    testNetwork(BtcScope.Signet, 'Bitcoin Signet'),
    testNetwork(BtcScope.Regtest, 'Bitcoin Regtest'),
    network(SolScope.Mainnet, 'Solana'),
    testNetwork(SolScope.Testnet, 'Solana Testnet'),
    testNetwork(SolScope.Devnet, 'Solana Devnet'),
    network(TrxScope.Mainnet, 'Tron'),
    testNetwork(TrxScope.Nile, 'Tron Nile'),
    testNetwork(TrxScope.Shasta, 'Tron Shasta'),
    network(XlmScope.Pubnet, 'Stellar'),
    testNetwork(XlmScope.Testnet, 'Stellar Testnet'),
  ].map((configuration) => [configuration.chainId, configuration]),
);

export const NON_EVM_TESTNET_IDS: readonly CaipChainId[] = Object.values(AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS)
  .filter(({ isTestnet }) => isTestnet)
  .map(({ chainId }) => chainId);

const DECIMAL_PLACES = { bip122: 8, solana: 5, tron: 6, stellar: 7 };

/** The number of decimal places that an amount shows. */
export const MULTICHAIN_NETWORK_DECIMAL_PLACES: Readonly<Record<CaipChainId, number>> = Object.fromEntries(
  Object.values(AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS).map(({ chainId }) => [
    chainId,
    DECIMAL_PLACES[familyOf(chainId)],
  ]),
);

function network(chainId: CaipChainId, name: string): MultichainNetworkConfiguration {
  const coinType = COIN_TYPE[familyOf(chainId)];
  // For a Solana chain the currency is its chain id followed by "/slip44:501".
  return { chainId, name, nativeCurrency: `${chainId}/slip44:${coinType}`, isEvm: false, isTestnet: false };
}

function testNetwork(chainId: CaipChainId, name: string): MultichainNetworkConfiguration {
  // The flag has to follow the spread, or the false set by network would win.
  return { ...network(chainId, name), isTestnet: true };
}

function familyOf(chainId: CaipChainId): keyof typeof COIN_TYPE {
  // The cast is unchecked, so a chain of a new family needs its prefix added to both COIN_TYPE and
  // DECIMAL_PLACES.
  return chainId.split(':')[0] as keyof typeof COIN_TYPE;
}
