export const recoveryPhraseTexts = {
  show_accounts: 'Show accounts ({{count}})',
  hide_accounts: 'Hide accounts',
  what_is: 'What is a recovery phrase?',
  explanation: 'A list of 12 to 24 words that was made together with your wallet. It is the key to everything in it.',
  fact_opens: 'It brings your wallet back on any phone, even without your password.',
  fact_paper: "Keep it on paper, in a safe place. Vornel has no copy and can't restore it.",
  fact_never_share: 'Whoever has it has your money. Nobody honest will ever ask for it.',
  got_it: 'Got it',
  help_failed: "The page couldn't be opened",
  hide_words: 'Hide words',
  tap_to_reveal: 'Tap to show your words',
  nobody_watching: 'Make sure nobody can see your screen.',
} as const;
