import { strings } from '~/locales/i18n';

/** The link that opens a mail to the winners' desk. */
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
  return `mailto:${prizeEmail}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
}
