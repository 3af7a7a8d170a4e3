import { Button, Input, ListItem, Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { isCaipChainId } from '@nembra/primitives';
import type { RampsQuote, RampsQuotesResponse } from '@nembra/ramps-controller';
import { useState } from 'react';
import { View } from 'react-native';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { useRampNavigation } from '../flowNavigation';
import { RAMP_SURFACE, startHeadlessBuy } from '../headless/sessions';
import { useRampAccountAddress } from '../hooks/useRampAccountAddress';
import { useRampsCountries, useRampsTokens } from '../hooks/useRampsCatalogue';
import { useRampsPaymentMethods } from '../hooks/useRampsPaymentMethods';
import { useRampsProviders } from '../hooks/useRampsProviders';
import { useRampsUserRegion } from '../hooks/useRampsUserRegion';
import { DataAccordion, DataRow, QuoteDetailLine, SelectedRow } from './DataAccordion';
import { formatFees, readQuoteProvider, readQuoteReliability, readQuoteTags } from './readQuote';

type Fetched = { status?: 'loading' | 'success' | 'error'; answer?: RampsQuotesResponse; error?: string };

/**
 * A developer screen that calls the services by hand, starts a purchase like another feature would, and shows the
 * callbacks.
 */
export function HeadlessPlayground() {
  const tw = useTailwind();
  const { goBack } = useRampNavigation();
  const { countries, ...countriesState } = useRampsCountries();
  const { userRegion, setUserRegion } = useRampsUserRegion();
  const { tokens, selectedToken, setSelectedToken, ...tokensState } = useRampsTokens();
  const { providers, selectedProvider, setSelectedProvider, ...providersState } = useRampsProviders();
  const { paymentMethods, selectedPaymentMethod, setSelectedPaymentMethod, ...methodsState } = useRampsPaymentMethods();
  const chainId = selectedToken?.chainId;
  const walletAddress = useRampAccountAddress(isCaipChainId(chainId) ? chainId : undefined);
  const [amount, setAmount] = useState('100');
  const [{ status, answer, error }, setFetched] = useState<Fetched>({});
  const [active, setActive] = useState<{ sessionId: string; quoteIndex: number }>();
  const [log, setLog] = useState<string[]>([]);
  const write = (line: string) => setLog((lines) => [...lines, line]);
  const currency = userRegion?.country.currency?.toUpperCase();

  async function fetchQuotes(): Promise<void> {
    if (!selectedToken || !walletAddress) return;
    setFetched({ status: 'loading', answer });
    try {
      const next = await EngineHolder.context.RampsController.getQuotes({
        assetId: selectedToken.assetId,
        amount: Number(amount),
        walletAddress,
        paymentMethods: selectedPaymentMethod ? [selectedPaymentMethod.id] : [],
        providers: selectedProvider ? [selectedProvider.id] : [],
      });
      setFetched({ status: 'success', answer: next });
    } catch (failure) {
      setFetched({ status: 'error', error: failure instanceof Error ? failure.message : 'Unknown error' });
    }
  }

  function start(quote: RampsQuote, quoteIndex: number): void {
    if (!selectedToken) return;
    const { assetId } = selectedToken;
    const { amountIn, paymentMethod: paymentMethodId } = quote.quote;
    const end = (line: string) => {
      write(line);
      setActive(undefined);
    };
    const { sessionId } = startHeadlessBuy(
      { quote, assetId, amount: amountIn, currency, rampSurface: RAMP_SURFACE.MONEY_ACCOUNT },
      {
        onOrderCreated: (orderId) =>
          end(strings('app_settings.fiat_on_ramp.headless_playground.event_log_order_created', { orderId })),
        onError: ({ code, message }) => {
          const messageSuffix = message ? ` (${message})` : '';
          end(strings('app_settings.fiat_on_ramp.headless_playground.event_log_error', { code, messageSuffix }));
        },
        onClose: ({ reason }) =>
          end(strings('app_settings.fiat_on_ramp.headless_playground.event_log_close', { reason })),
      },
    );
    const providerSuffix = `, provider=${quote.providerInfo?.id ?? quote.provider}`;
    const started = { sessionId, assetId, amount: amountIn, paymentMethodId, providerSuffix };
    write(strings('app_settings.fiat_on_ramp.headless_playground.event_log_started', started));
    setActive({ sessionId, quoteIndex });
  }

  const regionCode = userRegion?.regionCode;
  return (
    <Screen title={strings('app_settings.fiat_on_ramp.headless_playground.title')} onBack={goBack}>
      <SelectedRow label={strings('app_settings.fiat_on_ramp.headless_playground.region')} value={regionCode} />
      <SelectedRow
        label={strings('app_settings.fiat_on_ramp.headless_playground.token')}
        value={selectedToken?.symbol}
      />
      <SelectedRow
        label={strings('app_settings.fiat_on_ramp.headless_playground.provider')}
        value={selectedProvider?.name}
      />
      <SelectedRow
        label={strings('app_settings.fiat_on_ramp.headless_playground.payment_method')}
        value={selectedPaymentMethod?.name}
      />
      <DataAccordion
        title={strings('app_settings.fiat_on_ramp.headless_playground.countries')}
        items={countries}
        {...countriesState}
      >
        {({ isoCode = '', name = '', flag = '' }) => (
          <DataRow
            key={isoCode}
            testID={`headless-playground-country-${isoCode}`}
            title={`${flag} ${name} (${isoCode})`.trim()}
            isSelected={regionCode === isoCode.toLowerCase()}
            onPress={() => void setUserRegion(isoCode.toLowerCase()).catch(() => undefined)}
          />
        )}
      </DataAccordion>
      <DataAccordion
        title={strings('app_settings.fiat_on_ramp.headless_playground.tokens')}
        items={tokens?.allTokens ?? []}
        {...tokensState}
      >
        {({ assetId, symbol = '' }) => (
          <DataRow
            key={assetId}
            testID={`headless-playground-token-${assetId}`}
            title={`${symbol} — ${assetId}`}
            isSelected={assetId === selectedToken?.assetId}
            onPress={() => setSelectedToken(assetId)}
          />
        )}
      </DataAccordion>
      <DataAccordion
        title={strings('app_settings.fiat_on_ramp.headless_playground.providers')}
        items={providers}
        {...providersState}
      >
        {({ id, name }) => (
          <DataRow
            key={id}
            testID={`headless-playground-provider-${id}`}
            title={`${name} (${id})`}
            isSelected={id === selectedProvider?.id}
            onPress={() => setSelectedProvider(id === selectedProvider?.id ? null : id)}
          />
        )}
      </DataAccordion>
      <DataAccordion
        title={strings('app_settings.fiat_on_ramp.headless_playground.payment_methods')}
        items={paymentMethods}
        {...methodsState}
      >
        {({ id, name }) => (
          <DataRow
            key={id}
            testID={`headless-playground-payment-method-${id}`}
            title={`${name} (${id})`}
            isSelected={id === selectedPaymentMethod?.id}
            onPress={() => setSelectedPaymentMethod(id === selectedPaymentMethod?.id ? null : id)}
          />
        )}
      </DataAccordion>
      <View style={tw('gap-3 py-4')}>
        <Input
          accessibilityLabel={strings('app_settings.fiat_on_ramp.headless_playground.amount')}
          value={amount}
          onChangeText={setAmount}
          inputMode="decimal"
        />
        <Button
          isFullWidth
          isDisabled={!selectedToken || !walletAddress || !(Number(amount) > 0)}
          onPress={fetchQuotes}
        >
          {strings('app_settings.fiat_on_ramp.headless_playground.fetch')}
        </Button>
      </View>
      <DataAccordion
        title={strings('app_settings.fiat_on_ramp.headless_playground.quotes')}
        items={answer?.success ?? []}
        isLoading={status === 'loading'}
        error={error}
      >
        {(quote, index) => (
          <View key={`${quote.provider} ${quote.quote.paymentMethod}`}>
            <ListItem
              title={readQuoteProvider(quote)}
              description={quote.quote.paymentMethod}
              value={String(quote.quote.amountOut)}
              isSelected={active?.quoteIndex === index}
              onPress={active ? undefined : () => start(quote, index)}
            />
            <QuoteDetails quote={quote} currency={currency} />
          </View>
        )}
      </DataAccordion>
      {answer?.error.map((refusal, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the entries never change
        <Text key={index} variant={TextVariant.BodySm} color={TextColor.ErrorDefault}>
          {strings('app_settings.fiat_on_ramp.headless_playground.quote_error_item', {
            provider: readQuoteProvider(refusal),
            message: refusal.error ?? '',
          })}
        </Text>
      ))}
      {log.length > 0 ? (
        <Text twClassName="pt-4">{strings('app_settings.fiat_on_ramp.headless_playground.event_log')}</Text>
      ) : null}
      {log.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: entries are only appended
        <Text key={index} variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {line}
        </Text>
      ))}
    </Screen>
  );
}

function QuoteDetails({ quote, currency }: { quote: RampsQuote; currency: string | undefined }) {
  const { totalFees: total, networkFee: network, providerFee: provider } = quote.quote;
  const tags = Object.entries(readQuoteTags(quote)).flatMap(([name, isSet]) => (isSet ? [name] : []));
  const reliability = readQuoteReliability(quote);
  return (
    <>
      <QuoteDetailLine
        label={strings('app_settings.fiat_on_ramp.headless_playground.quote_fees')}
        value={formatFees({ total, network, provider }, currency)}
      />
      {tags.length > 0 ? (
        <QuoteDetailLine
          label={strings('app_settings.fiat_on_ramp.headless_playground.quote_tags')}
          value={tags.join(', ')}
        />
      ) : null}
      {reliability === undefined ? null : (
        <QuoteDetailLine
          label={strings('app_settings.fiat_on_ramp.headless_playground.quote_reliability')}
          value={String(reliability)}
        />
      )}
    </>
  );
}
