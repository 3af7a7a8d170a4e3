import { strings } from '~/locales/i18n';
import { useRampSDK } from '../sdk/RampSDKProvider';
import { ChoiceModal } from './ChoiceModal';

export function FiatSelectorModal() {
  const { fiatCurrencies, selectedFiatCurrencyId, setSelectedFiatCurrencyId } = useRampSDK();
  return (
    <ChoiceModal
      title={strings('fiat_on_ramp_aggregator.currency_title')}
      choices={fiatCurrencies.map(({ id, name, symbol }) => ({
        id,
        title: name ?? symbol,
        description: symbol,
        isSelected: id === selectedFiatCurrencyId,
        onPress: () => setSelectedFiatCurrencyId(id),
      }))}
    />
  );
}
