/** What the Moxels for Bitcoin, Solana, Tron and Stellar share. */

export { request, ServiceError } from './ask';
export {
  describe,
  fetchTokenDecimals,
  fetchTokenNames,
  findAssets,
  findPriced,
  getAsset,
  toAmount,
  toFigure,
} from './assets';
export { createWalletMoxel } from './createWalletMoxel';
export { defineTexts, say } from './texts';
export type {
  Asset,
  Chain,
  ChainAccount,
  CoreTools,
  Movement,
  Outcome,
  PaymentOrder,
  Plan,
  SentTransaction,
  Services,
  SignedTransaction,
  SiteCall,
  SiteRequest,
} from './types';
export { Refusal } from './types';
