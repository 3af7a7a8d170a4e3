import type { AddressBookControllerActions, AddressBookControllerEvents } from '@nembra/address-book-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { CaipAccountId, CaipAssetType } from '@nembra/primitives';
import type { TransactionControllerActions, TransactionControllerEvents } from '@nembra/transaction-controller';

/** What to do about a site. */
export const RecommendedAction = { None: 'NONE', Warn: 'WARN', Verified: 'VERIFIED', Block: 'BLOCK' } as const;
export type RecommendedAction = (typeof RecommendedAction)[keyof typeof RecommendedAction];

/** `Loading` is for screens that wait; the service never says it. */
export const AddressScanResultType = {
  Benign: 'Benign',
  Loading: 'Loading',
  Malicious: 'Malicious',
  Trusted: 'Trusted',
  Warning: 'Warning',
} as const;
export type AddressScanResultType = (typeof AddressScanResultType)[keyof typeof AddressScanResultType];

export const TokenScanResultType = {
  Benign: 'Benign',
  Malicious: 'Malicious',
  Spam: 'Spam',
  Warning: 'Warning',
} as const;
export type TokenScanResultType = (typeof TokenScanResultType)[keyof typeof TokenScanResultType];

export type UrlScanResult = {
  /** Empty for what is no web address; nobody is asked about that. */
  hostname: string;
  recommendedAction: RecommendedAction;
  /** The service gave no answer, so that `None` is no verdict. */
  hasFailed?: true;
};
export type AddressScanResult = { resultType: AddressScanResultType };
export type TokenScanResult = { resultType: TokenScanResultType };

export type Scanned<Result> = { scanResult: Result; timestamp: number };

export type PhishingControllerState = {
  /** By host name. */
  urlScanCache: Record<string, Scanned<UrlScanResult>>;
  /** By CAIP-10 id in lower case. */
  addressScanCache: Record<string, Scanned<AddressScanResult>>;
  tokenScanCache: Record<string, Scanned<TokenScanResult>>;
};

/** An address that the user knows, and that another one could be mistaken for. */
export type AddressMatch = { address: string; equalDigits: number };

export type PhishingControllerMethods = {
  /** Fetches the list of known phishing sites when it is due, and tells whether there is a present one. */
  maybeUpdateState(): Promise<boolean>;
  /** Whether the site of an origin or address is on the list, or below a site that is. */
  testOrigin(origin: string): boolean;
  /** Never fails: see `hasFailed`. Only the host name leaves the phone. */
  scanUrl(url: string): Promise<UrlScanResult>;
  /** By the addresses that were given. */
  bulkScanUrls(urls: string[]): Promise<Record<string, UrlScanResult>>;
  /** Holds nothing for a token that the service gave no answer about. */
  bulkScanTokens(assetIds: CaipAssetType[]): Promise<Record<CaipAssetType, TokenScanResult>>;
  /** Nothing when the service gave no answer. */
  scanAddress(accountId: CaipAccountId): Promise<AddressScanResult | undefined>;
  /** The known addresses that this one imitates, the most similar first. */
  checkAddressPoisoning(address: string): AddressMatch[];
};

export type PhishingControllerActions =
  | ControllerGetStateAction<'PhishingController', PhishingControllerState>
  | ActionsOf<'PhishingController', PhishingControllerMethods>;
export type PhishingControllerEvents = ControllerStateChangeEvent<'PhishingController', PhishingControllerState>;

export type PhishingControllerMessenger = Messenger<
  'PhishingController',
  PhishingControllerActions | AddressBookControllerActions | TransactionControllerActions,
  PhishingControllerEvents | AddressBookControllerEvents | TransactionControllerEvents
>;
