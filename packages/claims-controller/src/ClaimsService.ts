import {
  BaseDataService,
  type BaseDataServiceOptions,
  type FetchFunction,
  fetchAndRead,
} from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import * as v from 'valibot';
import { createSentryError, getErrorFromResponse } from './errors';
import {
  type Claim,
  ClaimStruct,
  type ClaimsConfigurations,
  ClaimsConfigurationsResponseStruct,
  GenerateSignatureMessageResponseStruct,
} from './structs';
import { type ClaimsServiceMessenger, Env, type SignatureMessage } from './types';

const serviceName = 'ClaimsService';
const TIMEOUT_MS = 10_000;

export type ClaimsServiceOptions = Pick<
  BaseDataServiceOptions<typeof serviceName, ClaimsServiceMessenger>,
  'messenger' | 'queryClientConfig' | 'policyOptions'
> & {
  urls: Partial<Record<Env, string>>;
  env?: Env;
  fetchFunction: FetchFunction;
  captureException?: (error: Error) => void;
};

/** The back end's API for refunds of covered transactions. */
export class ClaimsService extends BaseDataService<typeof serviceName, ClaimsServiceMessenger> {
  readonly #options: ClaimsServiceOptions;

  constructor(options: ClaimsServiceOptions) {
    const { messenger, fetchFunction, queryClientConfig, policyOptions = { maxRetries: 0 } } = options;
    super({ name: serviceName, messenger, fetchFunction, queryClientConfig, policyOptions });
    this.#options = options;
    messenger.registerMethodActionHandlers(this, [
      'fetchClaimsConfigurations',
      'generateMessageForClaimSignature',
      'getClaims',
      'getClaimsApiUrl',
      'getRequestHeaders',
    ]);
  }

  async fetchClaimsConfigurations(): Promise<ClaimsConfigurations> {
    const { networks, validSubmissionWindowDays } = await this.#ask(
      'configurations',
      ClaimsConfigurationsResponseStruct,
    );
    return { networks, validSubmissionWindowDays };
  }

  async getClaims(): Promise<Claim[]> {
    return (await this.#ask('claims', v.array(ClaimStruct))) as Claim[];
  }

  generateMessageForClaimSignature(chainId: number, walletAddress: Hex): Promise<SignatureMessage> {
    return this.#ask('signature/generateMessage', GenerateSignatureMessageResponseStruct, { chainId, walletAddress });
  }

  async getRequestHeaders(): Promise<Record<string, string>> {
    const { messenger } = this.#options;
    const token = await messenger.call('AuthenticationController:getBearerToken');
    return { Authorization: `Bearer ${token}` };
  }

  getClaimsApiUrl(): string {
    const { env = Env.PRD, urls } = this.#options;
    const url = urls[env];
    if (!url) throw new Error('invalid environment configuration');
    return url;
  }

  async #ask<Schema extends v.GenericSchema>(
    path: string,
    schema: Schema,
    body?: object,
  ): Promise<v.InferOutput<Schema>> {
    try {
      const headers = { ...(await this.getRequestHeaders()), 'Content-Type': 'application/json' };
      const init = { headers, ...(body && { method: 'POST', body: JSON.stringify(body) }) };
      const options = { ...init, fetchFunction: this.#options.fetchFunction, timeoutMs: TIMEOUT_MS };
      return await fetchAndRead(`${this.getClaimsApiUrl()}/${path}`, options, async (response) => {
        if (!response.ok) throw await getErrorFromResponse(response);
        return v.parse(schema, await response.json());
      });
    } catch (error) {
      this.#options.captureException?.(createSentryError(`Failed to ask the claims service: ${path}`, error));
      throw error;
    }
  }
}
