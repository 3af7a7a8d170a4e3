import { ToastSeverity, toast } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { links } from '~/platform/links';

/** Opens a page, such as one of the support site, outside the app, or says that nothing could. */
export function openHelpLink(url: string): void {
  links.open(url).catch(() => toast({ title: strings('recovery_phrase.help_failed'), severity: ToastSeverity.Danger }));
}
