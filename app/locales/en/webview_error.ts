export const webviewErrorTexts = {
  title: "This page didn't load",
  description: 'Check your connection and try again.',
  try_again: 'Try again',
  refused_title: "This page can't be opened",
  refused_description: 'Its address is not that of a web page.',
  return_home: 'Go to the home page',
  dead_title: "{{host}} isn't answering",
  dead_description: 'The site may be down, or its name may be misspelt. Your wallet is not affected.',
  offline_title: "You're offline",
  offline_description: 'Connect to the internet to open {{host}}.',
  crashed_title: 'This page stopped working',
  crashed_description: 'It was too much for the browser. Your wallet is not affected.',
} as const;
