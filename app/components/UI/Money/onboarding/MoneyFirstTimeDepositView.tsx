/*
 * Shows a full-screen message with a growth animation, and gives one impact when it mounts.
 * Closing it returns to the previous screen, while the footer button goes to the money home.
 */
import { Button, holdToasts, Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { ImpactMoment, playImpact } from '~/util/haptics';
import { openMoneyHome } from '../navigation';
import { MoneyFirstTimeDepositViewTestIds as ids } from '../testIds';
import { GrowthScene } from './scenes';
import { useReduceMotion } from './useReduceMotion';

/** Congratulates the user on their first deposit. */
export function MoneyFirstTimeDepositView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  // Starts as true and can turn false once the phone's setting has been read. It is used as the
  // key of the scene, so a change from 'true' to 'false' remounts the scene and its rise starts
  // over.
  const isStill = useReduceMotion();
  // Runs once per mount. `void` drops the result, because React would take a returned value for a
  // cleanup function.
  useEffect(() => void playImpact(ImpactMoment.PageNavigation), []);
  // Hold toasts back: one would cover the headline.
  useFocusEffect(useCallback(() => holdToasts(), []));
  return (
    <Screen
      onClose={goBack}
      testID="money-first-time-deposit-view"
      footer={
        <Button size="lg" isFullWidth onPress={() => openMoneyHome()} testID="money-first-time-deposit-button">
          {strings('money.first_deposit.button')}
        </Button>
      }
    >
      <View style={tw('flex-1 justify-between gap-8')}>
        <View style={tw('gap-3')}>
          <Text variant={TextVariant.PageHeading} accessibilityRole="header">
            {strings('money.first_deposit.title')}
          </Text>
          <Text color={TextColor.TextAlternative}>{strings('money.first_deposit.text')}</Text>
        </View>
        <View aria-hidden importantForAccessibility="no-hide-descendants" testID={ids.RIVE_ANIMATION}>
          <GrowthScene key={String(isStill)} />
        </View>
      </View>
    </Screen>
  );
}
