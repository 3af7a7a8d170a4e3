import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectChainId } from '~/selectors/networkController';
import { useAnalytics } from '~/util/analytics';

/** Explains that a network can have several endpoints, after the user's stored networks were merged. */
export function MultiRpcModal() {
  const navigation = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const sheet = useRef<BottomSheetRef>(null);
  const chainId = useSelector(selectChainId);

  function accept(): void {
    EngineHolder.context.PreferencesController.setShowMultiRpcModal(false);
    trackEvent(
      createEventBuilder(KestlyticsEvents.MULTI_RPC_MIGRATION_MODAL_ACCEPTED).addProperties({ chainId }).build(),
    );
    sheet.current?.onCloseBottomSheet();
  }

  return (
    <TitledSheet
      ref={sheet}
      title={strings('networks.multi_rpc_title')}
      goBack={navigation.goBack}
      footer={
        <Button isFullWidth onPress={accept}>
          {strings('controls.got_it')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('networks.multi_rpc_description')}</Text>
    </TitledSheet>
  );
}
