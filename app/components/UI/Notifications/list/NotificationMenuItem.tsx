import {
  AvatarToken,
  FontWeight,
  Icon,
  type IconName,
  IconSize,
  Mark,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useSelector } from 'react-redux';
import { MoxelAvatar } from '~/components/UI/Moxels';
import { NftMediaView } from '~/components/UI/NftMedia';
import { TokenAvatar } from '~/components/UI/Tokens';
import { locale, strings } from '~/locales/i18n';
import { selectNft } from '~/selectors/nftController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { formatMenuItemDate } from '~/util/notifications';
import type { NftPicture, NotificationMenuItemRecord } from '../kinds/types';

type RootProps = {
  children: ReactNode;
  handleOnPress: () => void;
  isRead: boolean;
  testID?: string;
  style?: StyleProp<ViewStyle>;
};

function NotificationRoot({ children, handleOnPress, isRead, testID, style }: RootProps) {
  const tw = useTailwind();
  return (
    <Touchable
      accessibilityRole="button"
      onPress={handleOnPress}
      testID={testID}
      pressedStyle={tw('bg-muted')}
      style={[tw('min-h-18 flex-row items-center gap-4 px-6 py-2'), style]}
    >
      {isRead ? null : (
        <View
          role="img"
          accessibilityLabel={strings('notifications.unread')}
          style={tw('absolute left-2 top-8 h-2 w-2 rounded-full bg-primary-default')}
        />
      )}
      {children}
    </Touchable>
  );
}

type IconProps = Pick<NotificationMenuItemRecord, 'image' | 'badgeIcon'>;

function NotificationIcon({ image, badgeIcon }: IconProps) {
  const tw = useTailwind();
  return (
    <View style={tw('h-10 w-10')}>
      <Picture image={image} />
      {badgeIcon ? <KindBadge iconName={badgeIcon} /> : null}
    </View>
  );
}

function Picture({ image: { url, token, nft, moxelId } }: Pick<IconProps, 'image'>) {
  // The image's server learns who reads the list.
  const mayFetch = useSelector(selectBasicFunctionalityEnabled);
  if (token) return <TokenAvatar {...token} hasBadge={false} />;
  if (nft) return <ListedNftPicture nft={nft} />;
  if (moxelId) return <MoxelAvatar moxelId={moxelId} />;
  if (url && mayFetch) return <AvatarToken name="" src={{ uri: url }} size="lg" />;
  return <OwnPicture />;
}

/** Image of an NFT in the wallet's list. Hidden when the NFT is considered spam. */
function ListedNftPicture({ nft }: { nft: NftPicture }) {
  const tw = useTailwind();
  const listed = useSelector((state: RootState) => selectNft(state, nft, nft.owner));
  if (listed) return <NftMediaView collectible={listed} tiny style={tw('h-10 w-10')} />;
  return (
    <View style={tw('h-10 w-10 items-center justify-center rounded-xl bg-muted')}>
      <Icon name="Image" />
    </View>
  );
}

function OwnPicture() {
  const tw = useTailwind();
  const colors = useThemeColors();
  return (
    <View
      style={[tw('h-10 w-10 items-center justify-center rounded-xl'), { backgroundColor: colors['icon-default'] }]}
      aria-hidden
    >
      <Mark size={24} color={colors['background-default']} />
    </View>
  );
}

/** Green only for received assets. */
function KindBadge({ iconName }: { iconName: IconName }) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const backgroundColor = colors[iconName === 'Received' ? 'success-default' : 'icon-alternative'];
  return (
    <View
      aria-hidden
      style={[
        tw('absolute -bottom-1.5 -right-1.5 h-6 w-6 items-center justify-center rounded-full border-2'),
        { backgroundColor, borderColor: colors['background-default'] },
      ]}
    >
      <Icon name={iconName} size={IconSize.Xs} style={{ color: colors['background-default'] }} />
    </View>
  );
}

type ContentProps = Pick<NotificationMenuItemRecord, 'title' | 'description' | 'createdAt'> & { isRead: boolean };

function NotificationContent({ title, description, createdAt, isRead }: ContentProps) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const numberOfLines = isEnlarged ? undefined : 2;
  return (
    <View style={tw('flex-1')}>
      <View style={tw(!isEnlarged && 'flex-row items-baseline gap-3')}>
        <Text
          fontWeight={isRead ? FontWeight.Regular : FontWeight.Medium}
          numberOfLines={numberOfLines}
          twClassName={isEnlarged ? undefined : 'flex-1'}
        >
          {title}
        </Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {formatMenuItemDate(createdAt, locale)}
        </Text>
      </View>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={numberOfLines}>
        {description.start}
      </Text>
    </View>
  );
}

/** The parts of a row in the list. */
export const NotificationMenuItem = {
  Root: NotificationRoot,
  Icon: NotificationIcon,
  Content: NotificationContent,
};
