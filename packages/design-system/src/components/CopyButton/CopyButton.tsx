import { memo, useEffect, useState } from 'react';
import { useControlWords } from '../../controlWords';
import { ButtonIcon, ButtonIconSize } from '../Button/ButtonIcon';
import { IconColor } from '../Icon/types';
import { ToastSeverity } from '../Toast/Toast';
import { toast } from '../Toast/toast';

const TICK_MS = 3000;

export type CopyButtonProps = {
  copyText: string;
  /** Writes to the clipboard. */
  onCopy: (text: string) => Promise<unknown> | undefined;
  accessibilityLabel: string;
  size?: ButtonIconSize;
  iconColor?: IconColor;
  testID?: string;
};

/** Copies a text and then shows that it has been copied. */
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
  // The tick speaks for the text that was copied, not for another one that the button gets later.
  const isCopied = copied === copyText;

  const copy = async () => {
    try {
      await onCopy(copyText);
      setCopied(copyText);
    } catch {
      // Whoever is not told would paste what the clipboard held before, such as another address.
      setCopied(undefined);
      toast({ title: words.copyFailed, severity: ToastSeverity.Danger });
    }
  };

  // The clipboard does not keep the text for ever, and a second press should be answered too.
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
