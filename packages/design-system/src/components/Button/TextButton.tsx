import { memo, type ReactNode } from 'react';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { TextOrChildren } from '../Box/TextOrChildren';
import { Icon } from '../Icon/Icon';
import { IconColor, type IconName, IconSize } from '../Icon/types';
import { TextColor, type TextProps, TextVariant } from '../Text/types';
import { Touchable, type TouchableProps } from '../Touchable/Touchable';

export type TextButtonProps = Omit<TouchableProps, 'children' | 'pressedStyle' | 'drawnSize'> & {
  children: ReactNode;
  startIconName?: IconName;
  endIconName?: IconName;
  textProps?: Partial<TextProps>;
  twClassName?: string;
};

/** A text in the accent colour that can be pressed. */
export const TextButton = memo(function TextButton({
  children,
  startIconName,
  endIconName,
  textProps,
  isDisabled,
  twClassName,
  style,
  ...props
}: TextButtonProps) {
  const tw = useTailwind();
  const icon = { size: IconSize.Sm, color: isDisabled ? IconColor.IconMuted : IconColor.PrimaryDefault };
  return (
    <Touchable
      {...props}
      isDisabled={isDisabled}
      drawnSize={24}
      style={[tw('max-w-full flex-row items-center gap-1 rounded-sm', twClassName), style]}
    >
      {(isPressed) => (
        <>
          {startIconName ? <Icon name={startIconName} {...icon} /> : null}
          <TextOrChildren
            textProps={{
              variant: TextVariant.BodyMd,
              fontWeight: FontWeight.Medium,
              color: isDisabled
                ? TextColor.TextMuted
                : isPressed
                  ? TextColor.PrimaryAlternative
                  : TextColor.PrimaryDefault,
              ...textProps,
              style: [{ flexShrink: 1 }, textProps?.style],
            }}
          >
            {children}
          </TextOrChildren>
          {endIconName ? <Icon name={endIconName} {...icon} /> : null}
        </>
      )}
    </Touchable>
  );
});
