import { resemblesAddress } from '@nembra/primitives';
import { strings } from '~/locales/i18n';

/** Empty when the address may belong to a collection, also while this has not been checked. */
export function getAddressError(address: string, isSmartContract: boolean | null): string {
  const typed = address.trim();
  if (!typed) return strings('collectible.address_cant_be_empty');
  if (!resemblesAddress(typed)) return strings('collectible.address_must_be_valid');
  return isSmartContract === false ? strings('collectible.address_must_be_smart_contract') : '';
}

export const getTokenIdError = (tokenId: string): string =>
  tokenId.trim() ? '' : strings('collectible.token_id_cant_be_empty');
