import { memo, useEffect, useState } from 'react';
import { useControlWords } from '../../controlWords';
import { ButtonIcon, ButtonIconSize } from '../Button/ButtonIcon';
import { IconColor } from '../Icon/types';
import { ToastSeverity } from '../Toast/Toast';
import { toast } from '../Toast/toast';

const TICK_MS = 3000;

export type CopyButtonProps = {
  copyText: string;
  onCopy: (text: string) => Promise<unknown> | undefined;
  accessibilityLabel: string;
  size?: ButtonIconSize;
  iconColor?: IconColor;
  testID?: string;
};

/** Copies a text and then shows a tick. */
export const CopyButton = memo(function CopyButton({
  copyText,
  onCopy,
  accessibilityLabel,
  size = ButtonIconSize.Md,
  iconColor = IconColor.IconAlternative,
  testID = 'copyButtonTestId',
}: CopyButtonProps) {
  const words = useControlWords();
  const [copied, setCopied] = useState<string>();
  // The tick belongs to the copied text, and disappears when the button gets another one.
  const isCopied = copied === copyText;

  const copy = async () => {
    try {
      await onCopy(copyText);
      setCopied(copyText);
    } catch {
      // Without this message, the user would paste what the clipboard held before, such as another address.
      setCopied(undefined);
      toast({ title: words.copyFailed, severity: ToastSeverity.Danger });
    }
  };

  // The clipboard may change, and a second press needs a visible response too.
  useEffect(() => {
    if (copied === undefined) return;
    const timer = setTimeout(() => setCopied(undefined), TICK_MS);
    return () => clearTimeout(timer);
  }, [copied]);

  return (
    <ButtonIcon
      iconName={isCopied ? 'CopySuccess' : 'Copy'}
      iconProps={{
        size: size === ButtonIconSize.Sm ? 'sm' : 'md',
        color: isCopied ? IconColor.SuccessDefault : iconColor,
      }}
      accessibilityLabel={isCopied ? `${accessibilityLabel}. ${words.copied}` : accessibilityLabel}
      size={size}
      onPress={copy}
      testID={testID}
    />
  );
});
