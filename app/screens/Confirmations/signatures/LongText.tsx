import { Text, type TextProps } from '@nembra/design-system';
import { InPortions } from '../rows/InPortions';

/** Laying out one unbroken word takes time by the square of its length: a long one would hold the screen for minutes. */
const LONGEST_PIECE = /.{1,1000}(?=\s|$)|.{1,1000}/gsu;

/** All of a site's text, however long and however it is made. */
export function LongText({ children, ...props }: Omit<TextProps, 'children'> & { children: string }) {
  const pieces = (children.match(LONGEST_PIECE) ?? ['']).map((text, position) => ({ text, position }));
  return (
    <InPortions>
      {pieces.map(({ text, position }) => (
        <Text key={position} selectable {...props}>
          {text}
        </Text>
      ))}
    </InPortions>
  );
}
