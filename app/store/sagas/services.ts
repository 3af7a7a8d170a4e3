import { finishAccountSearches } from '~/core/AccountDiscovery';
import { Authentication, type OutdatedCheck } from '~/core/Authentication';
import { SharedDeeplinkManager } from '~/core/DeeplinkManager';
import { EngineHolder } from '~/core/Engine/holder';
import { remindOfIosVersion } from '~/core/IosGoogleLogin';
import { sendPendingMarketingConsent } from '~/core/MarketingConsent';
import { bringMoxelAccountsUpToDate } from '~/core/MoxelAccounts';
import { homeRest } from '~/core/Moxels';
import { finishQrSync, tellOfCutOffImport } from '~/core/QrSync';
import { RemoteConnections } from '~/core/RemoteConnections';
import { appInfo } from '~/platform/app-info';

/** The services that the sagas use. All are optional. */
export type WalletServices = {
  authentication?: {
    /**
     * Unlocks with the stored password, which the phone releases only to its owner. Throws if the wallet stays locked.
     */
    unlockWallet(options: { outdatedCheck: OutdatedCheck }): Promise<void>;
    /** Resolves within seconds, even if the network is silent. */
    askIsPasswordOutdated(): Promise<OutdatedCheck>;
    /** Erases the wallet. Also finishes an interrupted erasure. */
    deleteWallet?(): Promise<void>;
  };
  deeplinks?: {
    start(): void;
    parse(url: string, options: { origin: string }): Promise<unknown>;
  };
  /** The services for connections of other apps and pages. */
  sdk?: {
    startSDKServicesInitialization(): Promise<void>;
    /** Resolves when the services have started. */
    waitForSDKServicesInitialization(): Promise<void>;
  };
  /** Finishes interrupted searches for accounts of imported phrases. Never throws. */
  accountSearches?: { finish(): Promise<void> };
  /** Finishes the remaining work of a sync with another device. Never throws. */
  qrSync?: {
    finish(source: string): Promise<void>;
    /** Tells the user if the app was closed during an import. */
    tellOfCutOffImport(): void;
  };
  socialLogin?: {
    sendPendingMarketingConsent(): Promise<void>;
    remindOfIosVersion(): Promise<void>;
  };
  moxels?: {
    updateRegistry(): Promise<void>;
    /** Prevents Moxels from starting until `release`. */
    hold(): void;
    release(): void;
    /** Never fails. */
    bringAccountsUpToDate(): Promise<void>;
  };
};

export const walletServices: WalletServices = {
  authentication: Authentication,
  deeplinks: SharedDeeplinkManager,
  sdk: RemoteConnections,
  socialLogin: {
    sendPendingMarketingConsent: () => sendPendingMarketingConsent(),
    remindOfIosVersion: async () => {
      if (appInfo.osName === 'iOS') await remindOfIosVersion();
    },
  },
  accountSearches: { finish: () => finishAccountSearches() },
  qrSync: { finish: (source) => finishQrSync(source), tellOfCutOffImport: () => tellOfCutOffImport() },
  moxels: {
    ...homeRest,
    updateRegistry: () => EngineHolder.context.MoxelController.updateRegistry(),
    bringAccountsUpToDate: () => bringMoxelAccountsUpToDate(),
  },
};
