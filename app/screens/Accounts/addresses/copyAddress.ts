import { toast } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';

/** Shows a toast on success and on failure: after a silent failure the user would paste the address copied before. */
export function copyAddress(address: string): void {
  ClipboardHelper.setString(address).then(
    () => toast({ title: strings('notifications.address_copied_to_clipboard'), severity: 'success' }),
    () => toast({ title: strings('controls.copy_failed'), severity: 'danger' }),
  );
}
