export { askForPoints } from './askForPoints';
export { estimatePerpsPoints, type PerpsPoints } from './estimatePerpsPoints';
export { resolvePerpsFee } from './resolvePerpsFee';
export { signBitcoinRewardsMessage, signSolanaRewardsMessage, signTronRewardsMessage } from './signRewardsMessage';
