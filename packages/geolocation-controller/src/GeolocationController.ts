import { BaseController, type StateMetadata } from '@nembra/controller-host';
import { toLocationCode, UNKNOWN_LOCATION } from './location';
import type { GeolocationControllerMessenger, GeolocationControllerState, GeolocationStatus } from './types';

const metadata: StateMetadata<GeolocationControllerState> = {
  location: { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true },
  // A lookup does not outlive the app.
  status: { persist: false, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true },
};

export function getDefaultGeolocationControllerState(): GeolocationControllerState {
  return { location: UNKNOWN_LOCATION, status: 'idle' };
}

/** Keeps the user's location as the back end last told it. */
export class GeolocationController extends BaseController<
  'GeolocationController',
  GeolocationControllerState,
  GeolocationControllerMessenger
> {
  constructor({
    messenger,
    state,
  }: {
    messenger: GeolocationControllerMessenger;
    state?: Partial<GeolocationControllerState>;
  }) {
    const location = state?.location || UNKNOWN_LOCATION;
    // A location that was kept is the result of a lookup, and no other starts for it: "idle" would be for ever.
    const status = location === UNKNOWN_LOCATION ? 'idle' : 'complete';
    super({
      name: 'GeolocationController',
      metadata,
      messenger,
      state: { location, status },
    });
    messenger.registerMethodActionHandlers(this, ['getGeolocation']);
  }

  /** Asks the back end, whose answer is reused for a while. A failure leaves the last known location. */
  async getGeolocation(): Promise<string> {
    this.#setStatus('loading');
    try {
      const location = toLocationCode(await this.messenger.call('GeolocationApiService:fetchGeolocationData'));
      this.update(() => ({ location, status: 'complete' }));
      return location;
    } catch (error) {
      this.#setStatus('error');
      throw error;
    }
  }

  #setStatus(status: GeolocationStatus): void {
    this.update((state) => {
      state.status = status;
    });
  }
}
