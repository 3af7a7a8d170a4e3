import { strings } from '~/locales/i18n';

/** Returns the link that opens a mail to the address for winners. */
export function composeWinningMail({
  campaignName,
  winningCode,
  prizeEmail,
}: {
  campaignName: string;
  winningCode?: string | null;
  prizeEmail: string;
}): string {
  const title = strings('rewards.campaign_winning.mail_subject', { campaignName });
  const subject = winningCode ? `${title} - ${winningCode}` : title;
  const body = strings('rewards.campaign_winning.mail_body', { code: winningCode || '—' });
  // An address that contains a "?" could change the mail's subject and text.
  const address = encodeURIComponent(prizeEmail).replace('%40', '@');
  return `mailto:${address}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
}
