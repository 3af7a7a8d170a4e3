/** The key is derived from this id. Never change it: users would lose the data stored with that key. */
export const MESSAGE_SIGNER_MOXEL_ID = 'npm:@nembra/message-signing-moxel';

/** Only messages with this prefix are signed, so that a signature can never be a payment or a sign-in elsewhere. */
export const SIGNABLE_PREFIX = 'nembra:';
