/** Signs the wallet's own texts, such as the login to its back end, with a key that belongs to no account. */

export { MESSAGE_SIGNER_MOXEL_ID, SIGNABLE_PREFIX } from './constants';
export { MessageSigner } from './MessageSigner';
export type * from './types';
