import type { Hex } from '@nembra/primitives';

/** Whether the relay takes several transactions of an account as one bundle. There is no relay yet. */
export async function isSendBundleSupported(_chainId: Hex): Promise<boolean> {
  return false;
}

/** Whether the relay sends transactions on the chain for accounts without coins. There is no relay yet. */
export async function isRelaySupported(_chainId: Hex): Promise<boolean> {
  return false;
}
