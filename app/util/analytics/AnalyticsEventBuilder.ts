import type { AnalyticsEventDefinition, AnalyticsProperties, AnalyticsTrackingEvent } from './types';

/**
 * Builds an event: `AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.HOME_VIEWED).addProperties({…}).build()`.
 */
export class AnalyticsEventBuilder {
  readonly #name: string;
  #properties: AnalyticsProperties = {};
  #sensitiveProperties: AnalyticsProperties = {};

  private constructor(name: string) {
    this.#name = name;
  }

  static createEventBuilder(event: AnalyticsEventDefinition | string): AnalyticsEventBuilder {
    return new AnalyticsEventBuilder(typeof event === 'string' ? event : event.category);
  }

  addProperties(properties: AnalyticsProperties): this {
    this.#properties = { ...this.#properties, ...properties };
    return this;
  }

  /** Adds properties that must not be sent together with the user's identity. */
  addSensitiveProperties(properties: AnalyticsProperties): this {
    this.#sensitiveProperties = { ...this.#sensitiveProperties, ...properties };
    return this;
  }

  build(): AnalyticsTrackingEvent {
    return {
      name: this.#name,
      properties: this.#properties,
      sensitiveProperties: this.#sensitiveProperties,
      saveDataRecording: false,
      hasProperties: [this.#properties, this.#sensitiveProperties].some((record) => Object.keys(record).length > 0),
    };
  }
}

/** Whether a value is a built event, not a definition. */
export function isTrackingEvent(value: object): value is AnalyticsTrackingEvent {
  return 'name' in value && typeof value.name === 'string' && !('category' in value);
}
