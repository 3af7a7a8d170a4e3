import { HeaderStandard, useTailwind } from '@nembra/design-system';
import { useEffect, useEffectEvent } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { WebView } from '~/platform/web-view';
import { useParams } from '~/util/navigation/navUtils';
import type { QuotedNativePurchase } from './types';
import { useIdentityCheck } from './useIdentityCheck';
import { useNativeStep } from './useNativeStep';

const { RAMP } = RouteNames;

/** The provider's page for checking the user's documents. It closes when that is done. */
export function KycWebView() {
  const tw = useTailwind();
  const { url, purchase, quoteId } = useParams<QuotedNativePurchase & { url: string }>();
  const { navigation } = useNativeStep(purchase.headlessSessionId);
  const status = useIdentityCheck(quoteId, () => navigation.advance(RAMP.ENTER_EMAIL, purchase))?.status;
  const isSeen = status !== undefined && status !== 'ADDITIONAL_FORMS_REQUIRED';
  const goOn = useEffectEvent(() => navigation.advance(RAMP.KYC_PROCESSING, { purchase, quoteId }));
  useEffect(() => {
    if (isSeen) goOn();
  }, [isSeen]);

  return (
    <View style={tw('flex-1 bg-default')}>
      <HeaderStandard
        includesTopInset
        title={strings('deposit.additional_verification.title')}
        onBack={navigation.goBack}
      />
      <WebView source={{ url }} shouldLoad={(next) => /^https?:/i.test(next)} />
    </View>
  );
}
