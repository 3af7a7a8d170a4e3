import { Button, ButtonVariant, toast, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useDispatch } from 'react-redux';
import { resetCardArrival } from '~/actions/card';
import { forgetOnboardingProgress } from '~/core/Card';
import { strings } from '~/locales/i18n';

/** Resets a developer's card application, and the animation of a new card. */
export function CardDeveloperOptionsSection() {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const run = (reset: () => unknown) => async () => {
    await reset();
    toast({ title: strings('developer.done') });
  };
  return (
    <View style={tw('gap-3 pt-3')}>
      <Button isFullWidth variant={ButtonVariant.Secondary} onPress={run(forgetOnboardingProgress)}>
        {strings('developer.card_onboarding')}
      </Button>
      <Button isFullWidth variant={ButtonVariant.Secondary} onPress={run(() => dispatch(resetCardArrival()))}>
        {strings('developer.card_arrival')}
      </Button>
    </View>
  );
}
