import { memo, useState } from 'react';
import { ButtonIcon, ButtonIconSize } from '../Button/ButtonIcon';
import { IconColor } from '../Icon/types';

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
  const [copied, setCopied] = useState<string>();
  // The tick speaks for the text that was copied, not for another one that the button gets later.
  const isCopied = copied === copyText;

  const copy = async () => {
    await onCopy(copyText);
    setCopied(copyText);
  };

  return (
    <ButtonIcon
      iconName={isCopied ? 'CopySuccess' : 'Copy'}
      iconProps={{
        size: size === ButtonIconSize.Sm ? 'sm' : 'md',
        color: isCopied ? IconColor.SuccessDefault : iconColor,
      }}
      accessibilityLabel={accessibilityLabel}
      aria-selected={isCopied || undefined}
      size={size}
      onPress={copy}
      testID={testID}
    />
  );
});
