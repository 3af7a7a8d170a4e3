import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { openProviderPage } from '../openProviderPage';

/** Shows the full text of an error, with a link to the provider's support. */
export function ErrorDetailsModal() {
  const { goBack } = useNavigation();
  const { errorMessage, providerName, providerSupportUrl } = useParams<{
    errorMessage: string;
    providerName?: string;
    providerSupportUrl?: string;
  }>();
  const sheet = useRef<BottomSheetRef>(null);
  const openSupport = () => void openProviderPage(providerSupportUrl, providerName);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('fiat_on_ramp_aggregator.error')}
      goBack={goBack}
      footer={
        <>
          <Button isFullWidth onPress={() => sheet.current?.onCloseBottomSheet()}>
            {strings('controls.got_it')}
          </Button>
          {providerSupportUrl ? (
            <Button isFullWidth variant="secondary" onPress={() => sheet.current?.onCloseBottomSheet(openSupport)}>
              {strings('fiat_on_ramp.contact_support', { provider: providerName ?? '' })}
            </Button>
          ) : null}
        </>
      }
    >
      <Text color={TextColor.TextAlternative}>{errorMessage}</Text>
    </TitledSheet>
  );
}
