import { Button, Icon, IconColor, IconSize, Text, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { AccountConnectMaliciousWarningSelectorsIDs as ids } from './testIds';

type Props = { site: string; onClose: () => void; onConnectAnyway: () => void };

/** Replaces the connection request of a site that is known as malicious. */
export function MaliciousWarning({ site, onClose, onConnectAnyway }: Props) {
  const tw = useTailwind();
  return (
    <View testID={ids.CONTAINER} role="alert" style={tw('gap-4 px-6 pt-4')}>
      <Icon name="Danger" size={IconSize.Xl} color={IconColor.ErrorDefault} />
      <Text variant={TextVariant.HeadingLg} accessibilityRole="header" testID={ids.WARNING_TITLE}>
        {strings('permissions.malicious_title')}
      </Text>
      <View testID={ids.WARNING_BOX} style={tw('gap-1 rounded-xl bg-error-muted p-4')}>
        <Text variant={TextVariant.HeadingSm} testID={ids.WARNING_URL}>
          {site}
        </Text>
        <Text>{strings('permissions.malicious_description')}</Text>
      </View>
      <View style={tw('gap-3 pt-2')}>
        <Button isFullWidth onPress={onClose} testID={ids.CLOSE_BUTTON}>
          {strings('permissions.malicious_close')}
        </Button>
        <Button variant="tertiary" isFullWidth onPress={onConnectAnyway} testID={ids.CONNECT_ANYWAY_BUTTON}>
          {strings('permissions.malicious_continue')}
        </Button>
      </View>
    </View>
  );
}
