import {
  dismissToast,
  FontWeight,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  toast,
  useControlWords,
} from '@nembra/design-system';
import { Children, createContext, type RefObject } from 'react';
import { View } from 'react-native';
import { playNotification } from '~/util/haptics';
import { withPlaces } from '../../withPlaces';
import { ButtonIcon } from '../Buttons/ButtonIcon';
import { Icon, IconColor, IconSize } from '../Icons/Icon';
import { splitLabels } from './splitLabels';
import { ToastStart } from './ToastStart';
import type { ToastLabel, ToastOptions, ToastRef } from './types';

export const ToastSelectorsIDs = { CONTAINER: 'toast', NOTIFICATION_TITLE: 'notification-title' } as const;

/** Shows one toast at a time; a new one replaces the last. It can be used anywhere, also outside of components. */
export const toastRef: RefObject<ToastRef | null> = { current: { showToast, closeToast: dismissToast } };

export const ToastContext = createContext<{ toastRef?: RefObject<ToastRef | null> }>({ toastRef });

function showToast(options: ToastOptions): void {
  const { title, description } = splitLabels(options.labelOptions);
  if (options.hapticsType) void playNotification(options.hapticsType);
  toast({
    testID: ToastSelectorsIDs.CONTAINER,
    hasNoTimeout: options.hasNoTimeout,
    startAccessory: <ToastStart {...options} />,
    title: title.length > 0 ? <ToastTitle labels={title} /> : undefined,
    description:
      description.length > 0 || options.descriptionOptions ? (
        <ToastDescription>
          {Children.toArray(description.map(({ label }) => label))}
          {description.length > 0 && options.descriptionOptions ? '\n' : null}
          {options.descriptionOptions?.description}
        </ToastDescription>
      ) : undefined,
    action: options.linkButtonOptions ? <ToastButton {...options.linkButtonOptions} /> : undefined,
    hasTrailingTextButton: options.closeButtonOptions && 'label' in options.closeButtonOptions,
    endAccessory: options.closeButtonOptions ? <ToastCloseButton {...options.closeButtonOptions} /> : undefined,
  });
}

function ToastTitle({ labels }: { labels: ToastLabel[] }) {
  const look = { variant: TextVariant.BodyMd, color: TextColor.PrimaryInverse } as const;
  // Use two weights only if some parts are bold and others are not. Otherwise the whole title is medium.
  const isMixed = labels.some(({ isBold }) => isBold) && labels.some(({ isBold }) => !isBold);
  return (
    <Text {...look} fontWeight={FontWeight.Medium} testID={ToastSelectorsIDs.NOTIFICATION_TITLE}>
      {withPlaces(labels).map(({ item: { label, isBold }, key }) => (
        <Text key={key} {...look} fontWeight={isMixed && !isBold ? FontWeight.Regular : FontWeight.Medium}>
          {label}
        </Text>
      ))}
    </Text>
  );
}

function ToastDescription({ children }: { children: React.ReactNode }) {
  return (
    <Text variant={TextVariant.BodySm} color={TextColor.PrimaryInverse} style={{ opacity: 0.8 }}>
      {children}
    </Text>
  );
}

function ToastButton({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <TextButton
      onPress={onPress}
      textProps={{
        variant: TextVariant.BodySm,
        color: TextColor.PrimaryInverse,
        style: { textDecorationLine: 'underline' },
      }}
    >
      {label}
    </TextButton>
  );
}

function ToastCloseButton(options: NonNullable<ToastOptions['closeButtonOptions']>) {
  const words = useControlWords();
  if ('label' in options) {
    return (
      <View style={[{ flexDirection: 'row', alignItems: 'center', gap: 4 }, options.style]}>
        <ToastButton label={options.label} onPress={options.onPress} />
        {options.endIconName ? <Icon name={options.endIconName} size={IconSize.Sm} color={IconColor.Inverse} /> : null}
      </View>
    );
  }
  const { iconName, onPress, accessibilityLabel = words.close } = options;
  return (
    <ButtonIcon
      iconName={iconName}
      iconColor={IconColor.Inverse}
      accessibilityLabel={accessibilityLabel}
      onPress={onPress}
    />
  );
}
