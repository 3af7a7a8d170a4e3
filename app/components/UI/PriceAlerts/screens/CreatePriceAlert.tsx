import {
  Button,
  ButtonSize,
  Screen,
  SegmentedControl,
  Text,
  TextColor,
  ToastSeverity,
  toast,
  useTailwind,
} from '@nembra/design-system';
import { getChainIdOfAsset, getHexEvmChainId, isPrice } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { AmountFigure, Keypad } from '~/components/UI/AmountEntry';
import { formatTokenPrice, useTokenMarket } from '~/components/UI/TokenDetails';
import { PRICE_ALERT_PERIODS, type PriceAlert, type PriceAlertPeriod } from '~/core/PriceAlerts';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { formatRecurrence } from '../alertTexts';
import { FeatureNotificationsGate } from '../gate/FeatureNotificationsGate';
import {
  getKeypadDecimalPlaces,
  MAX_DOWN_PERCENT_THRESHOLD,
  PERCENT_KEYPAD_DECIMALS,
  toKeypadString,
  toPercentKeypadString,
} from '../keypad';
import { PriceAlertSelectorsIDs as ids } from '../testIds';
import { usePriceAlertSave } from '../usePriceAlertSave';
import { getCachedAlerts } from '../usePriceAlerts';

/** Form that creates or edits an alert on a token's price. */
export function CreatePriceAlert() {
  const tw = useTailwind();
  const { goBack, isFocused } = useNavigation();
  const { assetId, symbol, alertId } = useParams<RouteParams[typeof RouteNames.CREATE_PRICE_ALERT]>();
  const [editing] = useState(() => getCachedAlerts(assetId).find(({ id }) => id === alertId));
  const form = useAlertForm(editing);
  const chainId = getChainIdOfAsset(assetId);
  const market = useTokenMarket({ assetId, chainId: getHexEvmChainId(chainId) ?? chainId });
  const price = market.figures?.price;
  // An alert keeps the currency in which it was created.
  const currency = editing?.type === 'price' ? editing.currency : market.currency;
  const typicalPrice = currency === market.currency ? price : editing?.threshold;
  const { savePercentAlert, saveTargetAlert, isSaving } = usePriceAlertSave({ assetId, symbol });

  const isPercent = form.type === 'percent';
  const threshold = Number(form.text);
  const fallsTooFar = isPercent && form.direction === 'down' && threshold > MAX_DOWN_PERCENT_THRESHOLD;
  // An alert that the wallet rejects when reading could be neither shown nor deleted.
  const canSave = threshold > 0 && isPrice(threshold) && !fallsTooFar;

  async function save(): Promise<void> {
    if (!canSave) return;
    const { direction, period, recurring } = form;
    const isSaved = await (isPercent
      ? savePercentAlert({ threshold, period, direction, recurring }, editing)
      : saveTargetAlert({ threshold, currency, recurring }, editing));
    if (!isSaved) return;
    toast({ title: strings('price_alerts.saved'), severity: ToastSeverity.Success });
    // The user may have left the screen while the alert was being saved.
    if (isFocused()) goBack();
  }

  return (
    <View style={tw('flex-1')}>
      <Screen
        onBack={goBack}
        title={strings(editing ? 'price_alerts.edit_title' : 'price_alerts.new_title', { token: symbol })}
        testID={ids.CREATE_SCREEN}
        footer={
          <>
            <Keypad
              value={form.text}
              decimals={isPercent ? PERCENT_KEYPAD_DECIMALS : getKeypadDecimalPlaces(typicalPrice ?? threshold)}
              onChange={({ value }) => form.change({ text: value })}
            />
            <Button
              size={ButtonSize.Lg}
              isFullWidth
              isDisabled={!canSave}
              isLoading={isSaving}
              onPress={() => void save()}
              testID={ids.SAVE}
            >
              {strings('price_alerts.save')}
            </Button>
          </>
        }
      >
        {editing ? null : (
          <SegmentedControl
            accessibilityLabel={strings('price_alerts.kind')}
            options={[
              { value: 'price', label: strings('price_alerts.kind_price') },
              { value: 'percent', label: strings('price_alerts.kind_percent') },
            ]}
            value={form.type}
            onChange={(type) => form.change({ type: type as PriceAlert['type'], text: '' })}
          />
        )}
        <View style={tw('pt-4')}>
          <AmountFigure text={form.text} unit={isPercent ? '%' : currency.toUpperCase()} hasError={fallsTooFar} />
        </View>
        <Text color={fallsTooFar ? TextColor.ErrorDefault : TextColor.TextAlternative} twClassName="pb-6">
          {fallsTooFar
            ? strings('price_alerts.falls_too_far')
            : price === undefined
              ? ' '
              : strings('price_alerts.price_now', { price: formatTokenPrice(price, market.currency) })}
        </Text>
        <View style={tw('gap-3')}>
          {isPercent ? (
            <>
              <SegmentedControl
                accessibilityLabel={strings('price_alerts.direction')}
                options={[
                  { value: 'up', label: strings('price_alerts.up') },
                  { value: 'down', label: strings('price_alerts.down') },
                ]}
                value={form.direction}
                onChange={(direction) => form.change({ direction: direction as 'up' | 'down' })}
              />
              <SegmentedControl
                accessibilityLabel={strings('price_alerts.period')}
                options={PRICE_ALERT_PERIODS.map((period) => ({
                  value: period,
                  label: strings(`price_alerts.period_${period}_short`),
                }))}
                value={form.period}
                onChange={(period) => form.change({ period: period as PriceAlertPeriod })}
              />
            </>
          ) : null}
          <SegmentedControl
            accessibilityLabel={strings('price_alerts.recurrence')}
            options={[
              { value: 'once', label: formatRecurrence(false) },
              { value: 'recurring', label: formatRecurrence(true) },
            ]}
            value={form.recurring ? 'recurring' : 'once'}
            onChange={(value) => form.change({ recurring: value === 'recurring' })}
          />
        </View>
      </Screen>
      <FeatureNotificationsGate feature="priceAlerts" onClose={goBack} />
    </View>
  );
}

type Form = {
  type: PriceAlert['type'];
  text: string;
  direction: 'up' | 'down';
  period: PriceAlertPeriod;
  recurring: boolean;
};

const NEW: Form = { type: 'price', text: '', direction: 'up', period: '24h', recurring: false };

function useAlertForm(editing: PriceAlert | undefined) {
  const [form, setForm] = useState<Form>(() => {
    if (!editing) return NEW;
    const { type, threshold, recurring } = editing;
    if (editing.type === 'price') return { ...NEW, type, recurring, text: toKeypadString(threshold) };
    const { direction, period } = editing;
    return { type, recurring, direction, period, text: toPercentKeypadString(threshold) };
  });
  const change = (changes: Partial<Form>) => setForm((before) => ({ ...before, ...changes }));
  return { ...form, change };
}
