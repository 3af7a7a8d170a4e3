import { Screen } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';

/** Shown when a token can no longer earn, or its data has not loaded yet. */
export function NoToken() {
  const { goBack } = useNavigation();
  return (
    <Screen onBack={goBack}>
      <PageTitle title={strings('earn_amount.gone_title')} description={strings('earn_amount.gone')} />
    </Screen>
  );
}
