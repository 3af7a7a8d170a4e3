import { toFormattedAddress } from '@nembra/primitives';
import { strings } from '~/locales/i18n';

/** What is said of a token whose name is only its own claim. The address may come as an asset's id. */
export const describeUnverifiedToken = (address: string): string =>
  strings('token.unverified_description', { address: toFormattedAddress(address.slice(address.lastIndexOf(':') + 1)) });
