import { finishAccountSearches } from '~/core/AccountDiscovery';
import { Authentication } from '~/core/Authentication';
import { SharedDeeplinkManager } from '~/core/DeeplinkManager';
import { EngineHolder } from '~/core/Engine/holder';
import { remindOfIosVersion } from '~/core/IosGoogleLogin';
import { sendPendingMarketingConsent } from '~/core/MarketingConsent';
import { bringMoxelAccountsUpToDate } from '~/core/MoxelAccounts';
import { homeRest } from '~/core/Moxels';
import { finishQrSync, tellOfCutOffImport } from '~/core/QrSync';
import { RemoteConnections } from '~/core/RemoteConnections';
import { appInfo } from '~/platform/app-info';

/** What the sagas start and ask. A service without a line is still to come: what needs it waits, or is left out. */
export type WalletServices = {
  authentication?: {
    /** Without a password it uses the stored one, which the phone hands out to its owner only. Fails when the wallet stays closed. */
    unlockWallet(options?: { password: string }): Promise<void>;
    checkIsSeedlessPasswordOutdated(options: { skipCache: boolean; captureSentryError: boolean }): Promise<boolean>;
    /** Also ends an erasing that was cut off. */
    deleteWallet?(): Promise<void>;
  };
  deeplinks?: {
    start(): void;
    parse(url: string, options: { origin: string }): Promise<unknown>;
  };
  /** The services through which other apps and pages connect. */
  sdk?: {
    startSDKServicesInitialization(): Promise<void>;
    /** Settles with the start. */
    waitForSDKServicesInitialization(): Promise<void>;
  };
  /** Finds the accounts of imported phrases that are still to be found. Never fails. */
  accountSearches?: { finish(): Promise<void> };
  /** Ends what a sync with another device has left to do. Never fails. */
  qrSync?: {
    finish(source: string): Promise<void>;
    /** Says so when the app was closed in the middle of an import. */
    tellOfCutOffImport(): void;
  };
  socialLogin?: {
    sendPendingMarketingConsent(): Promise<void>;
    remindOfIosVersion(): Promise<void>;
  };
  moxels?: {
    updateRegistry(): Promise<void>;
    /** Until the release none starts. */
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
