import {
  AvatarFavicon,
  BadgeNetwork,
  BadgeWrapper,
  type PictureSource,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
  useTextScale,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { splitHost } from '~/util/splitHost';
import { ConnectedAccountsSelectorsIDs } from './testIds';

/** At the large size, a longer name would break within a word. */
const LONGEST_LARGE_NAME = 18;
const LONGEST_MIDDLE_NAME = 26;

export type SiteHeadingProps = {
  /** Host of the site, or the name of an app that has none. */
  name: string;
  icon?: PictureSource;
  /** What the site requests, or what it can do. */
  sentence: string;
  /** The network that a connected site uses. */
  network?: { name: string; imageSource?: PictureSource };
  onPickNetwork?: () => void;
  /** A warning about the name, for example that it is not verified. */
  tag?: ReactNode;
};

/** Names the site and its request. */
export function SiteHeading({ name, icon, sentence, network, onPickNetwork, tag }: SiteHeadingProps) {
  const tw = useTailwind();
  const { prefix, domain } = splitHost(name);
  const variant = findVariant(name.length * useTextScale());
  const picture = <AvatarFavicon name={domain} src={icon} size="xl" />;
  return (
    <View style={tw('items-start gap-4 pb-2')}>
      {network ? (
        <Touchable
          testID={ConnectedAccountsSelectorsIDs.NETWORK_PICKER}
          accessibilityLabel={strings('permissions.network_of_site', { network: network.name })}
          onPress={onPickNetwork}
          isDisabled={!onPickNetwork}
          style={tw('rounded-lg')}
        >
          <BadgeWrapper badge={<BadgeNetwork name={network.name} src={network.imageSource} />}>{picture}</BadgeWrapper>
        </Touchable>
      ) : (
        picture
      )}
      <View style={tw('gap-1')}>
        <Text variant={variant} accessibilityRole="header">
          {prefix ? (
            <Text variant={variant} color={TextColor.TextAlternative}>
              {prefix}
            </Text>
          ) : null}
          {domain}
        </Text>
        <Text color={TextColor.TextAlternative}>{sentence}</Text>
        {tag ? <View style={tw('items-start pt-1')}>{tag}</View> : null}
      </View>
    </View>
  );
}

function findVariant(length: number): TextVariant {
  if (length <= LONGEST_LARGE_NAME) return TextVariant.DisplayMd;
  return length <= LONGEST_MIDDLE_NAME ? TextVariant.HeadingLg : TextVariant.HeadingMd;
}
