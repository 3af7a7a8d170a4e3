export { signBitcoinRewardsMessage, signSolanaRewardsMessage, signTronRewardsMessage } from './signRewardsMessage';
