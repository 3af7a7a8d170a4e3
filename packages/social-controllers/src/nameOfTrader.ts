import { renderShortAddress } from '@nembra/primitives';
import type { TraderProfile } from './schemas';

/** The trader's name on every screen. */
export const nameOfTrader = ({
  address,
  profileId,
  username,
}: Pick<TraderProfile, 'address' | 'profileId' | 'username'>): string =>
  username || renderShortAddress(address || profileId);
