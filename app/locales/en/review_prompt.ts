export const reviewPromptTexts = {
  question: 'Do you like Vornel?',
  description: 'Your answer helps us make it better.',
  yes: 'Yes',
  no: 'Not really',
  help_question: 'What can we do better?',
  help_description: 'Tell us what went wrong. We never ask for your recovery phrase.',
  contact: 'Contact support',
} as const;
