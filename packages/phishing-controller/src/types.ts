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

/** `Loading` is for screens that wait; the service never returns it. */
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
  /** Empty if the text is not a web address. It is not sent to the service then. */
  hostname: string;
  recommendedAction: RecommendedAction;
  /** The service did not answer, so `None` is not a verdict. */
  hasFailed?: true;
};
export type AddressScanResult = { resultType: AddressScanResultType };
export type TokenScanResult = { resultType: TokenScanResultType };

export type Scanned<Result> = { scanResult: Result; timestamp: number };

export type PhishingControllerState = {
  /** By host name. */
  urlScanCache: Record<string, Scanned<UrlScanResult>>;
  /** By lower-case CAIP-10 id. */
  addressScanCache: Record<string, Scanned<AddressScanResult>>;
  tokenScanCache: Record<string, Scanned<TokenScanResult>>;
};

/** A known address that another one imitates. */
export type AddressMatch = { address: string; equalDigits: number };

export type PhishingControllerMethods = {
  /** Updates the list of known phishing sites if it is due. Returns whether there is a current list. */
  maybeUpdateState(): Promise<boolean>;
  /** Whether the site of an origin or URL, or a parent domain, is on the list. */
  testOrigin(origin: string): boolean;
  /** It never throws: see `hasFailed`. Only the host name is sent. */
  scanUrl(url: string): Promise<UrlScanResult>;
  /** By the given URLs. */
  bulkScanUrls(urls: string[]): Promise<Record<string, UrlScanResult>>;
  /** Tokens without an answer from the service are left out. */
  bulkScanTokens(assetIds: CaipAssetType[]): Promise<Record<CaipAssetType, TokenScanResult>>;
  /** Undefined if the service did not answer. */
  scanAddress(accountId: CaipAccountId): Promise<AddressScanResult | undefined>;
  /** The known addresses that this one imitates, most similar first. */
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
