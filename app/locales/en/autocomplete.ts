export const autocompleteTexts = {
  recents: 'Recent',
  favorites: 'Favorites',
  tokens: 'Tokens',
  remove: 'Remove {{name}} from favorites',
  nothing_yet: 'Type an address, such as app.example, or what you are looking for.',
  nothing_found: 'You have not opened such a page yet. Press "Go" to look for it.',
} as const;
