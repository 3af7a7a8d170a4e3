import { useThemeColors } from '@nembra/design-system';
import { type ImageSourcePropType, type StyleProp, View, type ViewStyle } from 'react-native';
import { FaviconAvatar } from '../../Avatars/FaviconAvatar';
import { Button, ButtonVariants } from '../../Buttons/Button';
import { Icon, IconColor, type IconName, IconSize } from '../../Icons/Icon';
import { Text, TextColor, TextVariant } from '../../Texts/Text';

export const APPROVAL_TAG_URL_ORIGIN_PILL = 'approval-tag-url-origin-pill';

type TagUrlProps = {
  imageSource?: ImageSourcePropType;
  iconName?: IconName;
  /** The site's URL or origin. */
  label: string;
  cta?: { label: string; onPress: () => void };
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** Names the site that a request or content comes from. */
export function TagUrl({ imageSource, iconName, label, cta, style, testID }: TagUrlProps) {
  const colors = useThemeColors();
  return (
    <View
      testID={testID}
      style={[
        {
          maxWidth: '100%',
          flexDirection: 'row',
          alignItems: 'center',
          alignSelf: 'center',
          gap: 8,
          paddingVertical: 8,
          paddingLeft: 8,
          paddingRight: 16,
          borderRadius: 20,
          backgroundColor: colors['background-section'],
        },
        style,
      ]}
    >
      <FaviconAvatar imageSource={imageSource} name={label.replace(/^https?:\/\//, '')} size="24" />
      {iconName ? <Icon name={iconName} size={IconSize.Sm} color={IconColor.Alternative} /> : null}
      {/* Never shorten it: the end of the host identifies the site, and a browser can only cut the end. */}
      <Text variant={TextVariant.BodySM} color={TextColor.Alternative} style={{ flexShrink: 1, minWidth: 0 }}>
        {label}
      </Text>
      {cta ? <Button variant={ButtonVariants.Link} {...cta} style={{ marginLeft: 8, alignSelf: 'center' }} /> : null}
    </View>
  );
}

/** The site that requests an approval, shown above the request. */
export function ApprovalTagUrl({ testID = APPROVAL_TAG_URL_ORIGIN_PILL, style, ...props }: TagUrlProps) {
  return <TagUrl {...props} testID={testID} style={[{ marginBottom: 16 }, style]} />;
}
