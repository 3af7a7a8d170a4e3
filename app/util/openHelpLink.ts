import { ToastSeverity, toast } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { links } from '~/platform/links';

/**
 * Opens a page, such as one of the support site, in the phone's browser. A toast tells the user if no app can open it.
 */
export function openHelpLink(url: string): void {
  links.open(url).catch(() => toast({ title: strings('recovery_phrase.help_failed'), severity: ToastSeverity.Danger }));
}
