import { toFormattedAddress } from '@nembra/primitives';
import { strings } from '~/locales/i18n';

/** The warning shown for a token whose name is not verified. `address` may also be a CAIP-19 asset id. */
export const describeUnverifiedToken = (address: string): string =>
  strings('token.unverified_description', { address: toFormattedAddress(address.slice(address.lastIndexOf(':') + 1)) });
