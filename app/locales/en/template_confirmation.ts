export default {
  ok: 'OK',
  cancel: 'Cancel',
} as const;
