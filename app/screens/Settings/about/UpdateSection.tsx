import { Button, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { reachability } from '~/platform/reachability';
import { AppLogger } from '~/util/logger';
import { AboutNembraSelectorsIDs as ids } from '../testIds';
import { type UpdateResult, useUpdateRequest } from './useUpdateRequest';

/** Downloads a new version of the app's code, only when the user asks for it. */
export function UpdateSection() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference & { isFocused(): boolean }>();
  const { phase, checkAndDownload } = useUpdateRequest();
  const [outcome, setOutcome] = useState<UpdateResult | 'offline' | 'failed'>();

  async function look(): Promise<void> {
    setOutcome(undefined);
    try {
      const result = await checkAndDownload();
      setOutcome(result);
      // If the user has opened another screen meanwhile, do not interrupt them with the restart.
      if (result === 'downloaded' && navigation.isFocused())
        navigation.navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: 'OTAUpdatesModal' });
    } catch (error) {
      AppLogger.error(error, 'No update could be fetched');
      setOutcome((await reachability.isOnline()) ? 'failed' : 'offline');
    }
  }

  const status = phase ?? outcome;
  return (
    <View style={tw('items-center gap-3')}>
      <Button variant="secondary" isFullWidth isLoading={phase !== undefined} onPress={look} testID={ids.UPDATE_BUTTON}>
        {strings('about.update.look')}
      </Button>
      <Text
        variant={TextVariant.BodySm}
        color={TextColor.TextAlternative}
        twClassName="text-center"
        accessibilityLiveRegion="polite"
        testID={ids.UPDATE_STATUS}
      >
        {status ? strings(`about.update.${status}`) : ''}
      </Text>
    </View>
  );
}
