import type { CaipAccountId, Json } from '@nembra/primitives';

// Stored with every permission and spoken with sites: never change a value.
export const Caip25EndowmentPermissionName = 'endowment:caip25';
export const Caip25CaveatType = 'authorizedScopes';

/** What a multichain session can ask for beside its scopes. */
export const KnownSessionProperties = {
  SolanaAccountChangedNotifications: 'solana_accountChanged_notifications',
  TronAccountChangedNotifications: 'tron_accountChanged_notifications',
} as const;

/** By CAIP-2 scope. Those of the "wallet" namespace, such as "wallet:eip155", are no chains. */
export type Caip25Scopes = Record<string, { accounts: CaipAccountId[] }>;

/** The chains that a site may use, each with the accounts that it sees there. */
export type Caip25Authorization = {
  requiredScopes: Caip25Scopes;
  optionalScopes: Caip25Scopes;
  sessionProperties: Record<string, Json>;
};

export type Caip25CaveatValue = Caip25Authorization & {
  /** The site speaks the multichain interface. */
  isMultichainOrigin: boolean;
};

export type Caip25Caveat = { type: typeof Caip25CaveatType; value: Caip25CaveatValue };

/** The one permission of a site, as it is asked for and granted. */
export type Caip25PermissionRequest = { [Caip25EndowmentPermissionName]: { caveats: [Caip25Caveat] } };

export const EMPTY_AUTHORIZATION: Caip25Authorization = Object.freeze({
  requiredScopes: {},
  optionalScopes: {},
  sessionProperties: {},
});
