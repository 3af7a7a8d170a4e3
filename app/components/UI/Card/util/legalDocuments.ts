import type { CardLegalDocument, CardRegion, SupportedRegions } from '@nembra/card-controller';

export type LegalDocumentLink = { id: string; title: string; url: string };

/** A document that lacks its title or its address cannot be read. */
export const toLink = (id: string, document: Partial<CardLegalDocument> | undefined): LegalDocumentLink | undefined =>
  document?.url && document.title ? { id, title: document.title, url: document.url } : undefined;

/** What somebody has to accept who applies in a region. */
export function getOnboardingLegalDocuments(region: CardRegion | null | undefined): LegalDocumentLink[] {
  if (!region) return [];
  return [
    toLink('generalTermsOfUse', region.generalTermsOfUse),
    toLink('privacyPolicy', region.privacyPolicy),
    ...mapDocumentList('disclosure', region.disclosures),
  ].filter((link) => link !== undefined);
}

/** What can be read at any time by those who have a card. */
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
