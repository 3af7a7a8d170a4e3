/*
 * Fetches JSON from a configured URL, checks its shape and offers the result as a messenger
 * action. The base class receives the `fetch` function and runs the query, and the schema decides
 * whether an answer counts.
 */
import { BaseDataService, type FetchFunction } from '@nembra/controller-host';
import * as v from 'valibot';
import type { GeolocationApiServiceMessenger, GeolocationData } from './types';

export type GeolocationApiServiceOptions = {
  messenger: GeolocationApiServiceMessenger;
  url: string;
  fetch: FetchFunction;
};

/**
 * An empty object passes, as both fields are optional, but `{ country: 7 }` or a three-letter
 * country fails. Either letter case is accepted.
 */
const GeolocationDataSchema = v.object({
  country: v.optional(v.pipe(v.string(), v.regex(/^[a-z]{2}$/i))),
  region: v.optional(v.pipe(v.string(), v.regex(/^[a-z\d]{1,3}$/i))),
});

/** Requests the country and region that the back end sees the caller in. */
export class GeolocationApiService extends BaseDataService<'GeolocationApiService', GeolocationApiServiceMessenger> {
  readonly #url: string;

  constructor({ messenger, url, fetch }: GeolocationApiServiceOptions) {
    super({ name: 'GeolocationApiService', messenger, fetchFunction: fetch });
    this.#url = url;
    messenger.registerMethodActionHandlers(this, ['fetchGeolocationData']);
  }

  fetchGeolocationData(): Promise<GeolocationData> {
    return this.fetchQuery({
      queryKey: ['GeolocationApiService:fetchGeolocationData'],
      queryFn: async () => v.parse(GeolocationDataSchema, await this.getJson(this.#url)),
    });
  }
}
