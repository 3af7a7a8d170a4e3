/** The key follows from this id: with another one people lose what they have stored under it. */
export const MESSAGE_SIGNER_MOXEL_ID = 'npm:@nembra/message-signing-moxel';

/** Nothing else is signed, so that a signature can never stand for a payment or a sign-in elsewhere. */
export const SIGNABLE_PREFIX = 'nembra:';
