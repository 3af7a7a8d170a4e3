export default {
  ok: 'OK',
  back: 'Back',
  close: 'Close',
  clear: 'Clear',
  cancel: 'Cancel',
  menu: 'Menu',
  confirm: 'Confirm',
  got_it: 'Got it',
} as const;
