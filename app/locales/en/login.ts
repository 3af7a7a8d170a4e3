export default {
  invalid_password: 'Incorrect password, try again.',
  unlock_prompt_cancel: 'Use password',
  unlock_prompt_title: 'Unlock your wallet',
} as const;
