import { ToastSeverity, toast } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

/** Says that a setting could not be changed, after its switch has moved back. */
export const tellUnchanged = () =>
  toast({ title: strings('app_settings.notifications_opts.not_changed'), severity: ToastSeverity.Danger });
