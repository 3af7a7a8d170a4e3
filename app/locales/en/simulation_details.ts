export const simulationDetailsTexts = {
  title: 'Right now',
  outgoing_heading: 'You send',
  incoming_heading: 'You receive',
  no_balance_changes: 'Only the fee leaves',
  kept_elsewhere: 'What you keep in the contract itself, such as savings, may still leave.',
  reverted: 'In a trial run this transaction failed. If you confirm, you would probably lose the fee.',
  failed: "Vornel couldn't try this out, so it can't promise what will leave and arrive.",
  switched_off: "Trial runs are switched off in the settings, so Vornel can't tell what will leave and arrive.",
  one_by_one: "These steps go out one by one. If one fails, those before it can't be undone.",
} as const;
