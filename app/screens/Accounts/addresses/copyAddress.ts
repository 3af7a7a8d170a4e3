import { toast } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';

/** Tells the user either way: after a silent failure they would hand on whatever address they had copied before. */
export function copyAddress(address: string): void {
  ClipboardHelper.setString(address).then(
    () => toast({ title: strings('notifications.address_copied_to_clipboard'), severity: 'success' }),
    () => toast({ title: strings('controls.copy_failed'), severity: 'danger' }),
  );
}
