export const webPageTexts = {
  opened_title: 'Opened in a new tab',
  opened_description: "If you don't see it, your browser may have blocked the tab.",
  open_again: 'Open again',
  open_outside: 'Open in the browser',
} as const;
