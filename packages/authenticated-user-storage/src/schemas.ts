/*
 * Checks the answers of the back end before the service returns them. An answer that does not fit
 * makes parse throw, so a partial change never starts from a malformed document.
 */
import { AddressSchema } from '@nembra/primitives';
import * as v from 'valibot';
import type { AssetsWatchlist, NotificationPreferences, StoredDelegation } from './types';

/**
 * Sets no length: 0x and 0x0 both pass, so addresses use AddressSchema instead.
 */
const HexSchema = v.custom<`0x${string}`>((value) => typeof value === 'string' && /^0x[\da-f]*$/i.test(value));
/**
 * The field may be absent, but null is refused.
 */
const ChannelSchema = v.optional(v.boolean());
const MarketsSchema = v.object({ testnet: v.array(v.string()), mainnet: v.array(v.string()) });

// Unknown fields are kept, since every write replaces the whole document.
export const NotificationPreferencesSchema: v.GenericSchema<unknown, NotificationPreferences> = v.looseObject({
  walletActivity: v.looseObject({
    accounts: v.array(v.looseObject({ address: v.string(), enabled: v.boolean() })),
    pushNotificationsEnabled: ChannelSchema,
    inAppNotificationsEnabled: ChannelSchema,
  }),
  perps: v.optional(
    v.looseObject({
      watchlistMarkets: v.optional(v.looseObject({ hyperliquid: MarketsSchema, myx: MarketsSchema })),
      pushNotificationsEnabled: ChannelSchema,
      inAppNotificationsEnabled: ChannelSchema,
    }),
  ),
});

/**
 * An empty object becomes an empty list with version 1, while any other version, such as 2, is
 * refused.
 */
export const AssetsWatchlistSchema: v.GenericSchema<unknown, AssetsWatchlist> = v.object({
  assets: v.optional(v.array(v.string()), []),
  version: v.optional(v.literal(1), 1),
});

/**
 * The loose objects also let through fields that are not named here, such as metadata, which is
 * kept but not checked.
 */
export const DelegationsSchema: v.GenericSchema<unknown, StoredDelegation[]> = v.array(
  v.looseObject({
    signedDelegation: v.looseObject({
      delegate: AddressSchema,
      delegator: AddressSchema,
      authority: HexSchema,
      caveats: v.array(v.looseObject({ enforcer: AddressSchema, terms: HexSchema, args: HexSchema })),
      salt: HexSchema,
      signature: HexSchema,
    }),
  }),
) as v.GenericSchema<unknown, StoredDelegation[]>;
