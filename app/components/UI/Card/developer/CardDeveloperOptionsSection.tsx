import { Button, ButtonVariant, toast, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useDispatch } from 'react-redux';
import { resetCardArrival, resetOnboardingState } from '~/actions/card';
import { strings } from '~/locales/i18n';

/** Resets a developer's card application, and the animation of a new card. */
export function CardDeveloperOptionsSection() {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const reset = (action: ReturnType<typeof resetOnboardingState | typeof resetCardArrival>) => () => {
    dispatch(action);
    toast({ title: strings('developer.done') });
  };
  return (
    <View style={tw('gap-3 pt-3')}>
      <Button isFullWidth variant={ButtonVariant.Secondary} onPress={reset(resetOnboardingState())}>
        {strings('developer.card_onboarding')}
      </Button>
      <Button isFullWidth variant={ButtonVariant.Secondary} onPress={reset(resetCardArrival())}>
        {strings('developer.card_arrival')}
      </Button>
    </View>
  );
}
