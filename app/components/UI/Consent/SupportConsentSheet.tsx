import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { addSupportDetails, type SupportConsentParams } from './supportConsent';
import { SupportConsentSelectorsIDs as ids } from './testIds';

export function SupportConsentSheet() {
  const { goBack } = useNavigation();
  const { open, url, onCancel } = useParams<SupportConsentParams>();
  const sheet = useRef<BottomSheetRef>(null);
  const [isReading, setIsReading] = useState(false);

  const leaveFor = (address: string) => sheet.current?.onCloseBottomSheet(() => open(address));
  const share = async () => {
    setIsReading(true);
    leaveFor(await addSupportDetails(url));
  };
  return (
    <TitledSheet
      ref={sheet}
      testID={ids.CONTAINER}
      title={strings('support_consent.title')}
      goBack={goBack}
      onClose={(hasCallback) => {
        if (!hasCallback) onCancel?.();
      }}
      footer={
        <>
          <Button isFullWidth isLoading={isReading} testID={ids.SHARE_BUTTON} onPress={share}>
            {strings('support_consent.share')}
          </Button>
          <Button
            isFullWidth
            variant="secondary"
            isDisabled={isReading}
            testID={ids.DECLINE_BUTTON}
            onPress={() => leaveFor(url)}
          >
            {strings('support_consent.decline')}
          </Button>
        </>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('support_consent.description')}</Text>
    </TitledSheet>
  );
}
