import {
  AvatarAccount,
  Button,
  ButtonIcon,
  ChoiceRow,
  FontFamily,
  FontWeight,
  HeaderStandard,
  Screen,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { CURRENCY_SYMBOLS, formatTokenQuantity, isCaipChainId, renderShortAddress } from '@nembra/primitives';
import { providerServesAsset, type RampsProvider } from '@nembra/ramps-controller';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { AmountFigure, AmountPercentKeypad, useKeyHeights } from '~/components/UI/AmountEntry';
import { EngineHolder } from '~/core/Engine/holder';
import { locale, strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { createAccountSelectorNavDetails } from '~/screens/Accounts';
import {
  selectFullAccountGroupName,
  selectIconSeedAddressByAccountGroupId,
  selectSelectedAccountGroupId,
} from '~/selectors/accountTreeController';
import { selectConversionRateBySymbol, selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectAvatarAccountType } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { useFormatters } from '~/util/intl';
import { useParams } from '~/util/navigation/navUtils';
import { getProviderBuyLimit, getProviderLimitMessage } from '~/util/ramps';
import { continueWithQuote } from '../continueWithQuote';
import { TruncatedError } from '../errors/TruncatedError';
import { useRampNavigation } from '../flowNavigation';
import { useRampAccountAddress } from '../hooks/useRampAccountAddress';
import { useRampsTokens } from '../hooks/useRampsCatalogue';
import { useRampsPaymentMethods } from '../hooks/useRampsPaymentMethods';
import { useRampsProviders } from '../hooks/useRampsProviders';
import { useRampsUserRegion } from '../hooks/useRampsUserRegion';
import { useDepositCryptoCurrencyNetworkName } from '../hooks/useTokenNetworkInfo';
import { getProviderSupportUrl } from '../providerLinks';
import { BUILD_QUOTE_TEST_IDS as ids } from '../testIds';
import { RampTokenAvatar } from '../tokens/RampTokenAvatar';
import { PaymentMethodPill } from './PaymentMethodPill';
import { getFiatDecimals, getQuickAmounts } from './quickAmounts';
import { useBuyQuote } from './useBuyQuote';

const { MODALS } = RouteNames.RAMP;

type BuildQuoteParams = { assetId?: string; amount?: number | string; origin?: string };

/** Asks for the amount to spend, and shows what the user receives, where and from which provider. */
export function BuildQuote() {
  const tw = useTailwind();
  const navigation = useRampNavigation();
  const { navigate, goBack } = navigation;
  const { formatCurrency } = useFormatters();
  const params = useParams<BuildQuoteParams>();
  const { userRegion } = useRampsUserRegion();
  const { selectedToken: token } = useRampsTokens();
  const { selectedProvider: provider, error: providersError } = useRampsProviders();
  const { selectedPaymentMethod: method, isLoading: isLoadingMethods, error: methodsError } = useRampsPaymentMethods();
  const getNetworkName = useDepositCryptoCurrencyNetworkName();
  const walletAddress = useRampAccountAddress(isCaipChainId(token?.chainId) ? token.chainId : undefined);
  const accountName = useSelector((state: RootState) =>
    selectFullAccountGroupName(state, selectSelectedAccountGroupId(state)),
  );
  const iconSeed = useSelector((state: RootState) =>
    selectIconSeedAddressByAccountGroupId(selectSelectedAccountGroupId(state))(state),
  );
  const avatarVariant = useSelector(selectAvatarAccountType);
  const [text, setText] = useState(readAmount(params.amount));
  const [error, setError] = useState<string>();
  const [isContinuing, setIsContinuing] = useState(false);
  const isAtWork = useRef(false);

  const currency = userRegion?.country.currency ?? 'usd';
  const amount = Number(text);
  const purchase = {
    amount,
    assetId: token?.assetId,
    walletAddress,
    providerId: provider?.id,
    paymentMethodId: method?.id,
  };
  const { quote, isLoading, error: quoteError } = useBuyQuote(purchase);
  // Without a provider or a payment method there is no quote, so its error cannot say why nothing can be bought.
  const loadingError = provider ? !method && methodsError : providersError;
  const sale = { provider, fiatCurrency: currency, paymentMethodId: method?.id };
  const limitMessage = getProviderLimitMessage({ ...sale, amount });
  const displayCurrency = useSelector(selectCurrentCurrency);
  const displayRate = useSelector((state: RootState) => selectConversionRateBySymbol(state, 'usd'));
  const quickAmounts = getQuickAmounts({
    currency,
    leastSold: getProviderBuyLimit(sale)?.minAmount,
    usdRate: displayCurrency.toLowerCase() === currency.toLowerCase() ? displayRate : undefined,
  });
  useTokenOfRegion(params.assetId);
  useTokenNotAvailable(params.origin);

  const change = (next: string) => {
    setError(undefined);
    setText(next);
  };

  async function submit(): Promise<void> {
    if (!quote || !token || !walletAddress || isAtWork.current) return;
    // A second press may arrive before the button is redrawn.
    isAtWork.current = true;
    setError(undefined);
    setIsContinuing(true);
    try {
      await continueWithQuote(
        quote,
        {
          amount,
          assetId: token.assetId,
          chainId: token.chainId,
          walletAddress,
          currency,
          cryptoSymbol: token.symbol,
          paymentMethodId: method?.id,
          providerName: provider?.name,
        },
        navigation,
      );
    } catch (failure) {
      setError((failure as Error).message);
    } finally {
      isAtWork.current = false;
      setIsContinuing(false);
    }
  }

  const { isShort } = useKeyHeights();
  const isEnlarged = useIsTextEnlarged();
  const symbol = token?.symbol ?? '';
  const fees = quote?.quote.totalFees;
  return (
    <Screen
      header={
        <HeaderStandard
          onBack={goBack}
          backButtonProps={{ testID: ids.BACK_BUTTON }}
          startAccessory={token ? <RampTokenAvatar token={token} size="md" hasBadge={false} /> : undefined}
          title={strings('fiat_on_ramp.buy_token', { symbol })}
          subtitle={token ? strings('fiat_on_ramp.on_network', { network: getNetworkName(token.chainId) }) : undefined}
          endAccessory={
            <ButtonIcon
              iconName="Setting"
              testID={ids.SETTINGS_BUTTON}
              accessibilityLabel={strings('fiat_on_ramp.settings')}
              onPress={() => navigate(MODALS.ID, { screen: MODALS.SETTINGS })}
            />
          }
        />
      }
      footer={
        <View style={tw('-mb-6 -mt-4')}>
          <View style={tw('justify-center pb-2', !isShort && 'min-h-11')}>
            <ActionMessage {...{ error: error || loadingError, limitMessage, quoteError, provider, amount }} />
          </View>
          <AmountPercentKeypad
            value={text}
            decimals={getFiatDecimals(currency)}
            onChange={({ value }) => change(value)}
            quickAmounts={
              // On a short phone or with enlarged text, the quick amounts would cover the recipient once an amount is
              // entered.
              (isShort || isEnlarged) && amount > 0
                ? undefined
                : quickAmounts.map((sum) => ({
                    label: formatCurrency(sum, currency, { maximumFractionDigits: 0, currencyDisplay: 'narrowSymbol' }),
                    isSelected: amount === sum,
                    onPress: () => change(String(sum)),
                    testID: ids.quickAmount(sum),
                  }))
            }
          >
            <Button
              size="lg"
              isFullWidth
              testID={ids.CONTINUE_BUTTON}
              isDisabled={!quote || limitMessage !== null}
              isLoading={isContinuing}
              onPress={submit}
              twClassName="mb-3"
            >
              {strings('amount_entry.continue')}
            </Button>
          </AmountPercentKeypad>
        </View>
      }
    >
      <View style={tw('grow', isShort ? 'gap-2' : 'gap-3 pb-4')}>
        <AmountFigure
          text={text}
          prefix={CURRENCY_SYMBOLS[currency] ?? `${currency.toUpperCase()} `}
          hasError={limitMessage !== null}
          testID={ids.AMOUNT_INPUT}
        />
        {/* Without an amount, a short phone needs the empty line for the recipient. */}
        <View style={tw(!(isShort && amount === 0) && 'min-h-6')}>
          {quote ? (
            <Text color={TextColor.TextAlternative}>
              {strings('fiat_on_ramp.about')}{' '}
              <Text fontWeight={FontWeight.Medium}>
                {formatTokenQuantity(quote.quote.amountOut, locale)} {symbol}
              </Text>
              {fees === undefined ? null : strings('fiat_on_ramp.after_fees', { fees: formatCurrency(fees, currency) })}
            </Text>
          ) : isLoading && !limitMessage ? (
            <Skeleton width={220} height={24} />
          ) : null}
        </View>
        <PaymentMethodPill
          testID={ids.PAYMENT_PILL}
          paymentMethod={method}
          isLoading={isLoadingMethods}
          onPress={() => navigate(MODALS.ID, { screen: MODALS.PAYMENT_SELECTION, params: { amount } })}
        />
        {token ? (
          <ChoiceRow
            testID={ids.ACCOUNT_PICKER}
            avatar={<AvatarAccount address={iconSeed} size="lg" variant={avatarVariant} />}
            label={strings('fiat_on_ramp.arrives_in')}
            value={accountName ?? ''}
            detail={walletAddress ? renderShortAddress(walletAddress) : strings('bridge.obstacle.no_account')}
            detailProps={{ fontFamily: walletAddress ? FontFamily.Mono : undefined, variant: TextVariant.BodySm }}
            onPress={() => navigate(...createAccountSelectorNavDetails())}
          />
        ) : null}
      </View>
    </Screen>
  );
}

type ActionMessageProps = {
  error: string | false | null;
  limitMessage: string | null;
  quoteError: string | undefined;
  provider: RampsProvider | null;
  amount: number;
};

/** Shows the first message that applies. There is always one line, so the layout does not move. */
function ActionMessage({ error, limitMessage, quoteError, provider, amount }: ActionMessageProps) {
  const line = { variant: TextVariant.BodySm, twClassName: 'text-center' };
  if (error) {
    return (
      <TruncatedError
        error={error}
        providerName={provider?.name}
        providerSupportUrl={getProviderSupportUrl(provider)}
      />
    );
  }
  if (limitMessage) {
    return (
      <Text {...line} color={TextColor.ErrorDefault} aria-live="polite">
        {limitMessage}
      </Text>
    );
  }
  if (quoteError) return <TruncatedError error={quoteError} showChangeProvider amount={amount} />;
  if (provider) {
    return (
      <Text {...line} color={TextColor.TextAlternative}>
        {strings('fiat_on_ramp.powered_by_provider', { provider: provider.name })}
      </Text>
    );
  }
  return <Text {...line} testID={ids.ACTION_MESSAGE_PLACEHOLDER} />;
}

/** The amount may come from a link, so it is checked. */
function readAmount(amount: number | string | undefined): string {
  const text = String(amount ?? '');
  return /^\d{1,9}(\.\d{1,2})?$/.test(text) && Number(text) > 0 ? text : '';
}

/** A change of region resets the token. It is selected again if it is sold in the new region too. */
function useTokenOfRegion(openedAssetId: string | undefined): void {
  const { navigate } = useRampNavigation();
  const isFocused = useIsFocused();
  const { tokens, selectedToken, setSelectedToken } = useRampsTokens();
  const lastAssetId = useRef(openedAssetId);
  useEffect(() => {
    if (selectedToken) lastAssetId.current = selectedToken.assetId;
  }, [selectedToken]);
  const isMissing = isFocused && tokens !== null && selectedToken === null;
  const takeUp = useEffectEvent(() => {
    const assetId = lastAssetId.current;
    const isSold = tokens?.allTokens.some((token) => token.assetId === assetId && token.tokenSupported !== false);
    if (assetId && isSold) setSelectedToken(assetId);
    else navigate(RouteNames.RAMP.TOKEN_LIST, undefined, { pop: true });
  });
  useEffect(() => {
    if (isMissing) takeUp();
  }, [isMissing]);
}

/** Opens a notice if the provider that the user has chosen does not sell the token. */
function useTokenNotAvailable(origin: string | undefined): void {
  const { navigate } = useRampNavigation();
  const isFocused = useIsFocused();
  const { selectedToken: token } = useRampsTokens();
  const { selectedProvider: provider } = useRampsProviders();
  const isMissing = Boolean(isFocused && token && provider && !providerServesAsset(provider, token.assetId));
  const tell = useEffectEvent(() => {
    const { providerAutoSelected } = EngineHolder.context.RampsController.state;
    // A provider that was selected automatically is also replaced automatically.
    if (providerAutoSelected || !token) return;
    navigate(MODALS.ID, { screen: MODALS.TOKEN_NOT_AVAILABLE, params: { assetId: token.assetId, origin } });
  });
  useEffect(() => {
    if (isMissing) tell();
  }, [isMissing]);
}
