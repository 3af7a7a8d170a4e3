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
  /** Holds a handler while a payment is under way, which must not simply be rejected. */
  qxPayRequestInProgressNavHandler?: RefObject<(() => void) | false | null | undefined>;
};

/** The options of a screen whose bar is drawn by its stack. */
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

/** An empty bar, and no way back by a gesture. */
export function getEmptyNavHeader() {
  return { ...getNavbar({ title: '', addBackButton: false }), headerShown: true, gestureEnabled: false };
}

export function getModalNavigationOptions(): NativeStackNavigationOptions {
  return { title: '', headerLeft: () => null, headerRight: () => null, headerTransparent: true };
}
