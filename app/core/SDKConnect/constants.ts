/** The name of the encrypted file with the keys of all channels. */
export const RELAY_NAME = 'sdk-connect';

/** 30 days. */
export const DEFAULT_SESSION_TIMEOUT_MS = 30 * 86_400_000;

/** A page that is reloaded, or loses its network for a moment, does not count as gone. */
export const ABSENCE_MS = 60_000;

export const MessageType = { AUTHORIZED: 'authorized', OTP: 'otp' } as const;
export type MessageType = (typeof MessageType)[keyof typeof MessageType];
