import { Text, TextColor, useTailwind } from '@nembra/design-system';
import { cleanLabel } from '@nembra/primitives';
import { Fragment, useMemo } from 'react';
import { View } from 'react-native';
import { canOpenNotificationLink, openNotificationLink } from '../links';
import { readLinkedText } from './readLinkedText';

export function AnnouncementDescription({ description }: { description: string }) {
  const tw = useTailwind();
  const paragraphs = useMemo(() => readLinkedText(description), [description]);
  return (
    <View style={tw('gap-4 py-3')}>
      {paragraphs.map((pieces, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the text never changes its order.
        <Text key={index}>
          {pieces.map(({ text, href }, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the parts of the text never change their order.
            <Fragment key={at}>
              {href && canOpenNotificationLink(href) ? (
                <Text
                  accessibilityRole="link"
                  color={TextColor.PrimaryDefault}
                  onPress={() => openNotificationLink(href)}
                >
                  {withEdges(text)}
                </Text>
              ) : (
                withEdges(text)
              )}
            </Fragment>
          ))}
        </Text>
      ))}
    </View>
  );
}

/** Cleans the text, but keeps a space at either end. */
const withEdges = (text: string) =>
  `${text.startsWith(' ') ? ' ' : ''}${cleanLabel(text, text.length)}${text.length > 1 && text.endsWith(' ') ? ' ' : ''}`;
