import type { CaipAccountId, Json } from '@nembra/primitives';

// These names are stored with every permission and sent to sites: never change a value.
export const Caip25EndowmentPermissionName = 'endowment:caip25';
export const Caip25CaveatType = 'authorizedScopes';

/** The optional properties of a multichain session. */
export const KnownSessionProperties = {
  SolanaAccountChangedNotifications: 'solana_accountChanged_notifications',
  TronAccountChangedNotifications: 'tron_accountChanged_notifications',
} as const;

/** Accounts by CAIP-2 scope. Scopes of the "wallet" namespace, such as "wallet:eip155", are not chains. */
export type Caip25Scopes = Record<string, { accounts: CaipAccountId[] }>;

/** The chains that a site may use, each with the accounts that it sees there. */
export type Caip25Authorization = {
  requiredScopes: Caip25Scopes;
  optionalScopes: Caip25Scopes;
  sessionProperties: Record<string, Json>;
};

export type Caip25CaveatValue = Caip25Authorization & {
  /** Whether the site uses the multichain interface. */
  isMultichainOrigin: boolean;
};

export type Caip25Caveat = { type: typeof Caip25CaveatType; value: Caip25CaveatValue };

/** The single permission that a site requests and gets. */
export type Caip25PermissionRequest = { [Caip25EndowmentPermissionName]: { caveats: [Caip25Caveat] } };

export const EMPTY_AUTHORIZATION: Caip25Authorization = Object.freeze({
  requiredScopes: {},
  optionalScopes: {},
  sessionProperties: {},
});
