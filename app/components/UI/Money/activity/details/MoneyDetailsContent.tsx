/*
 * Lays out one activity entry: title, amount, description, an optional notice, the status, the
 * facts and an explorer link. Callers supply finished texts and colours, so nothing here depends
 * on the kind of entry. Privacy mode is read from the store and covers the main amount, the fiat
 * amount and the facts marked as amounts.
 */
import { Figure, KeyValueRow, Screen, Text, TextButton, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { MoneyActivityDisplayInfo } from '../describe';
import { useOpenTxOnExplorer } from './useOpenTxOnExplorer';

/** `isAmount`: privacy mode hides the value. */
export type MoneyFact = [label: string, value: string | undefined, isAmount?: boolean];

type MoneyDetailsContentProps = {
  display: MoneyActivityDisplayInfo;
  /** Title above the amount. */
  hero: string;
  /**
   * Facts without a value get no row. Labels serve as React keys and must therefore be unique.
   */
  facts: readonly MoneyFact[];
  statusLabel: string;
  statusColor: TextColor;
  amountColor?: TextColor;
  explorerChainId?: string;
  explorerHash?: string;
  /**
   * Appears between the description and the status row.
   */
  notice?: ReactNode;
};

/** The details of one activity entry. */
export function MoneyDetailsContent({
  display: { primaryAmount, fiatAmount, description },
  hero,
  facts,
  statusLabel,
  statusColor,
  amountColor,
  explorerChainId,
  explorerHash,
  notice,
}: MoneyDetailsContentProps) {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const isHidden = useSelector(selectPrivacyMode);
  const mask = useMask();
  // Gives nothing to call when no link can be opened, and the button is then left out.
  const openExplorer = useOpenTxOnExplorer(explorerChainId, explorerHash);
  // Splits at the last space, so "-1.00 kUSD" gives "-1.00" and "kUSD". A text without a space,
  // such as "€17.20", does not match; the whole text is then the amount and there is no unit.
  const [, amount = primaryAmount, unit] = /^(.+?) (\S+)$/.exec(primaryAmount) ?? [];
  // The fiat amount is dropped, not masked, in privacy mode, since it would reveal the hidden
  // figure.
  return (
    <Screen title={strings('money.api_activity_details.title')} onBack={goBack} testID="money-activity-details">
      <Text color={TextColor.TextAlternative}>{hero}</Text>
      <Figure
        amount={amount}
        unit={unit}
        isHidden={isHidden}
        color={amountColor}
        testID="money-activity-details-amount"
      />
      <Text color={TextColor.TextAlternative} twClassName="pb-6">
        {isHidden || !fiatAmount ? description : `${description} · ${fiatAmount}`}
      </Text>
      {notice}
      <KeyValueRow
        keyLabel={strings('money.api_activity_details.status')}
        value={statusLabel}
        valueTextProps={{ color: statusColor }}
      />
      {facts.map(([label, value, isAmount]) =>
        value ? <KeyValueRow key={label} keyLabel={label} value={isAmount ? mask(value) : value} /> : null,
      )}
      {openExplorer ? (
        <View style={tw('pt-4')}>
          <TextButton onPress={openExplorer} twClassName="min-h-11 self-start" testID="money-activity-details-explorer">
            {strings('money.api_activity_details.explorer')}
          </TextButton>
        </View>
      ) : null}
    </Screen>
  );
}
