import { BaseController, createProjectLogger, type StateMetadata } from '@nembra/controller-host';
import { redactSecrets, redactWhereabouts } from '@nembra/redaction';
import { analyticsControllerSelectors } from './selectors';
import type {
  AnalyticsControllerMessenger,
  AnalyticsControllerState,
  AnalyticsPlatformAdapter,
  AnalyticsProperties,
  AnalyticsTrackingEvent,
} from './types';

const log = createProjectLogger('analytics-controller');

/** Properties with error texts, which can contain the user's address or a node's URL. */
const FAILURE_TEXT = /error|message|reason|otherInfo/i;

const kept = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true };
const metadata: StateMetadata<AnalyticsControllerState> = { analyticsId: kept, optedIn: kept };

export type AnalyticsControllerOptions = {
  messenger: AnalyticsControllerMessenger;
  state?: Partial<AnalyticsControllerState>;
  platformAdapter: AnalyticsPlatformAdapter;
  /** Adds common properties to an event. If it throws, the event is sent unchanged. */
  enrichEvent?: (event: AnalyticsTrackingEvent) => AnalyticsTrackingEvent;
};

export function getDefaultAnalyticsControllerState(): AnalyticsControllerState {
  return { analyticsId: '', optedIn: false };
}

/** Keeps the user's consent and analytics id, and sends events without secrets if the user has agreed. */
export class AnalyticsController extends BaseController<
  'AnalyticsController',
  AnalyticsControllerState,
  AnalyticsControllerMessenger
> {
  readonly #adapter: AnalyticsPlatformAdapter;
  readonly #enrichEvent: (event: AnalyticsTrackingEvent) => AnalyticsTrackingEvent;

  constructor({ messenger, state, platformAdapter, enrichEvent = (event) => event }: AnalyticsControllerOptions) {
    super({
      name: 'AnalyticsController',
      metadata,
      messenger,
      state: { ...getDefaultAnalyticsControllerState(), ...state },
    });
    this.#adapter = platformAdapter;
    this.#enrichEvent = enrichEvent;
    messenger.registerMethodActionHandlers(this, ['trackEvent']);
    // The app can have been killed after the user withdrew consent, before the queue was emptied.
    if (!this.#isEnabled()) platformAdapter.discard?.();
    platformAdapter.onSetupCompleted();
  }

  trackEvent(event: AnalyticsTrackingEvent): void {
    if (!this.#isEnabled()) return;
    const { name, properties, sensitiveProperties } = this.#enrich(event);
    this.#adapter.track(name, clean(properties));
    // Send sensitive properties in a separate anonymous event.
    if (Object.keys(sensitiveProperties ?? {}).length > 0) {
      this.#adapter.track(name, { ...clean(sensitiveProperties), anonymous: true });
    }
  }

  trackView(screenName: string, properties?: AnalyticsProperties): void {
    if (this.#isEnabled()) this.#adapter.view(screenName, clean(properties));
  }

  /** Sends properties of the user. */
  identify(traits: AnalyticsProperties): void {
    if (this.#isEnabled()) this.#adapter.identify(this.state.analyticsId, clean(traits));
  }

  optIn(): void {
    this.#setOptedIn(true);
  }

  optOut(): void {
    this.#setOptedIn(false);
    this.#adapter.onOptOut?.();
  }

  #setOptedIn(optedIn: boolean): void {
    this.update((state) => {
      state.optedIn = optedIn;
    });
  }

  #isEnabled(): boolean {
    return analyticsControllerSelectors.selectEnabled(this.state);
  }

  #enrich(event: AnalyticsTrackingEvent): AnalyticsTrackingEvent {
    try {
      return this.#enrichEvent(event);
    } catch (error) {
      log('An event could not be enriched', event.name, error);
      return event;
    }
  }
}

function clean(properties: AnalyticsProperties | undefined): AnalyticsProperties {
  const cleaned = redactSecrets(properties ?? {});
  if (typeof cleaned !== 'object' || cleaned === null || Array.isArray(cleaned)) return {};
  return Object.fromEntries(
    Object.entries(cleaned).map(([name, value]) => [name, FAILURE_TEXT.test(name) ? redactWhereabouts(value) : value]),
  );
}
