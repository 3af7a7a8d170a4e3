/*
 * Shows the sections of the developer options table below each other on one page. Each section
 * renders inside an error boundary of its own, so one that throws does not take the page or the
 * other sections with it.
 */
import { Screen, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { ComponentErrorBoundary } from '~/components/UI/ComponentErrorBoundary';
import { strings } from '~/locales/i18n';
import { openTable } from '~/util/tables';
import { MoneyConfirmations, PredictConfirmations } from './confirmations/ConfirmationsDeveloperOptions';
import { DeveloperOptionsSelectorsIDs as ids } from './testIds';

/**
 * Each entry is a function that returns the component. The entry's name becomes the React key and
 * part of the error boundary's label, so it has to be unique.
 */
const options = openTable('developer', 'options', {
  predictConfirmations: () => PredictConfirmations,
  moneyConfirmations: () => MoneyConfirmations,
});

/** The developer options, with a section for each feature that adds one. */
export function DeveloperOptions() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  return (
    <Screen testID={ids.CONTAINER} onBack={goBack} backButtonProps={{ testID: ids.BACK_BUTTON }}>
      <PageTitle title={strings('developer.options_title')} />
      <View style={tw('gap-8')}>
        {options.lines().map(([name, Option]) => (
          <ComponentErrorBoundary key={name} componentLabel={`Developer option ${name}`}>
            <Option />
          </ComponentErrorBoundary>
        ))}
      </View>
    </Screen>
  );
}
