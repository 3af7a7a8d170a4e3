import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { ReactNode, RefObject } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { getHeaderCompactStandardNavbarOptions } from '~/component-library/components/Headers/CompactStandardHeader';

type NavbarOverrides = {
  headerLeft?: (onBack: () => void) => ReactNode;
  headerRight?: (onBack: () => void) => ReactNode;
  headerTitle?: () => ReactNode;
  headerStyle?: StyleProp<ViewStyle>;
};

type NavbarOptions = {
  title: string;
  onReject?: () => void;
  addBackButton?: boolean;
  overrides?: NavbarOverrides;
  /** Replaces the back handler while a payment is in progress, which must not simply be rejected. */
  qxPayRequestInProgressNavHandler?: RefObject<(() => void) | false | null | undefined>;
};

/** Options of a screen whose header is drawn by the stack navigator. */
export function getNavbar({
  title,
  onReject,
  addBackButton = true,
  overrides,
  qxPayRequestInProgressNavHandler,
}: NavbarOptions) {
  const onBack = () => (qxPayRequestInProgressNavHandler?.current || onReject)?.();
  return getHeaderCompactStandardNavbarOptions({
    title,
    ...(addBackButton && { onBack, backButtonProps: { testID: `${title}-navbar-back-button` } }),
    startAccessory: overrides?.headerLeft?.(onBack),
    endAccessory: overrides?.headerRight?.(onBack),
    style: overrides?.headerStyle,
    includesTopInset: true,
    twClassName: 'bg-default',
    children: overrides?.headerTitle?.(),
  });
}

/** An empty header, without the gesture to go back. */
export function getEmptyNavHeader() {
  return { ...getNavbar({ title: '', addBackButton: false }), headerShown: true, gestureEnabled: false };
}

export function getModalNavigationOptions(): NativeStackNavigationOptions {
  return { title: '', headerLeft: () => null, headerRight: () => null, headerTransparent: true };
}
