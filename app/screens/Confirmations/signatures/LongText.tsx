import { Text, type TextProps } from '@nembra/design-system';
import { InPortions } from '../rows/InPortions';
import { splitText } from './splitText';

/** Shows a site's text in full, however long it is. */
export function LongText({ children, ...props }: Omit<TextProps, 'children'> & { children: string }) {
  const pieces = splitText(children).map((text, position) => ({ text, position }));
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
