import { Button, FontFamily, FontWeight, Text, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { ConfirmationSheet, useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectConfirmationMetricsById } from '~/selectors/confirmationMetrics';
import { selectTransactionPayDataById } from '~/selectors/transactionPayController';
import type { RootState } from '~/store/types';
import { ClipboardHelper } from '~/util/clipboard';
import { stringifyDebug, truncateForDisplay } from './debugText';

export const QxPayDebugModalTestIds = {
  MODAL: 'qx-pay-debug-modal',
  COPY_ALL_BUTTON: 'qx-pay-debug-copy-all-button',
  QUOTE_SECTION: 'qx-pay-debug-quote-section',
  QUOTE_COPY_BUTTON: 'qx-pay-debug-quote-copy-button',
  sectionHeader: (key: string) => `qx-pay-debug-section-header-${key}`,
  sectionCopy: (key: string) => `qx-pay-debug-section-copy-${key}`,
} as const;

type Section = { key: string; title: string; value: unknown };

const METRICS = 'transactionMetrics';
const copy = (value: unknown) => void ClipboardHelper.setString(stringifyDebug(value));

/** All data of a payment, as texts to copy. */
export function QxPayDebugModal({ onClose }: { onClose: () => void }) {
  const tw = useTailwind();
  const transaction = useTransactionMetadataRequest();
  const data = useSelector((state: RootState) => selectTransactionPayDataById(state, transaction?.id));
  const metrics = useSelector((state: RootState) => selectConfirmationMetricsById(state, transaction?.id));
  const [expanded, setExpanded] = useState<string>();
  const { quotes, ...payData } = data ?? {};
  const sections: Section[] = [
    { key: METRICS, title: 'Transaction metrics', value: metrics?.properties },
    { key: 'payData', title: 'Pay data', value: data && payData },
    { key: 'transaction', title: 'Transaction', value: transaction },
  ];

  return (
    <ConfirmationSheet title={strings('pay.debug.title')} onClose={onClose} testID={QxPayDebugModalTestIds.MODAL}>
      <View style={tw('gap-3')}>
        {sections.map((section) => (
          <DebugSection
            key={section.key}
            title={section.title}
            value={section.value}
            name={section.key}
            isExpanded={section.key === expanded}
            onToggle={() => setExpanded(section.key === expanded ? undefined : section.key)}
          />
        ))}
        <View testID={QxPayDebugModalTestIds.QUOTE_SECTION} style={tw('gap-2')}>
          <Header title="Quotes" onCopy={() => copy(quotes)} copyTestID={QxPayDebugModalTestIds.QUOTE_COPY_BUTTON} />
          {quotes?.map(({ estimatedDuration, fees, request, sourceAmount, strategy, targetAmount }) => (
            <Code key={`${strategy} ${request.targetTokenAddress}`}>
              {stringifyDebug({ strategy, sourceAmount, targetAmount, fees, estimatedDuration })}
            </Code>
          ))}
        </View>
        <Button
          isFullWidth
          onPress={() => copy({ transaction, data, metrics })}
          testID={QxPayDebugModalTestIds.COPY_ALL_BUTTON}
        >
          {strings('pay.debug.copy_all')}
        </Button>
      </View>
    </ConfirmationSheet>
  );
}

type DebugSectionProps = Omit<Section, 'key'> & { name: string; isExpanded: boolean; onToggle(): void };

function DebugSection({ name, title, value, isExpanded, onToggle }: DebugSectionProps) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-2')}>
      <Header
        title={title}
        onPress={onToggle}
        testID={QxPayDebugModalTestIds.sectionHeader(name)}
        onCopy={() => copy(value)}
        copyTestID={QxPayDebugModalTestIds.sectionCopy(name)}
      />
      {isExpanded && name === METRICS ? (
        <Text variant={TextVariant.BodySm} style={ITALIC}>
          Note: May not include all the metrics
        </Text>
      ) : null}
      {isExpanded && (value ?? null) === null ? <Text style={ITALIC}>{`No ${title} available`}</Text> : null}
      {isExpanded && (value ?? null) !== null ? <Code>{truncateForDisplay(stringifyDebug(value))}</Code> : null}
    </View>
  );
}

const ITALIC = { fontStyle: 'italic' } as const;

type HeaderProps = { title: string; onPress?: () => void; testID?: string; onCopy(): void; copyTestID: string };

function Header({ title, onPress, testID, onCopy, copyTestID }: HeaderProps) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center justify-between gap-4')}>
      <Touchable onPress={onPress ?? onCopy} testID={testID} style={tw('min-h-11 grow justify-center')}>
        <Text fontWeight={FontWeight.Bold}>{title}</Text>
      </Touchable>
      <Button variant="secondary" size="sm" onPress={onCopy} testID={copyTestID}>
        {strings('pay.debug.copy')}
      </Button>
    </View>
  );
}

function Code({ children }: { children: string }) {
  return (
    <Text fontFamily={FontFamily.Mono} selectable style={{ fontSize: 12, lineHeight: 16 }}>
      {children}
    </Text>
  );
}
