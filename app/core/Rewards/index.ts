export {
  createRewardsPlatform,
  signBitcoinRewardsMessage,
  signSolanaRewardsMessage,
  signTronRewardsMessage,
} from './createRewardsPlatform';
