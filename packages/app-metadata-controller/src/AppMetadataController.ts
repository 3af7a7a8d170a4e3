/*
 * Records which app and migration versions run now and which ran at the previous start. All the
 * work is done in the constructor: the current values of the stored state become the previous
 * ones, and the options supply the new current ones. The class has no method that changes them
 * later.
 */
import {
  BaseController,
  type ControllerGetStateAction,
  type ControllerStateChangeEvent,
  type Messenger,
} from '@nembra/controller-host';

/** The versions of the app and of its stored state, in this run and the previous one. */
export type AppMetadataControllerState = {
  currentAppVersion: string;
  previousAppVersion: string;
  currentMigrationVersion: number;
  previousMigrationVersion: number;
};

export type AppMetadataControllerActions = ControllerGetStateAction<
  'AppMetadataController',
  AppMetadataControllerState
>;
export type AppMetadataControllerEvents = ControllerStateChangeEvent<
  'AppMetadataController',
  AppMetadataControllerState
>;
export type AppMetadataControllerMessenger = Messenger<
  'AppMetadataController',
  AppMetadataControllerActions,
  AppMetadataControllerEvents
>;

export type AppMetadataControllerOptions = {
  messenger: AppMetadataControllerMessenger;
  state?: Partial<AppMetadataControllerState>;
  currentAppVersion: string;
  currentMigrationVersion: number;
};

export const getDefaultAppMetadataControllerState = (): AppMetadataControllerState => ({
  currentAppVersion: '',
  previousAppVersion: '',
  currentMigrationVersion: 0,
  previousMigrationVersion: 0,
});

/**
 * The fields must persist, because the next start takes its previous versions from the stored
 * current ones.
 */
const flags = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: false };
const metadata = {
  currentAppVersion: flags,
  previousAppVersion: flags,
  currentMigrationVersion: flags,
  previousMigrationVersion: flags,
};

export class AppMetadataController extends BaseController<
  'AppMetadataController',
  AppMetadataControllerState,
  AppMetadataControllerMessenger
> {
  constructor({ messenger, state, currentAppVersion, currentMigrationVersion }: AppMetadataControllerOptions) {
    // Stored values override the defaults, which remain for whatever is absent. With 1.2.0 stored
    // as current and 1.3.0 passed in, the state becomes current 1.3.0 and previous 1.2.0; the
    // stored previous version is dropped. A restart of the same version makes both equal.
    const last = { ...getDefaultAppMetadataControllerState(), ...state };
    super({
      name: 'AppMetadataController',
      metadata,
      messenger,
      state: {
        currentAppVersion,
        previousAppVersion: last.currentAppVersion,
        currentMigrationVersion,
        previousMigrationVersion: last.currentMigrationVersion,
      },
    });
  }
}
