import type { CardLocation, CardRegistrationSettings } from '@nembra/card-controller';
import { buildSettings } from '~/platform/build-settings';
import { cardWebUrl } from '../constants';

/** The issuer's legal pages and support address, if it provides them. */
export type CardLinksAndConfig = Partial<Pick<CardRegistrationSettings, 'links' | 'config'>>;

export const CARD_SUPPORT_EMAIL = buildSettings.cardSupportEmail;
const CARD_TOS_URL = `${cardWebUrl}/legal/terms`;
const CRB_TERMS_URL = `${cardWebUrl}/legal/us/terms`;
const CRB_ACCOUNT_OPENING_URL = `${cardWebUrl}/legal/us/account-opening`;
const CRB_PRIVACY_NOTICE_URL = `${cardWebUrl}/legal/us/privacy`;

const BARE_HOST = /^[\w-]{1,63}(\.[\w-]{1,63}){1,10}([/?#]|$)/;

/** Returns a web address that can be opened, or null for any other kind. Issuers often leave out the scheme. */
export function toOpenableUrl(text: string | null | undefined): string | null {
  const url = text?.trim();
  if (!url) return null;
  if (/^https?:\/\//i.test(url)) return url;
  return BARE_HOST.test(url) ? `https://${url}` : null;
}

export function getCardTermsAndConditionsUrl(
  record: CardLinksAndConfig | null | undefined,
  location: CardLocation | undefined,
): string {
  const { us, intl } = record?.links ?? {};
  return toOpenableUrl((location === 'us' ? us : intl)?.termsAndConditions) ?? CARD_TOS_URL;
}

export function getCardSupportEmail(
  record: CardLinksAndConfig | null | undefined,
  location: CardLocation | undefined,
): string {
  const { us, intl } = record?.config ?? {};
  return (location === 'us' ? us : intl)?.supportEmail?.trim() || CARD_SUPPORT_EMAIL;
}

export function getCardUsDisclosureUrls(record: CardLinksAndConfig | null | undefined) {
  const us = record?.links?.us;
  return {
    eSignConsentDisclosureUSUrl: toOpenableUrl(us?.eSignConsentDisclosure) ?? '',
    crbTermsUrl: toOpenableUrl(us?.termsAndConditions) ?? CRB_TERMS_URL,
    crbAccountOpeningUrl: toOpenableUrl(us?.accountOpeningDisclosure) ?? CRB_ACCOUNT_OPENING_URL,
    crbNoticeOfPrivacyUrl: toOpenableUrl(us?.noticeOfPrivacy) ?? CRB_PRIVACY_NOTICE_URL,
  };
}
