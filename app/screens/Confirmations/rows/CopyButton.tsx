import { CopyButton as BaseCopyButton, type CopyButtonProps } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';

export function CopyButton(props: Omit<CopyButtonProps, 'onCopy' | 'accessibilityLabel'>) {
  return (
    <BaseCopyButton
      {...props}
      onCopy={(text) => ClipboardHelper.setString(text)}
      accessibilityLabel={strings('confirm.copy')}
    />
  );
}
