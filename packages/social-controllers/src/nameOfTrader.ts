import { renderShortAddress } from '@nembra/primitives';
import type { TraderProfile } from './schemas';

/** What a trader is called on every screen. */
export const nameOfTrader = ({
  address,
  profileId,
  username,
}: Pick<TraderProfile, 'address' | 'profileId' | 'username'>): string =>
  username || renderShortAddress(address || profileId);
