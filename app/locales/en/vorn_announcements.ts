export const vornAnnouncementsTexts = {
  menu_entry: 'Announcements',
  title: 'Announcements',
  new: 'New at VORN',
  none: 'Nothing has been announced yet.',
  next: 'Next',
  done: 'Got it',
  open: 'Open',
  copy: 'Copy',
  copied: 'Copied',
  action_error: "That can't be opened.",
} as const;
