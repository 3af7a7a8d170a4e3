import { BaseController, type StateMetadata } from '@nembra/controller-host';
import { toLocationCode, UNKNOWN_LOCATION } from './location';
import type { GeolocationControllerMessenger, GeolocationControllerState, GeolocationStatus } from './types';

const metadata: StateMetadata<GeolocationControllerState> = {
  location: { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true },
  // A request does not survive the end of the app.
  status: { persist: false, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true },
};

export function getDefaultGeolocationControllerState(): GeolocationControllerState {
  return { location: UNKNOWN_LOCATION, status: 'idle' };
}

/** Keeps the last location that the back end has reported. */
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
    // A stored location is complete: no request follows, so "idle" would never change.
    const status = location === UNKNOWN_LOCATION ? 'idle' : 'complete';
    super({
      name: 'GeolocationController',
      metadata,
      messenger,
      state: { location, status },
    });
    messenger.registerMethodActionHandlers(this, ['getGeolocation']);
  }

  /** Requests the location; the answer is cached for a while. If it fails, the last known location stays. */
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
