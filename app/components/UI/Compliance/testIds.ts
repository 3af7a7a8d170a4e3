export const AccessRestrictedModalSelectorsIDs = {
  BOTTOM_SHEET: 'access-restricted-modal',
  TITLE: 'access-restricted-modal-title',
  DESCRIPTION: 'access-restricted-modal-description',
  CONTACT_SUPPORT_BUTTON: 'access-restricted-modal-contact-support',
} as const;
