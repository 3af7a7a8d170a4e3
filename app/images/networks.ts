import type { KnownNetwork, NetworkPicture } from '@nembra/primitives';
import type { ImageSourcePropType } from 'react-native';
import arbitrum from './arbitrum.png';
import avalanche from './avalanche.png';
import base from './base.png';
import bitcoin from './bitcoin-logo.png';
import bitcoinSignet from './bitcoin-signet-logo.png';
import bitcoinTestnet from './bitcoin-testnet-logo.png';
import bnb from './bnb.png';
import celo from './celo.png';
import ethereum from './ethereum.png';
import fantom from './fantom.png';
import gnosis from './gnosis.png';
import hyperevm from './hyperevm.png';
import mantle from './mantle.png';
import megaeth from './megaeth.png';
import megaethTestnet from './megaeth-testnet.png';
import monad from './monad.png';
import monadTestnet from './monad-testnet.png';
import optimism from './optimism.png';
import polygon from './polygon.png';
import robinhood from './robinhood.png';
import scroll from './scroll.png';
import sei from './sei.png';
import sepolia from './sepolia.png';
import solanaDevnet from './solana-devnet.jpg';
import solana from './solana-logo.png';
import tivra from './tivra.png';
import tivraTestnet from './tivra-testnet.png';
import tron from './tron.png';
import xlm from './xlm.png';
import zksync from './zksync.png';

/**
 * Pictures that `tools/draw-network-marks.ts` has drawn. The keys of EVM networks are their `picture` names in
 * `NETWORKS`.
 */
export const networkImages = {
  arbitrum,
  avalanche,
  base,
  bitcoin,
  bitcoinSignet,
  bitcoinTestnet,
  bnb,
  celo,
  ethereum,
  fantom,
  gnosis,
  hyperevm,
  mantle,
  megaeth,
  'megaeth-testnet': megaethTestnet,
  monad,
  'monad-testnet': monadTestnet,
  optimism,
  polygon,
  robinhood,
  scroll,
  sei,
  sepolia,
  solana,
  solanaDevnet,
  tivra,
  'tivra-testnet': tivraTestnet,
  tron,
  xlm,
  zksync,
} satisfies Record<NetworkPicture, ImageSourcePropType> & Record<string, ImageSourcePropType>;

export function getPictureOfNetwork({ picture }: KnownNetwork): ImageSourcePropType | undefined {
  return networkImages[picture as NetworkPicture];
}
