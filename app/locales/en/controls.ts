export const controlsTexts = {
  ok: 'OK',
  back: 'Back',
  close: 'Close',
  clear: 'Clear',
  cancel: 'Cancel',
  menu: 'Menu',
  confirm: 'Confirm',
  got_it: 'Got it',
  copied: 'Copied',
  copy_failed: "Couldn't copy. Try again.",
  read_first: 'Read the text before you accept it. It opens in a new tab.',
  open_text: 'Open the text',
} as const;
