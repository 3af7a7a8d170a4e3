export { MESSAGE_SIGNER_MOXEL_ID, SIGNABLE_PREFIX } from './constants';
export { MessageSigner } from './MessageSigner';
export type * from './types';
