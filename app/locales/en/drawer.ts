export const drawerTexts = {
  lock: 'Lock',
  lock_title: 'Lock your wallet?',
  lock_cancel: 'Not now',
  lock_ok: 'Lock',
  view_in: 'View in',
  transaction_activity: 'Activity',
} as const;
