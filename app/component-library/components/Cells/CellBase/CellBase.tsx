/*
 * Lays out what a list row shows: an avatar, a title, up to two smaller lines with a tag below
 * them, and an element at the end. It has no press handling or selection, which the rows around it
 * add.
 */
import { Content, Tag, useOneLine } from '@nembra/design-system';
import { memo } from 'react';
import { View } from 'react-native';
import { Avatar, AvatarSize } from '../../Avatars/Avatar';
import { Text, TextColor, TextVariant } from '../../Texts/Text';
import type { CellBaseProps } from './types';

export const DEFAULT_CELLBASE_AVATAR_SIZE = AvatarSize.Lg;

/** The content of a row for an account, a site or a network. */
export const CellBase = memo(function CellBase({
  avatarProps,
  title,
  secondaryText,
  tertiaryText,
  tagLabel,
  children,
  style,
  testID,
}: CellBaseProps) {
  // Empty strings count as absent. If nothing is left, `description` is undefined and no empty
  // view with its gaps is created.
  const hasMore = secondaryText || tertiaryText || tagLabel;
  const numberOfLines = useOneLine();
  // `avatarProps` may override the default size. `flexShrink` with a `minWidth` of 0 lets long
  // texts give way instead of pushing the end element out.
  return (
    <Content
      testID={testID}
      style={style}
      avatar={<Avatar size={DEFAULT_CELLBASE_AVATAR_SIZE} {...avatarProps} />}
      title={title}
      description={
        hasMore ? (
          <View style={{ flexShrink: 1, minWidth: 0, gap: 2 }}>
            {[secondaryText, tertiaryText].map((line) =>
              line ? (
                <Text
                  key={line}
                  variant={TextVariant.BodySM}
                  color={TextColor.Alternative}
                  numberOfLines={numberOfLines}
                >
                  {line}
                </Text>
              ) : null,
            )}
            {tagLabel ? <Tag marginTop={0.5}>{tagLabel}</Tag> : null}
          </View>
        ) : undefined
      }
      endAccessory={children}
    />
  );
});
