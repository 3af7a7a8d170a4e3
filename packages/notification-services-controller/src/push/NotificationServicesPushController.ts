import { BaseController, createProjectLogger, Mutex, withTimeLimit } from '@nembra/controller-host';
import { getRegistrationTokenMetadata, sendRegistration } from './registration';
import type {
  NotificationServicesPushControllerMessenger,
  NotificationServicesPushControllerMethods,
  NotificationServicesPushControllerState,
  PushConfiguration,
} from './types';

const log = createProjectLogger('notification-services-push-controller');

/** The limit for calls to the phone, so that one without an answer does not block the next change. */
const PHONE_PATIENCE_MS = 30_000;
const FIRST_RETRY_MS = 30_000;
const LONGEST_RETRY_MS = 30 * 60_000;

export const getDefaultPushControllerState = (): NotificationServicesPushControllerState => ({
  isPushEnabled: false,
  fcmToken: '',
  isUpdatingFCMToken: false,
  tokenToRemove: '',
});

// A token allows anyone to take over the phone's registration, so it must not enter a log.
const metadata = {
  isPushEnabled: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true },
  fcmToken: { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: false },
  isUpdatingFCMToken: { persist: false, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true },
  tokenToRemove: { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: false },
};

type PushAction = { type: 'enable' | 'update'; fcmToken: string } | { type: 'disable' };

/** Registers the phone for pushes, and reports received pushes. */
export class NotificationServicesPushController
  extends BaseController<
    'NotificationServicesPushController',
    NotificationServicesPushControllerState,
    NotificationServicesPushControllerMessenger
  >
  implements NotificationServicesPushControllerMethods
{
  readonly #configuration: PushConfiguration;
  readonly #turns = new Mutex();
  /** The user's latest choice. A registration that ends after the user has switched off must not switch on again. */
  #isWanted: boolean;
  #stopListening: (() => void) | undefined;
  #retry: ReturnType<typeof setTimeout> | undefined;
  #retryMs = FIRST_RETRY_MS;

  constructor({
    messenger,
    state,
    configuration,
  }: {
    messenger: NotificationServicesPushControllerMessenger;
    state?: Partial<NotificationServicesPushControllerState>;
    configuration: PushConfiguration;
  }) {
    super({
      name: 'NotificationServicesPushController',
      metadata,
      messenger,
      state: { ...getDefaultPushControllerState(), ...state, isUpdatingFCMToken: false },
    });
    this.#configuration = configuration;
    this.#isWanted = this.state.isPushEnabled;
    messenger.registerMethodActionHandlers(this, [
      'enablePushNotifications',
      'disablePushNotifications',
      'subscribeToPushNotifications',
      'addPushNotificationLinks',
      'deletePushNotificationLinks',
    ]);
  }

  async enablePushNotifications(addresses: string[]): Promise<void> {
    this.#isWanted = true;
    this.#setUpdating(true);
    await this.#turns.run(async () => {
      try {
        const token = await withinPatience(this.#configuration.line.getToken());
        const { tokenToRemove } = this.state;
        // An old registration that could not be removed is replaced now.
        const replaces = tokenToRemove && tokenToRemove !== token ? tokenToRemove : undefined;
        this.#rememberRemoval(token);
        await this.#send('POST', { registration_token: this.#describe(token), replaces, addresses });
        if (this.#isWanted) this.updatePushState({ type: 'enable', fcmToken: token });
      } finally {
        this.#setUpdating(false);
      }
    });
    this.#listen();
  }

  async disablePushNotifications(): Promise<void> {
    this.#isWanted = false;
    const { isPushEnabled, fcmToken, tokenToRemove } = this.state;
    if (isPushEnabled && !tokenToRemove) this.#rememberRemoval(fcmToken);
    this.updatePushState({ type: 'disable' });
    await this.#turns.run(() => this.#removeRegistration());
  }

  async subscribeToPushNotifications(): Promise<void> {
    this.#listen();
  }

  async addPushNotificationLinks(addresses: string[]): Promise<void> {
    await this.#turns.run(async () => {
      const { isPushEnabled, fcmToken } = this.state;
      // Without a registration there is nothing to link; the next one includes all addresses.
      if (isPushEnabled) await this.#send('POST', { registration_token: this.#describe(fcmToken), addresses });
    });
  }

  async deletePushNotificationLinks(addresses: string[]): Promise<void> {
    await this.#turns.run(async () => {
      const { isPushEnabled, fcmToken } = this.state;
      if (isPushEnabled) await this.#send('DELETE', { registration_token: { token: fcmToken }, addresses });
    });
  }

  override destroy(): void {
    clearTimeout(this.#retry);
    this.#stopListening?.();
    this.#stopListening = undefined;
    super.destroy();
  }

  private updatePushState(action: PushAction): void {
    this.update((state) => {
      state.isPushEnabled = action.type !== 'disable';
      state.isUpdatingFCMToken = false;
      if (action.type === 'disable') return;
      state.fcmToken = action.fcmToken;
      // The new registration has replaced the one that was to be removed.
      state.tokenToRemove = '';
    });
  }

  #setUpdating(isUpdating: boolean): void {
    this.update((state) => {
      state.isUpdatingFCMToken = isUpdating;
    });
  }

  /** Also stored before each registration: it may succeed although its response is lost or the app ends. */
  #rememberRemoval(token: string): void {
    this.update((state) => {
      state.tokenToRemove = token;
    });
  }

  /**
   * Removes the registration at the back end and the token on the phone, since the back end may be unreachable or the
   * user signed out.
   */
  async #removeRegistration(): Promise<void> {
    const token = this.state.tokenToRemove;
    if (!token || this.#isWanted) return;
    clearTimeout(this.#retry);
    const phone = withinPatience(this.#configuration.line.deleteToken()).catch((error) =>
      log('The token was not given back', error),
    );
    try {
      await Promise.all([phone, this.#send('DELETE', { registration_token: { token } })]);
      this.#retryMs = FIRST_RETRY_MS;
      this.update((state) => {
        if (state.tokenToRemove === token) state.tokenToRemove = '';
      });
    } catch (error) {
      this.#retry = setTimeout(
        () => this.#turns.run(() => this.#removeRegistration()).catch(() => undefined),
        this.#retryMs,
      );
      this.#retryMs = Math.min(2 * this.#retryMs, LONGEST_RETRY_MS);
      throw error;
    }
  }

  #listen(): void {
    if (this.#stopListening) return;
    const { line } = this.#configuration;
    const endings = [
      line.onPush(() => {
        const isShown = this.state.isPushEnabled && (this.#configuration.isAllowed?.() ?? true);
        if (isShown) this.messenger.publish('NotificationServicesPushController:onNewNotifications');
        return isShown;
      }),
      line.onTokenChange((token) => {
        this.#replaceToken(token).catch((error) => log('The new token was not registered', error));
      }),
    ];
    this.#stopListening = () => {
      for (const end of endings) end();
    };
  }

  #replaceToken(token: string): Promise<void> {
    return this.#turns.run(async () => {
      const { isPushEnabled, fcmToken } = this.state;
      if (!isPushEnabled || token === fcmToken) return;
      this.#setUpdating(true);
      try {
        this.#rememberRemoval(token);
        // Moves the old token's links to the new token.
        await this.#send('POST', { registration_token: this.#describe(token), replaces: fcmToken, addresses: [] });
        if (this.#isWanted) this.updatePushState({ type: 'update', fcmToken: token });
      } finally {
        this.#setUpdating(false);
      }
    });
  }

  #describe(token: string) {
    return { token, ...getRegistrationTokenMetadata(this.#configuration) };
  }

  async #send(method: 'POST' | 'DELETE', body: object): Promise<void> {
    const bearerToken = await this.messenger.call('AuthenticationController:getBearerToken');
    const { url, fetchFunction } = this.#configuration;
    await sendRegistration({ url, fetchFunction, method, bearerToken, body });
  }
}

const withinPatience = <Result>(work: Promise<Result>): Promise<Result> =>
  withTimeLimit(work, PHONE_PATIENCE_MS, () => {
    throw new Error('The push service of the phone does not answer');
  });
