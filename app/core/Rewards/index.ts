export { resolvePerpsFee } from './resolvePerpsFee';
export { signBitcoinRewardsMessage, signSolanaRewardsMessage, signTronRewardsMessage } from './signRewardsMessage';
