/*
 * Wraps the standard button with colours from the theme, in a filled and a quiet form.
 */
import { ButtonBase, type ButtonBaseProps, useThemeColors } from '@nembra/design-system';

/** A button for shaded cards, where the standard one would lack contrast. */
export function CardButton({ isQuiet = false, style, ...props }: ButtonBaseProps & { isQuiet?: boolean }) {
  const colors = useThemeColors();
  const color = (name: string) => String(colors[name]);
  // The colours come after the spread props, so a caller cannot replace them, whereas its style
  // comes last and can. The quiet form keeps a transparent border, so both have the same size.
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
