import { Button, Spinner, Text, TextColor, useTailwind } from '@nembra/design-system';
import { isCaipChainId } from '@nembra/primitives';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { getQuoteProviderName } from '~/util/ramps';
import { continueWithQuote } from '../continueWithQuote';
import { useRampNavigation } from '../flowNavigation';
import { useRampAccountAddress } from '../hooks/useRampAccountAddress';
import { useRampsUserRegion } from '../hooks/useRampsUserRegion';
import { closeSession, failSession, getSession, setStatus } from './sessions';

/** The bottom screen of a purchase started by a feature. It continues with the feature's quote. */
export function HeadlessHost() {
  const tw = useTailwind();
  const navigation = useRampNavigation();
  const { headlessSessionId: sessionId } = useParams<{ headlessSessionId: string }>();
  const { userRegion } = useRampsUserRegion();
  const params = getSession(sessionId)?.params;
  const chainId = params?.assetId.split('/')[0];
  const selectedAddress = useRampAccountAddress(isCaipChainId(chainId) ? chainId : undefined);
  const walletAddress = params?.walletAddress ?? selectedAddress;
  useHeadlessSessionFocusDismissal(sessionId, useIsFocused());

  const fail = (error: unknown) => {
    if (failSession(sessionId, error)) navigation.dismissFlow();
  };
  const proceed = useEffectEvent(async () => {
    const session = getSession(sessionId);
    if (session?.status !== 'pending') return;
    const { quote, assetId, amount, currency, paymentMethodId } = session.params;
    if (!isCaipChainId(chainId)) {
      const error = new Error(`HeadlessHost: invalid assetId "${assetId}"`);
      AppLogger.error(error);
      fail(error);
      return;
    }
    if (!walletAddress) return;
    // From here on, a re-render must not start the purchase again. Only the end of the session stops it.
    setStatus(sessionId, 'continued');
    try {
      await continueWithQuote(
        quote,
        {
          amount,
          assetId,
          chainId,
          walletAddress,
          currency: currency ?? userRegion?.country.currency ?? '',
          cryptoSymbol: quote.quote.cryptoTranslation?.symbol,
          paymentMethodId: paymentMethodId ?? quote.quote.paymentMethod,
          providerName: getQuoteProviderName(quote),
          headlessSessionId: sessionId,
        },
        navigation,
      );
    } catch (error) {
      const message = (error as Error).message || strings('deposit.buildQuote.unexpectedError');
      AppLogger.error(error, `HeadlessHost: continueWithQuote rejected: ${message}`);
      fail(error);
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the effect waits for the account
  useEffect(() => void proceed(), [sessionId, walletAddress]);

  const endIfTakenAway = useEffectEvent(() => {
    // A lock closes all screens at once. An order that is being looked up informs its caller itself.
    if (getSession(sessionId)?.status !== 'settling') closeSession(sessionId, { reason: 'user_dismissed' });
  });
  useEffect(() => () => endIfTakenAway(), []);

  const cancel = () => {
    closeSession(sessionId, { reason: 'user_dismissed' });
    navigation.dismissFlow();
  };
  return (
    <View style={tw('flex-1 items-center justify-center gap-4 bg-default px-6')}>
      <Spinner />
      <Text color={TextColor.TextAlternative} twClassName="text-center">
        {strings('deposit.headless.opening')}
      </Text>
      <Button variant="secondary" onPress={cancel}>
        {strings('controls.cancel')}
      </Button>
    </View>
  );
}

/** A user who returns to the host screen has left the provider's screens, which cancels the purchase. */
export function useHeadlessSessionFocusDismissal(
  sessionId: string | undefined,
  isFocused: boolean,
  { disabled = false }: { disabled?: boolean } = {},
): void {
  const navigation = useRampNavigation();
  const leftSessionId = useRef<string>(undefined);
  const leave = useEffectEvent(() => {
    leftSessionId.current = undefined;
    // If an order is being looked up, its result decides, and then also closes the screens.
    if (getSession(sessionId)?.status === 'settling') return;
    if (sessionId) closeSession(sessionId, { reason: 'user_dismissed' });
    navigation.dismissFlow();
  });
  useEffect(() => {
    if (!sessionId || disabled) {
      leftSessionId.current = undefined;
      return;
    }
    if (!isFocused) {
      leftSessionId.current = sessionId;
      return;
    }
    if (leftSessionId.current !== sessionId) return;
    const timer = setTimeout(() => leave(), 0);
    return () => clearTimeout(timer);
  }, [sessionId, isFocused, disabled]);
}
