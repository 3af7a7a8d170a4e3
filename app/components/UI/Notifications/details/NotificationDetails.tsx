import { FontWeight, Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ProcessedNotification } from '@nembra/notification-services-controller';
import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { View } from 'react-native';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { formatDateAndTime } from '~/util/intl';
import { useParams } from '~/util/navigation/navUtils';
import { isNotificationsFeatureEnabled } from '~/util/notifications';
import { createModalDetails } from '../kinds/NotificationComponentState';
import type { NotificationModalDetails } from '../kinds/types';
import { NotificationDetailsViewSelectorsIDs as IDs } from '../testIds';
import { ModalField } from './fields';
import { ModalFooter, ModalHeader } from './headersAndFooters';

/** The details page of one notification. */
export function NotificationDetails() {
  const navigation = useNavigation<NavigationReference>();
  const params = useParams<Partial<RouteParams[typeof RouteNames.NOTIFICATIONS.DETAILS]>>();
  return <NotificationDetailsContainer navigation={navigation} route={{ params }} />;
}

type Navigation = Pick<NavigationReference, 'goBack'>;
type ContainerProps = { navigation: Navigation; route: { params?: { notification?: ProcessedNotification } } };

export function NotificationDetailsContainer({ navigation, route }: ContainerProps) {
  const notification = route.params?.notification;
  const state = useMemo(() => notification && createModalDetails(notification), [notification]);
  if (!isNotificationsFeatureEnabled() || !notification || !state) return null;
  return <NotificationDetailsBody navigation={navigation} notification={notification} state={state} />;
}

type BodyProps = { navigation: Navigation; notification: ProcessedNotification; state: NotificationModalDetails };

export function NotificationDetailsBody({ navigation, notification, state }: BodyProps) {
  const { title, createdAt, header, fields, footer } = state;
  return (
    <Screen
      onBack={navigation.goBack}
      backButtonProps={{ testID: IDs.BACK_BUTTON }}
      title={<Header title={title} subtitle={formatDateAndTime(Date.parse(createdAt))} />}
      footer={footer ? <ModalFooter modalFooter={footer} notification={notification} /> : null}
    >
      {header ? <ModalHeader modalHeader={header} /> : null}
      {fields.map((field, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the fields of a notification never change.
        <ModalField key={index} field={field} notification={notification} />
      ))}
    </Screen>
  );
}

export function Header({ title, subtitle }: { title: string; subtitle: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('max-w-full')}>
      <Text
        variant={TextVariant.BodyLg}
        fontWeight={FontWeight.Medium}
        accessibilityRole="header"
        numberOfLines={2}
        testID={IDs.TITLE}
      >
        {title}
      </Text>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {subtitle}
      </Text>
    </View>
  );
}
