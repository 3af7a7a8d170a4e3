import { strings } from '~/locales/i18n';

/** What VORN is, wherever the user is asked about it. Until the rules are read, nothing says that it can be left alone. */
export const explainVorn = (policy?: { isInvitationRequired: boolean }): string =>
  strings(policy?.isInvitationRequired === false ? 'vorn_registration.about_optional' : 'vorn_registration.about');
