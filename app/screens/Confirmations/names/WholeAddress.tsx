import { FontFamily, Text, type TextProps, useIsTextEnlarged } from '@nembra/design-system';
import { toFormattedAddress } from '@nembra/primitives';

/** A full address in lines of equal length, which are easier to compare. */
export function WholeAddress({ address, ...props }: Omit<TextProps, 'children'> & { address: string }) {
  const line = useIsTextEnlarged() ? /.{1,14}/g : /.{1,22}/g;
  return (
    <Text fontFamily={FontFamily.Mono} {...props}>
      {toFormattedAddress(address).match(line)?.join('\n')}
    </Text>
  );
}
