import { type BottomSheetRef, Button, Text, TextButton, TextColor, TextVariant } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { useSupportConsent } from '~/components/UI/Consent';
import { createOrdersListNavDetails } from '~/components/UI/RampOrders';
import { HelpLinks } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { goBackIfFocused } from '~/util/navigation/navUtils';
import { createAssetSelectorNavDetails, createRegionSelectorModalNavigationDetails } from '../navigation';
import { useRampSDK } from '../sdk/RampSDKProvider';
import { ChoiceModal } from './ChoiceModal';

type NoticeProps = {
  title: string;
  description: string;
  heading?: string;
  offersSupport?: boolean;
  action: string;
  onPress(): void;
};

function Notice({ title, description, heading, offersSupport = false, action, onPress }: NoticeProps) {
  const navigation = useNavigation();
  const { navigate } = useNavigation<NavigationReference>();
  const { openSupportWithConsent } = useSupportConsent();
  const askSupport = () =>
    openSupportWithConsent((url) => navigate(...createWebviewNavDetails({ url })), HelpLinks.SUPPORT);
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={title}
      goBack={() => goBackIfFocused(navigation)}
      footer={
        <Button isFullWidth onPress={() => sheet.current?.onCloseBottomSheet(onPress)}>
          {action}
        </Button>
      }
    >
      {heading ? (
        <Text variant={TextVariant.HeadingMd} twClassName="pb-2">
          {heading}
        </Text>
      ) : null}
      <Text color={TextColor.TextAlternative}>{description}</Text>
      {offersSupport ? (
        <TextButton twClassName="mt-3 self-start" onPress={() => sheet.current?.onCloseBottomSheet(askSupport)}>
          {strings('app_settings.contact_support')}
        </TextButton>
      ) : null}
    </TitledSheet>
  );
}

/** Says that nothing can be bought or sold in the selected region. */
export function UnsupportedRegionModal() {
  const { navigate } = useNavigation<NavigationReference>();
  const { selectedRegion } = useRampSDK();
  return (
    <Notice
      title={strings('fiat_on_ramp_aggregator.unsupported_region_modal.title')}
      offersSupport
      heading={[selectedRegion?.emoji, selectedRegion?.name].filter(Boolean).join(' ')}
      description={strings('fiat_on_ramp_aggregator.unsupported_region_modal.description')}
      action={strings('fiat_on_ramp_aggregator.choose_region')}
      onPress={() => navigate(...createRegionSelectorModalNavigationDetails())}
    />
  );
}

/** Says that the selected account has no address on the token's network. */
export function IncompatibleAccountTokenModal() {
  const { navigate } = useNavigation<NavigationReference>();
  return (
    <Notice
      title={strings('fiat_on_ramp_aggregator.incompatible_account.title')}
      description={strings('fiat_on_ramp_aggregator.incompatible_account.description')}
      action={strings('fiat_on_ramp_aggregator.choose_token')}
      onPress={() => navigate(...createAssetSelectorNavDetails())}
    />
  );
}

export function AggregatorSettingsModal() {
  const { navigate } = useNavigation<NavigationReference>();
  return (
    <ChoiceModal
      title={strings('fiat_on_ramp_aggregator.settings.title')}
      choices={[
        {
          id: 'orders',
          title: strings('fiat_on_ramp_aggregator.settings.orders'),
          onPress: () => navigate(...createOrdersListNavDetails()),
        },
        {
          id: 'region',
          title: strings('fiat_on_ramp_aggregator.settings.region'),
          onPress: () => navigate(...createRegionSelectorModalNavigationDetails()),
        },
      ]}
    />
  );
}
