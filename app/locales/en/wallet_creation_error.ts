export const walletCreationErrorTexts = {
  title: "The setup didn't work",
  description: 'No money is affected. Check that your phone has free space, then try again.',
  reported_description:
    'No money is affected, and we have been told. Check that your phone has free space, then try again.',
  details: 'What went wrong',
  try_again: 'Try again',
  retry_failed: "What was left of the attempt couldn't be removed",
  send_error_report: 'Send error report',
  report_failed: "The report couldn't be sent",
  contact_support: 'Contact support',
  error_report_sent_title: 'Report sent',
  error_report_sent_description: 'Thank you. You can try again now.',
} as const;
