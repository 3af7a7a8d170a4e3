export default {
  phrase_label: 'Recovery phrase',
  phrase_placeholder: 'Put a space between the words',
  word_label: 'Word {{number}}',
  unknown_word: "Word {{number}} isn't a recovery word.",
  invalid_seed_phrase: "These words aren't a recovery phrase. Check each word and their order.",
  seed_phrase_length_error: 'A recovery phrase has 12, 15, 18, 21 or 24 words',
} as const;
