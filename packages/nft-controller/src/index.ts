/** Finds and keeps the NFTs of the accounts. */

export {
  getDefaultNftControllerState,
  NftController,
  type NftControllerOptions,
  NftError,
  type NftErrorReason,
} from './NftController';
export {
  NftDetectionController,
  type NftDetectionControllerMessenger,
  type NftDetectionControllerOptions,
} from './NftDetectionController';
export type { NftsPage } from './nftsPage';
export { downloadText, readMediaUri, toFetchableUrl, toMetadata } from './readMetadata';
export type * from './types';
