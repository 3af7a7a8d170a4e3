import { ButtonBase, type ButtonBaseProps, useThemeColors } from '@nembra/design-system';

/** A button on a shaded card, from which a plain one would not stand out. */
export function CardButton({ isQuiet = false, style, ...props }: ButtonBaseProps & { isQuiet?: boolean }) {
  const colors = useThemeColors();
  const color = (name: string) => String(colors[name]);
  return (
    <ButtonBase
      {...props}
      colors={
        isQuiet
          ? { fill: 'transparent', fillPressed: color('background-muted'), label: color('primary-default') }
          : {
              fill: color('background-default'),
              fillPressed: color('background-pressed'),
              label: color('text-default'),
            }
      }
      style={[{ borderWidth: 1, borderColor: isQuiet ? 'transparent' : color('border-muted') }, style]}
    />
  );
}
