import { BannerAlert, type BottomSheetRef, Button, FontFamily, Text } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { SendReviewSelectorsIDs as ids } from '../testIds';
import type { SendAlert } from './findRecipientAlerts';
import { PageNavigation } from './PageNavigation';

export type SendAlertModalProps = {
  alerts: readonly SendAlert[];
  address: string;
  /** Called only from the last page, after every alert has been shown. */
  onAcknowledge(): void;
  onClose(): void;
};

/** Shows the warnings about a recipient, one on each page. */
export function SendAlertModal({ alerts, address, onAcknowledge, onClose }: SendAlertModalProps) {
  const sheet = useRef<BottomSheetRef>(null);
  const [selectedIndex, setSelectedIndex] = useState(0);
  const alert = alerts[selectedIndex];
  if (!alert) return null;
  const isLast = selectedIndex === alerts.length - 1;
  const forward = () => setSelectedIndex(selectedIndex + 1);

  return (
    <TitledSheet
      ref={sheet}
      title={alert.title}
      testID={ids.ALERT_MODAL}
      onClose={onClose}
      footer={
        <>
          <PageNavigation
            alerts={alerts}
            selectedIndex={selectedIndex}
            onBack={() => setSelectedIndex(Math.max(0, selectedIndex - 1))}
            onForward={forward}
          />
          <Button
            isFullWidth
            variant="secondary"
            testID={ids.ACKNOWLEDGE_BUTTON}
            onPress={isLast ? onAcknowledge : forward}
          >
            {strings(isLast ? 'send.alert.continue_anyway' : 'send.alert_navigation_next')}
          </Button>
          <Button isFullWidth testID={ids.CANCEL_BUTTON} onPress={() => sheet.current?.onCloseBottomSheet()}>
            {strings('send.alert.go_back')}
          </Button>
        </>
      }
    >
      <BannerAlert severity="warning" description={alert.message} />
      <Text fontFamily={FontFamily.Mono} accessibilityLabel={address} twClassName="pb-2 pt-5 text-center">
        {`${address.slice(0, 22)}\n${address.slice(22)}`}
      </Text>
    </TitledSheet>
  );
}
