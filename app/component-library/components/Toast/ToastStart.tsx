import { useThemeColors } from '@nembra/design-system';
import { isValidElement } from 'react';
import { View } from 'react-native';
import { AccountAvatar } from '../Avatars/AccountAvatar';
import { FaviconAvatar } from '../Avatars/FaviconAvatar';
import { NetworkAvatar } from '../Avatars/NetworkAvatar';
import { Icon, IconColor, IconSize } from '../Icons/Icon';
import { COLOR_BY_ICONCOLOR } from '../Icons/Icon/constants';
import { type ToastOptions, ToastVariants } from './types';

const DISC = { width: 40, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center' } as const;

/** The icon, avatar or other element at the start of a toast. */
export function ToastStart(options: ToastOptions) {
  if (isValidElement(options.startAccessory)) return options.startAccessory;
  switch (options.variant) {
    case ToastVariants.Account:
      return options.accountAddress ? (
        <AccountAvatar accountAddress={options.accountAddress} type={options.accountAvatarType} size="40" />
      ) : null;
    case ToastVariants.Network:
      return <NetworkAvatar name={options.networkName} imageSource={options.networkImageSource} size="40" />;
    case ToastVariants.App:
      return options.appIconSource ? <FaviconAvatar imageSource={options.appIconSource} size="40" /> : null;
    case ToastVariants.Icon:
      return <ToastIcon {...options} />;
    default:
      return null;
  }
}

function ToastIcon({ iconName, iconColor = IconColor.Default, backgroundColor }: ToastOptions) {
  const colors = useThemeColors();
  if (!iconName) return null;
  const color = colors[COLOR_BY_ICONCOLOR[iconColor as IconColor] ?? iconColor] ?? iconColor;
  // The toast's background has the colour of the page's text, so a default icon takes the colour of the page's
  // background.
  const isPlain = color === colors['icon-default'];
  if (backgroundColor === 'transparent' || (isPlain && !backgroundColor)) {
    return <Icon name={iconName} size={IconSize.Lg} color={isPlain ? IconColor.Inverse : color} />;
  }
  return (
    <View style={[DISC, { backgroundColor: backgroundColor ?? color }]}>
      <Icon name={iconName} size={IconSize.Md} color={backgroundColor ? color : IconColor.Inverse} />
    </View>
  );
}
