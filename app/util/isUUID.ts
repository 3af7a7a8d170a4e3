export function isUUID(text: string): boolean {
  return /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i.test(text);
}

/** Whether a text can be the topic of a WalletConnect pairing. */
export function isPairingTopic(text: string): boolean {
  return /^[0-9a-f]{64}$/.test(text);
}
