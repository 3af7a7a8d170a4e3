/*
 * Asks the card back end which regions an issuer serves, and puts people on its waitlist. Both
 * calls throw a CardApiError with status 0 if no base URL is set, and otherwise go through
 * requestJson with the same time limit. Only the region answer is checked against a schema, and
 * the exported types are inferred from those schemas.
 */
import { detail, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { CardApiError } from './errors';
import { requestJson } from './requestJson';

const TIMEOUT_MS = 15_000;

const DocumentSchema = v.object({ title: detail(v.string()), url: detail(v.string()) });
const RegionSchema = v.object({
  code: v.string(),
  generalTermsOfUse: detail(DocumentSchema),
  privacyPolicy: detail(DocumentSchema),
  disclosures: detail(v.array(DocumentSchema)),
  marketCompliance: detail(v.array(DocumentSchema)),
});
const SupportedRegionsSchema = v.object({ regions: usableEntries(RegionSchema) });

export type CardLegalDocument = v.InferOutput<typeof DocumentSchema>;
/** A region that an issuer serves, with the documents that apply there. */
export type CardRegion = v.InferOutput<typeof RegionSchema>;
export type SupportedRegions = v.InferOutput<typeof SupportedRegionsSchema>;

/** The product's own card back end, which lists the regions of each issuer. */
export class CardService {
  /**
   * Kept as a getter, so a URL that is set or changed after construction is used by the next call.
   */
  readonly #getBaseUrl: () => string | undefined;

  constructor({ getBaseUrl }: { getBaseUrl(): string | undefined }) {
    this.#getBaseUrl = getBaseUrl;
  }

  async getSupportedRegions(providerId: string): Promise<SupportedRegions> {
    const baseUrl = this.#getBaseUrl();
    // Built before the URL check, because the error carries the path as well.
    const path = supportedRegionsPath(providerId);
    if (!baseUrl) throw new CardApiError(0, path, 'Card API base URL is not configured');
    return v.parse(SupportedRegionsSchema, await requestJson({ baseUrl, path, timeoutMs: TIMEOUT_MS }));
  }

  async joinWaitlist(body: { email: string; country: string }): Promise<void> {
    const baseUrl = this.#getBaseUrl();
    const path = '/v1/waitlist';
    if (!baseUrl) throw new CardApiError(0, path, 'Card API base URL is not configured');
    await requestJson({ baseUrl, path, method: 'POST', body, timeoutMs: TIMEOUT_MS });
  }
}

/**
 * The id is encoded so that it stays one path segment: "a/b" gives
 * /v1/providers/a%2Fb/supported-regions.
 */
export const supportedRegionsPath = (providerId: string) =>
  `/v1/providers/${encodeURIComponent(providerId)}/supported-regions`;
