/*
 * Builds and sends the usage events for viewing addresses and renaming accounts, and works out the
 * account type that they report. The two view trackers use the functions passed by the calling
 * component, while the rename tracker uses the shared `analytics` object and reads the account
 * from the engine.
 */
import type { AccountGroupObject } from '@nembra/account-tree-controller';
import { type CaipChainId, type InternalAccount, isCaipAccountId, isValidHexAddress } from '@nembra/primitives';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { getAddressAccountType } from '~/util/address';
import {
  AnalyticsEventBuilder,
  type AnalyticsProperties,
  type AnalyticsTrackingEvent,
  analytics,
} from '~/util/analytics';
import { getDecimalChainId, getGlobalChainId } from '~/util/networks';

export const AddressListViewedSource = {
  COPY_BUTTON: 'copy_button',
  RECEIVE_BUTTON: 'receive_button',
  ACCOUNT_DETAILS: 'account_details',
  ACCOUNT_ACTIONS: 'account_actions',
} as const;
export type AddressListViewedSource = (typeof AddressListViewedSource)[keyof typeof AddressListViewedSource];

/**
 * Reported when a list has no accounts or an account records no keyring type.
 */
const OWN_ACCOUNT_TYPE = 'Nembra';

type TrackEvent = (event: AnalyticsTrackingEvent) => void;
type CreateEventBuilder = (typeof AnalyticsEventBuilder)['createEventBuilder'];

export function trackAddressListViewed(
  trackEvent: TrackEvent,
  createEventBuilder: CreateEventBuilder,
  properties: AnalyticsProperties,
): void {
  trackEvent(createEventBuilder(KestlyticsEvents.ADDRESS_LIST_VIEWED).addProperties(properties).build());
}

export function trackQrCodeViewed(
  trackEvent: TrackEvent,
  createEventBuilder: CreateEventBuilder,
  { location, account_type, chain_id_caip }: { location: string; account_type: string; chain_id_caip?: CaipChainId },
): void {
  // Leaves the key out altogether when no chain is given, instead of sending it as undefined.
  const properties = { location, account_type, ...(chain_id_caip && { chain_id_caip }) };
  trackEvent(createEventBuilder(KestlyticsEvents.QR_CODE_VIEWED).addProperties(properties).build());
}

/**
 * The group's first account represents it. When the controller doesn't find that account, no event
 * is sent.
 */
export function trackAccountRenamed({ accounts: [accountId = ''] }: AccountGroupObject): void {
  const account = EngineHolder.context.AccountsController.getAccount(accountId);
  if (!account) return;
  const type = getQrCodeViewedAccountType(account);
  const properties = {
    account_type: type === 'QR Hardware' ? 'hardware' : type,
    chain_id: getDecimalChainId(getGlobalChainId()),
  };
  analytics.trackEvent(
    AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.ACCOUNT_RENAMED).addProperties(properties).build(),
  );
}

export function getAddressListViewedAccountType([account]: readonly InternalAccount[]): string {
  return account ? getQrCodeViewedAccountType(account) : OWN_ACCOUNT_TYPE;
}

/** The type of the keyring that holds the account, else the type recorded in the account itself. */
export function getQrCodeViewedAccountType({ address, metadata }: InternalAccount): string {
  // `||` rather than `??`, so an empty type is replaced too.
  const recordedType = metadata.keyring?.type || OWN_ACCOUNT_TYPE;
  // `getAddressAccountType` is only asked about hex addresses and CAIP account ids. For other
  // formats, and when the lookup throws, the recorded type is the answer, so a failed lookup
  // doesn't stop the event.
  if (!isValidHexAddress(address) && !isCaipAccountId(address)) return recordedType;
  try {
    return getAddressAccountType(address);
  } catch {
    return recordedType;
  }
}
