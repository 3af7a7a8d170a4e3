import {
  Button,
  Input,
  ListItem,
  Screen,
  SectionHeader,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { isCaipChainId, toErrorMessage } from '@nembra/primitives';
import type { RampsQuote, RampsQuotesResponse } from '@nembra/ramps-controller';
import { useState } from 'react';
import { View } from 'react-native';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { useRampNavigation } from '../flowNavigation';
import { RAMP_SURFACE, startHeadlessBuy } from '../headless/sessions';
import { useRampAccountAddress } from '../hooks/useRampAccountAddress';
import { useRampsTokens } from '../hooks/useRampsCatalogue';
import { useRampsPaymentMethods } from '../hooks/useRampsPaymentMethods';
import { useRampsProviders } from '../hooks/useRampsProviders';

/** For developers: fetches quotes, buys with one as another feature would, and shows what that feature hears. */
export function HeadlessPlayground() {
  const tw = useTailwind();
  const { goBack } = useRampNavigation();
  const { tokens, selectedToken, setSelectedToken } = useRampsTokens();
  const { providers, selectedProvider, setSelectedProvider } = useRampsProviders();
  const { paymentMethods, selectedPaymentMethod, setSelectedPaymentMethod } = useRampsPaymentMethods();
  const walletAddress = useRampAccountAddress(
    isCaipChainId(selectedToken?.chainId) ? selectedToken.chainId : undefined,
  );
  const [amount, setAmount] = useState('100');
  const [quotes, setQuotes] = useState<RampsQuotesResponse>();
  const [log, setLog] = useState<string[]>([]);
  const write = (line: string) => setLog((lines) => [...lines, line]);

  async function fetchQuotes(): Promise<void> {
    if (!selectedToken || !walletAddress) return;
    setQuotes(undefined);
    try {
      const answer = await EngineHolder.context.RampsController.getQuotes({
        assetId: selectedToken.assetId,
        amount: Number(amount),
        walletAddress,
        paymentMethods: selectedPaymentMethod ? [selectedPaymentMethod.id] : [],
        providers: selectedProvider ? [selectedProvider.id] : [],
      });
      setQuotes(answer);
      for (const { provider, error } of answer.error) write(`${provider}: ${error}`);
    } catch (error) {
      write(toErrorMessage(error));
    }
  }
  function start(quote: RampsQuote): void {
    if (!selectedToken) return;
    const { sessionId } = startHeadlessBuy(
      {
        quote,
        assetId: selectedToken.assetId,
        amount: quote.quote.amountIn,
        rampSurface: RAMP_SURFACE.MONEY_ACCOUNT,
      },
      {
        onOrderCreated: (orderId) => write(`onOrderCreated ${orderId}`),
        onError: ({ code, message }) => write(`onError ${code} (${message})`),
        onClose: ({ reason }) => write(`onClose ${reason}`),
      },
    );
    write(`started ${sessionId}`);
  }

  const drawChoices = <Choice extends { id: string; name: string }>(
    title: string,
    choices: readonly Choice[],
    selectedId: string | undefined,
    select: (id: string | null) => void,
  ) => (
    <View>
      <SectionHeader title={title} />
      {choices.map(({ id, name }) => (
        <ListItem
          key={id}
          testID={`headless-playground-${id}`}
          title={name}
          description={id}
          isSelected={id === selectedId}
          onPress={() => select(id === selectedId ? null : id)}
        />
      ))}
    </View>
  );

  return (
    <Screen title={strings('app_settings.fiat_on_ramp.headless_playground.title')} onBack={goBack}>
      {drawChoices(
        strings('app_settings.fiat_on_ramp.headless_playground.tokens'),
        (tokens?.allTokens ?? []).map(({ assetId, symbol = '' }) => ({ id: assetId, name: symbol })),
        selectedToken?.assetId,
        (id) => id && setSelectedToken(id),
      )}
      {drawChoices(
        strings('app_settings.fiat_on_ramp.headless_playground.providers'),
        providers,
        selectedProvider?.id,
        (id) => setSelectedProvider(id),
      )}
      {drawChoices(
        strings('app_settings.fiat_on_ramp.headless_playground.payment_methods'),
        paymentMethods,
        selectedPaymentMethod?.id,
        (id) => setSelectedPaymentMethod(id),
      )}
      <View style={tw('gap-3 py-4')}>
        <Input
          accessibilityLabel={strings('app_settings.fiat_on_ramp.headless_playground.amount')}
          value={amount}
          onChangeText={setAmount}
          inputMode="decimal"
        />
        <Button isFullWidth isDisabled={!selectedToken || !walletAddress} onPress={fetchQuotes}>
          {strings('app_settings.fiat_on_ramp.headless_playground.fetch')}
        </Button>
      </View>
      {quotes?.success.map((quote) => (
        <ListItem
          key={`${quote.provider} ${quote.quote.paymentMethod}`}
          title={quote.providerInfo?.name ?? quote.provider}
          description={quote.quote.paymentMethod}
          value={String(quote.quote.amountOut)}
          onPress={() => start(quote)}
        />
      ))}
      {log.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: lines are only added
        <Text key={index} variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {line}
        </Text>
      ))}
    </Screen>
  );
}
