import { toast, useControlWords } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';

export function useCopyTokenContractAddress(address: string | null | undefined, onCopied?: () => void) {
  const words = useControlWords();
  return async (): Promise<void> => {
    if (!address) return;
    try {
      await ClipboardHelper.setString(address);
    } catch {
      // Without this message the user would paste the clipboard's old content.
      return toast({ title: words.copyFailed, severity: 'danger' });
    }
    onCopied?.();
    toast({ title: strings('account_details.account_copied_to_clipboard'), severity: 'success' });
  };
}
