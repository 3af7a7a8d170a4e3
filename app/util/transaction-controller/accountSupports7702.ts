import { KEYRING_TYPES_SUPPORTING_7702 } from '@nembra/transaction-controller';

type KeyringSource = { getKeyringForAccount(address: string): Promise<unknown> };

/** Whether the account's keyring can sign EIP-7702 authorizations. An unknown account counts as one that can. */
export async function accountSupports7702(
  address: string | undefined,
  keyringController: KeyringSource | (() => KeyringSource),
): Promise<boolean> {
  if (!address) return true;
  try {
    const source = typeof keyringController === 'function' ? keyringController() : keyringController;
    const keyring = (await source.getKeyringForAccount(address)) as { type?: unknown } | undefined;
    const type = typeof keyring?.type === 'string' ? keyring.type : '';
    return KEYRING_TYPES_SUPPORTING_7702.includes(type);
  } catch {
    return true;
  }
}
