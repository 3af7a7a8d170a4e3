/**
 * Holds the test identifiers of three consent sheets, in one table for each sheet. `as const`
 * keeps the literal string types and makes the members read-only to the type checker, so a
 * mistyped or reassigned identifier is found at build time. A changed value also has to change in
 * any test that spells it out.
 */
export const ExperienceEnhancerBottomSheetSelectorsIDs = {
  BOTTOM_SHEET: 'experience-enhancer-modal-bottom-sheet',
  TITLE: 'experience-enhancer-modal-title',
  CONTENT: 'experience-enhancer-modal-content',
  PARAGRAPH_2: 'experience-enhancer-modal-paragraph2',
  BULLET_1: 'experience-enhancer-modal-bullet1',
  BULLET_2: 'experience-enhancer-modal-bullet2',
  BULLET_3: 'experience-enhancer-modal-bullet3',
  FOOTER: 'experience-enhancer-modal-footer',
  LINK_BUTTON: 'experience-enhancer-modal-link-button',
  CANCEL_BUTTON: 'experience-enhancer-modal-cancel-button',
  ACCEPT_BUTTON: 'experience-enhancer-modal-accept-button',
} as const;

export const Pna25BottomSheetSelectorsIDs = {
  CONTAINER: 'pna25-notice-bottom-sheet',
  ACKNOWLEDGE_BUTTON: 'pna25-notice-acknowledge-button',
  SETTINGS_BUTTON: 'pna25-notice-settings-button',
} as const;

export const SupportConsentSelectorsIDs = {
  CONTAINER: 'support-consent-sheet',
  SHARE_BUTTON: 'support-consent-share-button',
  DECLINE_BUTTON: 'support-consent-decline-button',
} as const;
