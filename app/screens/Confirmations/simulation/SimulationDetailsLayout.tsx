import { Icon, IconColor, Text, TextColor, useTailwind } from '@nembra/design-system';
import { type SimulationData, SimulationErrorCode } from '@nembra/transaction-controller';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { InfoRowDivider } from '../rows/InfoSection';
import { ConfirmationRowComponentIDs } from '../testIds';

export function SimulationDetailsLayout({ children }: { children: ReactNode }) {
  return (
    <View testID={ConfirmationRowComponentIDs.SIMULATION_DETAILS}>
      {children}
      <InfoRowDivider />
    </View>
  );
}

export function ErrorContent({ error }: { error: NonNullable<SimulationData['error']> }) {
  const hasReverted = error.code === SimulationErrorCode.Reverted;
  return (
    <SimulationWarning text={strings(hasReverted ? 'simulation_details.reverted' : 'simulation_details.failed')} />
  );
}

export function SimulationWarning({ text }: { text: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row gap-2 py-2')}>
      <Icon name="Warning" color={IconColor.WarningDefault} style={{ marginTop: 2 }} />
      <Text color={TextColor.WarningDefault} twClassName="flex-1">
        {text}
      </Text>
    </View>
  );
}
