import { Button, ButtonSize, ButtonVariant, Input, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { resetRewardsState, setCandidateSubscriptionId } from '~/reducers/rewards';
import { selectRewardsControllerState } from '~/selectors/rewards';
import { handleRewardsErrorMessage } from '../utils/handleRewardsErrorMessage';

/** Switches to another programme address in developers' builds. The data of the previous one are deleted. */
export function EnvironmentRow() {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const current = useSelector(selectRewardsControllerState)?.rewardsEnvUrl ?? '';
  const [url, setUrl] = useState(current);
  const [error, setError] = useState<string>();
  const typed = url.trim();

  const change = async () => {
    if (typed && !/^https?:\/\/[^\s/]/i.test(typed)) return setError(strings('rewards.settings.environment.invalid'));
    try {
      await EngineHolder.context.RewardsController.changeRewardsEnvUrl(typed || null);
      dispatch(resetRewardsState());
      dispatch(setCandidateSubscriptionId('retry'));
    } catch (failure) {
      setError(handleRewardsErrorMessage(failure));
    }
  };
  return (
    <View style={tw('gap-3 pt-6')}>
      <LabeledField label={strings('rewards.settings.environment.label')} error={error}>
        <Input
          value={url}
          onChangeText={(text) => {
            setUrl(text);
            setError(undefined);
          }}
          placeholder={strings('rewards.settings.environment.own')}
          accessibilityLabel={strings('rewards.settings.environment.label')}
          autoCapitalize="none"
          autoCorrect={false}
          testID="rewards-environment"
        />
      </LabeledField>
      {typed === current ? null : (
        <Button
          variant={ButtonVariant.Secondary}
          size={ButtonSize.Md}
          onPress={change}
          testID="rewards-environment-apply"
        >
          {strings('rewards.settings.environment.change')}
        </Button>
      )}
    </View>
  );
}
