import { Icon, Text, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { camera } from '~/platform/camera';
import { useParams } from '~/util/navigation/navUtils';
import { StepScreen } from './StepScreen';
import { isHttpUnauthorized } from './signIn';
import type { QuotedNativePurchase } from './types';
import { useNativeStep } from './useNativeStep';

const { RAMP } = RouteNames;

/** Says which documents the provider's page will ask for, before it opens. */
export function AdditionalVerification() {
  const tw = useTailwind();
  const { purchase, quoteId } = useParams<QuotedNativePurchase>();
  const { navigation, isBusy, error, run } = useNativeStep(purchase.headlessSessionId);

  const open = () =>
    run(async () => {
      try {
        const url = await EngineHolder.context.RampsController.transakGetIdProofUrl(quoteId);
        // The page takes photos of documents. Without the camera, it accepts files.
        await camera.requestAccess();
        navigation.replace(RAMP.KYC_WEB_VIEW, { purchase, quoteId, url });
      } catch (failure) {
        if (!isHttpUnauthorized(failure)) throw failure;
        navigation.advance(RAMP.ENTER_EMAIL, purchase);
      }
    });

  return (
    <StepScreen
      onBack={navigation.goBack}
      title={strings('deposit.additional_verification.title')}
      description={strings('deposit.additional_verification.description')}
      error={error}
      action={{ label: strings('deposit.basic_info.continue'), isLoading: isBusy, onPress: open }}
    >
      {(['Contact', 'Camera', 'Clock'] as const).map((iconName, index) => (
        <View key={iconName} style={tw('flex-row items-center gap-4')}>
          <Icon name={iconName} size="lg" />
          <Text twClassName="flex-1">
            {strings(`deposit.additional_verification.${(['paper', 'camera', 'time'] as const)[index] ?? 'paper'}`)}
          </Text>
        </View>
      ))}
    </StepScreen>
  );
}
