export const webviewErrorTexts = {
  title: "This page didn't load",
  description: 'Check your connection and try again.',
  try_again: 'Try again',
  refused_title: "This page can't be opened",
  refused_description: 'Its address is not that of a web page.',
} as const;
