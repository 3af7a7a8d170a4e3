export const developerTexts = {
  gallery_title: 'Component gallery',
  gallery_description: 'For developers: every component in every state',
  done: 'Done',
  card_onboarding: 'Card: reset the application',
  card_arrival: 'Card: reset its arrival',
  flags_title: 'Feature flags',
  flags_description: "For developers: this phone's own values",
  flags_search: 'Search flags',
  flags_reset: "Back to the service's value",
  flags_no_json: 'This is not JSON.',
} as const;
