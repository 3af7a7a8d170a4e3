import type { CardLegalDocument, CardRegion, SupportedRegions } from '@nembra/card-controller';

export type LegalDocumentLink = { id: string; title: string; url: string };

/** A document without a title or an address is left out. */
export const toLink = (id: string, document: Partial<CardLegalDocument> | undefined): LegalDocumentLink | undefined =>
  document?.url && document.title ? { id, title: document.title, url: document.url } : undefined;

/** Returns the documents that an applicant of a region has to accept. */
export function getOnboardingLegalDocuments(region: CardRegion | null | undefined): LegalDocumentLink[] {
  if (!region) return [];
  return [
    toLink('generalTermsOfUse', region.generalTermsOfUse),
    toLink('privacyPolicy', region.privacyPolicy),
    ...mapDocumentList('disclosure', region.disclosures),
  ].filter((link) => link !== undefined);
}

/** Returns the documents that cardholders can read at any time. */
export function getPermanentLegalDocuments(region: CardRegion | null | undefined): LegalDocumentLink[] {
  if (!region) return [];
  return [...getOnboardingLegalDocuments(region), ...mapDocumentList('marketCompliance', region.marketCompliance)];
}

export function getRegionByCode(
  supportedRegions: SupportedRegions | null | undefined,
  code: string | null | undefined,
): CardRegion | null {
  if (!code) return null;
  return supportedRegions?.regions.find((region) => region.code.toUpperCase() === code.toUpperCase()) ?? null;
}

const mapDocumentList = (prefix: string, documents: readonly CardLegalDocument[] | undefined): LegalDocumentLink[] =>
  (documents ?? [])
    .map((document, position) => toLink(`${prefix}-${position}`, document))
    .filter((link) => link !== undefined);
