import { strings } from '~/locales/i18n';

/**
 * Explains VORN wherever the user is asked about it. Until the rules are known, it does not say that registration is
 * optional.
 */
export const explainVorn = (policy?: { isInvitationRequired: boolean }): string =>
  strings(policy?.isInvitationRequired === false ? 'vorn_registration.about_optional' : 'vorn_registration.about');
